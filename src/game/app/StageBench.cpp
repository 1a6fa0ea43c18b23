// How hard the stages are: plays each many times with what the game has given by then, and tells how it went.
//
//   ./play --headless --bench stages --stage "4-2 Hard" --battles 30 --strength 0.8
//   ./play --headless --bench stages --stage "Bed 3-"       under the bed: chapter and difficulty
//   ./play --headless --bench stages --stage "Stairs 4-1"   the Creaky Stairs, by somebody who has come to that stage
//
// The player spends his gold, meets the enemies and takes the first card; he neither dodges nor uses alarm clocks. So
// people do a little better. Each seed brings him another kind of weapon.
#include <unistd.h>

#include <cmath>
#include <cstdio>
#include <filesystem>

#include "base/Random.h"
#include "base/Time.h"
#include "framework/Bench.h"
#include "framework/FrameLoop.h"
#include "framework/Options.h"
#include "game/app/BattleProcedure.h"
#include "game/app/MainMapProcedure.h"
#include "game/app/OnLoadingProcedure.h"
#include "game/battle/stage/BattleControl.h"
#include "game/battle/stage/ScriptPlayer.h"
#include "game/common/DateUtils.h"
#include "game/common/FirstStage.h"
#include "game/common/GameConstant.h"
#include "game/common/GameEvents.h"
#include "game/config/Stage.h"
#include "game/player/BagData.h"
#include "game/player/GameSaveStore.h"
#include "game/player/StageData.h"
#include "game/player/TalentData.h"
#include "game/player/TowerUpgradeData.h"

namespace {
constexpr int WeaponKinds = 7, Clattershot = 6;

// What a player owns when he comes to a stage; stages are counted through, 1-1 is 0.
struct Growth {
  float stage;
  int rank, tier;               // of all that he wears
  float level, nails, talents;  // of his equipment, of his towers, bought
};
constexpr Growth Road[] = {{0, 1, 1, 1, 0, 0},     {1, 1, 1, 4, 1, 0},      {2, 1, 1, 6, 2, 0},
                           {3, 1, 3, 8, 4, 4},     {6, 1, 3, 13, 9, 16},    {8, 2, 3, 18, 12, 25},
                           {9, 2, 4, 20, 14, 30},  {12, 2, 4, 29, 20, 50},  {15, 3, 4, 33, 24, 72},
                           {18, 3, 4, 44, 28, 95}, {19, 3, 5, 46, 29, 102}, {21, 4, 5, 46, 32, 115},
                           {27, 4, 5, 60, 40, 160}};

// Between two points of the road the numbers grow evenly.
Growth GrowthAt(float stage) {
  const Growth* next = std::ranges::find_if(Road, [&](const Growth& point) { return point.stage > stage; });
  Growth here = next == std::begin(Road) ? *next : next[-1];
  if (next == std::begin(Road) || next == std::end(Road)) return here;
  const float part = (stage - here.stage) / (next->stage - here.stage);
  for (auto number : {&Growth::level, &Growth::nails, &Growth::talents})
    here.*number += part * (next->*number - here.*number);
  return here;
}

// A battle that is measured, and how far the player has come by then.
struct Trial {
  std::string name;
  StageInfo stage;
  int won;             // stages, which unlocks cards
  float growth;        // as of somebody before the stage of this number
  int difficulty = 0;  // under the bed
};

std::vector<Trial> Trials() {
  std::vector<Trial> all;
  // Stronger strengths open later.
  for (const StageType type : {StageType::Normal, StageType::Middle, StageType::Hard})
    for (int index = 0; index < 21; index++) {
      const StageInfo stage{1 + index / 3, 1 + index % 3, type};
      const int when = type == StageType::Normal   ? index
                       : type == StageType::Middle ? index + 3
                                                   : std::max(index + 7, 9);
      all.push_back({fmt::format("{}-{} {}", stage.ChapterNo, stage.StageNo, WriteText(type)), stage, index,
                     static_cast<float>(when)});
    }
  // A chapter's realm opens behind its last stage, and each difficulty behind the one before.
  for (int chapter = 1; chapter <= 7; chapter++)
    for (int difficulty = 1; difficulty <= 8; difficulty++)
      all.push_back({fmt::format("Bed {}-{}", chapter, difficulty),
                     {chapter, 0, StageType::Bonus},
                     3 * chapter,
                     static_cast<float>(3 * chapter) + 1.4f * static_cast<float>(difficulty - 1),
                     difficulty});
  // They open with chapter 4 and are climbed again every day.
  for (int index = 9; index < 21; index++)
    all.push_back({fmt::format("Stairs {}-{}", 1 + index / 3, 1 + index % 3),
                   {98, 1, StageType::Tower},
                   index,
                   static_cast<float>(index)});
  return all;
}

// Everything grows by a sixth from stage to stage.
float StagesOf(float strength) { return std::log(strength) / std::log(1.17f); }

// Each opens its neighbours, so a grid needs several rounds.
void BuyTalents(int wanted) {
  TalentData& talents = Talents();
  for (int grid = 1; wanted > 0 && grid <= 7; grid++) {
    talents.InitTalentGrid(grid);
    for (int round = 0; round < 5; round++)
      for (int cell = 1; cell <= 25 && wanted > 0; cell++) {
        const int talent = 100 * grid + cell;
        if (talents.IsTalentBought(talent) || !talents.IsTalentUnlock(talent)) continue;
        talents.BuyTalent(talent);
        wanted--;
      }
  }
}

void Equip(const Growth& growth, int weaponKind) {
  BagData& bag = Bag();
  for (const int kind : {21000000 + 100000 * weaponKind, 22100000, 23100000})
    bag.EquipItem(bag.CreateEquipByItemId(kind + 100 * growth.rank + 10 * growth.tier, ItemSource::Default));
  for (ItemData* item : bag.GetAllEquippedItems())
    if (auto* piece = dynamic_cast<EquipData*>(item)) {
      piece->lv = std::min(static_cast<int>(growth.level), piece->GetMaxLevel());
      piece->breakLv = (piece->lv - 1) / 10;
    }
  for (const AttributeType attribute : {AttributeType::atk, AttributeType::hp})
    while (TowerUpgrades().GetAttrLevel(attribute) < static_cast<int>(growth.nails))
      TowerUpgrades().UpgradeAttrLevel(attribute);
  BuyTalents(static_cast<int>(growth.talents));
}

void WinFirst(int count) {
  StageData& stages = Stages();
  stages.StageWin(FirstStage.ChapterNo, FirstStage.StageNo, FirstStage.StageType);  // nobody leads him by the hand
  for (int index = 0; index < count; index++) {
    const StageInfo stage{1 + index / 3, 1 + index % 3, StageType::Normal};
    if (StageStatus* status = stages.GetStageStatus(stage))
      status->State = std::max(status->State, StageState::Unlocked);
    stages.StageWin(stage.ChapterNo, stage.StageNo, StageType::Normal);
  }
}

struct Result {
  double wins = 0, minutes = 0, lamp = 0, gold = 0, cards = 0, falls = 0, pieces = 0, resources = 0;
  double damage = 0;  // by the hero, each second of fighting
  int wave = 0;       // where it ended
  RECORD(Result, wins, minutes, lamp, gold, cards, falls, pieces, resources, damage)

  void Add(const Result& other) {
    for (const Field& field : TypeOf<Result>().fields)
      *static_cast<double*>(field.In(this)) += *static_cast<const double*>(field.In(&other));
  }
};

class BenchBegin : public Procedure {};

Task<> Play(StageInfo stage, int difficulty, bool* isOver) {
  Procedures.SetData(GameConstant::DataChooseStageInfo, stage);
  Procedures.SetData(GameConstant::DataChooseDifficulty, difficulty);
  Procedures.SetData(GameConstant::ProcedureNextSceneName,
                     Tables::TbStageData.Get(stage.ChapterNo, stage.StageNo, stage.StageType)->StageSceneName);
  Procedures.SetData(GameConstant::ProcedureNextProcedure, std::type_index(typeid(BattleProcedure)));
  Procedures.Change<OnLoadingProcedure>();
  co_await Until([] { return BattleControl::Instance && BattleControl::Instance->playerHero; });
  co_await Delay(1);
  co_await ScriptPlayer::FightOut();
  *isOver = true;
}

Result PlayOnce(const Trial& trial, float strength, int seed, int weaponKind) {
  SeedRun(static_cast<uint64_t>(seed));
  GameSaveStore::folder = std::filesystem::temp_directory_path() / ("duskward-stages-" + std::to_string(getpid()));
  std::filesystem::remove_all(GameSaveStore::folder);
  Util::DateUtils::Initialize();
  Procedures.Restart<BenchBegin, OnLoadingProcedure, MainMapProcedure, BattleProcedure>();
  GameSaveStore::SetCurrentObjectId("testUser");
  WinFirst(trial.won);
  Equip(GrowthAt(trial.growth + StagesOf(strength)), weaponKind);

  Result result;
  struct : Referable {
  } listener;
  OnHurtEvent.Add(&listener, [&](DamageInfo* hit) {
    if (hit->Attacker && hit->Attacker == BattleControl::Instance->playerHero)
      result.damage += hit->IsCritical ? hit->CritDmg : hit->Damage;
  });
  bool isOver = false;
  constexpr double Longest = 30 * 60;  // seconds
  for (Play(trial.stage, trial.difficulty, &isOver); !isOver && Time.real < Longest;) {
    FrameLoop::Run(1 / 60.0);
    FrameLoop::End();
  }
  BattleControl& battle = *BattleControl::Instance;
  const BattleControl::Loot& loot = battle.TakeLoot();
  const BattleRunData& run = Run();
  result.wins = run.IsGameWin;
  result.wave = run.CurrentWave;
  result.minutes = Time.game / 60;
  result.lamp = battle.baseCamp ? battle.baseCamp->HpRatio() : 0;
  result.gold = run.Gold;
  result.cards = run.CurrentHeroLevel - 1;
  result.falls = run.HeroDeadCount;
  result.pieces = static_cast<double>(loot.equipment.size());
  for (const auto& [item, amount] : loot.resources) result.resources += amount;
  result.damage /= std::max(battle.totalTime, 1.f);
  FrameLoop::Reset();
  std::filesystem::remove_all(GameSaveStore::folder);
  return result;
}

// Of all battles in one stage: how many were won, and the rest on average.
void Tell(const std::string& stage, const Result& sum, int battles, const std::map<int, int>& losses) {
  const double count = battles;
  std::printf("%-10s won %2.0f of %d  %4.1f min  lamp %3.0f %%  glints %3.0f  cards %4.1f  falls %4.1f", stage.c_str(),
              sum.wins, battles, sum.minutes / count, 100 * sum.lamp / count, sum.gold / count, sum.cards / count,
              sum.falls / count);
  std::printf("  finds %4.1f and %5.1f", sum.pieces / count, sum.resources / count);
  for (const auto& [wave, lost] : losses) std::printf("  %d lost in wave %d", lost, wave);
  std::puts("");
  std::fflush(stdout);
}

// How one kind of weapon did, its damage against what all kinds did in the same stages.
struct Kind {
  double wins = 0, damage = 0;
  int battles = 0;
};
}  // namespace

BENCH(stages, options) {
  Kind kinds[WeaponKinds + 1];
  for (const Trial& trial : Trials()) {
    if (trial.name.find(options.stage) == trial.name.npos) continue;
    const bool isBeginner = trial.growth < 3;
    Result sum;
    std::map<int, int> losses;  // by wave
    double damage[WeaponKinds + 1] = {};
    for (int seed = 1; seed <= options.battles; seed++) {
      const int kind = isBeginner ? Clattershot : 1 + seed % WeaponKinds;
      const Result result = PlayOnce(trial, options.strength, seed, kind);
      sum.Add(result);
      if (!result.wins) losses[result.wave]++;
      damage[kind] += result.damage;
      kinds[kind].wins += result.wins;
      kinds[kind].battles++;
    }
    Tell(trial.name, sum, options.battles, losses);
    for (int kind = 1; kind <= WeaponKinds; kind++) kinds[kind].damage += damage[kind] * options.battles / sum.damage;
  }
  for (int kind = 1; kind <= WeaponKinds; kind++)
    if (const auto& [wins, damage, battles] = kinds[kind]; battles)
      std::printf("%-12s won %4.0f of %4d  damage %3.0f %%\n", WriteText(static_cast<WeaponSubType>(kind)).c_str(),
                  wins, battles, 100 * damage / battles);
  return 0;
}
