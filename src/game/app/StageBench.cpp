// How hard the stages are: plays each many times, equipped as a player is by then, and prints the results.
//
//   ./play --headless --bench stages --stage "4-2 Hard" --battles 30 --strength 0.8
//   ./play --headless --bench stages --stage "Bed 3-"       under the bed: chapter and difficulty
//   ./play --headless --bench stages --stage "Stairs 4-1"   the Creaky Stairs, for a player at that stage
//   ./play --headless --bench stages --seed 100             other battles
//
// The player spends its gold, meets the enemies and takes the first card; it neither dodges nor uses alarm clocks. So
// people do a little better. With --sense it chooses cards and uses the clocks. Each seed gives it another kind of
// weapon.
#include <unistd.h>

#include <cmath>
#include <cstdio>
#include <filesystem>
#include <ranges>

#include "base/Random.h"
#include "base/Time.h"
#include "engine/World.h"
#include "framework/Bench.h"
#include "framework/FrameLoop.h"
#include "framework/Options.h"
#include "game/app/BattleProcedure.h"
#include "game/app/BenchPlayer.h"
#include "game/app/MainMapProcedure.h"
#include "game/app/OnLoadingProcedure.h"
#include "game/battle/stage/BattleControl.h"
#include "game/battle/stage/BattleEntityPlaceHolder.h"
#include "game/common/DateUtils.h"
#include "game/common/FirstStage.h"
#include "game/common/GameConstant.h"
#include "game/common/GameEvents.h"
#include "game/config/Growth.h"
#include "game/config/Stage.h"
#include "game/player/BagData.h"
#include "game/player/StageData.h"
#include "game/player/TalentData.h"
#include "game/player/TowerUpgradeData.h"
#include "game/save/GameSaveStore.h"

namespace {
constexpr int WeaponKinds = 7, Clattershot = 6;

// The last lines of --bench road.
constexpr Growth Milestones[] = {
    {0},
    {1, 1, 1, 10, 1, 1, 1, 0, 1, 0},
    {2, 2, 3, 9, 1, 2, 2, 0, 2, 5},
    {3, 2, 3, 10, 1, 2, 2, 0, 4, 6},
    {4, 2, 3, 10, 1, 2, 4, 0, 4, 7},
    {5, 2, 2, 10, 1, 2, 4, 0, 5, 10},
    {6, 2, 2, 16, 2, 3, 8, 2, 9, 20},
    {7, 2, 2, 17, 2, 3, 8, 2, 10, 21},
    {8, 2, 2, 19, 2, 4, 9, 3, 13, 23},
    {9, 2, 2, 24, 2, 4, 12, 3, 16, 29},
    {10, 2, 3, 24, 2, 4, 12, 3, 16, 30},
    {11, 2, 3, 25, 2, 4, 12, 3, 16, 30},
    {12, 3, 4, 29, 2, 4, 18, 3, 20, 36},
    {13, 3, 4, 30, 2, 4, 18, 3, 20, 37},
    {14, 3, 4, 29, 2, 4, 18, 3, 20, 38},
    {15, 3, 4, 33, 2, 3, 22, 3, 22, 43},
    {16, 3, 4, 34, 3, 3, 22, 3, 22, 43},
    {17, 3, 4, 34, 3, 3, 23, 3, 22, 43},
    {18, 4, 4, 37, 3, 3, 26, 4, 24, 47},
    {19, 4, 4, 36, 4, 2, 23, 4, 24, 47},
    {20, 4, 4, 37, 4, 2, 26, 4, 24, 47},
    {21, 4, 4, 36, 4, 2, 24, 4, 24, 48},
    {27, 4, 4, 50, 4, 4, 35, 3, 30, 60},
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

std::vector<Trial> Trials() {
  std::vector<Trial> all;
  const std::vector<StageInfo> stages = NormalStages();
  const int count = static_cast<int>(stages.size());
  // As --bench road plays them: Middle a chapter later, Hard after all normal stages.
  for (const StageType type : {StageType::Normal, StageType::Middle, StageType::Hard})
    for (int index = 0; index < count; index++) {
      const StageInfo stage{stages[index].ChapterNo, stages[index].StageNo, type};
      const bool isHard = type == StageType::Hard;
      const auto later = static_cast<float>(index);
      const float when = isHard ? 22 + later / 4 : type == StageType::Middle ? later + 3 : later;
      all.push_back({fmt::format("{}-{} {}", stage.ChapterNo, stage.StageNo, WriteText(type)), stage,
                     isHard ? count : index, when});
    }
  // A chapter's secret realm opens after its last stage. Each difficulty is tried 1.4 stages later than the one before,
  // even where the game opens it later still.
  for (int chapter = 1; chapter <= 7; chapter++)
    for (int difficulty = 1; difficulty <= 8; difficulty++)
      all.push_back({fmt::format("Bed {}-{}", chapter, difficulty),
                     {chapter, 0, StageType::Bonus},
                     3 * chapter,
                     static_cast<float>(3 * chapter) + 1.4f * static_cast<float>(difficulty - 1),
                     difficulty});
  // The Creaky Stairs open with chapter 4 and are climbed again every day.
  for (int index = 9; index < 21; index++)
    all.push_back(
        {fmt::format("Stairs {}-{}", 1 + index / 3, 1 + index % 3), TowerStage, index, static_cast<float>(index)});
  return all;
}

// Everything grows by a sixth from stage to stage.
float StagesOf(float strength) { return std::log(strength) / std::log(1.17f); }

void Wear(int kind, float rank, float tier, float level) {
  BagData& bag = Bag();
  const int id =
      bag.CreateEquipByItemId(kind + 100 * RoundHalfEven(rank) + 10 * RoundHalfEven(tier), ItemSource::Default);
  bag.EquipItem(id);
  EquipData* piece = bag.GetEquipData(id);
  piece->lv = std::min(RoundHalfEven(level), piece->GetMaxLevel());
  piece->breakLv = (piece->lv - 1) / 10;
}

void Equip(const Growth& growth, int weaponKind) {
  Wear(21000000 + 100000 * weaponKind, growth.rank, growth.tier, growth.level);
  for (const int kind : {22100000, 23100000}) Wear(kind, growth.jewelRank, growth.jewelTier, growth.jewelLevel);
  if (const int tier = RoundHalfEven(growth.petTier)) {
    constexpr int Toastling = 24100100;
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

struct Result {
  double wins = 0, minutes = 0, lamp = 0, gold = 0, cards = 0, falls = 0, pieces = 0, resources = 0;
  double damage = 0;  // by the hero's weapon, without skills, each second of fighting
  double calm = 0;    // share of the waves without an enemy near the hero
  double pause = 0;   // the longest stretch of that, in seconds
  double danger = 0;  // 1 if the lamp lost a third of its health in some wave
  double crowd = 0;   // most enemies that hit the lamp at once
  double holds = 0;   // seconds from the first blow of the wave in which the lamp goes out
  int wave = 0;       // where it ended
  RECORD(Result, wins, minutes, lamp, gold, cards, falls, pieces, resources, damage, calm, danger, pause, crowd, holds)

  void Add(const Result& other) {
    for (const Field& field : TypeOf<Result>().fields)
      *static_cast<double*>(field.In(this)) += *static_cast<const double*>(field.In(&other));
  }
};

// Blows against the lamp.
struct Siege {
  std::map<std::string, double>& damage;  // of all battles, by attacker
  std::map<const void*, double> blows;    // the last one of each attacker, in seconds of game time
  int wave = 0, crowd = 0;
  double first = 0, last = 0;  // of this wave

  void Add(const DamageInfo& hit) {
    constexpr double AtOnce = 2;  // seconds
    if (std::exchange(wave, Run().CurrentWave) != wave) first = Time.game;
    last = blows[hit.Attacker.Get()] = Time.game;
    damage[hit.Attacker->actorBaseInfo->ActorName] += hit.Damage;
    crowd = std::max(crowd, static_cast<int>(std::ranges::count_if(
                                blows, [&](const auto& blow) { return blow.second > last - AtOnce; })));
  }
};

class BenchBegin : public Procedure {};

Task<> Play(StageInfo stage, int difficulty, bool* isOver) {
  Procedures.SetData(GameConstant::DataChooseStageInfo, stage);
  Procedures.SetData(GameConstant::DataChooseDifficulty, difficulty);
  Procedures.SetData(GameConstant::ProcedureNextSceneName, StageRow(stage)->StageSceneName);
  Procedures.SetData(GameConstant::ProcedureNextProcedure, std::type_index(typeid(BattleProcedure)));
  Procedures.Change<OnLoadingProcedure>();
  co_await Until([] { return BattleControl::Instance && BattleControl::Instance->playerHero; });
  co_await Delay(1);
  co_await ScriptPlayer::FightOut();
  *isOver = true;
}

// Near enough to fight, or to reach in a moment.
bool IsSomebodyNear(const BattleControl& battle) {
  constexpr float Near = 11;  // metres
  return battle.playerHero && battle.GetClosetEnemy(battle.playerHero->TargetPos(), Near);
}

// All places of one kind at the end of the battles.
struct Places {
  double built = 0, open = 0, glints = 0;
};

// Sums over all battles of a stage.
struct Course {
  std::map<std::string, double> foes;            // damage to the lamp, by attacker
  std::map<int, std::pair<double, int>> lowest;  // by wave: the sum of the lamp's lowest shares, and how many battles
  std::map<PlaceHolderType, Places> places;
};

// Measures one battle.
class Observer : public Referable {
 public:
  explicit Observer(Course& course) : course(course), siege{course.foes} {
    OnHurtEvent.Add(this, [this](DamageInfo* hit) { Count(*hit); });
    OnDeadEvent.Add(this, [this](DamageInfo* hit) { Count(*hit); });
  }
  void EndFrame() {
    const BattleControl* battle = BattleControl::Instance.Get();
    if (!battle || battle->BattleStatusType != BattleStatusType::InBattle) {
      pause = 0;
      return;
    }
    const bool isNear = IsSomebodyNear(*battle);
    (isNear ? busy : calm) += Time.delta;
    pause = isNear ? 0 : pause + Time.delta;
    result.pause = std::max(result.pause, pause);
    double& low = lowest.try_emplace(Run().CurrentWave, 1).first->second;
    low = std::min<double>(low, battle->baseCamp ? battle->baseCamp->HpRatio() : 0);
  }
  Result EndBattle() {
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
    result.calm = calm / std::max(busy + calm, 1.0);
    result.crowd = siege.crowd;
    if (!result.wins) result.holds = siege.last - siege.first;
    constexpr double Danger = 2 / 3.0;
    result.danger = std::ranges::any_of(lowest, [](const auto& wave) { return wave.second < Danger; });
    for (const auto& [wave, share] : lowest) {
      course.lowest[wave].first += share;
      course.lowest[wave].second++;
    }
    for (const auto* slot : World::FindAll<BattleEntityPlaceHolder>()) {
      if (!slot->IsOpen()) continue;
      Places& places = course.places[slot->placeHolderType];
      places.open++;
      places.built += slot->ActorLevel > 0;
      places.glints += slot->TotalCoinUse;
    }
    return result;
  }

 private:
  void Count(const DamageInfo& hit) {
    const BattleControl& battle = *BattleControl::Instance;
    if (!hit.Attacker) return;
    const int wasted = -std::min(hit.Targetter->hp, 0);  // beyond the target's health
    if (hit.Attacker == battle.playerHero && Contains(hit.DamageTags, DamageTag::Action))
      result.damage += hit.Damage - wasted;
    if (hit.Targetter == battle.baseCamp) siege.Add(hit);
  }

  Course& course;
  Siege siege;
  Result result;
  std::map<int, double> lowest;  // health of the lamp, by wave
  double busy = 0, calm = 0;     // seconds of waves with and without an enemy near the hero
  double pause = 0;              // since the last one was near
};

Result PlayOnce(const Trial& trial, float strength, uint64_t seed, int weaponKind, Course& course) {
  SeedRun(seed);
  GameSaveStore::folder = std::filesystem::temp_directory_path() / ("duskward-stages-" + std::to_string(getpid()));
  std::filesystem::remove_all(GameSaveStore::folder);
  Util::DateUtils::Initialize();
  Procedures.Restart<BenchBegin, OnLoadingProcedure, MainMapProcedure, BattleProcedure>();
  GameSaveStore::SetCurrentObjectId("testUser");
  WinFirst(trial.won);
  Equip(GrowthAt(trial.growth + StagesOf(strength)), weaponKind);

  Observer observer(course);
  bool isOver = false;
  constexpr double Longest = 30 * 60;  // seconds
  for (Play(trial.stage, trial.difficulty, &isOver); !isOver && Time.real < Longest;) {
    FrameLoop::Run(1 / 60.0);
    FrameLoop::End();
    observer.EndFrame();
  }
  const Result result = observer.EndBattle();
  FrameLoop::Reset();
  std::filesystem::remove_all(GameSaveStore::folder);
  return result;
}

// Of all battles in one stage: how many were won, and the rest on average.
void PrintResult(const std::string& stage, const Result& sum, int battles, const std::map<int, int>& losses,
                 const Course& course) {
  const double count = battles;
  std::printf(
      "%-10s won %2.0f of %d  %4.1f min  lamp health %3.0f %%  glints left %3.0f  cards %4.1f  hero deaths %4.1f",
      stage.c_str(), sum.wins, battles, sum.minutes / count, 100 * sum.lamp / count, sum.gold / count,
      sum.cards / count, sum.falls / count);
  std::printf("  found %4.1f equipment, %5.1f resources", sum.pieces / count, sum.resources / count);
  std::printf("  no enemy near the hero %2.0f %% of the time, at most %.0f s", 100 * sum.calm / count,
              sum.pause / count);
  for (const auto& [wave, lost] : losses) std::printf("  %d lost in wave %d", lost, wave);
  std::printf("\n           lamp in danger in %.0f battles, enemies at it: up to %.1f at once", sum.danger,
              sum.crowd / count);
  if (!losses.empty())
    std::printf("; in lost battles it goes out %.0f s after the first hit of the wave", sum.holds / (count - sum.wins));
  double all = 0;
  for (const auto& [name, damage] : course.foes) all += damage;
  for (const auto& [name, damage] : course.foes)
    if (damage > all / 10) std::printf("  %s %.0f %% of the damage", name.c_str(), 100 * damage / all);
  std::printf("\n           lowest lamp health in each wave, in %%:");
  for (const auto& [wave, low] : course.lowest) std::printf(" %.0f", 100 * low.first / low.second);
  std::printf("\n           glints spent:");
  for (const auto& [type, places] : course.places)
    std::printf(" %.0f on %s (%.1f of %.1f places)", places.glints / count, WriteText(type).c_str(),
                places.built / count, places.open / count);
  std::puts("");
  std::fflush(stdout);
}

// Results of one kind of weapon; the damage is relative to all kinds in the same stages.
struct Kind {
  double wins = 0, damage = 0;
  int battles = 0;
};
}  // namespace

BENCH(stages, options) {
  ScriptPlayer::Follow(options);
  Kind kinds[WeaponKinds + 1];
  int turn = 0;  // each stage gives the seeds to other weapons: some seeds are luckier
  for (const Trial& trial : Trials()) {
    if (trial.name.find(options.stage) == trial.name.npos) continue;
    turn++;
    const bool isBeginner = trial.growth < 3;
    Result sum;
    std::map<int, int> losses;  // by wave
    Course course;
    double damage[WeaponKinds + 1] = {};
    for (int battle = 1; battle <= options.battles; battle++) {
      const int kind = isBeginner ? Clattershot : 1 + (battle + turn) % WeaponKinds;
      const uint64_t seed = options.RunSeed() + static_cast<uint64_t>(battle);
      const Result result = PlayOnce(trial, options.strength, seed, kind, course);
      sum.Add(result);
      if (!result.wins) losses[result.wave]++;
      damage[kind] += result.damage;
      kinds[kind].wins += result.wins;
      kinds[kind].battles++;
    }
    PrintResult(trial.name, sum, options.battles, losses, course);
    for (int kind = 1; kind <= WeaponKinds; kind++) kinds[kind].damage += damage[kind] * options.battles / sum.damage;
  }
  if (!turn) throw std::invalid_argument("--stage: there is no battle '" + options.stage + "'");
  for (int kind = 1; kind <= WeaponKinds; kind++)
    if (const auto& [wins, damage, battles] = kinds[kind]; battles)
      std::printf("%-12s won %4.0f of %4d  damage %3.0f %% of the average weapon\n",
                  WriteText(static_cast<WeaponSubType>(kind)).c_str(), wins, battles, 100 * damage / battles);
  return 0;
}
