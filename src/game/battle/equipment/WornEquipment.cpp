#include "game/battle/equipment/WornEquipment.h"

#include "base/Contains.h"
#include "base/Time.h"
#include "engine/Node.h"
#include "engine/animation/Animator.h"
#include "game/config/AttributeType.h"
#include "game/config/EquipActor.h"
#include "game/player/BagData.h"

REGISTER(Component, BattleEntityNecklaceBase);
REGISTER(Component, BattleEntityRingBase);
REGISTER(Component, BattleEntityPetBase);
REGISTER(Component, PetFollow);

namespace {
// The row of its kind may name another object than the equipment's own.
template <class T, class Table>
void Show(Table& table, const std::string& equipName, int itemId, EntityTargetable& actor,
          std::function<void(T&)> onShown = nullptr) {
  if (equipName.empty()) return;
  const auto* row = table.GetOrDefault(equipName);
  const std::string& asset = row && row->CustomPrefab ? *row->CustomPrefab : equipName;
  ShowEquipment<T>(asset, &actor, itemId, equipName, std::move(onShown));
}

// These log an id without equipment.
std::string NameInBag(int itemId) {
  const BaseEquipData* item = Bag().GetBaseEquipData(itemId);
  std::string name = item ? item->GetItemBaseInfo().EquipName.value_or("") : "";
  if (name.empty()) Log::Error("equipName is null");
  return name;
}
std::string NameInTables(int refItemId, const char* caller) {
  const Config::ItemBaseInfo* row = Tables::TbItemBaseInfo.GetOrDefault(refItemId);
  std::string name = row ? row->EquipName.value_or("") : "";
  if (name.empty()) Log::Error("{} equipName is null, ref:{}", caller, refItemId);
  return name;
}

// A pet belongs to its owner, but walks by itself.
auto FollowTo(Node* petPoint) {
  return [point = Ref<Node>(petPoint)](BattleEntityPetBase& pet) {
    if (pet.actor) pet.GetNode().SetParent(pet.actor->GetNode().Parent());
    if (auto* follow = pet.GetNode().GetInChildren<PetFollow>()) follow->SetPetFollowPoint(point.Get());
  };
}
}  // namespace

void BattleEntityNecklaceBase::CreateNecklace(int itemId, EntityTargetable& actor) {
  Show<BattleEntityNecklaceBase>(Tables::TbNecklaceBaseInfo, NameInBag(itemId), itemId, actor);
}
void BattleEntityNecklaceBase::CreateNecklaceByRefId(int refItemId, EntityTargetable& actor) {
  Show<BattleEntityNecklaceBase>(Tables::TbNecklaceBaseInfo, NameInTables(refItemId, __func__), -1, actor);
}
Task<> BattleEntityNecklaceBase::AddEquipAttribute() {
  co_await BattleEntityEquipBase::AddEquipAttribute();
  const BaseEquipData* item = GetItem();
  if (!item) co_return;
  AddToOwner(AttributeType::hp, static_cast<float>(item->GetMainPropertyValue()));
  AddToOwner(AttributeType::critRate, item->GetMainPropertyValue2());
}

void BattleEntityRingBase::CreateRing(int itemId, EntityTargetable& actor) {
  Show<BattleEntityRingBase>(Tables::TbRingBaseInfo, NameInBag(itemId), itemId, actor);
}
void BattleEntityRingBase::CreateRingByRefId(int refItemId, EntityTargetable& actor) {
  Show<BattleEntityRingBase>(Tables::TbRingBaseInfo, NameInTables(refItemId, __func__), -1, actor);
}
Task<> BattleEntityRingBase::AddEquipAttribute() {
  co_await BattleEntityEquipBase::AddEquipAttribute();
  const BaseEquipData* item = GetItem();
  if (!item) co_return;
  AddToOwner(AttributeType::hp, static_cast<float>(item->GetMainPropertyValue()));
  AddToOwner(AttributeType::critDmgRatio, item->GetMainPropertyValue2());
}

void BattleEntityPetBase::CreatePet(int itemId, EntityTargetable& actor, Node* petPoint) {
  Show<BattleEntityPetBase>(Tables::TbPetBaseInfo, NameInBag(itemId), itemId, actor, FollowTo(petPoint));
}
void BattleEntityPetBase::CreatePetByRefId(int refItemId, EntityTargetable& actor, Node* petPoint) {
  Show<BattleEntityPetBase>(Tables::TbPetBaseInfo, NameInTables(refItemId, __func__), -1, actor, FollowTo(petPoint));
}
std::vector<std::string> BattleEntityPetBase::AffixNames() const {
  std::vector<std::string> names = BattleEntityEquipBase::AffixNames();
  const auto* pet = dynamic_cast<const PetData*>(GetItem());
  if (pet && !pet->MainAffix.empty()) names.push_back(pet->MainAffix);
  return names;
}

// ---- Following

void PetFollow::SetPetFollowPoint(Node* point) {
  petPoint = point;
  velocity = {};
  if (!point) return;
  GetNode().SetWorldPosition(point->WorldPosition());
  GetNode().SetWorldRotation(point->WorldRotation());
}

void PetFollow::FixedUpdate() {
  if (!petPoint) return;
  Vec3 place = GetNode().WorldPosition(), target = petPoint->WorldPosition() + Vec3{0, heightOffset, 0};
  float distance = Distance(place, target);
  bool isMoving = distance > minDistance;
  if (auto* animator = GetNode().GetInChildren<Animator>()) {
    animator->SetBool("IsMoving", isMoving);
    if (isMoving) animator->SetFloat("MoveSpeed", Clamp01((distance - minDistance) / (maxDistance - minDistance)));
  }
  if (!isMoving) return;
  GetNode().SetWorldPosition(SmoothDamp(place, target, velocity, smoothTime, followSpeed, Time.FixedStep));
  Quat towards = Quat::LookRotation((target - place).OnGround());
  GetNode().SetWorldRotation(Slerp(GetNode().WorldRotation(), towards, Clamp01(rotationSpeed * Time.FixedStep)));
}

// ---- Suits

OrderedMap<int, int> SuitSystem::CalculateSuitPieceCounts(const Equipment& equipment) {
  OrderedMap<int, int> counts;
  for (const BaseEquipData* item : equipment)
    if (item->IsSuit()) counts[item->GetSuitId()]++;
  return counts;
}
OrderedMap<int, SuitSystem::SuitStatus> SuitSystem::GetCurrentSuitStatus(const Equipment& equipment) {
  OrderedMap<int, SuitStatus> all;
  for (const auto& [suit, count] : CalculateSuitPieceCounts(equipment))
    all[suit] = {suit, count, BaseEquipData::GetActivatedSuitAffixes(suit, count)};
  return all;
}
std::optional<SuitSystem::SuitStatus> SuitSystem::GetSuitStatusById(const Equipment& equipment, int suitId) {
  const OrderedMap<int, SuitStatus> all = GetCurrentSuitStatus(equipment);
  const SuitStatus* status = all.Find(suitId);
  return status ? std::optional(*status) : std::nullopt;
}
std::vector<std::string> SuitSystem::GetAllActivatedSuitAffixNames(const Equipment& equipment) {
  std::vector<std::string> names;
  for (const auto& [suit, status] : GetCurrentSuitStatus(equipment))
    for (const std::string& name : status.ActivatedAffixNames)
      if (!Contains(names, name)) names.push_back(name);
  return names;
}
