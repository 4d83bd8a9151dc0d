#include "map/layerFile.h"

#include "core/AssetsConf.h"
#include "core/OrlDebug.h"
#include "engine/assets.h"
#include "engine/files.h"
#include "map/nrbf.h"

namespace {

// The one list in each holder.
auto& recordsOf(MapBaseInfo& layer) {
  return layer.mapBases;
}
auto& recordsOf(MapRoadInfo& layer) {
  return layer.mapRoads;
}
auto& recordsOf(MapPavementInfo& layer) {
  return layer.mapPavements;
}
auto& recordsOf(MapBuildingInfo& layer) {
  return layer.mapBuildings;
}

// "MapRoadInfo::MapRoad" is known as "MapRoadInfo+MapRoad".
template <class T>
std::string nameInFile() {
  std::string name(Class::of<T>().name);
  if (const size_t nested = name.find("::"); nested != name.npos) name.replace(nested, 2, "+");
  return name;
}

void expect(const Nrbf::Object& object, const std::string& name) {
  if (!object.shape || object.shape->name != name)
    throw std::runtime_error(
        str("a layer file has ", object.shape ? object.shape->name : "a text", " in place of ", name));
}

Value toValue(const Nrbf::Item& item) {
  if (const auto* truth = std::get_if<bool>(&item)) return {*truth};
  if (const auto* whole = std::get_if<int64_t>(&item)) return {*whole};
  throw std::runtime_error("a record holds something else than numbers");
}

template <class R>
R decodeRecord(const Nrbf::Object& object) {
  R record;
  for (const Member* member : Class::of<R>().fields())
    member->type->set(member->field(&record), toValue(object[member->name]));
  return record;
}

template <class R>
Nrbf::Object encodeRecord(const R& record, const std::shared_ptr<const Nrbf::Shape>& shape) {
  Nrbf::Object object{shape, {}};
  for (const Member* member : Class::of<R>().fields()) {
    const Value value = member->type->get(member->field(const_cast<R*>(&record)));
    if (const bool* truth = std::get_if<bool>(&value.held)) {
      object.items.emplace_back(*truth);
    } else {
      object.items.emplace_back(value.whole());
    }
  }
  return object;
}

template <class R>
std::shared_ptr<const Nrbf::Shape> shapeOf() {
  auto shape = std::make_shared<Nrbf::Shape>(Nrbf::Shape{nameInFile<R>(), {}});
  for (const Member* member : Class::of<R>().fields()) shape->members.emplace_back(member->name);
  return shape;
}

std::string listName(const std::string& record) {
  return "System.Collections.Generic.List`1[[" + record + "]]";
}

}  // namespace

template <class L>
L decodeLayer(std::string_view bytes) {
  const Nrbf::Graph graph = Nrbf::read(bytes);
  L layer;
  auto& records = recordsOf(layer);
  using R = typename std::remove_reference_t<decltype(records)>::value_type;

  const Nrbf::Object& root = graph.at(Nrbf::Reference{graph.root});
  expect(root, nameInFile<L>());
  const Nrbf::Item& held = root[Class::of<L>().fields()[0]->name];
  if (std::holds_alternative<std::monostate>(held)) return layer;
  const Nrbf::Object& list = graph.at(held);
  const Nrbf::Object& items = graph.at(list["_items"]);
  const int64_t size = std::get<int64_t>(list["_size"]);
  if (size < 0 || size_t(size) > items.items.size())
    throw std::runtime_error("a list is longer than what it holds");

  for (int64_t i = 0; i < size; ++i) {
    const Nrbf::Object& record = graph.at(items.items[size_t(i)]);
    expect(record, nameInFile<R>());
    records.push_back(decodeRecord<R>(record));
  }
  return layer;
}

template <class L>
std::string encodeLayer(const L& layer) {
  const auto& records = recordsOf(const_cast<L&>(layer));
  using R = typename std::remove_cvref_t<decltype(records)>::value_type;
  enum : int32_t { rootId = 1, listId, itemsId, firstRecord };

  Nrbf::Graph graph{rootId, {}};
  graph.objects[rootId] = {shapeOf<L>(), {Nrbf::Reference{listId}}};
  graph.objects[listId] = {
      std::make_shared<Nrbf::Shape>(Nrbf::Shape{listName(nameInFile<R>()), {"_items", "_size", "_version"}}),
      {Nrbf::Reference{itemsId}, int64_t(records.size()), int64_t(records.size())}};
  Nrbf::Object& items = graph.objects[itemsId];
  items.shape = std::make_shared<Nrbf::Shape>(Nrbf::Shape{nameInFile<R>() + "[]", {}});
  const auto shape = shapeOf<R>();
  for (int32_t id = firstRecord; const R& record : records) {
    items.items.push_back(Nrbf::Reference{id});
    graph.objects[id++] = encodeRecord(record, shape);
  }
  return Nrbf::write(graph);
}

template <class L>
std::shared_ptr<const L> loadLayer(const std::string& file) {
  const std::string address = AssetsConf::dataPath + file;
  const auto bytes = Assets::bytes(address);
  if (!bytes) return OrlDebug::LogError("Save file not found in  " + address), nullptr;
  try {
    return std::make_shared<const L>(decodeLayer<L>(*bytes));
  } catch (const std::exception& problem) {
    return OrlDebug::LogException(problem), nullptr;
  }
}

template <class L>
void saveLayer(const std::string& file, const L& layer) {
  writeFile(dataFolder() / file, encodeLayer(layer), 0644);
}

#define LAYER(L)                                                           \
  template L decodeLayer<L>(std::string_view bytes);                       \
  template std::string encodeLayer(const L& layer);                        \
  template std::shared_ptr<const L> loadLayer<L>(const std::string& file); \
  template void saveLayer(const std::string& file, const L& layer);
LAYER(MapBaseInfo)
LAYER(MapRoadInfo)
LAYER(MapPavementInfo)
LAYER(MapBuildingInfo)
