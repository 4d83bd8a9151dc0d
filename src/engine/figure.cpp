/*
 * Plays skeleton animations on tracks and draws the pose that comes out. The public fields may be
 * set at any moment; settle() compares them with what was taken up last, so whatever plays, steps
 * or draws calls it first. From then on frame() moves the tracks on and tells which animations
 * ended, while draw() lays the tracks over the rest pose, blends it with the stance drawn before
 * and paints the pictures of the chosen skin.
 */
#include "engine/figure.h"

#include <set>

MEMBERS(Figure, WorldVisual, data, animation, loop, skin, speed, mix, color, tint, flipX, flipY, completed,
        play, queue, playLater, clear, setTrackSpeed, playing, has, length, names)

// --- Playing ---

// Takes up what has been set since.
void Figure::settle() {
  // The tracks point at animations inside the old skeleton, so they go with it. Clearing `begun`
  // starts the same name again in the new data, and clearing `last` keeps stances of other bones
  // out of the mix.
  if (known != data) {
    known = data;
    tracks = {};
    begun.clear();
    last.clear();
    mixLeft = 0;
  }
  // Only a changed name starts anything: setting the same one again, or `loop` alone, leaves track
  // 0 as it is.
  if (animation == begun) return;
  begun = animation;
  if (const auto* found = find(animation)) tracks.play(0, *found, loop);
}

const Skeleton::Animation* Figure::find(const std::string& name) {
  if (!data || name.empty()) return nullptr;
  if (const auto* found = data->find(name)) return found;
  // Shared by all figures, so that a missing name is logged once for each skeleton and not at
  // every call.
  static std::set<std::pair<const Skeleton*, std::string>> told;
  if (told.emplace(data.get(), name).second) Log::warning(object().name, " has no animation ", name);
  return nullptr;
}

void Figure::play(const std::string& name, bool loop, int track) {
  // Otherwise an `animation` set just before would be taken up at the next frame and replace what
  // is played here on track 0.
  settle();
  if (const auto* found = find(name)) tracks.play(track, *found, loop);
}

void Figure::queue(const std::string& name, bool loop, float delay, int track) {
  settle();
  if (const auto* found = find(name)) tracks.queue(track, *found, loop, delay);
}

void Figure::playLater(float seconds, const std::string& name, bool loop, int track) {
  settle();
  if (const auto* found = find(name)) tracks.playLater(track, *found, loop, seconds);
}

void Figure::clear(int track) {
  settle();
  tracks.clear(track);
}

void Figure::setTrackSpeed(float speed, int track) {
  settle();
  tracks.setSpeed(track, speed);
}

std::string Figure::playing(int track) {
  settle();
  const auto* now = tracks.playing(track);
  return now ? now->name : "";
}

bool Figure::has(const std::string& name) const {
  return data && data->find(name);
}

float Figure::length(const std::string& name) const {
  const auto* found = data ? data->find(name) : nullptr;
  return found ? found->length : 0;
}

std::vector<std::string> Figure::names() const {
  std::vector<std::string> names;
  if (data)
    for (const auto& one : data->animations) names.push_back(one.name);
  return names;
}

void Figure::frame(float seconds) {
  settle();
  // The mix runs in plain seconds, whereas the tracks follow `speed`.
  mixLeft = std::max(mixLeft - seconds, 0.0f);
  const auto playing = known;  // a handler may give the figure other data, or destroy it
  const Ref<Figure> self = this;
  // The tracks have finished stepping before the first handler runs, so handlers may play or
  // clear. The names stay readable because `playing` holds the skeleton.
  for (const auto* over : tracks.step(seconds * speed))
    if (self) completed(over->name);
}

void Figure::copied(const Component& from) {
  const Figure& other = static_cast<const Figure&>(from);
  // The tracks point into `known`, so both are taken together; with `begun` too, settle() doesn't
  // start the animation over.
  known = other.known;
  begun = other.begun;
  tracks = other.tracks;
}

// --- Drawing ---

// Figures are built in the units of the interface.
Affine Figure::toObject() const {
  const float unit = object().box() ? 1 : 0.01f;
  return {flipX ? -unit : unit, 0, 0, flipY ? -unit : unit, 0, 0};
}

Rect Figure::bounds() const {
  return data ? toObject().bounds(data->bounds) : Rect{};
}

// An unknown skin falls back on one fixed entry, which the skeleton must have, as at() throws
// without it. Needs `data`.
const Skeleton::Skin& Figure::wear() {
  const auto found = data->skins.find(skin);
  return found == data->skins.end() ? data->skins.at("") : found->second;
}

void Figure::mixIn(std::vector<Skeleton::Stance>& bones) {
  if (mixedChange != tracks.changes()) {
    mixedChange = tracks.changes();
    before.swap(last);
    mixLeft = before.empty() ? 0 : mix;
  }
  if (mixLeft > 0 && mix > 0)
    for (size_t i = 0; i < bones.size(); ++i) bones[i] = lerp(before[i], bones[i], 1 - mixLeft / mix);
  // Keeps the mixed stance, so that a change in the middle of a mix goes on from what was on the
  // screen.
  last = bones;
}

const Skeleton::Pose& Figure::pose() {
  static Skeleton::Pose pose;  // figures are drawn one after the other
  // The tracks move only what they name, so the rest pose has to be there first. The result lasts
  // until the next figure is posed.
  data->rest(pose);
  tracks.apply(*data, pose);
  mixIn(pose.bones);
  return pose;
}

void Figure::draw(Painter& painter) {
  settle();
  if (!data) return;
  const Skeleton::Pose& now = pose();
  const Skeleton::Skin& worn = wear();
  const Affine place = object().toWorld() * toObject();
  auto paint = [&](Tint look) {
    data->each(now, worn, [&](const Skeleton::Picture& picture, const Affine& at, Color shade) {
      painter.picture(place * at, picture.sprite, picture.where, color * shade, look);
    });
  };
  paint(tint);
  // The second pass covers the lines that the first one drew between the parts.
  if (tint == Tint::Outline) paint(Tint::Plain);  // the line goes around the whole figure only
}
