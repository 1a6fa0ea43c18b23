#pragma once
// What an actor wears or wields: weapon, necklace, ring, pet. While attached it gives the actor its affixes, one a
// frame, and the bonuses of its kind; hiding it takes everything back.
//
// The player's equipment is an item of the bag, or a temporary one in fights with given equipment. Weapons of enemies,
// towers, skills and activities are no items.
#include "framework/EntityModule.h"
#include "game/battle/entity/EntityTargetable.h"

enum class AttributeType;
struct BaseEquipData;
struct ItemData;

namespace Config {
struct EquipBaseInfo;
}

// User data of a shown piece of equipment.
struct BattleEntityWeaponInfo : Recyclable {
  std::string equipName;
  Ref<BattleEntityPlaceHolder> holder;  // the build slot of the owner, if any
  int itemId = -1;                      // in the bag; -1: not from there

  static Pooled<BattleEntityWeaponInfo> Create(EntityTargetable* owner, int itemId, std::string_view equipName);
  void Clear() override { holder = nullptr, itemId = -1; }
};

// Settings that a skill gives to its weapon, by name. Bullets ask the weapon for them.
class CustomAttributes {
 public:
  void Set(std::string_view name, float value) { Find(name).value = value; }
  void Set(std::string_view name, Referable* object) { Find(name).object = object; }
  float Get(std::string_view name, float otherwise = 0) const;
  Referable* GetObject(std::string_view name) const;  // null when there is none
  void Clear() { entries.clear(); }

 private:
  struct Entry {
    std::string name;
    float value = 0;
    Ref<Referable> object;
  };
  Entry& Find(std::string_view name);
  std::vector<Entry> entries;
};

class BattleEntityEquipBase : public GameLogicEntity {
 public:
  BattleEntityEquipBase();
  ~BattleEntityEquipBase() override;

  Ref<EntityTargetable> actor;  // its owner
  int equipId = -1;             // in the bag; -1: not from there
  std::string equipName;        // the key of its rows: in TbEquipBaseInfo, if any, and in the table of its kind
  Ref<BattleEntityPlaceHolder> EntityPlaceHolder;
  CustomAttributes customAttributeDict;
  const Config::EquipBaseInfo* equipBaseInfo = nullptr;  // null for most weapons that are no items

  // From the bag, or temporary; null when it is no item at all.
  BaseEquipData* GetItem() const;

  void OnShow(Recyclable* userData) override;
  void OnHide(bool isShutdown) override;
  void OnAttachTo(EntityLogic& parent, Node& at, Referable* userData) override;
  void AddGlobalAffix(int instanceId, const std::string& affixName, const std::vector<float>& values) override;
  void RemoveGlobalAffix(int instanceId, const std::string& affixName) override;

 protected:
  virtual Task<> AddEquipAttribute();
  virtual void RemoveEquipAttribute();
  // Gives the owner an affix, with the values that the item has rolled for it.
  void AddAffix(const std::string& affixName);
  void RemoveAffix(const std::string& affixName);
  virtual std::vector<std::string> AffixNames() const;

  // Adds to an attribute of the owner until RemoveModifiers.
  void AddToOwner(AttributeType type, float value);
  void RemoveModifiers();

 private:
  std::unique_ptr<ItemData> _tempItemData;
  std::vector<Pooled<AttributeModifierInfo>> modifiers;
  std::vector<std::string> givenAffixes;  // the item's own may have changed since
};

void AttachToHand(EntityLogic& equipment, EntityTargetable& owner);
// Shows `assetName` in the owner's hand, if there is an owner. It arrives later; `onShown` comes after the attaching.
template <class T>
void ShowEquipment(const std::string& assetName, EntityTargetable* owner, int itemId, const std::string& equipName,
                   std::function<void(T&)> onShown = nullptr) {
  auto arrive = [owner = Ref<EntityTargetable>(owner), hasOwner = owner != nullptr, onShown](EntityLogic& shown) {
    if (hasOwner && !owner) return GameEntities().HideEntity(&shown);
    if (owner) AttachToHand(shown, *owner);
    if (onShown) onShown(static_cast<T&>(shown));
  };
  GameEntities().ShowEntity<T>(assetName, "Default", std::move(arrive),
                               BattleEntityWeaponInfo::Create(owner, itemId, equipName));
}
