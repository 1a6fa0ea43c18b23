// How hard the stages are: plays each many times, equipped as a player is by then, and prints the results.
//
//   ./play --headless --bench stages --stage "4-2 Hard" --battles 30 --strength 0.8
//   ./play --headless --bench stages --stage "Bed 3-"       under the bed: chapter and difficulty
//   ./play --headless --bench stages --stage "Stairs 6-1"   the Creaky Stairs, for a player at that stage
//   ./play --headless --bench stages --stage "NoEscape-3"   an evening game in its third strength
//   ./play --headless --bench stages --seed 100             other battles
//
// The player spends its gold, meets the enemies, sidesteps shots, leaves the rings of bosses' blows, and takes the
// first card. With --sense it chooses cards and uses the alarm clocks. Each seed gives it another kind of weapon.
#include <unistd.h>

#include <cmath>
#include <cstdio>
#include <filesystem>
#include <ranges>

#include "base/Random.h"
#include "base/Time.h"
#include "framework/Bench.h"
#include "framework/FrameLoop.h"
#include "framework/Options.h"
#include "game/app/BattleMeter.h"
#include "game/app/BattleProcedure.h"
#include "game/app/BenchPlayer.h"
#include "game/app/MainMapProcedure.h"
#include "game/app/OnLoadingProcedure.h"
#include "game/battle/stage/BattleControl.h"
#include "game/common/DateUtils.h"
#include "game/common/FirstStage.h"
#include "game/common/GameConstant.h"
#include "game/config/Activity.h"
#include "game/config/AttributeType.h"
#include "game/config/Growth.h"
#include "game/config/Stage.h"
#include "game/player/BagData.h"
#include "game/player/StageData.h"
#include "game/player/TalentData.h"
#include "game/player/TowerUpgradeData.h"
#include "game/save/GameSaveStore.h"

namespace {
constexpr int WeaponKinds = 7, Clattershot = 6;

// The last lines of --bench road: what players have when they reach a stage, in the order of the fields of Growth.
constexpr Growth Milestones[] = {
    {0},
    {1, 1, 1, 10, 1, 1, 1, 0, 1, 0},
    {2, 2, 3, 8, 1, 2, 2, 0, 1, 0},
    {3, 2, 3, 9, 1, 2, 2, 0, 3, 5},
    {4, 2, 3, 10, 1, 2, 4, 0, 4, 6},
    {5, 2, 3, 10, 2, 2, 4, 2, 5, 14},
    {6, 2, 3, 10, 2, 2, 8, 2, 8, 19},
    {7, 2, 3, 10, 2, 3, 8, 2, 9, 20},
    {8, 2, 3, 10, 2, 3, 8, 3, 11, 21},
    {9, 2, 3, 20, 2, 4, 10, 3, 14, 26},
    {10, 2, 3, 21, 2, 4, 10, 3, 14, 29},
    {11, 2, 3, 22, 2, 4, 10, 3, 15, 30},
    {12, 3, 4, 26, 2, 4, 16, 3, 18, 36},
    {13, 3, 4, 26, 2, 4, 16, 3, 18, 38},
    {14, 3, 4, 26, 2, 4, 16, 3, 19, 39},
    {15, 3, 4, 31, 3, 4, 20, 4, 22, 44},
    {16, 3, 4, 32, 3, 4, 20, 4, 22, 44},
    {17, 3, 4, 32, 3, 4, 21, 4, 22, 45},
    {18, 4, 4, 33, 4, 3, 22, 4, 24, 49},
    {19, 4, 4, 34, 4, 3, 23, 4, 24, 50},
    {20, 4, 4, 35, 4, 4, 23, 4, 24, 50},
    {21, 4, 4, 35, 4, 4, 23, 4, 25, 51},
    {27, 4, 4, 44, 4, 4, 28, 4, 28, 58},
};

// Interpolates between two points of the road.
Growth GrowthAt(float stage) {
  const Growth* next = std::ranges::find_if(Milestones, [&](const Growth& point) { return point.stage > stage; });
  Growth here = next == std::begin(Milestones) ? *next : next[-1];
  if (next == std::begin(Milestones) || next == std::end(Milestones)) return here;
  const float part = (stage - here.stage) / (next->stage - here.stage);
  for (const Field& field : TypeOf<Growth>().fields) {
    float& number = *static_cast<float*>(field.In(&here));
    number += part * (*static_cast<const float*>(field.In(next)) - number);
  }
  return here;
}

// A battle that is measured, and how far the player has come by then.
struct Trial {
  std::string name;
  StageInfo stage;
  int won;             // stages, which unlocks cards
  float growth;        // equipped as before the stage of this number
  int difficulty = 0;  // under the bed
};

// The normal stages in their order.
std::vector<StageInfo> NormalStages() {
  std::vector<StageInfo> all;
  for (StageInfo stage = FirstStage; stage.ChapterNo; stage = StageData::GetNextNormalStageInfo(stage))
    all.push_back(stage);
  return all;
}

// When a player comes to a stage in one of its strengths, in stages of the road. Middle two chapters later, then for
// the last gates, and Hard after all normal stages: as --bench road plays them.
float ArrivalAt(int index, StageType type) {
  const auto later = static_cast<float>(index);
  if (type == StageType::Hard) return 22 + later / 4;
  return type == StageType::Middle ? std::min(later + 7, 16 + later / 4) : later;
}

void AddStages(std::vector<Trial>& all) {
  const std::vector<StageInfo> stages = NormalStages();
  const int count = static_cast<int>(stages.size());
  for (const StageType type : {StageType::Normal, StageType::Middle, StageType::Hard})
    for (int index = 0; index < count; index++) {
      const StageInfo stage{stages[index].ChapterNo, stages[index].StageNo, type};
      all.push_back({fmt::format("{}-{} {}", stage.ChapterNo, stage.StageNo, WriteText(type)), stage,
                     type == StageType::Hard ? count : index, ArrivalAt(index, type)});
    }
}

// A chapter's secret realm opens after its last stage. Each difficulty is tried 1.4 stages later than the one before,
// even where the game opens it later still.
void AddBeds(std::vector<Trial>& all) {
  for (int chapter = 1; chapter <= 7; chapter++)
    for (int difficulty = 1; difficulty <= 8; difficulty++)
      all.push_back({fmt::format("Bed {}-{}", chapter, difficulty),
                     {chapter, 0, StageType::Bonus},
                     3 * chapter,
                     static_cast<float>(3 * chapter) + 1.4f * static_cast<float>(difficulty - 1),
                     difficulty});
}

// The Creaky Stairs open with chapter 6 and are climbed again every day.
void AddStairs(std::vector<Trial>& all) {
  for (int index = 15; index < 21; index++)
    all.push_back(
        {fmt::format("Stairs {}-{}", 1 + index / 3, 1 + index % 3), TowerStage, index, static_cast<float>(index)});
}

// The evening games are played every day, by players of any chapter from the fourth on.
void AddEveningGames(std::vector<Trial>& all) {
  for (const Config::ActivityStageDetail& evening : Tables::TbActivityStageDetail.DataList())
    for (const int index : {10, 20})
      all.push_back({fmt::format("{}-{} in chapter {}", WriteText(evening.ActivityType), evening.SubId, 1 + index / 3),
                     {99, evening.SubId, evening.ActivityType},
                     index,
                     static_cast<float>(index)});
}

std::vector<Trial> Trials() {
  std::vector<Trial> all;
  for (const auto add : {AddStages, AddBeds, AddStairs, AddEveningGames}) add(all);
  return all;
}

// Everything grows by a sixth from stage to stage.
float StagesOf(float strength) { return std::log(strength) / std::log(1.17f); }

// Numbers of equipment read 2 · slot · kind · 00 · rank · tier · 0.
constexpr int Weapon = 21000000, OneKind = 100000, Necklace = 22100000, Ring = 23100000, Toastling = 24100100;

void Wear(int piece, float rank, float tier, float level) {
  BagData& bag = Bag();
  const int id =
      bag.CreateEquipByItemId(piece + 100 * RoundHalfEven(rank) + 10 * RoundHalfEven(tier), ItemSource::Default);
  bag.EquipItem(id);
  EquipData* worn = bag.GetEquipData(id);
  worn->lv = std::min(RoundHalfEven(level), worn->GetMaxLevel());
  worn->breakLv = (worn->lv - 1) / 10;
}

void Equip(const Growth& growth, int weaponKind) {
  Wear(Weapon + OneKind * weaponKind, growth.rank, growth.tier, growth.level);
  for (const int jewel : {Necklace, Ring}) Wear(jewel, growth.jewelRank, growth.jewelTier, growth.jewelLevel);
  if (const int tier = RoundHalfEven(growth.petTier)) {
    const int pet = Bag().CreateEquipByItemId(Toastling + 10 * tier, ItemSource::Default);
    Bag().GetPetData(pet)->IsEgg = false;
    Bag().EquipItem(pet);
  }
  for (const AttributeType attribute : {AttributeType::atk, AttributeType::hp})
    while (TowerUpgrades().GetAttrLevel(attribute) < static_cast<int>(growth.nails))
      TowerUpgrades().UpgradeAttrLevel(attribute);
  for (int wanted = static_cast<int>(growth.talents); wanted > 0; wanted--)
    if (const auto* talent = Talents().GetCheapest()) Talents().BuyTalent(talent->Id);
}

void WinFirst(int count) {
  StageData& stages = Stages();
  stages.StageWin(FirstStage.ChapterNo, FirstStage.StageNo, FirstStage.StageType);  // without the tutorial
  for (const StageInfo& stage : NormalStages() | std::views::take(count)) {
    if (StageStatus* status = stages.GetStageStatus(stage))
      status->State = std::max(status->State, StageState::Unlocked);
    stages.StageWin(stage.ChapterNo, stage.StageNo, StageType::Normal);
  }
}

class BenchBegin : public Procedure {};

Task<> Play(StageInfo stage, int difficulty, bool* isOver) {
  Procedures.SetData(GameConstant::DataChooseStageInfo, stage);
  Procedures.SetData(GameConstant::DataChooseDifficulty, difficulty);
  const auto* evening = Tables::TbActivityStageDetail.Get(stage.StageType, stage.StageNo);
  Procedures.SetData(GameConstant::ProcedureNextSceneName,
                     evening ? evening->StageSceneName : StageRow(stage)->StageSceneName);
  Procedures.SetData(GameConstant::ProcedureNextProcedure, std::type_index(typeid(BattleProcedure)));
  Procedures.Change<OnLoadingProcedure>();
  co_await Until([] { return BattleControl::Instance && BattleControl::Instance->playerHero; });
  co_await Delay(1);
  co_await AutoPlayer::FightOut();
  *isOver = true;
}

BattleFigures PlayOnce(const Trial& trial, float strength, uint64_t seed, int weaponKind, StageFigures& stage) {
  Util::InitRandom(seed);
  GameSaveStore::folder = std::filesystem::temp_directory_path() / ("duskward-stages-" + std::to_string(getpid()));
  std::filesystem::remove_all(GameSaveStore::folder);
  Util::DateUtils::Initialize();
  Procedures.Restart<BenchBegin, OnLoadingProcedure, MainMapProcedure, BattleProcedure>();
  GameSaveStore::SetCurrentObjectId("testUser");
  WinFirst(trial.won);
  Equip(GrowthAt(trial.growth + StagesOf(strength)), weaponKind);

  BattleMeter meter(stage);
  bool isOver = false;
  constexpr double Longest = 30 * 60;  // seconds
  for (Play(trial.stage, trial.difficulty, &isOver); !isOver && Time.real < Longest;) {
    FrameLoop::Run(1 / 60.0);
    FrameLoop::End();
    meter.EndFrame();
  }
  const BattleFigures result = meter.EndBattle();
  FrameLoop::Reset();
  std::filesystem::remove_all(GameSaveStore::folder);
  return result;
}

// Results of one kind of weapon; the damage is relative to all kinds in the same stages.
struct Kind {
  double wins = 0, damage = 0;
  int battles = 0;
};
}  // namespace

BENCH(stages, options) {
  AutoPlayer::Follow(options);
  Kind kinds[WeaponKinds + 1];
  int turn = 0;  // each stage gives the seeds to other weapons: some seeds are luckier
  for (const Trial& trial : Trials()) {
    if (trial.name.find(options.stage) == trial.name.npos) continue;
    turn++;
    const bool isBeginner = trial.growth < 3;
    StageFigures stage;
    double damage[WeaponKinds + 1] = {};
    for (int battle = 1; battle <= options.battles; battle++) {
      const int kind = isBeginner ? Clattershot : 1 + (battle + turn) % WeaponKinds;
      const uint64_t seed = options.RunSeed() + static_cast<uint64_t>(battle);
      const BattleFigures result = PlayOnce(trial, options.strength, seed, kind, stage);
      damage[kind] += result.damage;
      kinds[kind].wins += result.wins;
      kinds[kind].battles++;
    }
    stage.Print(trial.name);
    for (int kind = 1; kind <= WeaponKinds; kind++)
      kinds[kind].damage += damage[kind] * options.battles / stage.sum.damage;
  }
  if (!turn) throw std::invalid_argument("--stage: there is no battle '" + options.stage + "'");
  for (int kind = 1; kind <= WeaponKinds; kind++)
    if (const auto& [wins, damage, battles] = kinds[kind]; battles)
      std::printf("%-12s won %4.0f of %4d  damage %3.0f %% of the average weapon\n",
                  WriteText(static_cast<WeaponSubType>(kind)).c_str(), wins, battles, 100 * damage / battles);
  return 0;
}
