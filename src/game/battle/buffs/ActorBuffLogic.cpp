// The buffs and debuffs on one actor. Every hit that it survives may add one of the attacker's elements.
#include <algorithm>

#include "base/Random.h"
#include "game/battle/buffs/BuffBase.h"
#include "game/battle/contracts/Contracts.h"
#include "game/common/EnumMap.h"
#include "game/common/GameConstant.h"
#include "game/config/AttributeType.h"

namespace {
class ActorBuffLogic : public IActorBuffs {
 public:
  static Pooled<IActorBuffs> Create(EntityTargetable& actor) {
    auto logic = RecyclePool::Take<ActorBuffLogic>();
    logic->_actor = &actor;
    return logic;
  }

  void CheckDebuff(DamageInfo& hit) override;
  bool CheckDebuff(float rate, float resistance, ElementType element, EntityTargetable* attacker) override;
  void AddBuff(const std::string& name, EntityTargetable* attacker, const std::any& data) override;
  void RemoveBuff(const std::string& name) override {
    std::erase_if(buffs, [&](const Entry& e) { return e.name == name; });
  }
  bool HaveBuff(const std::string& name) const override {
    return std::ranges::any_of(buffs, [&](const Entry& e) { return e.buff && e.name == name; });
  }
  void RemoveAllBuff() override;
  void Clear() override {
    _actor = nullptr;
    buffs.clear();
  }

 private:
  struct Entry {
    std::string name;
    int id;              // of its entity
    Ref<BuffBase> buff;  // null while it is loading
  };
  Entry* Find(const std::string& name) {
    auto found = std::ranges::find(buffs, name, &Entry::name);
    return found == buffs.end() ? nullptr : &*found;
  }
  float RateOf(const DamageInfo& hit, ElementType element) const;
  float ResistanceTo(ElementType element) const;
  void Arrived(BuffBase& buff);

  Ref<EntityTargetable> _actor;
  std::vector<Entry> buffs;
  std::vector<ElementType> elements;  // reused buffer of CheckDebuff
};

const bool isSet = CreateBuffLogic.Set(&ActorBuffLogic::Create);

// One at most, and chance decides which is tried first.
void ActorBuffLogic::CheckDebuff(DamageInfo& hit) {
  EntityTargetable* attacker = hit.Attacker.Get();
  if (!attacker || !attacker->stateInfo || !attacker->stateInfo->holderInfo || !_actor || !_actor->stateInfo) return;
  elements.clear();
  for (const auto& [element, count] : attacker->stateInfo->holderInfo->elementDict) elements.push_back(element);
  Util::Random.Shuffle(elements);
  for (ElementType element : elements)
    if (CheckDebuff(RateOf(hit, element), ResistanceTo(element), element, attacker)) return;
}

bool ActorBuffLogic::CheckDebuff(float rate, float resistance, ElementType element, EntityTargetable* attacker) {
  if (!Util::Random.RandomRoll((1 - resistance) * rate)) return false;
  AddBuff(std::string(EnumName(element)), attacker, {});
  return true;
}

// The chance of the attack's row, raised by the attacker's attributes. A hit without a row, such as burning, has only
// the latter.
float ActorBuffLogic::RateOf(const DamageInfo& hit, ElementType element) const {
  const AttributeType rateType = Util::EnumMap::GetElementRateAttributeTypeByElementType(element);
  if (rateType == AttributeType::None) return 0;
  const EntityAttributeHolder& attacker = *hit.Attacker->stateInfo->AttributeHolder;
  const auto row = std::ranges::find(hit.leaves, element, &Config::ElementBean::ElementType);
  float rate = (1 + attacker.GetAttValueF(AttributeType::elementRate)) *
               attacker.GetAttValueWith(rateType, row == hit.leaves.end() ? 0 : row->Ratio);
  if (element == ElementType::Thunder && IsContractActive(ContractType::Electric)) {
    const auto* electric = ActiveContract<ContractElectric>(ContractType::Electric);
    rate *= electric ? electric->paralysisRatePercent : 1.3f;
  }
  return rate;
}
float ActorBuffLogic::ResistanceTo(ElementType element) const {
  return (1 + _actor->GetAttribute(AttributeType::elementResistance)) *
         _actor->GetAttribute(Util::EnumMap::GetElementResistanceTypeByElementType(element));
}

// A buff that is still loading is not added twice.
void ActorBuffLogic::AddBuff(const std::string& name, EntityTargetable* attacker, const std::any& data) {
  if (!_actor || !_actor->Available()) return;
  Entry* entry = Find(name);
  if (entry && entry->buff) return entry->buff->ApplyBuff(attacker, data);
  if (entry && GameEntities().IsComing(entry->id)) return;
  auto info = EntityBuffInfo::Create(attacker, _actor.Get(), name);
  info->data = data;
  const int id = GameEntities().ShowEntity<BuffBase>(
      "Buff_" + name, GameConstant::EntityGroup::Default,
      [logic = Ref<ActorBuffLogic>(this)](EntityLogic& shown) {
        if (logic) return logic->Arrived(static_cast<BuffBase&>(shown));
        GameEntities().HideEntity(&shown);  // the actor is gone, maybe killed by the buff's first hit
      },
      std::move(info));
  if (entry)
    entry->id = id;
  else
    buffs.push_back({name, id, nullptr});
}

void ActorBuffLogic::Arrived(BuffBase& buff) {
  if (Entry* entry = Find(buff.buffName)) entry->buff = &buff;
  EntityModule::AttachEntity(buff, *_actor);
  buff.GetNode().SetPosition({});
}

void ActorBuffLogic::RemoveAllBuff() {
  for (const Entry& entry : std::exchange(buffs, {})) GameEntities().HideEntity(entry.id);
}
}  // namespace
