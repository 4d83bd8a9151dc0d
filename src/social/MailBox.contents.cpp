// What the mail box shows of the chosen letter: its text, what is attached, or a code to exchange.
#include "social/MailBox.h"

#include <nlohmann/json.hpp>

#include "core/parse.h"
#include "core/tip.h"
#include "engine/camera.h"
#include "engine/device.h"
#include "engine/hotfix.h"
#include "engine/image.h"
#include "engine/text.h"
#include "game/Mail.pb.h"
#include "net/messageValue.h"
#include "social/MailCell.h"
#include "social/longDate.h"
#include "startup/QRCode.h"
#include "startup/ScreenCapture.h"
#include "toast/ToastManager.h"
#include "ui/fillCells.h"

using nlohmann::json;
using State = MailCell::MAIL_STATE;

namespace {

// A value's text, whether it is given as one or as a number.
std::string textOf(const json& object, const char* key) {
  const auto value = object.find(key);
  // A missing key and a null both read as empty text.
  if (value == object.end() || value->is_null()) return "";
  // dump() would leave the quotes around a string, so strings are taken out directly; the number
  // 42 becomes "42".
  return value->is_string() ? value->get<std::string>() : value->dump();
}

std::string period(const json& annex) {
  const auto start = decimalNumber(textOf(annex, "startTime")), end = decimalNumber(textOf(annex, "endTime"));
  // One missing or unreadable end is enough to call the event a lasting one.
  if (!start || !end) return "长期活动";
  return "活动时间 " + longDate(int64_t(*start)) + "—" + longDate(int64_t(*end));
}

}  // namespace

void MailBox::showMail(Shared<const MailInfo> info) {
  HOTFIX(this, info);
  constexpr int withCode = 1;
  msgNode->setActive(bool(info));
  // Without a letter the two nodes are still switched, so the last letter does not remain in view.
  msgNoneNode->setActive(!info);
  if (!info) return;
  title->setText(info->title());
  mailMsgContent->setText(info->text());
  fromText->setText("");
  // The dates come from the chosen cell and not from info, and stay blank if no cell is chosen.
  expireTime->setText(current ? current->getExpireTimeText() : "");
  date->setText(current ? current->getReceiveDate() : "");
  const bool code = info->annextype() == withCode;
  exchangeNode->setActive(code);
  // A code takes precedence: a letter with both a code and rewards shows only the code. With
  // neither, both nodes are hidden.
  bonusNode->setActive(!code && info->rewards_size());
  if (code)
    showExchange(info->annexinfo());
  else
    showBonus(*info);
}

void MailBox::showBonus(const MailInfo& info) {
  const int state = info.state().state();
  fillCells(*mailBonusContent, info.rewards(), [state](SceneObject& slot, const Item& reward) {
    // Whole thousands only, cut and not rounded: 999 stays "999", 1000 is "1k" and 1999 is still
    // "1k".
    showItem(slot, reward.itemid(), reward.num() < 1000 ? str(reward.num()) : str(reward.num() / 1000, "k"));
    // This and the button below compare states by size, so they depend on the order of the values
    // in MAIL_STATE.
    slot.findDeep("cover")->setActive(state > State::read);
  });
  btnMailBonusGet->setActive(state < State::read_and_get);
}

// --- Codes ---

void MailBox::showExchange(const std::string& annex) {
  // The false keeps parse() from throwing; broken text gives a discarded value, which is no
  // object. An empty object then takes its place, so the lookups find nothing: the texts are blank
  // and the period reads as a lasting event.
  json told = json::parse(annex, nullptr, false);
  if (!told.is_object()) told = json::object();
  const std::string phone = textOf(told, "phone");
  exchangeCode = textOf(told, "exchangeCode");
  qrPhoneText->setText(phone.empty() ? "" : "联系电话：" + phone);
  qrTimeText->setText(period(told));
  qrTitleText->setText(textOf(told, "activityName"));
  exchangeCodeText->setText(exchangeCode);
  qrExchangCodeText->setText("识别编码\n" + exchangeCode);
  // Each letter starts with the QR picture closed, so the one drawn for the letter before does not
  // show.
  onClickShowQRCode(false);
}

void MailBox::onClickCopyExchangeCode() {
  HOTFIX(this);
  Device::copyText(exchangeCode);
  ToastManager::tip(Tip::copied, false);
}

void MailBox::onClickShowQRCode(bool flag) {
  HOTFIX(this, flag);
  // The picture is drawn only when it is opened; an empty code gives an empty sprite.
  if (flag) qrCordeImage->sprite = exchangeCode.empty() ? Sprite() : QRCode::DrawQRCode(exchangeCode);
  qrNode->setActive(flag);
  qrCordeImage->object().setActive(flag);
  // Brings back the state outside a photo, with the button visible and the written code hidden.
  qrBtnCapture->setActive(true);
  qrExchangCodeText->object().setActive(false);
}

// The photo holds the code in writing, too, in the place of the button.
void MailBox::onClickScreenCapture() {
  HOTFIX(this);
  // One switch sets both in opposite ways, so button and written code never show together through
  // it.
  const auto photographed = [this](bool now) {
    qrBtnCapture->setActive(!now);
    qrExchangCodeText->object().setActive(now);
  };
  const Vec2 screen = Screen::size();
  // The area is the whole screen; the first callback makes the swap for the photo and the second
  // undoes it.
  ScreenCapture::instance().Capture({0, 0, screen.x, screen.y}, qrTitleText->text() + "_" + exchangeCode,
                                    mine([=] { photographed(true); }), mine([=] { photographed(false); }));
}
