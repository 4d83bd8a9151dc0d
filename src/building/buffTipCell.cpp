#include "building/buffTipCell.h"

#include "building/BuffTip.h"
#include "core/AssetsManager.h"
#include "engine/hotfix.h"
#include "engine/image.h"
#include "engine/text.h"
#include "net/NetManager.h"

MEMBERS(buffTipCell, Component, buffDes, buffIcon, Time, Init, UpDateTime)

namespace {

// Its largest part alone: "2小时".
std::string roughly(int64_t seconds) {
  constexpr struct {
    int64_t length;
    const char* name;
  } units[] = {{86400, "天"}, {3600, "小时"}, {60, "分钟"}, {1, "秒"}};
  for (const auto& [length, name] : units)
    if (seconds >= length) return str(seconds / length, name);
  return "";
}

}  // namespace

void buffTipCell::Init(std::shared_ptr<BuffManager::Buff> buff) {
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
  if (left >= 0) return Time->setText(roughly(left));
  std::erase(BuffTip::showingBuffList, buff);
  std::erase(BuffManager::buffList, buff);
  object().inParents<BuffTip>()->UpDateContent();
}
