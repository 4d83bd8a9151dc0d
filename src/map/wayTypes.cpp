/*
 * Looks up the kind of a way by its row number, matches an atlas's sprites to way types by name,
 * and reads lists of surface numbers.
 */
#include "map/wayTypes.h"

#include "core/parse.h"
#include "core/tables/map.h"
#include "engine/assets.h"

int wayKind(int type) {
  const auto row = SceneWayJsonData::getItemData(type);
  return row ? row->road_type : noWay;
}

void eachWaySprite(const std::string& atlas,
                   const std::function<void(int, const std::string&, const Sprite&)>& visit) {
  const auto loaded = Assets::load<Atlas>(atlas);
  if (!loaded) return;
  for (const auto& [name, sprite] : loaded->sprites)
    for (const auto& [type, row] : SceneWayJsonData::dataDic)
      if (name.find(row->F_icon) != name.npos) {
        visit(type, name, sprite);
        // A sprite is visited once at most, for the first matching row in the table's order, even
        // if several icons occur in its name.
        break;
      }
}

std::vector<int> surfacesIn(std::string_view text) {
  std::vector<int> surfaces;
  for (const std::string& piece : split(text, ',')) {
    const auto surface = wholeNumber(piece);
    if (!surface) break;
    surfaces.push_back(*surface);
  }
  return surfaces;
}
