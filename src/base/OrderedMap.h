#pragma once
// A map and a set that keep the order in which their keys were added. They are for everything whose order a player, a
// file or another run can see: a hash map would show another order after the next change of the standard library.
//
// A value of the map stays where it is until its key is erased, so a reference lives through later insertions. The set
// moves its values.
#include <algorithm>
#include <cstddef>
#include <functional>
#include <initializer_list>
#include <iterator>
#include <string>
#include <string_view>
#include <type_traits>
#include <utility>
#include <vector>

// What maps of all types share: the chain of their entries, and an index by hash once there are many.
class OrderedChain {
 protected:
  struct Link {
    Link *previous, *next, *sameBucket;
    size_t hash;
  };
  OrderedChain() = default;
  OrderedChain(OrderedChain&& o) noexcept { Swap(o); }
  void Swap(OrderedChain& o) noexcept;
  void Forget();  // drops the links without freeing them
  void Append(Link& link);
  void Remove(Link& link);
  bool IsIndexed() const { return !buckets.empty(); }
  // Head of the chain that holds all links with this hash, linked by `sameBucket`.
  Link*& BucketOf(size_t hash);

  Link *first = nullptr, *last = nullptr;
  size_t count = 0;

 private:
  void BuildIndex();
  std::vector<Link*> buckets;  // a power of two; none while a linear search is as fast
};

template <class K, class V>
class OrderedMap : private OrderedChain {
 public:
  using key_type = K;
  using mapped_type = V;
  using Entry = std::pair<const K, V>;
  using Key = std::conditional_t<std::is_same_v<K, std::string>, std::string_view, K>;  // for lookups

 private:
  struct Node : Link {
    explicit Node(const Entry& entry) : entry(entry) {}
    explicit Node(K&& key) : entry(std::piecewise_construct, std::forward_as_tuple(std::move(key)), std::tuple<>()) {}
    Entry entry;
  };
  template <class E>
  class Place {
   public:
    using value_type = Entry;
    using difference_type = std::ptrdiff_t;
    Place() = default;
    explicit Place(Link* link) : link(link) {}
    operator Place<const E>() const { return Place<const E>(link); }
    E& operator*() const { return static_cast<Node*>(link)->entry; }
    E* operator->() const { return &**this; }
    Place& operator++() { return link = link->next, *this; }
    Place operator++(int) { return Place(std::exchange(link, link->next)); }
    bool operator==(const Place&) const = default;

   private:
    Link* link = nullptr;
  };

 public:
  OrderedMap() = default;
  OrderedMap(std::initializer_list<Entry> from) {
    for (const Entry& entry : from) (*this)[entry.first] = entry.second;
  }
  OrderedMap(const OrderedMap& o) : OrderedChain() {
    for (const Entry& entry : o) Add(new Node(entry));
  }
  OrderedMap(OrderedMap&& o) noexcept = default;
  OrderedMap& operator=(OrderedMap o) noexcept {
    Swap(o);
    return *this;
  }
  ~OrderedMap() { clear(); }
  bool operator==(const OrderedMap& o) const { return std::equal(begin(), end(), o.begin(), o.end()); }

  auto begin() { return Place<Entry>(first); }
  auto end() { return Place<Entry>(); }
  auto begin() const { return Place<const Entry>(first); }
  auto end() const { return Place<const Entry>(); }
  size_t size() const { return count; }
  bool empty() const { return count == 0; }
  void clear() {
    Link* link = first;
    Forget();
    while (link) delete static_cast<Node*>(std::exchange(link, link->next));
  }

  V* Find(const Key& key) {
    Link* found = Locate(key);
    return found ? &static_cast<Node*>(found)->entry.second : nullptr;
  }
  const V* Find(const Key& key) const { return const_cast<OrderedMap*>(this)->Find(key); }
  bool Contains(const Key& key) const { return const_cast<OrderedMap*>(this)->Locate(key); }
  V Get(const Key& key, V fallback = {}) const {
    const V* found = Find(key);
    return found ? *found : std::move(fallback);
  }
  V& operator[](const Key& key) {  // made at the end when missing
    if (V* found = Find(key)) return *found;
    return Add(new Node(K(key)));
  }
  bool Erase(const Key& key) {
    Link* found = Locate(key);
    if (!found) return false;
    Remove(*found);
    delete static_cast<Node*>(found);
    return true;
  }

 private:
  V& Add(Node* node) {
    node->hash = std::hash<Key>{}(node->entry.first);
    Append(*node);
    return node->entry.second;
  }
  Link* Locate(const Key& key) {
    const bool isIndexed = IsIndexed();
    Link* link = isIndexed ? BucketOf(std::hash<Key>{}(key)) : first;
    while (link && !(static_cast<Node*>(link)->entry.first == key)) link = isIndexed ? link->sameBucket : link->next;
    return link;
  }
};

// For tens of values, not thousands: every lookup searches all of them.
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
