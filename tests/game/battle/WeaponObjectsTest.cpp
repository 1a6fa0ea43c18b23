// Numbers of the tables and moves of the templates must match: a blow reaches as far as its row says, and lands before
// its time is over.
#include <gtest/gtest.h>

#include "base/Time.h"
#include "engine/Content.h"
#include "engine/World.h"
#include "engine/animation/Animator.h"
#include "engine/navigation/Walkers.h"
#include "engine/physics/Colliders.h"
#include "engine/visual/ParticleSystem.h"
#include "framework/FrameLoop.h"
#include "game/config/Actor.h"
#include "game/config/BattleEnums.h"
#include "game/config/ConfigSystem.h"
#include "game/config/Weapon.h"
#include "tests/Folders.h"

namespace {
struct Bruise : Component {
  int hits = 0;
  void TriggerEntered(Collider&) override { hits++; }
};

void Simulate(float seconds) {
  for (float time = 0; time < seconds; time += FrameTime::FixedStep)
    FrameLoop::Run(FrameTime::FixedStep), FrameLoop::End();
}

constexpr float SlipperRadius = .45f;

// How often the move hits a slipper there, or at the end of the reach that its row gives. The actor looks along +z.
int Hits(const std::string& actorName, const std::string& weaponName, const Config::MeleeActionData& move,
         std::optional<Vec3> place = {}) {
  const Node* actor = Content::Find(actorName);
  const float radius = actor->Find("targetableTrigger")->Get<CapsuleCollider>()->radius;
  Node* point = World::Create("weaponPoint");
  point->SetScale(actor->Find("weaponPoint")->Scale());
  Node* weapon = Content::Spawn(weaponName, point);
  auto* bruise = weapon->Add<Bruise>();

  constexpr float Height = 1;
  Node* slipper = World::Create("slipper");
  slipper->layer = static_cast<int>(Layer::targetable);
  slipper->SetPosition(Vec3{0, Height / 2, 0} +
                       place.value_or(Vec3{0, 0, radius + SlipperRadius + move.AttackRadius - .02f}));
  auto* body = slipper->Add<CapsuleCollider>();
  body->radius = SlipperRadius, body->height = Height;
  body->Changed();

  Simulate(.1f);
  weapon->Get<Animator>()->Play(*move.WeaponAniName);
  Simulate(move.AttackTime);
  const int hits = bruise->hits;
  Simulate(1);
  EXPECT_EQ(bruise->hits, hits) << "the move goes on when its time is over";
  FrameLoop::Reset();
  return hits;
}
}  // namespace

TEST(WeaponObjectsTest, EveryBlowLandsOnceInItsTimeAndAtItsReach) {
  Content::Open(ContentFolder);
  ConfigSystem::Open(TableFolder);
  int moves = 0;
  auto tryAll = [&](const std::string& actor, const Config::WeaponBaseInfo& weapon) {
    if (weapon.WeaponType != WeaponType::Melee) return;
    for (const auto& move :
         Tables::TbMeleeActionInfo.Get(weapon.ActionDataKey.value_or(weapon.WeaponName)).ActionData) {
      EXPECT_EQ(Hits(actor, *weapon.CustomWeaponPrefab, move), 1)
          << actor << " with " << weapon.WeaponName << ": " << *move.WeaponAniName << ", reach " << move.AttackRadius;
      moves++;
    }
  };
  for (const Config::ActorBaseInfo& actor : Tables::TbActorBaseInfo.DataList())
    if (actor.CampType == CampType::Attacker)
      tryAll(actor.ActorName, Tables::TbWeaponBaseInfo.Get(*actor.DefaultWeapon));
  for (const char* kind : {"21100110", "21200110", "21300110", "21700110"})
    tryAll("TestPlayer", Tables::TbWeaponBaseInfo.Get(kind));
  EXPECT_GT(moves, 20);
}

// Who has walked out of the dashes is safe, whichever way.
TEST(WeaponObjectsTest, ABlowHitsNobodyOutsideItsSign) {
  Content::Open(ContentFolder);
  ConfigSystem::Open(TableFolder);
  int signs = 0;
  for (const Config::ActorBaseInfo& actor : Tables::TbActorBaseInfo.DataList()) {
    if (actor.CampType != CampType::Attacker) continue;
    const Config::WeaponBaseInfo& weapon = Tables::TbWeaponBaseInfo.Get(*actor.DefaultWeapon);
    if (weapon.WeaponType != WeaponType::Melee) continue;
    for (const auto& move : Tables::TbMeleeActionInfo.Get(weapon.WeaponName).ActionData) {
      if (!move.AttackEffect) continue;
      const float radius = Content::Find(*move.AttackEffect)->Find("edge")->Get<ParticleSystem>()->size.max / 2;
      const bool isAllAround = *move.WeaponAniName == "Steam";
      const Vec3 middle{0, 0, isAllAround ? 0 : Content::Find(actor.ActorName)->Find("weaponPoint")->Scale().z / 2};
      EXPECT_EQ(Hits(actor.ActorName, *weapon.CustomWeaponPrefab, move, middle), 1);
      for (float angle = 0; angle < 360; angle += 45) {
        const Vec3 way = Quat::AngleAxis(angle, {0, 1, 0}) * Vec3{0, 0, radius + SlipperRadius};
        EXPECT_EQ(Hits(actor.ActorName, *weapon.CustomWeaponPrefab, move, middle + way), 0)
            << actor.ActorName << ": " << *move.WeaponAniName << " at " << angle << " degrees";
      }
      signs++;
    }
  }
  EXPECT_GE(signs, 7);
}

// The ground ends before a building: an enemy that has come to its corner must still reach it.
TEST(WeaponObjectsTest, ASlipperReachesABuildingFromEverySide) {
  Content::Open(ContentFolder);
  ConfigSystem::Open(TableFolder);
  constexpr float Radius = .45f, Reach = .6f;
  for (const Config::ActorBaseInfo& actor : Tables::TbActorBaseInfo.DataList()) {
    const Node* building = Content::Find(actor.ActorName);
    const auto* obstacle = building->Get<GroundObstacle>();
    if (!obstacle || !obstacle->IsEnabled()) continue;
    const float radius = building->Find("targetableTrigger")->Get<CapsuleCollider>()->radius;
    const Vec3 corner = obstacle->size / 2 + Vec3{1, 0, 1} * NavigationGround::Margin;
    EXPECT_LT(corner.OnGround().Length() + NavigationGround::CellSize / 4, radius + Radius + Reach) << actor.ActorName;
  }
}

// Stages are also shown without a battle.
TEST(WeaponObjectsTest, ARugPushesNoFigureOutsideABattle) {
  Content::Open(ContentFolder);
  Content::LoadScene("GalleryBattle");
  Content::Spawn("SlowTrap_Rug");
  const Node* figure = Content::Spawn("Enemy_Pillowfoot");
  Simulate(3);
  EXPECT_LT(figure->WorldPosition().Length(), 0.1f);
  FrameLoop::Reset();
}

TEST(WeaponObjectsTest, TheBeltOfARugMovesOnlyWhileItPushes) {
  Content::Open(ContentFolder);
  Content::LoadScene("GalleryBattle");
  const auto* belt = Content::Spawn("SlowTrap_Rug")->Find("modelTrans")->Get<Animator>();
  for (const char* state : {"Rest", "Idle", "Rest"}) {  // off for 3 seconds, on for 2
    Simulate(2);
    EXPECT_EQ(belt->State(), state);
  }
  FrameLoop::Reset();
}

TEST(WeaponObjectsTest, TimeSlowsDownWhenUncleBolsterLands) {
  Content::Open(ContentFolder);
  Content::LoadScene("GalleryBattle");
  Animator::PlayOn(Content::Spawn("Boss_Bolster")->Find("modelTrans"), "Attack");
  float slowest = Time.speed;
  for (int i = 0; i < 40; i++) Simulate(0.05f), slowest = std::min(slowest, Time.speed);
  EXPECT_FLOAT_EQ(slowest, 0.35f);
  EXPECT_EQ(Time.speed, 1);
  FrameLoop::Reset();
}
