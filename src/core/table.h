#pragma once

#include <algorithm>
#include <memory>
#include <string>
#include <utility>
#include <vector>

#include "core/orderedMap.h"
#include "engine/class.h"
#include "engine/hotfix.h"

// What a lookup gives: a row of a table, or none.
template <class T>
class Row : public Shared<T> {
 public:
  using Shared<T>::Shared;
  Row() = default;
  Row(std::shared_ptr<T> row) : Shared<T>(std::move(row)) {}
};

// What the rows of all tables have in common. The loader fills the columns and then calls init(). A script
// that changes a row later calls it again: what is worked out of the columns is worked out anew.
class BaseFormData : public std::enable_shared_from_this<BaseFormData> {
 public:
  // A text column. One that a row lacks reads as empty, but is not the empty text.
  class Text : public std::string {
   public:
    Text() = default;
    Text(std::string text) : std::string(std::move(text)), given_(true) {}
    Text(const char* text) : std::string(text), given_(true) {}

    bool absent() const { return !given_; }
    // For steps that cannot do without: throws when the row lacks the column.
    const std::string& given() const {
      if (absent()) throw std::invalid_argument("a text that is needed is missing");
      return *this;
    }

   private:
    bool given_ = false;
  };

  virtual ~BaseFormData() = default;
  // Files the row into the lookup tables of its class.
  virtual void init() {}

  static void members(Class&);

 protected:
  // The names in "walk;idle": always three, absent where the text has fewer.
  static std::vector<Text> threeNames(const Text& names);
};

// A table: its rows by their key, in the order in which they came, for as long as the program runs.
template <class T, class Key = int, class Filed = Row<T>>
class TableRow : public BaseFormData {
 public:
  inline static OrderedMap<Key, Filed> dataDic;

 protected:
  using Self = T;
  Row<T> self() { return std::static_pointer_cast<T>(shared_from_this()); }
  // Files the row under the key; false when it stands there already.
  bool file(const Key& key) { return std::exchange(dataDic[key], self()) != self(); }
};

// COLUMNS(int id, Text F_name, double price) declares the columns of a row class, named as in the table.
// This one list serves reading, scripts and tests: columns([](const char* name, auto field) { ... }) walks
// it.
#define COLUMNS(...)                    \
  FOR_EACH(COLUMN_FIELD, __VA_ARGS__)   \
  template <class Visit>                \
  static void columns(Visit&& visit) {  \
    FOR_EACH(COLUMN_VISIT, __VA_ARGS__) \
  }
#define COLUMN_FIELD(column) column{};
#define COLUMN_VISIT(column) visit(COLUMN_TEXT(COLUMN_NAME_##column), &Self::COLUMN_NAME_##column);
#define COLUMN_TEXT(name) COLUMN_TEXT_(name)
#define COLUMN_TEXT_(name) #name
#define COLUMN_NAME_int  // takes the type away: "int id" becomes "id"
#define COLUMN_NAME_double
#define COLUMN_NAME_Text

// Lists what scripts may reach of a row class besides its columns.
#define ROW_MEMBERS(Type, ...)                                                        \
  [[maybe_unused]] static const bool MEMBERS_FILED(__COUNTER__) = Class::add<Type>(); \
  void Type::members(Class& c) {                                                      \
    using Self [[maybe_unused]] = Type;                                               \
    c.base = &baseClass<BaseFormData>();                                              \
    c.name = #Type;                                                                   \
    columns([&c](const char* name, auto field) { c.member(name, field); });           \
    FOR_EACH(MEMBERS_ONE, dataDic, init __VA_OPT__(, ) __VA_ARGS__)                   \
  }

// getItemData(): the row that is filed under the key.
#define LOOKED_UP_BY(Type, Key)          \
  Row<Type> Type::getItemData(Key key) { \
    HOTFIX_VALUE(key);                   \
    return lookUp(dataDic, key);         \
  }

// All that the simple tables need: rows that are filed by one number and looked up by it.
#define FILED_BY(Type, key)      \
  ROW_MEMBERS(Type, getItemData) \
  LOOKED_UP_BY(Type, int)        \
  void Type::init() {            \
    HOTFIX(this);                \
    dataDic[key] = self();       \
  }

// What a map holds under the key; none, 0 or no text when there is nothing. Never inserts.
template <class K, class V>
V lookUp(const OrderedMap<K, V>& map, const K& key) {
  const V* value = map.get(key);
  return value ? *value : V{};
}

// For lists that name each thing once.
template <class T>
void addOnce(std::vector<T>& list, const T& value) {
  if (std::find(list.begin(), list.end(), value) == list.end()) list.push_back(value);
}

// The key of rows that several numbers name: tableKey(12, 3) is "12_3".
inline std::string tableKey(int first, int second) {
  return std::to_string(first) + "_" + std::to_string(second);
}

// --- Rows and text columns in scripts ---

template <>
struct Convert<BaseFormData::Text> {
  static Value to(const BaseFormData::Text& text) {
    return text.absent() ? Value{} : Value{std::string(text)};
  }
  static BaseFormData::Text from(const Value& value) {
    return value.none() ? BaseFormData::Text() : BaseFormData::Text(value.text());
  }
};

template <class T>
struct Convert<Row<T>> {
  struct Held : ObjectLook {  // keeps the row while a script has it
    Row<T> row;
    explicit Held(Row<T> row) : ObjectLook(Class::of<T>(), row.get()), row(std::move(row)) {}
  };
  static Value to(const Row<T>& row) {
    if (!row) return {};
    if constexpr (Record<T>)
      return {std::make_shared<Held>(row)};
    else
      return toValue(*row);
  }
  static Row<T> from(const Value& value) {
    if constexpr (Record<T>) {
      T* row = value.as<T*>();
      return row ? std::static_pointer_cast<T>(row->shared_from_this()) : nullptr;
    } else {
      if (value.none()) return nullptr;
      return std::make_shared<T>(value.as<std::remove_const_t<T>>());
    }
  }
};
