#pragma once

#include <google/protobuf/text_format.h>

#include <algorithm>
#include <map>
#include <set>
#include <string>

#include "building/BuildingType.h"
#include "building/UBuilding.h"
#include "building/UBuildingManager.h"
#include "engine/image.h"
#include "engine/text.h"
#include "main/MainButtonUi.h"
#include "net/send.h"
#include "tests/support/otherPlayer.h"
#include "ui/WindowManager.h"

// Open windows, as the player sees them, and requests that change what is in them.

// What the player can tell apart: parts, texts and pictures. Clocks go on, and the mayor's hints come by
// chance.
using Seen = std::multiset<std::string>;

inline void describe(const SceneObject& part, Seen& out) {
  if (!part.active()) return;
  const Text* text = part.get<Text>();
  const Image* image = part.get<Image>();
  const std::string said = text ? text->text() : "",
                    shown = image && image->sprite ? image->sprite->name : "";
  const size_t colon = said.find(':');
  const bool clock = part.name == "digit" || part.name == "timeTxt" || said.ends_with("秒") ||
                     (colon != said.npos && colon && std::isdigit(said[colon - 1]));
  out.insert(part.name + " " + shown + (clock || part.name == "taskTxt" ? "" : " " + said));
  for (int i = 0; i < part.childCount(); ++i) describe(part.child(i), out);
}
inline Seen lookAt(int window) {
  Seen seen;
  if (const auto open = MainButtonUi::opened<BaseWindow>(window)) describe(open->object(), seen);
  return seen;
}
inline Seen difference(const Seen& one, const Seen& other) {
  Seen found;
  std::ranges::set_symmetric_difference(one, other, std::inserter(found, found.end()));
  return found;
}

inline Ref<UBuilding> firstOf(int type) {
  return UBuildingManager::buildingforTypeDic.at(type);
}

// The building for which a window opens, if it needs one.
inline Ref<UBuilding> placeOf(int window) {
  static const std::map<int, int> buildings{{WindowType::UnlockWindow, BuildingType::weijiesuodikuai},
                                            {WindowType::BuildingFinish, BuildingType::nainiuchang},
                                            {WindowType::Factory, BuildingType::siliaochang},
                                            {WindowType::HeroWorkingSite, BuildingType::siliaochang},
                                            {WindowType::Breed, BuildingType::nainiuchang},
                                            {WindowType::HeroShop, BuildingType::rencaishichang},
                                            {WindowType::Port, BuildingType::gangkou},
                                            {WindowType::Express, BuildingType::kuaidizhan},
                                            {WindowType::Train, BuildingType::gaotie}};
  const auto of = buildings.find(window);
  return of == buildings.end() ? nullptr : firstOf(of->second);
}

// "PortSendReq buildingId: $2301 portId: 1", where a type of building stands for the first one of it.
inline void ask(std::string request) {
  if (const size_t at = request.find('$'); at != request.npos) {
    const size_t end = request.find_first_not_of("0123456789", at + 1);
    const int type = std::stoi(request.substr(at + 1));
    request.replace(at, std::min(end, request.size()) - at, std::to_string(firstOf(type)->id));
  }
  const std::string name = request.substr(0, request.find(' '));
  const auto message = OtherPlayer::made(name);
  google::protobuf::TextFormat::ParseFromString(request.substr(name.size()), message.get());
  Net::send(*message);
}
