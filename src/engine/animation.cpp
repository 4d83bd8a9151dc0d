/*
 * Plays clips on an object and what is below it. play() looks a clip up and resolves its parts to
 * live objects and component fields once; frame() then advances the clock, writes the values for
 * that time through show(), and calls the methods of events that the clock has passed. Parameters
 * are another way into play(). Since showing objects and calling handlers can start or stop clips
 * in the middle of this, plays is counted up by both, and code that has called out compares it
 * before it goes on.
 */
#include "engine/animation.h"

#include "engine/object.h"

MEMBERS(ClipPart, void, path, even, at, scale, turn, color, opacity, sprite, active)
MEMBERS(ClipEvent, void, at, call)
MEMBERS(Clip, void, name, length, loop, when, part, event)
MEMBERS(Clips, void, clip)
MEMBERS(Animator, Component, clips, clip, speed, completed, play, stop, playing, time, length, has, set,
        trigger, parameter)

// --- Clips ---

float ClipPart::length() const {
  // The last key is taken for the latest, so keys have to be in order of time. A track without
  // keys counts as 0.
  auto last = [](const auto& keys) { return keys.empty() ? 0 : keys.times.back(); };
  return std::max(
      {last(at), last(scale), last(turn), last(color), last(opacity), last(sprite), last(active)});
}

const Clip* Clips::find(std::string_view name) const {
  for (const Clip& one : clip)
    if (one.name == name) return &one;
  return nullptr;
}

// --- Playing ---

void Animator::shown() {
  if (!clip.empty()) play(clip);
}

void Animator::play(const std::string& name, float from) {
  const Clip* next = clips ? clips->find(name) : nullptr;
  // An unknown name leaves the current clip playing.
  if (!next) return Log::warning(object().name, " has no clip ", name);
  // now and the parts in moved point into these clips, so they have to stay alive even if clips is
  // exchanged meanwhile.
  held = clips;
  now = next;
  clock = from;
  ++plays;
  moved.clear();
  for (const ClipPart& part : now->part) moved.push_back(find(part));
  // The first values are set at once, so the object is not seen for a frame as it stood before.
  show();
}

void Animator::stop() {
  now = nullptr;
  ++plays;
}

float Animator::length(const std::string& name) const {
  const Clip* found = clips ? clips->find(name) : nullptr;
  return found ? found->length : 0;
}

void Animator::frame(float seconds) {
  if (!now) return;
  // A handler may play from other clips and so replace held, while playing is still in use below.
  const auto keep = held;
  const Clip& playing = *now;
  const int play = plays;
  const float from = clock;
  clock += seconds * speed;
  const bool over = clock >= playing.length;
  // A loop keeps what it ran over: with length 2, a clock of 2.2 becomes 0.2. Other clips stop
  // exactly at their end.
  if (over) clock = playing.loop && playing.length > 0 ? std::fmod(clock, playing.length) : playing.length;
  show();
  // At the end the range is open, so that an event at the very length of the clip is still called.
  tell(playing, from, over ? INFINITY : clock);
  // Whoever was called may have played something else, stopped this clip or hidden the object;
  // then its end is not told.
  if (!over || plays != play || !active()) return;
  // Cleared before the signal, so that a handler can play the next clip without it being wiped out
  // afterwards.
  if (!playing.loop) now = nullptr;
  completed(playing.name);
  // The events between the start of the new round and the clock, 0 to 0.2 in the case above.
  if (playing.loop && plays == play) tell(playing, 0, clock);
}

namespace {

void callNearest(SceneObject& object, const std::string& method) {
  // Members that have a type are fields and are passed over, even if their name fits.
  for (SceneObject* above = &object; above; above = above->parent())
    for (const auto& component : above->components())
      if (const Member* found = component->type().find(method); found && !found->type)
        return guarded([&] { Binding{component.get(), found, {}}.call({}); });
  Log::warning("nothing from ", object.name, " upwards has a method ", method);
}

}  // namespace

void Animator::tell(const Clip& clip, float from, float to) const {
  const int play = plays;
  for (const ClipEvent& event : clip.event) {
    // The start belongs to the range and the end does not, so an event that falls exactly on the
    // clock is called once, in the next frame.
    if (event.at < from || event.at >= to) continue;
    callNearest(object(), event.call);
    if (plays != play || !active()) return;
  }
}

// --- Parameters ---

void Animator::set(const std::string& parameter, int value) {
  // A parameter not set before counts as 0, so setting it to 0 plays nothing. The new value is
  // stored before a clip is chosen.
  if (std::exchange(parameters[parameter], value) != value) choose(parameter, value);
}

void Animator::trigger(const std::string& parameter) {
  // Nothing is stored, so parameter() does not show a trigger, and the next one works again.
  choose(parameter, 1);
}

int Animator::parameter(const std::string& name) const {
  const auto found = parameters.find(name);
  return found == parameters.end() ? 0 : found->second;
}

void Animator::choose(const std::string& parameter, int value) {
  if (!clips) return;
  for (const Clip& one : clips->clip)
    if (one.when == str(parameter, " ", value) || (value == 1 && one.when == parameter))
      return play(one.name);
}

// --- What moves ---

namespace {

// The first component that has a member of this name and type.
template <class T>
std::pair<Component*, const Member*> memberOf(const SceneObject& object, std::string_view name) {
  for (const auto& component : object.components())
    if (const Member* found = component->type().find(name); found && found->type == &typeOps<T>())
      return {component.get(), found};
  return {};
}

}  // namespace

template <class T>
T* Animator::Field::get() const {
  Component* live = owner.get();
  return live ? static_cast<T*>(member->field(live)) : nullptr;
}

Animator::Moved Animator::find(const ClipPart& part) const {
  Moved found{&part, part.path.empty() ? &object() : object().find(part.path)};
  if (!found.object) {
    Log::warning(object().name, " has no \"", part.path, "\" to animate");
    return found;
  }
  auto field = [&]<class T>(std::type_identity<T>, const char* name) -> Field {
    const auto [owner, member] = memberOf<T>(*found.object, name);
    return {owner, member};
  };
  // Opacity looks for a colour too, since it falls back to the alpha of one.
  if (!part.color.empty() || !part.opacity.empty()) found.color = field(std::type_identity<Color>(), "color");
  if (!part.opacity.empty()) found.opacity = field(std::type_identity<float>(), "opacity");
  if (!part.sprite.empty()) found.sprite = field(std::type_identity<Sprite>(), "sprite");
  return found;
}

void Animator::show() const {
  const int play = plays;
  for (const auto& [part, ref, color, opacity, sprite] : moved) {
    SceneObject* object = ref.get();
    if (!object) continue;
    // Keys are flat, so the depth stays as it was; the same goes for scale.
    if (!part->at.empty()) object->setPosition({part->at.at(clock), object->position().z});
    if (!part->scale.empty()) object->setScale({part->scale.at(clock), object->scale().z});
    if (!part->turn.empty())
      object->setRotation({object->rotation().x, object->rotation().y, part->turn.at(clock)});
    if (Color* tint = color.get<Color>(); tint && !part->color.empty()) *tint = part->color.at(clock);
    if (!part->opacity.empty()) {
      // Comes after the colour, so opacity keys replace the alpha that colour keys have just
      // written.
      const float value = part->opacity.at(clock);
      if (float* whole = opacity.get<float>())
        *whole = value;
      else if (Color* tint = color.get<Color>())
        tint->a = value;
    }
    // Needs no check for keys, as find() looks for this field only when the part has some.
    if (Sprite* picture = sprite.get<Sprite>()) *picture = part->sprite.at(clock);
    if (!part->active.empty()) object->setActive(part->active.at(clock));
    // play() refills moved, so going on with the loop would use elements that are gone.
    if (plays != play) return;  // what has come to light plays something else
  }
}
