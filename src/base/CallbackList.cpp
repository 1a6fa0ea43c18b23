#include "base/CallbackList.h"

void AnyCallbackList::Clear() {
  for (auto* list : {&entries, &joining})
    for (Entry& entry : *list) entry.owner = nullptr;
  if (depth == 0) EraseDead();
}

AnyCallbackList::Entry* AnyCallbackList::Find(Referable* owner, const char* method) {
  for (auto* list : {&joining, &entries})
    for (size_t i = list->size(); i-- > 0;)
      if ((*list)[i].method == method && (*list)[i].owner == owner) return &(*list)[i];
  return nullptr;
}

// While callbacks run, nothing in `entries` may move: the caller can be one of them.
void AnyCallbackList::Join(Entry entry) {
  if (depth > 0) return joining.push_back(std::move(entry));
  if (entries.size() == entries.capacity()) EraseDead();  // a list that is never called must not grow for ever
  entries.push_back(std::move(entry));
}

void AnyCallbackList::CallAll(const void* values) {
  depth++;
  bool hasDead = false;
  for (size_t i = 0; i < entries.size(); i++) {
    if (entries[i].owner)
      Guarded(name, [&] { entries[i].call(values); });
    else
      hasDead = true;
  }
  if (--depth > 0) return;
  if (hasDead) EraseDead();
  for (Entry& entry : joining) entries.push_back(std::move(entry));
  joining.clear();
}

void AnyCallbackList::EraseDead() {
  std::erase_if(entries, [](const Entry& entry) { return !entry.owner; });
}
