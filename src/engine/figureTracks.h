#pragma once

#include "engine/skeleton.h"

// What a figure plays: on each track one animation and those that wait behind it.
class FigureTracks {
 public:
  using Animation = Skeleton::Animation;

  void play(int track, const Animation& animation, bool loop);
  // Behind the last one there, when its round is over and the delay too.
  void queue(int track, const Animation& animation, bool loop, float delay);
  // Instead of those that wait, some seconds from now.
  void playLater(int track, const Animation& animation, bool loop, float seconds);
  void clear(int track);
  void setSpeed(int track, float speed);  // of what plays there now

  const Animation* playing(int track) const;
  int changes() const { return changed; }  // counts what began or ended

  // Answers the animations that came to an end, or to the end of a round.
  std::vector<const Animation*> step(float seconds);
  void apply(const Skeleton& skeleton, Skeleton::Pose& pose) const;

 private:
  struct Playing {
    const Animation* animation = nullptr;  // none for a pause
    bool loop = false;
    double begin = 0;  // on the clock of the one before
    float speed = 1;
    double time = 0;

    int rounds(double until) const;
    double roundEnd() const;
  };
  using Track = std::vector<Playing>;  // what plays comes first

  Track& at(int track);
  void step(Track& track, double seconds, std::vector<const Animation*>& over);

  std::vector<Track> tracks;
  int changed = 0;
};
