/*
 * Holds the widgets of the login window as protected fields, so that a derived class works with
 * them directly while other code can't reach them. The class has no behaviour beyond the members()
 * registration.
 */
#pragma once

#include "engine/object.h"
#include "engine/sprite.h"

// Declarations are enough for the Bound fields here; a source file that uses a widget includes its
// engine header.
class Button;
class Figure;
class Image;
class InputField;
class ScrollView;
class Text;
class Toggle;

// What the login window's template brings.
class LoginWidgets : public Component {
 public:
  static void members(Class&);

 protected:
  Bound<SceneObject> loginBox, registerBox, resetPwdBox, NameCheckWnd;
  Bound<SceneObject> exBtnList, toNextTip;
  Bound<Text> versionName, downloadprogress;
  Bound<Figure> logo;
  Bound<InputField> nameTxt;
  Bound<Button> nameConfirmBtn;

  Bound<InputField> idText, psText;
  Bound<Image> pwdVisible;
  Bound<Toggle> recordToggle, loginToggle;

  Bound<InputField> registerIdText, registerPwdText, registerPhoneNumText, registerVCodeText;
  Bound<Image> registerVSendBtn, registerPwdVisible;
  Bound<Text> registerVSendTip;

  Bound<InputField> resetPwdText, resetPhoneNumText, resetVCodeText;
  Bound<Image> resetVSendBtn, resetPwdVisible;
  Bound<Text> resetVSendTip;

  Bound<SceneObject> agreementNode, agreementOk, agreementNo, updateNotice;
  Bound<Text> agreementContent, agreementTip;
  Bound<ScrollView> agreementScrollRect;
  Bound<Button> agreementConfirm, agreementCancel;

  // The real-name check reads these two fields and rewrites the second while the player types.
  Bound<InputField> ncNameText, ncCodeText;
  Bound<SceneObject> NameCheckCloseBtn, ncAgreementWnd;
  Bound<Toggle> ncAgreementToggle;

  Sprite visibleSp, invisibleSp;
};
