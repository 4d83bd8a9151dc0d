#pragma once

#include "engine/figureTracks.h"
#include "engine/visual.h"

// A figure with bones, in the world or in a window. It plays animations on tracks: a higher track moves what
// it names, over the lower ones. Names that the figure lacks change nothing.
class Figure : public WorldVisual {
 public:
  std::shared_ptr<const Skeleton> data;
  std::string animation;  // what it plays from the start, on track 0
  bool loop = true;
  std::string skin;
  float speed = 1;
  float mix = 0.15f;  // seconds in which it goes from one animation's stance to the next one's
  Color color;
  Tint tint = Tint::Plain;
  bool flipX = false, flipY = false;
  // Tells the name of an animation that has come to its end, or to the end of a round.
  Signal<std::string> completed;

  void play(const std::string& name, bool loop = false, int track = 0);
  // Behind what plays and waits there, when its round is over and the delay too.
  void queue(const std::string& name, bool loop = false, float delay = 0, int track = 0);
  // After some seconds, wherever the current animation is then.
  void playLater(float seconds, const std::string& name, bool loop = false, int track = 0);
  void clear(int track = 0);
  void setTrackSpeed(float speed, int track = 0);  // of what plays there now

  std::string playing(int track = 0);  // empty when nothing does
  bool has(const std::string& name) const;
  float length(const std::string& name) const;  // in seconds; 0 for an unknown one
  std::vector<std::string> names() const;

  void frame(float seconds) override;
  void draw(Painter& painter) override;
  Rect bounds() const override;
  void copied(const Component& from) override;

  static void members(Class&);

 private:
  void settle();
  const Skeleton::Animation* find(const std::string& name);
  const Skeleton::Skin& wear();
  const Skeleton::Pose& pose();
  void mixIn(std::vector<Skeleton::Stance>& bones);
  Affine toObject() const;

  std::shared_ptr<const Skeleton> known;  // to which the tracks belong
  std::string begun;                      // of `animation`
  FigureTracks tracks;

  std::vector<Skeleton::Stance> last, before;  // as drawn last, and when the animation changed
  int mixedChange = 0;
  float mixLeft = 0;  // seconds
};
