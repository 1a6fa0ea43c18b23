// A minute of the largest battle that the game can come to, without rendering: 20 towers, a hero with full equipment
// and twelve cards, and as many enemies of the first chapter as asked for. Fallen ones are replaced at once.
#include <sys/resource.h>

#include <algorithm>
#include <chrono>
#include <cstdio>
#include <filesystem>

#include "base/Random.h"
#include "base/Time.h"
#include "engine/Content.h"
#include "engine/World.h"
#include "framework/Bench.h"
#include "framework/FrameLoop.h"
#include "framework/Options.h"
#include "framework/Script.h"
#include "game/app/BattleProcedure.h"
#include "game/battle/bullets/BattleEntityBullet.h"
#include "game/battle/stage/BattleControl.h"
#include "game/battle/stage/BattleEntityPlaceHolder.h"
#include "game/common/GameConstant.h"
#include "game/common/GameEvents.h"
#include "game/common/JoystickControl.h"
#include "game/config/Card.h"
#include "game/player/BagData.h"
#include "game/player/StageData.h"
#include "game/save/GameSaveStore.h"

namespace {
constexpr StageInfo Stage{1, 3, StageType::Normal};
constexpr int FramesASecond = 60, Seconds = 60;

class BenchBegin : public Procedure {};

void Frames(int count) {
  for (int i = 0; i < count; i++) {
    FrameLoop::Run(1.0 / FramesASecond);
    FrameLoop::End();
  }
}

// A new player with a common weapon, necklace and ring of rank IV, and a common pet.
void BeginProfile() {
  GameSaveStore::folder += "/bench";  // leaves the given profile as it is
  std::filesystem::remove_all(GameSaveStore::folder);
  GameSaveStore::SetCurrentObjectId("bench");
  Stages().StageWin(1, 0, StageType::Normal);
  BagData& bag = Bag();
  for (const int item : {21300410, 22100410, 23100410, 24100110})
    bag.EquipItem(bag.CreateEquipByItemId(item, ItemSource::Loot));
}

void BeginBattle() {
  Procedures.Restart<BenchBegin, BattleProcedure>();
  if (!Content::LoadScene("GalleryBattle")) throw std::runtime_error("There is no scene GalleryBattle");
  Procedures.SetData(GameConstant::DataChooseStageInfo, Stage);
  Procedures.Change<BattleProcedure>();
  Frames(30);
  Run().NeedExp = BattleRunData::NoMoreLevels;  // a choice of cards would stop the game
}

// Towers of all kinds at their highest level, two thirds of them with an element.
void Build() {
  int tower = 0;
  for (auto* slot : World::FindAll<BattleEntityPlaceHolder>()) {
    if (slot->placeHolderType == PlaceHolderType::BaseCamp) slot->CreateBuildingByName("BaseCamp_3", 0, 3);
    if (slot->placeHolderType != PlaceHolderType::Tower) continue;
    const int card = 1130 + 100 * (tower % 5) + tower % 3;
    tower++;
    slot->CreateBuildingByName(Tables::TbCardDataDetailBuilding.Get(card).BuildingName, 0, 3);
    slot->affixHolder->AddCard(card, CardType::Building);
  }
  Frames(30);
}

void TakeCards() {
  for (int card = 3010; card <= 3120; card += 10)
    BattleEntityPlaceHolder::OfHero()->affixHolder->AddCard(card, CardType::Skill);
}

// The first chapter's own mix: every enemy of its waves once.
std::vector<std::string> Mix() {
  std::vector<std::string> mix;
  for (int stage = 1; stage <= Stage.StageNo; stage++)
    for (const auto& wave : Tables::TbStageData.Get(1, stage, StageType::Normal)->WaveDetail_Ref->Wave)
      for (const auto& group : wave.WaveData)
        for (const auto& kind : group.Enemys) mix.insert(mix.end(), static_cast<size_t>(kind.Num), kind.Id);
  return mix;
}

class Crowd {
 public:
  explicit Crowd(int wanted) : wanted(wanted) {}

  void Fill() {
    BattleControl& battle = *BattleControl::Instance;
    for (int here = static_cast<int>(battle.EnemyDicts().size()) + coming; here < wanted; here++, coming++) {
      const float side = Util::Random.Range(-1.f, 1.f);
      battle.SpawnEnemy(mix[static_cast<size_t>(Util::Random.Range(0, static_cast<int>(mix.size())))],
                        Vec3{12 - 2 * std::abs(side), 0, 9 * side});
    }
  }
  void Arrived() { coming--; }

 private:
  int wanted, coming = 0;
  std::vector<std::string> mix = Mix();
};

// The hero follows a point that circles amid the crowd.
void Steer(double time) {
  JoystickControl* stick = JoystickControl::Instance();
  if (!stick || !BattleControl::Instance->playerHero) return;
  const float angle = static_cast<float>(time) * 0.9f;
  const Vec3 goal = Vec3{3, 0, 0} + Vec3{std::cos(angle), 0, std::sin(angle)} * 5;
  const Vec3 way = (goal - BattleControl::Instance->playerHero->FootPos()).OnGround().Normalized();
  if (!stick->IsDrag()) stick->Pressed({.at = {300, 300}, .start = {300, 300}});
  stick->Dragged({.at = Vec2{300, 300} + Vec2{way.x, -way.z} * 200, .start = {300, 300}});
}

// Neither side may win: heals hero and buildings.
void Heal() {
  BattleControl& battle = *BattleControl::Instance;
  for (const auto& [id, building] : battle.TowerDicts())
    if (building) building->HpAddRatio(1);
  if (battle.playerHero) battle.playerHero->HpAddRatio(1);
}

double PeakMegabytes() {
  rusage usage{};
  getrusage(RUSAGE_SELF, &usage);
  return static_cast<double>(usage.ru_maxrss) / 1024;
}
}  // namespace

BENCH(battle, options) {
  BeginProfile();
  BeginBattle();
  Build();
  TakeCards();

  struct : Referable {
    int hits = 0, kills = 0, bullets = 0;
  } count;
  Crowd crowd(options.enemies);
  OnHurtEvent.Add(&count, [&](DamageInfo*) { count.hits++; });
  OnDeadEvent.Add(&count, [&](DamageInfo*) { count.kills++; });
  ShowEntitySuccess.Add(&count, [&](EntityLogic& entity) {
    if (dynamic_cast<BattleEntityBulletBase*>(&entity)) count.bullets++;
    const auto* actor = dynamic_cast<EntityTargetable*>(&entity);
    if (actor && actor->campType == CampType::Attacker) crowd.Arrived();
  });
  BattleWaveStart.Send();

  std::vector<double> milliseconds;
  double all = 0;
  uint64_t allocations = 0;
  for (int frame = -5 * FramesASecond; frame < Seconds * FramesASecond; frame++) {  // the first seconds fill the pools
    if (frame == 0) count.hits = count.kills = count.bullets = 0;
    crowd.Fill();
    Steer(Time.game);
    if (frame % 10 == 0) Heal();
    if (frame % (15 * FramesASecond) == 0) BattleControl::Instance->LootController->OnUpdate(0);  // as after a wave
    const uint64_t before = Bench::allocations;
    const auto start = std::chrono::steady_clock::now();
    Frames(1);
    if (frame < 0) continue;
    allocations += Bench::allocations - before;
    milliseconds.push_back(std::chrono::duration<double, std::milli>(std::chrono::steady_clock::now() - start).count());
    all += milliseconds.back();
  }
  std::ranges::sort(milliseconds);
  const auto share = [&](double part) { return milliseconds[static_cast<size_t>(part * double(milliseconds.size()))]; };
  std::printf(
      "battle enemies=%d times_real_time=%.1f step_p50_ms=%.3f step_p99_ms=%.3f step_max_ms=%.3f hits_per_s=%.1f "
      "kills_per_s=%.1f bullets_per_s=%.1f allocations_per_step=%.1f peak_mb=%.0f hash=%016lx\n",
      options.enemies, Seconds * 1000 / all, share(0.5), share(0.99), milliseconds.back(), count.hits / double(Seconds),
      count.kills / double(Seconds), count.bullets / double(Seconds), double(allocations) / double(milliseconds.size()),
      PeakMegabytes(), StateHash());
  return count.hits && count.kills && count.bullets ? 0 : 1;
}
