#include "game/battle/equipment/BattleEntityEquipBase.h"

#include <algorithm>
#include <charconv>

#include "engine/Node.h"
#include "game/player/BagData.h"

// ---- User data

Pooled<BattleEntityWeaponInfo> BattleEntityWeaponInfo::Create(EntityTargetable* owner, int itemId,
                                                              std::string_view equipName) {
  auto info = RecyclePool::Take<BattleEntityWeaponInfo>();
  if (owner) info->holder = owner->entityPlaceHolder;
  info->itemId = itemId;
  info->equipName = equipName;
  return info;
}

void AttachToHand(EntityLogic& equipment, EntityTargetable& owner) {
  Node* hand = owner.weaponPoint ? owner.weaponPoint.Get() : &owner.GetNode();
  EntityModule::AttachEntity(equipment, owner, hand);
  equipment.GetNode().SetLocal({}, {});
  equipment.GetNode().SetScale({1, 1, 1});
}

CustomAttributes::Entry& CustomAttributes::Find(std::string_view name) {
  auto found = std::ranges::find(entries, name, &Entry::name);
  return found != entries.end() ? *found : entries.emplace_back(Entry{std::string(name), 0, nullptr});
}
float CustomAttributes::Get(std::string_view name, float otherwise) const {
  auto found = std::ranges::find(entries, name, &Entry::name);
  return found != entries.end() ? found->value : otherwise;
}
Referable* CustomAttributes::GetObject(std::string_view name) const {
  auto found = std::ranges::find(entries, name, &Entry::name);
  return found != entries.end() ? found->object.Get() : nullptr;
}

// ---- Equipment

BattleEntityEquipBase::BattleEntityEquipBase() = default;
BattleEntityEquipBase::~BattleEntityEquipBase() = default;

BaseEquipData* BattleEntityEquipBase::GetItem() const {
  if (equipId != -1) return Bag().GetBaseEquipData(equipId);
  return static_cast<BaseEquipData*>(_tempItemData.get());
}

// Equipment is named after its item in the tables.
static std::unique_ptr<ItemData> MakeItem(const std::string& equipName) {
  int refItemId = 0;
  std::from_chars(equipName.data(), equipName.data() + equipName.size(), refItemId);
  return ItemData::CreateItemData(-1, refItemId, ItemSource::Tutorial);
}

void BattleEntityEquipBase::OnShow(Recyclable* userData) {
  GameLogicEntity::OnShow(userData);
  const auto& info = dynamic_cast<BattleEntityWeaponInfo&>(*userData);
  equipId = info.itemId;
  equipName = info.equipName;
  EntityPlaceHolder = info.holder;
  equipBaseInfo = Tables::TbEquipBaseInfo.GetOrDefault(equipName);
  if (equipId == -1 && equipBaseInfo) _tempItemData = MakeItem(equipName);
}

void BattleEntityEquipBase::OnAttachTo(EntityLogic& parent, Node& at, Referable* userData) {
  GameLogicEntity::OnAttachTo(parent, at, userData);
  actor = dynamic_cast<EntityTargetable*>(&parent);
  if (!actor) return;  // the island's MainMapPlayer only shows it
  actor->AttachedEquip.push_back(this);
  AddEquipAttribute();
}

void BattleEntityEquipBase::OnHide(bool isShutdown) {
  GameLogicEntity::OnHide(isShutdown);
  if (actor) {
    Guarded(AssetName(), [&] { RemoveEquipAttribute(); });
    std::erase(actor->AttachedEquip, this);
  }
  _tempItemData = nullptr;
  equipBaseInfo = nullptr;
  actor = nullptr;
  EntityPlaceHolder = nullptr;
  equipId = -1;
  customAttributeDict.Clear();
}

// ---- What it gives its owner

std::vector<std::string> BattleEntityEquipBase::AffixNames() const {
  if (const BaseEquipData* item = GetItem()) return item->GetEquipAffix();
  return equipBaseInfo ? equipBaseInfo->FixedAffix : std::vector<std::string>();
}

void BattleEntityEquipBase::AddAffix(const std::string& affixName) {
  if (!actor || !actor->stateInfo) return;
  std::optional<std::vector<float>> values;
  if (const BaseEquipData* item = GetItem()) values = item->GetCustomValues(affixName);
  actor->stateInfo->AddAffix(AddAffixInfo::Create(affixName, AffixFrom::Weapon, std::to_string(equipId), values));
  givenAffixes.push_back(affixName);
}
void BattleEntityEquipBase::RemoveAffix(const std::string& affixName) {
  if (actor && actor->stateInfo)
    actor->stateInfo->RemoveAffix(AddAffixInfo::Create(affixName, AffixFrom::Weapon, std::to_string(equipId)));
}

// One a frame, so that a fully armed hero does not stall the game.
Task<> BattleEntityEquipBase::AddEquipAttribute() {
  for (const std::string& name : AffixNames()) {
    AddAffix(name);
    co_await NextFrame();
  }
}
void BattleEntityEquipBase::RemoveEquipAttribute() {
  for (const std::string& name : std::exchange(givenAffixes, {})) RemoveAffix(name);
  RemoveModifiers();
}

void BattleEntityEquipBase::AddToOwner(AttributeType type, float value) {
  if (!actor || !actor->stateInfo) return;
  std::string source = AssetName() + std::to_string(Id());
  modifiers.push_back(AttributeModifierInfo::Create(type, AlgorithmType::plus, value, source));
  actor->stateInfo->AttributeHolder->AddByModifier(*modifiers.back());
}
void BattleEntityEquipBase::RemoveModifiers() {
  if (actor && actor->stateInfo)
    for (const auto& modifier : modifiers) actor->stateInfo->AttributeHolder->RemoveByModifier(*modifier);
  modifiers.clear();
}

// ---- Affixes of global skills reach equipment too, and act on its owner

void BattleEntityEquipBase::AddGlobalAffix(int instanceId, const std::string& affixName,
                                           const std::vector<float>& values) {
  if (actor && actor->stateInfo)
    actor->stateInfo->AddAffix(AddAffixInfo::Create(affixName, AffixFrom::Global, std::to_string(instanceId), values));
}
void BattleEntityEquipBase::RemoveGlobalAffix(int instanceId, const std::string& affixName) {
  if (actor && actor->stateInfo)
    actor->stateInfo->RemoveAffix(AddAffixInfo::Create(affixName, AffixFrom::Global, std::to_string(instanceId)));
}
