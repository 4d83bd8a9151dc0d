#pragma once

#include <functional>
#include <string>

#include "engine/slider.h"
#include "ui/BaseWindow.h"

class ExtendButton;
class Image;
class Texture;

// The player frames the town, takes a photo of it, and keeps it in the album or shares it.
class ShareManager : public BaseWindow {
 public:
  static Ref<ShareManager> instance;
  inline static std::function<void(Shared<Texture>)> GetTexture;  // gets the photo that was taken

  bool Shareing = false;        // the town moves under the finger, and no other window opens
  bool moveFromSlider = false;  // the slider or its buttons move the camera
  Bound<Slider> cameraSlider;   // how much of the town is seen

  void CloseShare();
  void showShare();
  void returnPhotoNode();

  void changeCamera();
  void addcameraSize();
  void lesscameraSize();

  void OnclickScreenCapture();
  void setTexture(Shared<Texture> texture);
  void save();                       // in the album
  void onClickToShare(int sceneId);  // where to, as the phone numbers it
  std::string saveTemp();            // for the phone to take it from; answers with the file's name
  void waitToShare();

  void created() override;
  void frame(float) override;
  static void members(Class&);

 protected:
  void appears() override;
  bool closes() override;
  void closed() override;

 private:
  void showZoom();
  void wireButtons();

  std::string shareDirectory = "Share";  // begins the names of photos in the album
  Shared<Texture> texture;
  Bound<Image> shareIcon;
  Bound<SceneObject> photoNode, shareNode;
  Bound<SceneObject> PhotoAfter, PhotoOver;  // what is seen while the photo is framed, and what on it
  Bound<ExtendButton> add, dec;              // more of the town, and less
  float maxSize = -1, minSize = -1;          // of the camera
  bool refresh = false;                      // the photo has no file yet
  std::string currentPath;
  int toShareCheckTimes = 0;
};

// On the slider of the share window.
class ShareSlider : public Component {
 public:
  void OnPointerUp(const PointerEvent& event) override;  // it follows a tap, too
  void OnEndDrag(const PointerEvent& event) override;
  static void members(Class&);
};
