/*
 * Turns named animation settings into JSON and back, by way of Value. Saving writes to the data
 * folder while loading reads the content, so a load doesn't return what was saved before it.
 */
#include "ui/PBTweenManager.h"

#include "core/JsonHelper.h"
#include "engine/assets.h"
#include "engine/files.h"
#include "engine/hotfix.h"

using Tarn::PBTweenData;

MEMBERS(PBTweenData::V4, void, key, x, y, z, r, text)
MEMBERS(PBTweenData::TweenData, void, tweenName, v4List)
MEMBERS(PBTweenData::TweenAniData, void, tweenName, tweenAniList)
MEMBERS(PBTweenData, void, tweenDataList)
MEMBERS(Tarn::PBTweenManager, void, pblist, saveTweenData, getTweenData)

void Tarn::PBTweenManager::saveTweenData(const std::vector<PBTweenData::TweenAniData>& data) {
  HOTFIX(data);
  // The list is wrapped in PBTweenData because loading expects that outer object too.
  const Value stored = toValue(PBTweenData{data});
  writeFile(dataFolder() / "pbTweenData", JsonHelper::ToJsonStr(stored.as<nlohmann::ordered_json>()));
}

std::vector<PBTweenData::TweenAniData> Tarn::PBTweenManager::getTweenData() {
  HOTFIX_VALUE();
  const auto stored = Assets::bytes("Assets/Resources_moved/Data/pbTweenData");
  if (!stored) return {};
  // Broken JSON is logged and gives an empty list, just as absent data does.
  try {
    return toValue(JsonHelper::ToJson(*stored)).as<PBTweenData>().tweenDataList;
  } catch (const std::exception& problem) {
    Log::exception(problem);
    return {};
  }
}
