#include "social/MarqueeManager.h"

#include <algorithm>
#include <utility>

#include "core/UserData.h"
#include "engine/hotfix.h"
#include "engine/text.h"
#include "engine/tween.h"
#include "engine/utf.h"
#include "game/Notice.pb.h"
#include "main/MainButtonUi.h"
#include "net/MsgManager.h"
#include "net/event.h"

MEMBERS(MarqueeManager, Component, instance, marqueeInfos, current, moving, contentlength, tipslength, times,
        delaytime, initListener, clearListener, updateMarqueeInfos, checkNeedStartShow, showMsg, mask,
        msgNode, tips, onDataRes)

Ref<MarqueeManager> MarqueeManager::instance;

void MarqueeManager::created() {
  instance = this;
  contentlength = mask->size().x;
  msgNode->setActive(false);
}

void MarqueeManager::destroyed() {
  clearListener();
}

// What crosses the screen while another town comes would be missed: that pass begins anew afterwards.
void MarqueeManager::frame(float) {
  const Ref<MainButtonUi> main = MainButtonUi::_instance;
  const bool covers = main && main->covers();
  if (std::exchange(covered, covers) == covers) return;
  if (covers)
    Tween::stop(tips->object());
  else if (moving)
    showMsg(current, false);
  else
    checkNeedStartShow();
}

void MarqueeManager::initListener() {
  HOTFIX();
  Tarn::MsgManager::AddListener(MSG::MarqueeRes, &onDataRes);
}

void MarqueeManager::clearListener() {
  HOTFIX();
  Tarn::MsgManager::RemoveListener(MSG::MarqueeRes, &onDataRes);
}

void MarqueeManager::onDataRes(MSG msg, const Message::MessageEvent& messageEvent) {
  HOTFIX(msg, messageEvent);
  const auto news = messageEvent.as<MarqueeRes>();
  if (instance) instance->updateMarqueeInfos(news->infos());
}

void MarqueeManager::updateMarqueeInfos(const google::protobuf::RepeatedPtrField<MarqueeInfo>& infos) {
  HOTFIX(this, infos);
  for (const MarqueeInfo& info : infos) marqueeInfos.push_back(std::make_shared<MarqueeInfo>(info));
  std::ranges::stable_sort(marqueeInfos, {}, [](const auto& info) { return info->level(); });
  later(delaytime, [this] { checkNeedStartShow(); });
}

// The next one that the player may see. While the town is exchanged all of them wait.
void MarqueeManager::checkNeedStartShow() {
  HOTFIX(this);
  if (moving) return;
  const Ref<MainButtonUi> main = MainButtonUi::_instance;
  while (main && main->updateMapOver && !main->covers() && !marqueeInfos.empty()) {
    const auto next = marqueeInfos.front();
    marqueeInfos.erase(marqueeInfos.begin());
    if (next->level() > Tarn::UserData::level) continue;
    moving = true;
    return showMsg(next, true);
  }
  msgNode->setActive(false);
}

void MarqueeManager::showMsg(Shared<const MarqueeInfo> info, bool start) {
  HOTFIX(this, info, start);
  constexpr float perCharacter = 40, speed = 100;
  SceneObject& text = tips->object();
  msgNode->setActive(true);
  Tween::stop(text);
  current = info;
  tips->setText(info->context());
  if (start) times = info->showtime();
  tipslength = float(Utf::length(info->context())) * perCharacter + 50;
  text.setPosition({contentlength / 2 + 200, text.position().y, text.position().z});
  Tween::moveX(text, -contentlength / 2 - tipslength - 10, (contentlength + tipslength) / speed)
      .ease(Ease::Linear)
      .then(mine([this] {
        if (--times > 0) return showMsg(current, false);
        moving = false;
        checkNeedStartShow();
      }));
}
