/*
 * Passes the login window's widgets and its two sprites by name to MEMBERS, with Component as the
 * base.
 */
#include "startup/LoginWidgets.h"

#include "engine/button.h"
#include "engine/figure.h"
#include "engine/image.h"
#include "engine/inputField.h"
#include "engine/scrollView.h"
#include "engine/text.h"
#include "engine/toggle.h"

// The names match the fields in the header one for one, so a field that is added, renamed or
// removed there has to be changed here too.
MEMBERS(LoginWidgets, Component, loginBox, registerBox, resetPwdBox, NameCheckWnd, exBtnList, toNextTip,
        versionName, downloadprogress, logo, nameTxt, nameConfirmBtn, idText, psText, pwdVisible,
        recordToggle, loginToggle, registerIdText, registerPwdText, registerPhoneNumText, registerVCodeText,
        registerVSendBtn, registerPwdVisible, registerVSendTip, resetPwdText, resetPhoneNumText,
        resetVCodeText, resetVSendBtn, resetPwdVisible, resetVSendTip, agreementNode, agreementOk,
        agreementNo, updateNotice, agreementContent, agreementTip, agreementScrollRect, agreementConfirm,
        agreementCancel, ncNameText, ncCodeText, NameCheckCloseBtn, ncAgreementWnd, ncAgreementToggle,
        visibleSp, invisibleSp)
