// Loot on the field after a kill: gold, experience, equipment, resources. It is thrown from where it was dropped, and
// flies to the hero when touched, when the wave is over, or by itself with `instantCollect`. Its arrival grants it.
#include "base/Random.h"
#include "engine/Node.h"
#include "engine/audio/Audio.h"
#include "engine/navigation/Walkers.h"
#include "framework/Localization.h"
#include "game/battle/entity/EntityTargetable.h"
#include "game/battle/stage/BattleRunData.h"
#include "game/common/GameConstant.h"
#include "game/common/GameEvents.h"
#include "game/common/Text.h"
#include "game/config/Item.h"
#include "game/config/ResType.h"

namespace {
struct EntityLootInfo : Recyclable {
  Vec3 pos;
  float value = 0;
  const Config::ItemBaseInfo* item = nullptr;  // of equipment and resources
  bool instantCollect = false;
  void Clear() override { item = nullptr; }
};

EntityLoader& Loader() { return GroupLoader<GameConstant::EntityGroup::Loot>::Entities(); }

class EntityLootBase : public EntityLogic {
 public:
  float dropOutRadius = 3;   // metres
  float throwOutHeight = 4;  // metres
  float collectTime = 0.5f;  // seconds of its flight to the hero
  float touchRadius = 0.9f;  // metres; no collider: hundreds may lie about, and only the hero takes them
  RECORD(EntityLootBase, dropOutRadius, throwOutHeight, collectTime, touchRadius)

  static void Create(std::string_view entityName, Vec3 position, float value, const Config::ItemBaseInfo* item,
                     bool instantCollect) {
    auto info = RecyclePool::Take<EntityLootInfo>();
    info->pos = position;
    info->value = value;
    info->item = item;
    info->instantCollect = instantCollect;
    Loader().ShowEntity<EntityLootBase>(entityName, GameConstant::EntityGroup::Loot, nullptr, std::move(info));
  }

  void CollectByWaveEnd() {
    if (!isCollecting && age >= ThrowTime + PauseTime) Collect();
  }
  void CollectEnd() {
    Loader().HideEntity(this);
    Grant();
  }

  void OnShow(Recyclable* userData) override {
    EntityLogic::OnShow(userData);
    const auto& info = dynamic_cast<EntityLootInfo&>(*userData);
    lootValue = info.value;
    item = info.item;
    isInstantCollect = info.instantCollect;
    const Vec3 beside = info.pos + Util::EngineRandom.OnUnitCircle(1);
    from = SceneNavigation::Ground().Nearest(beside, 10).value_or(beside);
    way = Util::EngineRandom.OnUnitCircle(dropOutRadius);
    age = 0;
    isCollecting = false;
    GetNode().SetWorldPosition(from);
    GetNode().SetScale({});
  }

  void OnUpdate(float elapsed, float realElapsed) override {
    if (isCollecting) return Fly(realElapsed);
    if (age < ThrowTime) return Throw(elapsed);
    if (age < ThrowTime + PauseTime) age += elapsed;
    if (IsTouched() || (isInstantCollect && age >= ThrowTime + PauseTime)) Collect();
  }

 protected:
  virtual void Grant() {}
  float lootValue = 0;
  const Config::ItemBaseInfo* item = nullptr;

 private:
  static constexpr float ThrowTime = 1, PauseTime = 0.5f;  // seconds of game time; after ThrowTime a touch collects it

  void Throw(float elapsed) {
    age = std::min(age + elapsed, ThrowTime);
    const float part = age / ThrowTime, size = std::min(2 * part, 1.f);
    GetNode().SetWorldPosition(from + way * part + Vec3{0, 4 * throwOutHeight * part * (1 - part), 0});
    GetNode().SetScale({size, size, size});
  }

  bool IsTouched() const {
    const EntityTargetable* hero = BattleHero();
    if (!hero || hero->IsDead) return false;
    const float reach = touchRadius + hero->ActorRadius;
    return (hero->FootPos() - GetNode().WorldPosition()).OnGround().SquaredLength() < reach * reach;
  }

  void Collect() {
    isCollecting = BattleStatus() != BattleStatusType::None;
    leftFlight = collectTime;
  }

  // On real time: it arrives also while the player chooses a card.
  void Fly(float realElapsed) {
    const EntityTargetable* hero = BattleHero();
    if (!hero) return;
    const Vec3 at = GetNode().WorldPosition(), toHero = hero->FootPos() + Vec3{0, 0.5f, 0} - at;
    if (leftFlight <= realElapsed || toHero.SquaredLength() < 1) return CollectEnd();
    GetNode().SetWorldPosition(at + toHero * (realElapsed / leftFlight));
    leftFlight -= realElapsed;
  }

  Vec3 from, way;
  float age = 0;         // seconds of game time since it was dropped, as long as that matters
  float leftFlight = 0;  // seconds of real time
  bool isInstantCollect = false, isCollecting = false;
};

// ---- Gold and experience

class EntityLootCoin : public EntityLootBase {
  void Grant() override {
    Audio::Play("sfx_player_gold");
    Run().AddGold(static_cast<int>(lootValue));
  }
};
REGISTER(Component, EntityLootCoin);

// A dead hero gains no experience.
bool GrantExp(float exp) {
  const EntityTargetable* hero = BattleHero();
  if (!hero || hero->IsDead) return false;
  Audio::Play("sfx_player_experience");
  Run().AddHeroExp(exp);
  return true;
}

class EntityLootExp : public EntityLootBase {
  void OnShow(Recyclable* userData) override {
    EntityLootBase::OnShow(userData);
    NormalExpBallGeneratedEvent.Send(GetNode().WorldPosition());
  }
  void Grant() override { GrantExp(lootValue); }
};
REGISTER(Component, EntityLootExp);

class EntityLootSecondaryExp : public EntityLootBase {
  void Grant() override {
    if (GrantExp(lootValue)) GetSecondaryExpEvent.Send();
  }
};
REGISTER(Component, EntityLootSecondaryExp);

// ---- Items

class EntityLootItem : public EntityLootBase {
 public:
  Ref<Node> tireList;  // its children are shown one at a time, the first for the tier Common
  RECORD_OF(EntityLootItem, EntityLootBase, tireList)

  void OnShow(Recyclable* userData) override {
    EntityLootBase::OnShow(userData);
    isFound = false;
    if (!tireList) return;
    const auto& marks = tireList->Children();
    for (size_t i = 0; i < marks.size(); i++)
      marks[i]->SetActive(static_cast<int>(i) + 1 == static_cast<int>(item->Tire));
  }
  // Counts it once, wherever it is; it still flies to the hero.
  void Find() {
    if (!std::exchange(isFound, true)) AddToFinds();
  }
  void AddIfLying(std::vector<int>& equipment, OrderedMap<int, int>& resources) const {
    if (!isFound) AddTo(equipment, resources);
  }

 protected:
  virtual void AddToFinds() {}
  virtual void AddTo(std::vector<int>&, OrderedMap<int, int>&) const {}
  void Write(const Ref<WorldText>& label, const std::string& count) const {
    if (!label) return;
    label->text = Localization::GetString(item->ItemBaseType_Ref->ItemShowName) + count;
    label->color = Util::Tire::GetTireColor(std::min(item->Tire, ::Tire::Myth));  // the last one that has a colour
  }

 private:
  void Grant() override {
    Find();
    Audio::PlayAt("sfx_player_equipment", GetNode().WorldPosition());
  }
  bool isFound = false;
};

class EntityLootEquip : public EntityLootItem {
 public:
  Ref<WorldText> equipName;
  RECORD_OF(EntityLootEquip, EntityLootItem, equipName)

  void OnShow(Recyclable* userData) override {
    EntityLootItem::OnShow(userData);
    Write(equipName, "");
  }

 private:
  void AddToFinds() override { Run().AddLootItemId(item->Id); }
  void AddTo(std::vector<int>& equipment, OrderedMap<int, int>&) const override { equipment.push_back(item->Id); }
};
REGISTER(Component, EntityLootEquip);

class EntityLootRes : public EntityLootItem {
 public:
  Ref<WorldText> resNumberText, resSprite;
  RECORD_OF(EntityLootRes, EntityLootItem, resNumberText, resSprite)

  void OnShow(Recyclable* userData) override {
    EntityLootItem::OnShow(userData);
    Write(resNumberText, " x" + std::to_string(Amount()));
    if (resSprite) resSprite->text = "<sprite name=\"" + item->ItemBaseType_Ref->ItemIcon + "\"/>";
  }

 private:
  int Amount() const { return static_cast<int>(lootValue); }
  void AddToFinds() override { Run().AddLootResId(item->Id, Amount()); }
  void AddTo(std::vector<int>&, OrderedMap<int, int>& resources) const override { resources[item->Id] += Amount(); }
};
REGISTER(Component, EntityLootRes);

// ---- For other subsystems

class LootController : public ILootController {
 public:
  void OnUpdate(float) override { Each<EntityLootBase>(&EntityLootBase::CollectByWaveEnd); }
  void FindAll() override { Each<EntityLootItem>(&EntityLootItem::Find); }
  void AddLying(std::vector<int>& equipment, OrderedMap<int, int>& resources) const override {
    Each<EntityLootItem>(&EntityLootItem::AddIfLying, equipment, resources);
  }
  void Clear() override {}

 private:
  template <class T, class Call, class... A>
  static void Each(Call call, A&... arguments) {
    for (EntityLogic* entity : Loader().GetAllEntities())
      if (auto* loot = dynamic_cast<T*>(entity); loot && loot->Available()) (loot->*call)(arguments...);
  }
};

const bool isSet = CreateLootController.Set([]() -> Pooled<ILootController> {
  return RecyclePool::Take<LootController>();
}) && CreateLoot.Set([](const std::string& name, float value, Vec3 position, bool isCollectedAtOnce) {
  EntityLootBase::Create(name, position, value, nullptr, isCollectedAtOnce);
}) && CreateLootEquip.Set([](int itemId, Vec3 position) {
  const Config::ItemBaseInfo* item = Tables::TbItemBaseInfo.GetOrDefault(itemId);
  if (!item) return Log::Error("ItemId错误:{}", itemId);
  const std::string name = fmt::format("Loot_Equip_{}", EnumName(item->ItemBaseType_Ref->EquipType));
  EntityLootBase::Create(name, position, 0, item, false);
}) && CreateLootRes.Set([](ResType type, int amount, Vec3 position) {
  const Config::ResMap* row = Tables::TbResMap.GetOrDefault(type);
  if (!row) return Log::Error("There is no item for the resource {}", EnumName(type));
  EntityLootBase::Create("Loot_ResBase", position, static_cast<float>(amount), row->Id_Ref, false);
});
}  // namespace
