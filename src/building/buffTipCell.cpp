#include "building/buffTipCell.h"

#include "building/BuffTip.h"
#include "core/AssetsManager.h"
#include "core/timeText.h"
#include "engine/hotfix.h"
#include "engine/image.h"
#include "engine/text.h"
#include "net/NetManager.h"

MEMBERS(buffTipCell, Component, buffDes, buffIcon, Time, Init, UpDateTime)

void buffTipCell::Init(Shared<BuffManager::Buff> buff) {
  HOTFIX(this, buff);
  this->buff = buff;
  buffDes->setText(buff->des);
  buffIcon->sprite = AssetsManager::LoadBuffIcon(buff->id, "UI/Privilege/");
}

void buffTipCell::frame(float) {
  UpDateTime();
}

void buffTipCell::UpDateTime() {
  HOTFIX(this);
  const int64_t left = buff ? buff->endTime - Net::Connection::now() : 0;
  if (left >= 0) return Time->setText(left ? largestPart(left) : "");
  std::erase(BuffTip::showingBuffList, buff);
  BuffManager::end(buff);
  object().inParents<BuffTip>()->UpDateContent();
}
