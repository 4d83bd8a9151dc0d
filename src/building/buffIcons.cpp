#include "building/buffIcons.h"

#include <algorithm>
#include <set>

#include "building/BuffTip.h"
#include "core/AssetsManager.h"
#include "engine/button.h"
#include "engine/image.h"
#include "main/UserInfo.h"

BuffManager::Buffs showBuffs(SceneObject& row, const BuffManager::Buffs& list,
                             const std::function<bool(const BuffJsonData&)>& counts) {
  const auto places = row.children();
  BuffManager::Buffs shown;
  std::set<std::string> kinds;
  for (const auto& buff : list) {
    const auto kind = BuffJsonData::getItemData(buff->id);
    if (shown.size() == places.size()) break;
    if (!kind || !counts(*kind) || !kinds.insert(std::string(kind->icon)).second) continue;
    if (Image* icon = places[shown.size()]->get<Image>())
      icon->sprite = AssetsManager::LoadBuffIcon(buff->id, "UI/Privilege/");
    shown.push_back(buff);
  }
  for (size_t i = 0; i < places.size(); ++i) places[i]->setActive(i < shown.size());
  if (Image* pill = row.get<Image>()) pill->setEnabled(!shown.empty());
  return shown;
}

void offerBuffs(SceneObject& row, const BuffManager::Buffs& list, int buildingType) {
  const auto shown = showBuffs(row, list, [=](const BuffJsonData& buff) {
    return buff.BuildingList().empty() || std::ranges::count(buff.BuildingList(), buildingType);
  });
  for (size_t i = 0; i < shown.size(); ++i) {
    Button& button = *row.child(int(i)).get<Button>();
    button.click.clear();
    button.click.add([buff = shown[i]] {
      const Ref<SceneObject> tip = UserInfo::instance ? UserInfo::instance->buffTip : nullptr;
      if (tip) tip->get<BuffTip>()->showSingleBuff(buff);
    });
  }
}
