/*
 * Keeps the entries in a linked list, which gives the order, and a hash map from each key to its
 * place in that list, which makes lookups quick. Both must change together: every key in `places`
 * points at a living list node. Insertion appends to the list and then records the place; erasing
 * removes both.
 */
#pragma once

#include <initializer_list>
#include <list>
#include <stdexcept>
#include <unordered_map>
#include <utility>

// A map whose entries are walked in the order in which their keys came first.
// References to entries stay valid until the entry is erased.
template <class K, class V>
class OrderedMap {
  using List = std::list<std::pair<const K, V>>;

 public:
  using key_type = K;
  using mapped_type = V;
  using value_type = typename List::value_type;
  using iterator = typename List::iterator;
  using const_iterator = typename List::const_iterator;

  OrderedMap() = default;
  OrderedMap(std::initializer_list<value_type> entries) {
    for (const auto& entry : entries) insert(entry);
  }
  // The places of the other map point into its own list, so a copy must insert each entry anew to
  // get places of its own.
  OrderedMap(const OrderedMap& other) { *this = other; }
  OrderedMap(OrderedMap&&) = default;
  OrderedMap& operator=(OrderedMap&&) = default;
  OrderedMap& operator=(const OrderedMap& other) {
    // Without this, clear() would empty the very map that is about to be copied.
    if (this == &other) return *this;
    clear();
    for (const auto& entry : other) insert(entry);
    return *this;
  }

  iterator begin() { return entries.begin(); }
  iterator end() { return entries.end(); }
  const_iterator begin() const { return entries.begin(); }
  const_iterator end() const { return entries.end(); }
  size_t size() const { return entries.size(); }
  bool empty() const { return entries.empty(); }
  bool contains(const K& key) const { return places.contains(key); }

  iterator find(const K& key) {
    const auto place = places.find(key);
    return place == places.end() ? end() : place->second;
  }
  const_iterator find(const K& key) const { return const_cast<OrderedMap*>(this)->find(key); }
  // The value, or none; never inserts.
  V* get(const K& key) {
    const auto found = find(key);
    return found == end() ? nullptr : &found->second;
  }
  const V* get(const K& key) const { return const_cast<OrderedMap*>(this)->get(key); }
  V& at(const K& key) {
    if (V* value = get(key)) return *value;
    throw std::out_of_range("the map has no such key");
  }
  const V& at(const K& key) const { return const_cast<OrderedMap*>(this)->at(key); }

  V& operator[](const K& key) {
    if (V* value = get(key)) return *value;
    // A new value starts as V{}, so a count begins at 0 and can be raised at once.
    return insert({key, V{}}).first->second;
  }
  // Keeps what is there; the answer says whether the entry is new.
  std::pair<iterator, bool> insert(value_type entry) {
    // Inserting keys 5, 2, 5 walks as 5, 2: the third call returns the first entry with false, its
    // value unchanged. A key that was erased and comes again goes to the end.
    if (const auto found = find(entry.first); found != end()) return {found, false};
    entries.push_back(std::move(entry));
    const auto last = std::prev(entries.end());
    places.emplace(last->first, last);
    return {last, true};
  }
  size_t erase(const K& key) {
    const auto place = places.find(key);
    if (place == places.end()) return 0;
    entries.erase(place->second);
    // Erased by place, not by key: `key` may refer to the key inside the node that has just been
    // destroyed.
    places.erase(place);
    return 1;
  }
  iterator erase(iterator entry) {
    // The key lives in the list node, so the place goes first. The entry must not be end().
    places.erase(entry->first);
    return entries.erase(entry);
  }
  void clear() {
    places.clear();
    entries.clear();
  }

 private:
  List entries;
  std::unordered_map<K, iterator> places;
};
