#pragma once
// A map and a set that remember the order in which their keys came. They are for everything whose order a player, a
// file or another run can see: a hash map would show another order after the next change of the standard library.
//
// A value stays where it is until its key is erased, so a reference lives through later insertions.
#include <algorithm>
#include <list>
#include <memory>
#include <string>
#include <string_view>
#include <type_traits>
#include <unordered_map>
#include <vector>

template <class K, class V>
class OrderedMap {
 public:
  using key_type = K;
  using mapped_type = V;
  using Entry = std::pair<const K, V>;
  using Key = std::conditional_t<std::is_same_v<K, std::string>, std::string_view, K>;  // what one asks with

  OrderedMap() = default;
  OrderedMap(std::initializer_list<Entry> from) {
    for (const Entry& entry : from) (*this)[entry.first] = entry.second;
  }
  OrderedMap(const OrderedMap& o) : entries(o.entries) { BuildIndex(); }
  OrderedMap(OrderedMap&& o) noexcept : entries(std::move(o.entries)), index(std::move(o.index)) {}
  OrderedMap& operator=(OrderedMap o) noexcept {
    entries.swap(o.entries);
    index.swap(o.index);
    return *this;
  }
  bool operator==(const OrderedMap& o) const { return entries == o.entries; }

  auto begin() { return entries.begin(); }
  auto end() { return entries.end(); }
  auto begin() const { return entries.begin(); }
  auto end() const { return entries.end(); }
  size_t size() const { return entries.size(); }
  bool empty() const { return entries.empty(); }
  void clear() {
    entries.clear();
    index.reset();
  }

  V* Find(const Key& key) {
    auto found = Locate(key);
    return found == entries.end() ? nullptr : &found->second;
  }
  const V* Find(const Key& key) const { return const_cast<OrderedMap*>(this)->Find(key); }
  bool Contains(const Key& key) const { return Find(key) != nullptr; }
  V Get(const Key& key, V fallback = {}) const {
    const V* found = Find(key);
    return found ? *found : std::move(fallback);
  }
  V& operator[](const Key& key) {  // made at the end when missing
    if (V* found = Find(key)) return *found;
    return Append(K(key));
  }
  bool Erase(const Key& key) {
    auto found = Locate(key);
    if (found == entries.end()) return false;
    if (index) index->erase(found->first);
    entries.erase(found);
    return true;
  }

 private:
  using Place = typename std::list<Entry>::iterator;
  static constexpr size_t IndexFrom = 16;  // entries; below it walking is as fast as hashing, and needs no memory

  Place Locate(const Key& key) {
    if (!index) return std::find_if(entries.begin(), entries.end(), [&](const Entry& e) { return e.first == key; });
    auto found = index->find(key);
    return found == index->end() ? entries.end() : found->second;
  }
  V& Append(K key) {
    entries.emplace_back(std::piecewise_construct, std::forward_as_tuple(std::move(key)), std::tuple<>());
    if (index)
      index->emplace(entries.back().first, std::prev(entries.end()));
    else
      BuildIndex();
    return entries.back().second;
  }
  void BuildIndex() {
    if (entries.size() < IndexFrom) return;
    index = std::make_unique<std::unordered_map<Key, Place>>();
    for (Place i = entries.begin(); i != entries.end(); ++i) index->emplace(i->first, i);
  }

  std::list<Entry> entries;
  std::unique_ptr<std::unordered_map<Key, Place>> index;  // its text keys point into the entries
};

// For tens of values, not thousands: every question walks through all of them.
template <class T>
class OrderedSet {
 public:
  using value_type = T;
  OrderedSet() = default;
  OrderedSet(std::initializer_list<T> from) {
    for (const T& value : from) Add(value);
  }
  bool operator==(const OrderedSet&) const = default;

  auto begin() const { return values.begin(); }
  auto end() const { return values.end(); }
  size_t size() const { return values.size(); }
  bool empty() const { return values.empty(); }
  void clear() { values.clear(); }

  bool Contains(const T& value) const { return std::find(begin(), end(), value) != end(); }
  bool Add(T value) {  // false when it was there already
    if (Contains(value)) return false;
    values.push_back(std::move(value));
    return true;
  }
  bool Erase(const T& value) { return std::erase(values, value) > 0; }

 private:
  std::vector<T> values;  // the only member: RecordTypes.h reads a set through it
};
