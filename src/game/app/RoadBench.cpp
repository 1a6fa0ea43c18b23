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

#include "base/DateTime.h"
#include "base/Random.h"
#include "base/Time.h"
#include "framework/Bench.h"
#include "framework/FrameLoop.h"
#include "framework/Localization.h"
#include "framework/Options.h"
#include "framework/Windows.h"
#include "game/app/BenchPlayer.h"
#include "game/app/StartGame.h"
#include "game/battle/stage/SweepDrops.h"
#include "game/common/GameEvents.h"
#include "game/common/Text.h"
#include "game/config/Activity.h"
#include "game/config/Gacha.h"
#include "game/config/GlobalConfig.h"
#include "game/config/Growth.h"
#include "game/config/Item.h"
#include "game/config/Pass.h"
#include "game/config/Stage.h"
#include "game/config/Task.h"
#include "game/console/IslandPlayer.h"
#include "game/player/GameData.h"
#include "game/save/GameSaveStore.h"
#include "game/screens/equipment/Salvage.h"
#include "game/screens/stages/PaidRun.h"

namespace {
constexpr int Chapters = 7, StageCount = 3 * Chapters;
constexpr double Evening = 30 * 60;  // seconds
constexpr double AtRest = 150;       // seconds a battle: to read cards, look at waves, and for the time at home

// A player's data for the summary.
struct Road {
  int tries[StageCount] = {}, wonOn[StageCount] = {};  // battles up to the first win, and its day; 0 for none
  int daysWithoutStage = 0, daysWithoutNews = 0;       // before the last stage was won
  int longestRow = 0;  // losses of one stage in a row, without a gain in strength in between
  int unused[static_cast<int>(ResType::All)] = {};  // on the last day
  Growth growth[StageCount + 2];                    // before the first try of each, after the last one, on the last day
  bool isWhole = false;
};

struct Player {
  Road& road;
  int day = 0;
  double played = 0;                                // seconds of this evening
  int bed = 1, bedChapter = 0;                      // next difficulty in the secret realm (under the bed), its chapter
  std::map<std::string, int> losses;                // of this evening, by battle
  std::map<std::string, std::pair<int, int>> rows;  // strength at the last loss, and losses at that strength
  std::string diary;
};

StageInfo StageAt(int index, StageType type) { return {1 + index / 3, 1 + index % 3, type}; }

// ---- At home: collects all rewards and spends everything

template <class Table>
void Reward(Table& table, const std::vector<int>& ids) {
  for (const int id : ids) Bag().GetRewards(std::vector<Config::RewardBean>{table.Get(id).Rewards});
}

void ClaimTasks() {
  TaskData& tasks = Tasks();
  if (!Unlocks().IsUseUnlock("taskSystem")) return;
  tasks.GetDisplayDailyTaskList();
  tasks.GetDisplayWeeklyTaskList();  // those of a new day begin
  std::vector<int> ids = tasks.GetAllCanCollectDailyTaskList();
  if (tasks.CollectDailyTaskRewards(ids)) Reward(Tables::TbDailyTask, ids);
  ids = tasks.GetAllCanCollectWeeklyTaskList();
  if (tasks.CollectWeeklyTaskRewards(ids)) Reward(Tables::TbWeeklyTask, ids);
  tasks.CollectDailyProgressChests(ids = tasks.GetCollectableDailyChestList());
  Reward(Tables::TbTaskProgressReward, ids);
  tasks.CollectWeeklyProgressChests(ids = tasks.GetCollectableWeeklyChestList());
  Reward(Tables::TbTaskProgressReward, ids);
  for (const int id : tasks.GetDisplayAchievementList())
    if (const GameTaskStatus status = tasks.achievementTaskStatus.Get(id); status.isFinished && !status.isCollected) {
      tasks.CollectAchievementTask(id);
      Reward(Tables::TbAchievementTask, {id});
    }
}

void ClaimGifts() {
  for (auto& [key, stage] : Stages().stageStatusDict)
    for (GameTaskStatus& star : stage.StageTask)
      if (star.isFinished && Stages().CollectStageTask(star)) Reward(Tables::TbStageTask, {star.taskId});
  for (const char* source : {"Vip", "Gift"})
    for (PlayerMonthlyCardInfo* card : MonthlyCards().GetClaimableCards(source)) {
      MonthlyCards().MarkCardAsClaimedToday(card);
      Bag().GetRewards(Tables::TbMonthlyCardTemplate.Get(card->CardTemplateId).DailyRewards);
    }
  if (Unlocks().IsUseUnlock("battlePassSystem") && BattlePass().CanClaim())
    Bag().GetRewards(BattlePass().CollectAllAvailableRewards());
  constexpr int FreePackage = 1;
  OpeningGiftData& welcome = OpeningGifts();
  if (welcome.GetRemainingPurchaseTimeSeconds() > 0) welcome.OnPurchaseSuccess(FreePackage);  // as its window does
  welcome.ClaimAllAvailableRewards(FreePackage);
}

void Wish() {
  GachaSystemData& gacha = Gacha();
  if (!Unlocks().IsUseUnlock("gachaSystem")) return;
  for (const std::string& key : gacha.GetEnableDrawPool()) {
    const GachaPoolData& pool = gacha.GetGachaPoolData(key);
    const DrawOrder free{.poolKey = key, .payment = DrawOrder::Free};
    if (gacha.MayDraw(free)) gacha.PayAndDraw(free);
    while (gacha.MayDraw(pool.MultiDraw())) gacha.PayAndDraw(pool.MultiDraw());
    while (gacha.MayDraw(pool.SingleDraw())) gacha.PayAndDraw(pool.SingleDraw());
  }
  for (const std::string& key : gacha.GetEnableExchangePool()) {
    GachaExchangePoolData& pool = gacha.GetGachaExchangePoolData(key);
    for (const int item : pool.GetGachaExchangeBaseInfo().ExchangeItem)
      if (!pool.GetExchangeCount(item) &&
          Resources().Pay(ResType::Mithril, pool.GetGachaExchangeBaseInfo().ExchangePrice))
        pool.ExchangeItem(item);
  }
}

// Its strength at the level of the piece that is worn: salvaging that one refunds its levels.
int Worth(const EquipData& piece, int level) {
  level = std::min(level, piece.GetMaxLevel());
  return EquipStats::Of(piece.GetItemBaseTypeInfo().EquipType, piece.GetEquipBaseInfo().EquipName, level,
                        (level - 1) / 10)
      .main;
}

void Wear() {
  constexpr std::pair<EquipType, const char*> Slots[] = {{EquipType::Weapon, "equipSystem"},
                                                         {EquipType::Necklace, "equipTypeNecklace"},
                                                         {EquipType::Ring, "equipTypeRing"}};
  for (const auto& [slot, feature] : Slots) {
    if (!Unlocks().IsUseUnlock(feature)) continue;
    auto* best = dynamic_cast<EquipData*>(Bag().GetCurrentEquipData(slot));
    const int worn = best ? best->itemId : 0, level = best ? best->lv : 1;
    for (EquipData* piece : Bag().GetAllEquipList(slot, SortType{}))
      if (!best || Worth(*piece, level) > Worth(*best, level)) best = piece;
    if (!best) continue;
    if (best->itemId != worn) Bag().EquipItem(best->itemId);
    ItemIds spare;
    for (const EquipData* piece : Bag().GetAllEquipList(slot, SortType{}))
      if (piece != best) spare.Add(piece->itemId);
    RecycleItems(spare);
    best->OneKeyStrengthen();
  }
}

void Hatch() {
  BagData& bag = Bag();
  if (!Unlocks().IsUseUnlock("petSystem")) return;
  const auto isRarer = [](const PetData* a, const PetData* b) {
    return a->GetItemBaseInfo().Tire < b->GetItemBaseInfo().Tire;
  };
  for (auto& [number, nest] : bag.nestDataDict) {
    if (!nest.IsUnlock()) continue;
    if (const PetData* egg = bag.GetPetData(nest.eggId); egg && egg->IsHatchingFinish()) nest.StopHatchingEgg();
    std::vector<PetData*> eggs = bag.GetAllEggList(SortType{});
    std::erase_if(eggs, [](const PetData* egg) { return egg->IsHatching; });
    if (nest.IsNestEmpty() && !eggs.empty()) nest.StartHatchingEgg((*std::ranges::max_element(eggs, isRarer))->itemId);
  }
  const std::vector<PetData*> pets = bag.GetAllPetList(SortType{});
  if (!pets.empty()) bag.EquipItem((*std::ranges::max_element(pets, isRarer))->itemId);
}

void Learn() {
  if (Unlocks().IsUseUnlock("towerUpgradeSystem"))
    for (bool isBought = true; std::exchange(isBought, false);)
      for (const AttributeType attribute : {AttributeType::atk, AttributeType::hp})
        isBought |= TowerUpgrades().PayAndUpgrade(attribute);
  if (Unlocks().IsUseUnlock("talentSystem"))
    for (const auto* next = Talents().GetCheapest(); next && Talents().PayAndBuy(next->Id);)
      next = Talents().GetCheapest();
}

void Grow() {
  ClaimTasks();
  ClaimGifts();
  Wish();
  Wear();
  Hatch();
  Learn();
}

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

std::string NameOf(ResType type) {
  return Localization::GetString(Tables::TbItemBaseInfo.Get(ResData::GetItemId(type)).ItemBaseType_Ref->ItemShowName);
}

void PrintEvening(const Player& me, int number) {
  std::string text =
      fmt::format("{}.{:02} {} | {} stars |", number, me.day, me.diary, Stages().GetTotalStageStarCount());
  for (ItemData* item : Bag().GetAllEquippedItems()) {
    const auto* piece = dynamic_cast<BaseEquipData*>(item);
    const Config::ItemBaseInfo& row = piece->GetItemBaseInfo();
    text += fmt::format(" {} {} {} {}", WriteText(piece->GetItemBaseTypeInfo().EquipType),
                        Util::RomanNumeralConverter::ToRoman(row.Rank), WriteText(row.Tire), piece->lv);
    if (piece->CanBreakThrough()) {
      const ResPrice price = piece->GetBreakThroughPrice();
      text += fmt::format(" (next upgrade costs {} {}, has {})", price.amount, NameOf(price.type),
                          Resources().GetRes(price.type));
    }
  }
  text += fmt::format(
      " | nails: attack {} health {} | hums: {} | unused:", TowerUpgrades().GetAttrLevel(AttributeType::atk),
      TowerUpgrades().GetAttrLevel(AttributeType::hp), Talents().boughtTalentList.size());
  for (int type = 1; type <= static_cast<int>(ResType::BreakThrough5); type++)
    if (const int amount = Resources().GetRes(static_cast<ResType>(type)))
      text += fmt::format(" {} {}", amount, NameOf(static_cast<ResType>(type)));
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
  me.played += Time.real - begin + AtRest;
  const std::string name = NameOf(stage, difficulty);
  me.diary += (isWon ? " +" : " -") + name;
  auto& [strength, row] = me.rows[name];
  if (isWon) {
    row = 0;
  } else {
    me.losses[name]++;
    if (std::exchange(strength, Strength()) != Strength()) row = 0;
    me.road.longestRow = std::max(me.road.longestRow, ++row);
  }
  Grow();
  co_return isWon;
}

// The first stage not yet won in this difficulty, when the way there is open.
std::optional<StageInfo> NextStage(StageType type) {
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

// One of the evening games for which there is a ticket.
Task<> PlayGame(Player& me) {
  std::vector<const Config::ActivityStageDetail*> games;
  for (const Config::ActivityStageDetail& stage : Tables::TbActivityStageDetail.DataList()) {
    const Config::ActivityBaseInfo& game = Tables::TbActivityBaseInfo.Get(stage.ActivityType);
    if (Resources().GetRes(game.TicketResType) >= game.TicketPrice) games.push_back(&stage);
  }
  if (games.empty() || !Unlocks().IsUseUnlock("activitySystem")) co_return;
  const Config::ActivityStageDetail& stage = *games[Scatter.Int(0, static_cast<int>(games.size()))];
  const Config::ActivityBaseInfo& game = Tables::TbActivityBaseInfo.Get(stage.ActivityType);
  Resources().Pay(game.TicketResType, game.TicketPrice);
  constexpr int EveningChapter = 99;
  const StageInfo place{EveningChapter, stage.SubId, stage.ActivityType};
  co_await Fight(me, place, 0, [place] { IMainMapLogicEvent::GotoActivityBattle.Send(place); });
}

// Under the bed of the newest chapter; after a win, sweeps as long as cocoa and brooms last.
Task<> SleepUnderBed(Player& me) {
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
    me.diary += " sweep";
  }
  Grow();
}

// One evening game, then the road. When that is closed or was lost twice: under the bed for finds, then harder stages
// for stars.
Task<> PlayEvening(Player& me, bool* isOver) {
  co_await IslandPlayer::GoToStage();
  Grow();
  const int news = News();
  bool hasNewStage = false;
  bool hasSlept = false;
  co_await PlayGame(me);
  while (me.played < Evening) {
    const std::optional<StageInfo> next = NextStage(StageType::Normal), middle = NextStage(StageType::Middle),
                                   hard = NextStage(StageType::Hard);
    const auto isTried = [&](const std::optional<StageInfo>& stage, int most) {
      return !stage || me.losses[NameOf(*stage)] >= most;
    };
    if (!isTried(next, 2)) {
      const int index = 3 * (next->ChapterNo - 1) + next->StageNo - 1;
      if (!me.road.tries[index]++) me.road.growth[index] = Owned(index);
      if (!co_await FightStage(me, *next)) continue;
      me.road.wonOn[index] = me.day;
      me.road.growth[index + 1] = Owned(index + 1);
      hasNewStage = true;
    } else if (!hasSlept && Unlocks().IsUseUnlock("secretSystem") &&
               EnergyData::GetCurrentEnergy() >= Tables::TbGameConfig->EnterSecretEnergy) {
      hasSlept = true;
      co_await SleepUnderBed(me);
    } else if (!isTried(middle, 1)) {
      co_await FightStage(me, *middle);
    } else if (!isTried(hard, 1)) {
      co_await FightStage(me, *hard);
    } else {
      co_await FightStage(me, Stages().LastFinishNormalStageInfo);
    }
  }
  if (!me.road.wonOn[StageCount - 1] || hasNewStage) {
    me.road.daysWithoutStage += !hasNewStage;
    me.road.daysWithoutNews += News() == news;
  }
  *isOver = true;
}

void Live(int number, uint64_t seed, int days, Road& road) {
  SeedRun(seed);
  GameSaveStore::folder = std::filesystem::temp_directory_path() / fmt::format("duskward-road-{}", getpid());
  std::filesystem::remove_all(GameSaveStore::folder);
  Localization::SetLanguage(Language::English);
  GameSaveStore::SetCurrentObjectId("testUser");
  Stages().StageWin(FirstStage.ChapterNo, FirstStage.StageNo, FirstStage.StageType);
  Tutorial().TestFinishAll();
  Player me{road};
  for (me.day = 1; me.day <= days; me.day++) {
    me.played = 0;
    me.losses.clear();
    me.diary.clear();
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
      road.unused[type] = Resources().GetRes(static_cast<ResType>(type));
    FrameLoop::Reset();
    constexpr float Day = 24 * 3600;
    Calendar::Skip(TimeSpan::FromSeconds(Day));
  }
  road.isWhole = true;
  std::filesystem::remove_all(GameSaveStore::folder);
}

// ---- All players

std::string Spread(std::span<const Road> roads, auto numberOf) {
  std::vector<int> all;
  for (const Road& road : roads) all.push_back(numberOf(road));
  std::ranges::sort(all);
  return fmt::format("{} to {}, median {}", all.front(), all.back(), all[(all.size() - 1) / 2]);
}

// In the format of the table in StageBench.
void PrintGrowth(std::span<const Road> roads) {
  std::puts("Medians of Growth (BenchPlayer.h) before each stage, after the last stage, and on the last day:");
  for (int point = 0; point < StageCount + 2; point++) {
    std::string text;
    for (const Field& field : TypeOf<Growth>().fields) {
      std::vector<float> all;
      for (const Road& road : roads)
        if (road.growth[point].stage > 0) all.push_back(*static_cast<const float*>(field.In(&road.growth[point])));
      std::ranges::sort(all);
      if (!all.empty()) text += fmt::format("{}{:.0f}", text.empty() ? "{" : ", ", all[all.size() / 2]);
    }
    if (!text.empty()) std::printf("%s},\n", text.c_str());
  }
}

void Sum(std::span<const Road> roads) {
  for (size_t i = 0; i < roads.size(); i++)
    if (!roads[i].isWhole) std::printf("Player %zu: the simulation stopped before the last day\n", i + 1);
  std::printf("First attempts won, of the players who tried each stage:");
  int won = 0, all = 0;  // of a chapter
  for (int stage = 0; stage < StageCount; stage++) {
    const auto tried = std::ranges::count_if(roads, [&](const Road& road) { return road.tries[stage] > 0; });
    const auto easy =
        std::ranges::count_if(roads, [&](const Road& road) { return road.tries[stage] == 1 && road.wonOn[stage]; });
    if (stage % 3 == 0) {
      won = all = 0;
      std::printf("\n ");
    }
    won += static_cast<int>(easy);
    all += static_cast<int>(tried);
    std::printf(" %d-%d %ld of %ld ", 1 + stage / 3, 1 + stage % 3, easy, tried);
    if (stage % 3 == 2) std::printf(" chapter total %d of %d", won, all);
  }
  std::printf("\nDay on which each player won the last stage (0: not won):");
  for (const Road& road : roads) std::printf(" %d", road.wonOn[StageCount - 1]);
  std::printf("\nDays without a new stage: %s\n",
              Spread(roads, [](auto& road) { return road.daysWithoutStage; }).c_str());
  std::printf("Days without a new stage, feature or equipment rank: %s\n",
              Spread(roads, [](auto& road) { return road.daysWithoutNews; }).c_str());
  std::printf("Most battles needed for one stage: %s\n",
              Spread(roads, [](auto& road) { return *std::ranges::max_element(road.tries); }).c_str());
  std::printf("Most losses of one stage in a row without getting stronger: %s\n",
              Spread(roads, [](auto& road) { return road.longestRow; }).c_str());
  std::printf("Average unused resources on the last day:");
  for (int type = 1; type <= static_cast<int>(ResType::BreakThrough5); type++) {
    int all = 0;
    for (const Road& road : roads) all += road.unused[type];
    if (all) std::printf(" %d %s", all / static_cast<int>(roads.size()), NameOf(static_cast<ResType>(type)).c_str());
  }
  std::puts("");
  PrintGrowth(roads);
}
}  // namespace

BENCH(road, options) {
  ScriptPlayer::Follow(options);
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
  Sum(roads);
  return 0;
}
