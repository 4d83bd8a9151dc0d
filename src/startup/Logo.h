#pragma once

#include "engine/figure.h"
#include "engine/scene.h"

// The first scene: the makers' logo, while the update scene is being loaded behind it.
class Logo : public Component {
 public:
  static void initTolvan();
  void show(std::function<void()> callback);

  void started() override;
  void hidden() override;
  void frame(float seconds) override;
  static void members(Class&);

 private:
  void showLogo();
  void endLogo();
  void played(std::string animation);

  Bound<Figure> logoImg;
  SceneLoad opera;
  std::function<void()> callback;
  bool cantonext = false;  // the logo has gone
  bool tonext = false;     // the next scene may come
};
