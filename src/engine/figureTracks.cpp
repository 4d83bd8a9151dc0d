/*
 * Keeps a queue for each track: the first entry plays, and each one behind it waits for a moment
 * on the clock of the entry before it. step() moves the clocks, drops an entry when the next one
 * is due and collects the rounds that were completed; apply() then poses the skeleton with the
 * first entry of each track, from the lowest track up. `changed` rises whenever another entry
 * comes to the front or a track is cleared, by which a figure knows when to mix.
 */
#include "engine/figureTracks.h"

#include <stdexcept>

// Rounds completed by that time: with a length of 2, time 5 gives 2 in a loop and 1 otherwise.
// Without a length there is a single round, over as soon as any time has passed.
int FigureTracks::Playing::rounds(double until) const {
  if (!animation) return 0;
  if (animation->length <= 0) return until > 0;
  // The small addition counts a round whose summed time falls just short of its end.
  const int full = int(until / animation->length + 1e-6);
  return loop ? full : std::min(full, 1);
}

// With a length of 2, a loop at time 3 ends its round at 4; without a loop it is 2, or the present
// time once that is past.
double FigureTracks::Playing::roundEnd() const {
  if (!animation) return time;
  const double length = animation->length;
  return loop ? (rounds(time) + 1) * length : std::max(time, length);
}

FigureTracks::Track& FigureTracks::at(int track) {
  if (track < 0 || track > 100) throw std::out_of_range("a figure has tracks from 0 to 100");
  // Growing may move the tracks, so references taken before don't hold.
  if (size_t(track) >= tracks.size()) tracks.resize(track + 1);
  return tracks[track];
}

void FigureTracks::play(int track, const Animation& animation, bool loop) {
  at(track).assign(1, {&animation, loop});
  ++changed;
}

void FigureTracks::queue(int track, const Animation& animation, bool loop, float delay) {
  Track& waiting = at(track);
  if (waiting.empty()) return playLater(track, animation, loop, delay);
  const Playing& last = waiting.back();
  if (loop && last.loop && last.animation == &animation) return;  // it goes on anyway
  // The delay is in seconds but the clock runs at `speed`: a round ending at 4, with delay 0.5 and
  // speed 2, gives 5.
  waiting.push_back({&animation, loop, last.roundEnd() + delay * last.speed});
}

void FigureTracks::playLater(int track, const Animation& animation, bool loop, float seconds) {
  if (seconds <= 0) return play(track, animation, loop);
  Track& now = at(track);
  // Drops those that wait; on an empty track it makes a pause, whose clock runs without an
  // animation.
  now.resize(1);
  now.push_back({&animation, loop, now[0].time + seconds * now[0].speed});
}

void FigureTracks::clear(int track) {
  at(track).clear();
  ++changed;
}

void FigureTracks::setSpeed(int track, float speed) {
  if (Track& now = at(track); !now.empty()) now[0].speed = std::max(speed, 0.0f);
}

const FigureTracks::Animation* FigureTracks::playing(int track) const {
  const bool any = track >= 0 && size_t(track) < tracks.size() && !tracks[track].empty();
  return any ? tracks[track][0].animation : nullptr;
}

std::vector<const FigureTracks::Animation*> FigureTracks::step(float seconds) {
  std::vector<const Animation*> over;
  for (Track& track : tracks) step(track, seconds, over);
  return over;
}

void FigureTracks::step(Track& track, double seconds, std::vector<const Animation*>& over) {
  while (!track.empty()) {
    Playing& now = track[0];
    double until = now.time + seconds * now.speed;
    const bool ends = track.size() > 1 && until >= track[1].begin;
    // A negative delay can put the beginning before the present time; the clock must not run back.
    if (ends) until = std::max(track[1].begin, now.time);
    over.insert(over.end(), size_t(now.rounds(until) - now.rounds(now.time)), now.animation);
    if (!ends) return void(now.time = until);
    if (now.speed > 0) seconds -= (until - now.time) / now.speed;
    track.erase(track.begin());
    ++changed;
  }
}

void FigureTracks::apply(const Skeleton& skeleton, Skeleton::Pose& pose) const {
  for (const Track& track : tracks) {
    if (track.empty() || !track[0].animation) continue;
    const Playing& now = track[0];
    const double length = now.animation->length;
    // At time 5 a loop of length 2 shows 1, and a single run stays at 2. The test of the length
    // avoids fmod by zero.
    const double time = now.loop && length > 0 ? std::fmod(now.time, length) : std::min(now.time, length);
    skeleton.apply(*now.animation, float(time), pose);
  }
}
