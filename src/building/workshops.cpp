/*
 * Sorts building types by the code in their table row, then takes out single types by name.
 */
#include "building/workshops.h"

#include "building/BuildingType.h"
#include "core/ids.h"
#include "core/tables/building.h"

using Type = BuildingType;
using Code = Tarn::Ids::BUILDING_CODE;

namespace {

int codeOf(int type) {
  // A type without a row counts as code 0.
  const auto row = BuildingBaseData::getItemData(type);
  return row ? row->F_code_type : 0;
}

}  // namespace

bool isWorkshop(int type) {
  return codeOf(type) == Code::FACTORY || codeOf(type) == Code::BREEDING;
}

bool isFactory(int type) {
  // Shut out here whatever their code; isWorkshop() makes no such exception.
  return codeOf(type) == Code::FACTORY && type != Type::shuichang && type != Type::shougongfang;
}

bool isFarm(int type) {
  const bool hasNoWindow = type == Type::gengdi || type == Type::yutang || type == Type::fengmichang;
  return codeOf(type) == Code::BREEDING && !hasNoWindow;
}
