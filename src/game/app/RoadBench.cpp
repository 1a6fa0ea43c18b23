// Simulates players over many days: they begin with nothing, and earn and spend by the rules of the game.
//
//   ./play --headless --bench road --players 10 --days 30 | sort -V
//   ./play --headless --bench road --seed 100               other players
//
// Each player is a process and prints a line for every evening, which begins with its number and the day. A summary of
// all players follows. They start after the first battle and the tutorial, and do not pay, re-roll, or watch videos.
#include <sys/mman.h>
#include <sys/wait.h>
#include <unistd.h>

#include <cstdio>
#include <filesystem>
#include <new>
#include <span>

#include "base/Contains.h"
#include "base/DateTime.h"
#include "base/Random.h"
#include "base/Time.h"
#include "framework/Bench.h"
#include "framework/FrameLoop.h"
#include "framework/Localization.h"
#include "framework/Options.h"
#include "framework/Windows.h"
#include "game/app/BenchPlayer.h"
#include "game/app/RoadHome.h"
#include "game/app/RoadSummary.h"
#include "game/app/StartGame.h"
#include "game/battle/stage/SweepDrops.h"
#include "game/common/GameEvents.h"
#include "game/common/Text.h"
#include "game/config/Activity.h"
#include "game/config/AttributeType.h"
#include "game/config/GlobalConfig.h"
#include "game/config/Item.h"
#include "game/config/Stage.h"
#include "game/console/IslandPlayer.h"
#include "game/player/BagData.h"
#include "game/player/EnergyData.h"
#include "game/player/GameTutorialData.h"
#include "game/player/GameUnlockData.h"
#include "game/player/ResData.h"
#include "game/player/StageData.h"
#include "game/player/TalentData.h"
#include "game/player/TowerUpgradeData.h"
#include "game/save/GameSaveStore.h"
#include "game/screens/stages/PaidRun.h"

namespace {
constexpr double Evening = 30 * 60;  // seconds
constexpr double AtRest = 150;       // seconds a battle: to read cards, look at waves, and for the time at home

struct Tonight {
  double played = 0;                  // seconds
  std::map<std::string, int> losses;  // by battle
  bool hasSlept = false;              // under the bed
  std::string diary;
};

struct Player {
  Road& road;
  int day = 0;
  int bed = 1, bedChapter = 0;                      // next difficulty in the secret realm (under the bed), its chapter
  std::map<std::string, std::pair<int, int>> rows;  // strength at the last loss, and losses at that strength
  Tonight tonight = {};
};

StageInfo StageAt(int index, StageType type) { return {1 + index / 3, 1 + index % 3, type}; }
int IndexOf(const StageInfo& stage) { return 3 * (stage.ChapterNo - 1) + stage.StageNo - 1; }

// ---- Progress

int Strength() {
  int sum = TowerUpgrades().GetAttrLevel(AttributeType::atk) + TowerUpgrades().GetAttrLevel(AttributeType::hp) +
            static_cast<int>(Talents().boughtTalentList.size());
  for (const EquipType slot : {EquipType::Weapon, EquipType::Necklace, EquipType::Ring})
    if (const auto* piece = dynamic_cast<EquipData*>(Bag().GetCurrentEquipData(slot)))
      sum += piece->GetMainPropertyValue();
  return sum;
}

Growth Owned(int stage) {
  Growth growth{static_cast<float>(stage)};
  const auto read = [](EquipType slot, float share, float& rank, float& tier, float& level) {
    const auto* piece = dynamic_cast<EquipData*>(Bag().GetCurrentEquipData(slot));
    if (!piece) return;
    rank += share * (static_cast<float>(piece->GetItemBaseInfo().Rank) - 1);
    tier += share * (static_cast<float>(piece->GetItemBaseInfo().Tire) - 1);
    level += share * (static_cast<float>(piece->lv) - 1);
  };
  read(EquipType::Weapon, 1, growth.rank, growth.tier, growth.level);
  for (const EquipType slot : {EquipType::Necklace, EquipType::Ring})
    read(slot, 0.5f, growth.jewelRank, growth.jewelTier, growth.jewelLevel);
  if (const ItemData* pet = Bag().GetCurrentEquipData(EquipType::Pet))
    growth.petTier = static_cast<float>(pet->GetItemBaseInfo().Tire);
  for (const AttributeType attribute : {AttributeType::atk, AttributeType::hp})
    growth.nails += 0.5f * static_cast<float>(TowerUpgrades().GetAttrLevel(attribute));
  growth.talents = static_cast<float>(Talents().boughtTalentList.size());
  return growth;
}

// Grows with each stage won at each difficulty, each unlocked feature, and the rank of the equipment.
int News() {
  int sum = static_cast<int>(Unlocks().unlockedPhaseIDs.size());
  for (const StageType type : {StageType::Normal, StageType::Middle, StageType::Hard})
    for (int index = 0; index < StageCount; index++) sum += Stages().IsWon(StageAt(index, type));
  for (const ItemData* item : Bag().GetAllEquippedItems()) sum += item->GetItemBaseInfo().Rank;
  return sum;
}

void PrintEvening(const Player& me, int number) {
  std::string text =
      fmt::format("{}.{:02} {} | {} stars |", number, me.day, me.tonight.diary, Stages().GetTotalStageStarCount());
  for (ItemData* item : Bag().GetAllEquippedItems()) {
    const auto* piece = dynamic_cast<BaseEquipData*>(item);
    const Config::ItemBaseInfo& row = piece->GetItemBaseInfo();
    text += fmt::format(" {} {} {} {}", WriteText(piece->GetItemBaseTypeInfo().EquipType),
                        Util::RomanNumeralConverter::ToRoman(row.Rank), WriteText(row.Tire), piece->lv);
    if (piece->CanBreakThrough()) {
      const ResPrice price = piece->GetBreakThroughPrice();
      text += fmt::format(" (next upgrade costs {} {}, has {})", price.amount, ResourceName(price.type),
                          Resources().GetRes(price.type));
    }
  }
  text += fmt::format(
      " | nails: attack {} health {} | hums: {} | unused:", TowerUpgrades().GetAttrLevel(AttributeType::atk),
      TowerUpgrades().GetAttrLevel(AttributeType::hp), Talents().boughtTalentList.size());
  for (int type = 1; type <= static_cast<int>(ResType::BreakThrough5); type++)
    if (const int amount = Resources().GetRes(static_cast<ResType>(type)))
      text += fmt::format(" {} {}", amount, ResourceName(static_cast<ResType>(type)));
  std::puts(text.c_str());
  std::fflush(stdout);
}

// ---- Battles

// "4-2", "Middle 4-2", "Bonus 4-1" for difficulty 1 under the bed
std::string NameOf(const StageInfo& stage, int difficulty = 0) {
  const std::string strength = stage.StageType == StageType::Normal ? "" : WriteText(stage.StageType) + " ";
  return fmt::format("{}{}-{}", strength, stage.ChapterNo, stage.StageNo + difficulty);
}

Task<bool> Fight(Player& me, StageInfo stage, int difficulty, std::function<void()> enter) {
  const double begin = Time.real;
  const bool isWon = co_await IslandPlayer::Fight(std::move(enter));
  co_await IslandPlayer::GoToStage();
  me.tonight.played += Time.real - begin + AtRest;
  const std::string name = NameOf(stage, difficulty);
  me.tonight.diary += (isWon ? " +" : " -") + name;
  auto& [strength, row] = me.rows[name];
  if (isWon) {
    row = 0;
  } else {
    me.tonight.losses[name]++;
    if (std::exchange(strength, Strength()) != Strength()) row = 0;
    me.road.longestRow = std::max(me.road.longestRow, ++row);
  }
  Grow();
  co_return isWon;
}

// The first stage not yet won in this difficulty, when the way there is open.
std::optional<StageInfo> NextStage(StageType type) {
  if (!Unlocks().IsUseUnlock("stage" + WriteText(type))) return std::nullopt;
  for (int index = 0; index < StageCount; index++) {
    const StageInfo stage = StageAt(index, type);
    if (Stages().IsWon(stage)) continue;
    const bool isGateOpen = Unlocks().IsUseUnlock(fmt::format("chapter_{}", stage.ChapterNo));
    if (type == StageType::Normal) return isGateOpen ? std::optional(stage) : std::nullopt;
    return Stages().GetStageState(stage) >= StageState::Unlocked ? std::optional(stage) : std::nullopt;
  }
  return std::nullopt;
}

Task<bool> FightStage(Player& me, StageInfo stage) {
  co_await IslandPlayer::GoToStage(stage);
  co_return co_await Fight(me, stage, 0, [stage] { IMainMapLogicEvent::GotoBattle.Send(stage); });
}

// A normal stage that was never won. The road notes how often it is tried, and what the player has by then.
Task<> FightNewStage(Player& me, StageInfo stage) {
  const int index = IndexOf(stage);
  if (!me.road.tries[index]++) me.road.growth[index] = Owned(index);
  if (!co_await FightStage(me, stage)) co_return;
  me.road.wonOn[index] = me.day;
  me.road.growth[index + 1] = Owned(index + 1);
}

// One of the evening games for which there is a ticket.
Task<> PlayGame(Player& me) {
  std::vector<const Config::ActivityStageDetail*> games;
  for (const Config::ActivityStageDetail& stage : Tables::TbActivityStageDetail.DataList()) {
    const Config::ActivityBaseInfo& game = Tables::TbActivityBaseInfo.Get(stage.ActivityType);
    if (Resources().GetRes(game.TicketResType) >= game.TicketPrice) games.push_back(&stage);
  }
  if (games.empty() || !Unlocks().IsUseUnlock("activitySystem")) co_return;
  const Config::ActivityStageDetail& stage = *games[Util::EngineRandom.Range(0, static_cast<int>(games.size()))];
  const Config::ActivityBaseInfo& game = Tables::TbActivityBaseInfo.Get(stage.ActivityType);
  Resources().Pay(game.TicketResType, game.TicketPrice);
  constexpr int EveningChapter = 99;
  const StageInfo place{EveningChapter, stage.SubId, stage.ActivityType};
  co_await Fight(me, place, 0, [place] { IMainMapLogicEvent::GotoActivityBattle.Send(place); });
}

// Under the bed of the newest chapter; after a win, sweeps as long as cocoa and brooms last.
Task<> SleepUnderBed(Player& me) {
  me.tonight.hasSlept = true;
  const int chapter = Stages().CurrentSecretChapter, cocoa = Tables::TbGameConfig->EnterSecretEnergy;
  int stars = 0, hardest = 1;
  for (const StageType type : {StageType::Normal, StageType::Middle, StageType::Hard})
    stars += Stages().GetStageTaskFinishCount(chapter, type);
  for (int level = 1; level <= 8; level++)
    if (Unlocks().IsUseUnlock(fmt::format("secret{}", level))) hardest = level;
  if (std::exchange(me.bedChapter, chapter) != chapter) me.bed = 1;  // as the window proposes it
  const int level = std::clamp(me.bed, 1, hardest);
  Energy().CostEnergy(cocoa);
  const StageInfo place{chapter, 0, StageType::Bonus};
  const bool isWon =
      co_await Fight(me, place, level, [=] { IMainMapLogicEvent::GotoSecretBattle.Send(place, level, stars); });
  me.bed = isWon ? level + 1 : level - 1;
  if (!isWon) co_return;
  while (EnergyData::GetCurrentEnergy() >= cocoa && Resources().GetRes(ResType::SweepTicket) > 0) {
    co_await Sweep(
        {{ResType::Energy, cocoa}, {ResType::SweepTicket}},
        [=] { return SecretRealmSweepDropLogic::SweepDrop(chapter, level, stars); }, &CountClearedStage);
    co_await DelayReal(1);  // time to look at the finds before salvaging them
    me.tonight.diary += " sweep";
  }
  Grow();
}

bool CanSleep(const Player& me) {
  return !me.tonight.hasSlept && Unlocks().IsUseUnlock("secretSystem") &&
         EnergyData::GetCurrentEnergy() >= Tables::TbGameConfig->EnterSecretEnergy;
}

// The road first. When that is closed or was lost twice: under the bed for finds, then harder stages for stars.
Task<> PlayNext(Player& me) {
  const auto next = [&](StageType type, int tries) {
    const std::optional<StageInfo> stage = NextStage(type);
    return stage && me.tonight.losses[NameOf(*stage)] < tries ? stage : std::nullopt;
  };
  if (const auto stage = next(StageType::Normal, 2)) co_return co_await FightNewStage(me, *stage);
  if (CanSleep(me)) co_return co_await SleepUnderBed(me);
  std::optional<StageInfo> stage = next(StageType::Middle, 1);
  if (!stage) stage = next(StageType::Hard, 1);
  co_await FightStage(me, stage.value_or(Stages().LastFinishNormalStageInfo));
}

Task<> PlayEvening(Player& me, bool* isOver) {
  co_await IslandPlayer::GoToStage();
  Grow();
  const int news = News();
  co_await PlayGame(me);
  while (me.tonight.played < Evening) co_await PlayNext(me);
  const bool hasNewStage = Contains(me.road.wonOn, me.day);
  if (!me.road.wonOn[StageCount - 1] || hasNewStage) {
    me.road.daysWithoutStage += !hasNewStage;
    me.road.daysWithoutNews += News() == news;
  }
  *isOver = true;
}

void Live(int number, uint64_t seed, int days, Road& road) {
  Util::InitRandom(seed);
  GameSaveStore::folder = std::filesystem::temp_directory_path() / fmt::format("duskward-road-{}", getpid());
  std::filesystem::remove_all(GameSaveStore::folder);
  Localization::SetLanguage(Language::English);
  GameSaveStore::SetCurrentObjectId("testUser");
  Stages().StageWin(FirstStage.ChapterNo, FirstStage.StageNo, FirstStage.StageType);
  Tutorial().TestFinishAll();
  Player me{road};
  for (me.day = 1; me.day <= days; me.day++) {
    me.tonight = {};
    StartGame();
    bool isOver = false;
    constexpr double Longest = 3 * 3600;  // seconds: a road that is stuck ends, and the summary tells it
    for (PlayEvening(me, &isOver); !isOver && Time.real < Longest;) {
      FrameLoop::Run(1 / 60.0);
      FrameLoop::End();
    }
    PrintEvening(me, number);
    if (!isOver) return;
    constexpr int End = 27;  // as if six stages followed the last one
    road.growth[StageCount + 1] = Owned(End);
    for (int type = 1; type < static_cast<int>(ResType::All); type++)
      road.left[type] = Resources().GetRes(static_cast<ResType>(type));
    FrameLoop::Reset();
    constexpr float Day = 24 * 3600;
    Calendar::Skip(TimeSpan::FromSeconds(Day));
  }
  road.isWhole = true;
  std::filesystem::remove_all(GameSaveStore::folder);
}
}  // namespace

BENCH(road, options) {
  AutoPlayer::Follow(options);
  const auto count = static_cast<size_t>(std::max(options.players, 1));
  void* shared = mmap(nullptr, count * sizeof(Road), PROT_READ | PROT_WRITE, MAP_SHARED | MAP_ANONYMOUS, -1, 0);
  if (shared == MAP_FAILED) throw std::bad_alloc();
  const std::span<Road> roads(new (shared) Road[count], count);
  for (size_t i = 0; i < count; i++)
    if (fork() == 0) {
      Live(static_cast<int>(i) + 1, options.RunSeed() + i + 1, options.days, roads[i]);
      _exit(0);
    }
  while (wait(nullptr) > 0) continue;
  PrintSummary(roads);
  return 0;
}
