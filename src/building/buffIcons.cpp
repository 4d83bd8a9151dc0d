#include "building/buffIcons.h"

#include <set>

#include "core/AssetsManager.h"
#include "engine/image.h"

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
  return shown;
}
