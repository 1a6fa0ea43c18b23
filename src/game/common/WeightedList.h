#pragma once
// Items to draw at random, each as likely as its share of the whole weight. Keep their order, that of the design data:
// it decides what a given seed draws.
//
//   WeightedList<int> pool{{{70, SmallChest}, {30, LargeChest}}};
//   int chest = pool.GetRandomItem();
#include <algorithm>
#include <limits>
#include <span>
#include <stdexcept>
#include <vector>

#include "base/Contains.h"
#include "base/Random.h"

template <class T>
struct WeightedItem {
  int weight = 0;  // with 0 no draw of a single item gives it
  T item{};
  bool operator==(const WeightedItem&) const = default;
};

template <class T>
class WeightedList : public std::vector<WeightedItem<T>> {
 public:
  using Entry = WeightedItem<T>;
  using std::vector<Entry>::vector;

  void Add(Entry entry) { this->push_back(std::move(entry)); }
  void Remove(const Entry& entry) {
    auto found = std::ranges::find(*this, entry);
    if (found != this->end()) this->erase(found);
  }
  void Clear() { this->clear(); }

  // An entry of weight 0 when there is nothing to draw.
  Entry GetRandomWeightedItem() const { return Draw(*this); }
  T GetRandomItem() const { return GetRandomWeightedItem().item; }
  // Never the first entry, such as the plain attack of a weapon, unless it is the only one: then it always comes.
  Entry GetRandomWeightedItemExcludeFirst() const {
    return this->size() == 1 ? this->front() : Draw(std::span(*this).subspan(this->empty() ? 0 : 1));
  }
  T GetRandomItemExcludeFirst() const { return GetRandomWeightedItemExcludeFirst().item; }

  // Different entries: all of them, in their order, when `amount` is that large; fewer when no draw reaches the others.
  // A draw that meets a picked entry takes the next one behind it, also one without weight.
  std::vector<T> GetRandomItems(int amount) const {
    std::vector<T> items;
    if (amount >= static_cast<int>(this->size())) {
      for (const Entry& entry : *this) items.push_back(entry.item);
      return items;
    }
    RandomGenerator random(Util::NextSeed());
    std::vector<Entry> picked;
    auto isFree = [&](const Entry& entry) { return !Contains(picked, entry); };
    while (static_cast<int>(items.size()) < amount && At(*this, 0, isFree)) {
      const Entry* drawn = At(*this, random.Range(0, TotalWeight(*this)), isFree);
      if (!drawn) continue;
      picked.push_back(*drawn);
      items.push_back(drawn->item);
    }
    return items;
  }

  // The share of an entry in the draws, 0 to 1.
  float CalcItemProbability(const Entry& entry) const {
    const int total = TotalWeight(*this);
    return total > 0 && Contains(*this, entry) ? static_cast<float>(entry.weight) / static_cast<float>(total) : 0;
  }

 private:
  static int TotalWeight(std::span<const Entry> entries) {
    int64_t total = 0;
    for (const Entry& entry : entries) total += entry.weight;
    if (total > std::numeric_limits<int>::max()) throw std::overflow_error("The weights are too large");
    return static_cast<int>(total);
  }
  // The first allowed entry at or behind this place in the row of weights.
  template <class F>
  static const Entry* At(std::span<const Entry> entries, int place, F&& isAllowed) {
    int sum = 0;
    for (const Entry& entry : entries) {
      sum += entry.weight;
      if (place < sum && isAllowed(entry)) return &entry;
    }
    return nullptr;
  }
  static Entry Draw(std::span<const Entry> entries) {
    RandomGenerator random(Util::NextSeed());
    const Entry* drawn = At(entries, random.Range(0, TotalWeight(entries)), [](const Entry&) { return true; });
    return drawn ? *drawn : Entry();
  }
};
