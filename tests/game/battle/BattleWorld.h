#pragma once
// A small battle without a picture: ground to walk on, and actors in one line each. There is no camp until one is
// shown. For tests (BattleFixture.h) and for measuring.
//
//   EntityTargetable& camp = Show("Camp");
//   EntityTargetable& enemy = Show("Enemy", {3, 0, 0});
//   Hit(enemy, {.Damage = 10});
//   RunSeconds(2);
#include <array>

#include "base/Random.h"
#include "base/Time.h"
#include "engine/Content.h"
#include "engine/World.h"
#include "engine/navigation/Walkers.h"
#include "framework/FrameLoop.h"
#include "game/battle/entity/EntityTargetable.h"
#include "tests/game/TestTables.h"

enum class AttributeType;

// The battle that actors query. Keeps the hits that would be shown as numbers.
struct TestBattle : IBattleControl {
  Ref<EntityTargetable> hero;
  bool isFinished = false;
  std::vector<int> numbers;
  std::function<void(GameLogicEntity&)> giveGlobalAffixes;

  EntityTargetable* Hero() override { return hero.Get(); }
  bool IsBattleFinish() override { return isFinished; }
  void ShowDamageFloating(Vec3, DamageInfo& hit) override { numbers.push_back(hit.Damage); }
  void GiveGlobalAffixes(GameLogicEntity& entity) override {
    if (giveGlobalAffixes) giveGlobalAffixes(entity);
  }
  void Clear() override {}
};

// Every 0.3 s, sees the living actors of the other side in its radius.
struct TestEyes : SightSensor {
  static constexpr float Interval = 0.3f;
  float sinceLook = 0;
  void Enabled() override {
    targetable = GetNode().GetInParents<EntityTargetable>();
    capsuleCollider = GetNode().Get<CapsuleCollider>();
    targetable->AddTargetableTrigger(*this);
    sinceLook = Util::EngineRandom.Range(0.f, Interval);
  }
  void UpdateSight(float elapsed, float) override {
    sinceLook += elapsed;
    if (sinceLook < Interval) return;
    sinceLook = 0;
    const CampType others = targetable->campType == CampType::Attacker ? CampType::Defender : CampType::Attacker;
    std::array<EntityTargetable*, 300> found;
    const int count = EntityTargetable::Near(targetable->FootPos(), sightRadius, found, others);
    targetable->ClearTargets();
    for (int i = 0; i < count; i++)
      if (!found[i]->IsDead) targetable->AddTarget(*found[i]);
  }
};
REGISTER(Component, TestEyes);

struct BattleWorld {
  TestTables tables;
  TestFolder content;
  TestBattle battle;

  BattleWorld() {
    content.Write("TestActor.tree",
                  "- TestActor\n"
                  "  - body layer=targetable\n"
                  "    CapsuleCollider radius=0.5 height=2 center=(0,1,0) isTrigger=true\n"
                  "    TestEyes\n");
    content.Write("Enemy.tree", "- Enemy : TestActor\n  EntityTargetable enemyType=Fighter attackType=Melee\n");
    content.Write("Tower.tree", "- Tower : TestActor\n  EntityTargetable defenderType=Tower attackType=Range\n");
    content.Write("Camp.tree", "- Camp : TestActor\n  EntityTargetable defenderType=Base\n");
    content.Write("Hero.tree", "- Hero : TestActor\n  EntityTargetable defenderType=Hero attackType=Melee\n");
    content.Write("HpBar.tree", "- HpBar\n  EntityHpBar view=view fillImage=view\n  - view\n    WorldBar\n");
    content.Write("Thing.tree", "- Thing\n");  // for entities whose class the test names
    Content::Open(content.path);
    GiveRows({
        Row("Enemy", CampType::Attacker),
        Row("Tower", CampType::Defender),
        Row("Camp", CampType::Defender),
        Row("Hero", CampType::Defender),
    });
    World::Create("ground")->Add<WalkableGround>()->size = {60, 1, 60};
    Util::InitRandom(1);
    IBattleControl::Current = &battle;
    battle.BattleStatusType = BattleStatusType::InBattle;
  }
  ~BattleWorld() { FrameLoop::Reset(); }

  static Config::ActorBaseInfo Row(const std::string& name, CampType camp) {
    Config::ActorBaseInfo row;
    row.ActorName = name;
    row.Hp = 50;
    row.Atk = 10;
    row.SightRadius = 8;
    row.MoveSpeed = 2;
    row.CampType = camp;
    row.MoveType = MoveType::Ground;
    row.AttackedTargetType = row.TargetType = TargetType::Ground;
    return row;
  }
  // Replaces the rows above. Only before any actor is shown: actors point at them.
  void GiveRows(const std::vector<Config::ActorBaseInfo>& rows) { tables.Set(Tables::TbActorBaseInfo, rows); }

  template <class T = EntityTargetable>
  T& Show(std::string_view name, Vec3 at = {}, Pooled<Recyclable> userData = nullptr) {
    T* arrived = nullptr;
    GameEntities().ShowEntity<T>(
        name, "Default", [&](EntityLogic& entity) { arrived = static_cast<T*>(&entity); }, std::move(userData));
    RunFrames(1);
    if (!arrived) throw std::runtime_error(std::string(name) + " did not arrive");
    arrived->GetNode().SetWorldPosition(at);
    return *arrived;
  }

  struct TestHit {
    int Damage = 0;
    float Impact = 0;
    EntityTargetable* Attacker = nullptr;
    std::vector<DamageTag> DamageTags = {};
    std::vector<::ElementType> ElementType = {};
    ::DamageType DamageType = ::DamageType::None;
    int CritDmg = 0;  // above 0: the hit is critical
  };
  static void Hit(EntityTargetable& target, const TestHit& hit) {
    auto info = DamageInfo::Create(nullptr, &target);
    info->Attacker = hit.Attacker;
    info->Damage = hit.Damage;
    info->Impact = hit.Impact;
    info->DamageTags = hit.DamageTags;
    info->ElementType = hit.ElementType;
    info->damageType = hit.DamageType;
    info->CritDmg = hit.CritDmg;
    info->IsCritical = hit.CritDmg > 0;
    info->hitDir = {0, 0, 1};
    target.TakeDamage(std::move(info));
  }
  // The base value of an attribute, as a weapon or a test sets it.
  static void Set(EntityTargetable& actor, AttributeType type, float value) {
    actor.stateInfo->AttributeHolder->AddAttribute(type, AlgorithmType::initial, value, "test");
  }

  static constexpr double FrameSeconds = 1 / 50.0;
  static void RunFrames(int count) {
    for (int i = 0; i < count; i++) {
      FrameLoop::Run(FrameSeconds);
      FrameLoop::End();
    }
  }
  static void RunSeconds(double seconds) { RunFrames(static_cast<int>(std::lround(seconds / FrameSeconds))); }
};
