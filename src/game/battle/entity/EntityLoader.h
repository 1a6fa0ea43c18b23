#pragma once
// Shows entities, and hides them when it is released. Nearly everything in a battle is shown through the loader of
// GameEntityLoader:
//
//   int id = GameEntities().ShowEntity<TestAttacker>(name, EntityGroup::Default, onShown, info);
#include <functional>

#include "framework/EntityModule.h"
#include "game/common/Singleton.h"

namespace EntityExtension {
int GenerateSerialId();  // 1 for the first show of a run

// Without a loader: the entity hides itself, or stays until the battle or the island is left.
template <class T>
void ShowEntity(std::string_view entityAssetName, std::string_view entityGroupName,
                Pooled<Recyclable> userData = nullptr) {
  EntityModule::ShowEntity<T>({GenerateSerialId(), entityAssetName, entityGroupName, nullptr, std::move(userData)});
}
}  // namespace EntityExtension

class EntityLoader : public Recyclable {
 public:
  using Shown = std::function<void(EntityLogic&)>;

  static Pooled<EntityLoader> Create();

  // Returns the serial id at once; the entity comes later, or never. Hiding the id or releasing the loader cancels it.
  template <class T>
  int ShowEntity(std::string_view entityName, std::string_view entityGroupName, Shown onShowSuccess = nullptr,
                 Pooled<Recyclable> userData = nullptr) {
    int id = Expect(std::move(onShowSuccess));
    EntityModule::ShowEntity<T>({id, entityName, entityGroupName, this, std::move(userData)});
    return id;
  }
  EntityLogic* GetEntity(int serialId) const;
  bool HasEntity(int serialId) const { return GetEntity(serialId); }
  bool IsComing(int serialId) const;                 // requested, neither shown nor failed
  std::vector<EntityLogic*> GetAllEntities() const;  // in the order of their ids

  // Attached entities are hidden too if this loader has shown them, else detached.
  void HideEntity(int serialId);
  void HideEntity(EntityLogic* entity);  // null and hidden ones are ignored
  void HideAllEntity();                  // also those attached to entities of other loaders

  void Clear() override { HideAllEntity(); }

 private:
  struct Entry {
    int id;
    Shown onShowSuccess;
    Ref<EntityLogic> entity;
    bool isShown = false;
  };
  int Expect(Shown onShowSuccess);
  void EraseDead();
  Entry* Find(int id);
  void OnShowEntitySuccess(EntityLogic& entity);
  void OnShowEntityFail(int id);

  std::vector<Entry> entries;  // by id
};

// Actors, weapons, bullets, equipment, buffs, contracts and build slots.
class GameEntityLoader : public Singleton<GameEntityLoader> {
 public:
  void Init() override { loader = EntityLoader::Create(); }
  void Release() override;
  EntityLoader& Loader() { return *loader; }

 private:
  Pooled<EntityLoader> loader;
};

inline EntityLoader& GameEntities() { return GameEntityLoader::Instance().Loader(); }

// For numerous entities of one kind (loot, effects, skills, overlays): a group of their own, and its loader.
//
//   GroupLoader<EntityGroup::Loot>::Entities().ShowEntity<EntityLootCoin>(...);
template <const char* Group>
class GroupLoader : public Singleton<GroupLoader<Group>> {
 public:
  static EntityLoader& Entities() { return *GroupLoader::Instance().loader; }
  void Init() override {
    EntityModule::AddGroup(Group, {});
    loader = EntityLoader::Create();
  }

 private:
  Pooled<EntityLoader> loader;
};
