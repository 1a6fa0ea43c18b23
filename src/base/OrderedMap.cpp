#include "base/OrderedMap.h"

namespace {
constexpr size_t IndexFrom = 16;  // entries; below it a linear search is as fast, and needs no memory
}  // namespace

void OrderedChain::Swap(OrderedChain& o) noexcept {
  std::swap(first, o.first);
  std::swap(last, o.last);
  std::swap(count, o.count);
  buckets.swap(o.buckets);
}

void OrderedChain::Forget() {
  first = last = nullptr;
  count = 0;
  buckets.clear();
}

// Whole numbers are their own hash: multiplying spreads keys that lie a thousand apart.
OrderedChain::Link*& OrderedChain::BucketOf(size_t hash) {
  return buckets[(hash * 0x9E3779B97F4A7C15) >> 32 & (buckets.size() - 1)];
}

void OrderedChain::Append(Link& link) {
  link.previous = last;
  link.next = link.sameBucket = nullptr;
  (last ? last->next : first) = &link;
  last = &link;
  count++;
  if (count >= IndexFrom && count > buckets.size()) return BuildIndex();
  if (!IsIndexed()) return;
  Link*& bucket = BucketOf(link.hash);
  link.sameBucket = std::exchange(bucket, &link);
}

void OrderedChain::Remove(Link& link) {
  (link.previous ? link.previous->next : first) = link.next;
  (link.next ? link.next->previous : last) = link.previous;
  count--;
  if (!IsIndexed()) return;
  Link** place = &BucketOf(link.hash);
  while (*place != &link) place = &(*place)->sameBucket;
  *place = link.sameBucket;
}

void OrderedChain::BuildIndex() {
  buckets.assign(std::max(2 * IndexFrom, 2 * buckets.size()), nullptr);
  for (Link* link = first; link; link = link->next) link->sameBucket = std::exchange(BucketOf(link->hash), link);
}
