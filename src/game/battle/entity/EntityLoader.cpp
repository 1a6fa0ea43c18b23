#include "game/battle/entity/EntityLoader.h"

#include <algorithm>

int EntityExtension::GenerateSerialId() {
  static int s_SerialId = 0;
  return ++s_SerialId;
}

Pooled<EntityLoader> EntityLoader::Create() {
  auto loader = RecyclePool::Take<EntityLoader>();
  ShowEntitySuccess.Add<&EntityLoader::OnShowEntitySuccess>(loader.get());
  ShowEntityFail.Add<&EntityLoader::OnShowEntityFail>(loader.get());
  return loader;
}

// Hiding an entity keeps its entry, and some entities hide themselves without the loader.
void EntityLoader::EraseDead() {
  std::erase_if(entries, [](const Entry& entry) { return entry.isShown && !entry.entity; });
}

int EntityLoader::Expect(Shown onShowSuccess) {
  if (entries.size() == entries.capacity()) EraseDead();
  const int id = EntityExtension::GenerateSerialId();
  entries.push_back({id, std::move(onShowSuccess), nullptr});
  return id;
}

EntityLoader::Entry* EntityLoader::Find(int id) {
  auto found = std::ranges::lower_bound(entries, id, {}, &Entry::id);
  return found != entries.end() && found->id == id ? &*found : nullptr;
}

// The callback may hide the entity, or show others.
void EntityLoader::OnShowEntitySuccess(EntityLogic& entity) {
  Entry* entry = Find(entity.Id());
  if (!entry) return;
  entry->isShown = true;
  if (!entity.Available()) return;  // it has hidden itself in its own show
  entry->entity = &entity;
  if (Shown onShowSuccess = std::exchange(entry->onShowSuccess, nullptr)) onShowSuccess(entity);
}

void EntityLoader::OnShowEntityFail(int id) {
  std::erase_if(entries, [&](const Entry& entry) { return entry.id == id; });
}

EntityLogic* EntityLoader::GetEntity(int serialId) const {
  Entry* entry = const_cast<EntityLoader*>(this)->Find(serialId);
  return entry ? entry->entity.Get() : nullptr;
}

bool EntityLoader::IsComing(int serialId) const {
  Entry* entry = const_cast<EntityLoader*>(this)->Find(serialId);
  return entry && !entry->isShown;
}

std::vector<EntityLogic*> EntityLoader::GetAllEntities() const {
  std::vector<EntityLogic*> all;
  for (const Entry& entry : entries)
    if (entry.entity) all.push_back(entry.entity.Get());
  return all;
}

void EntityLoader::HideEntity(EntityLogic* entity) {
  if (!entity || !entity->Available()) return;
  if (Entry* entry = Find(entity->Id())) entry->entity = entity;  // it may hide itself in its own show
  HideEntity(entity->Id());
}

void EntityLoader::HideEntity(int serialId) {
  Entry* entry = Find(serialId);
  if (!entry) return;
  EntityLogic* entity = entry->entity.Get();
  if (!entry->isShown) EntityModule::CancelShow(serialId);
  *entry = {.id = serialId, .isShown = true};
  if (!entity) return;
  const auto children = entity->ChildEntities();
  for (EntityLogic* child : children) {
    if (child->ParentEntity() != entity) continue;  // hidden with an earlier one
    if (Find(child->Id()))
      HideEntity(child->Id());
    else
      EntityModule::DetachEntity(*child);
  }
  EntityModule::HideEntity(*entity);
}

void EntityLoader::HideAllEntity() {
  std::vector<int> children;
  for (EntityLogic* entity : GetAllEntities()) {
    EntityLogic* parent = entity->ParentEntity();
    if (!parent) continue;
    if (Find(parent->Id()))
      children.push_back(entity->Id());
    else
      EntityModule::DetachEntity(*entity);
  }
  for (int child : children) HideEntity(child);
  while (EraseDead(), !entries.empty()) HideEntity(entries.front().id);
}

void GameEntityLoader::Release() {
  loader->HideAllEntity();  // hidden entities may hide others, through this loader
  loader = nullptr;
  Singleton::Release();
}
