#include "game/common/CheckOrigins.h"

#include <fmt/format.h>

#include <map>
#include <set>
#include <sstream>

#include "game/config/Activity.h"
#include "game/config/Actor.h"
#include "game/config/Endless.h"
#include "game/config/Gacha.h"
#include "game/config/Item.h"
#include "game/config/Pass.h"
#include "game/config/ResType.h"
#include "game/config/Season.h"
#include "game/config/SecretRealm.h"
#include "game/config/Shop.h"
#include "game/config/Stage.h"
#include "game/config/Task.h"
#include "game/config/Wave.h"

namespace {
using namespace Tables;
using Items = std::set<int>;  // ids of TbItemBaseTypeInfo; those of resources and looks are their item's own

int IdOf(ResType type) {
  const Config::ResMap* row = TbResMap.GetOrDefault(type);
  return row ? row->Id : 0;
}

// Collects the rewards, gacha items and drops in a value, but not its prices.
void Gather(const Type& type, void* value, Items& items) {
  if (type.kind == Type::List || type.kind == Type::Optional)
    for (size_t i = 0; i < type.count(value); i++) Gather(type.element(), type.at(value, i), items);
  if (type.kind != Type::Record) return;
  EachField(type, [&](const Field& field) {
    const std::string_view name = field.name;
    if (name == "ItemId") {
      const Config::ItemBaseInfo* item = TbItemBaseInfo.GetOrDefault(*static_cast<int*>(field.In(value)));
      if (item) items.insert(item->ItemBaseType);
    } else if (name == "ResType") {
      items.insert(IdOf(*static_cast<ResType*>(field.In(value))));
    } else if (name != "ExchangeFrom") {
      Gather(field.type(), field.In(value), items);
    }
  });
}
template <class Row>
void Gather(const Row& row, Items& items) {
  Gather(TypeOf<Row>(), const_cast<Row*>(&row), items);
}
Items In(std::initializer_list<TableBase*> tables) {
  Items items;
  for (TableBase* table : tables) {
    table->Load();
    for (size_t i = 0; i < table->Count(); i++) Gather(table->RecordType(), table->Row(i), items);
  }
  return items;
}
template <class Table, class F>
Items Where(Table& table, F&& fits) {
  Items items;
  for (const auto& row : table.DataList())
    if (fits(row)) Gather(row, items);
  return items;
}

Items OfBosses(const Config::WaveDetailData& waves) {
  Items items;
  for (const Config::WaveDetail& wave : waves.Wave)
    for (const Config::SpawnOnceBean& group : wave.WaveData)
      for (const Config::EnemySpawnerBean& enemy : group.Enemys)
        if (const auto* row = TbEnemyExpWeight.GetOrDefault(enemy.Id); row && row->IsBoss) Gather(*row, items);
  return items;
}

// "Bosses3": items that bosses drop from chapter 3 on.
void AddBosses(std::map<std::string, Items>& sources) {
  std::map<int, int> firstChapter;  // by item
  for (const Config::SecretStageDifficulty& bed : TbSecretStageDifficulty.DataList())
    for (const int item : bed.WaveDetail_Ref ? OfBosses(*bed.WaveDetail_Ref) : Items()) {
      int& first = firstChapter.emplace(item, bed.Chapter).first->second;
      first = std::min(first, bed.Chapter);
    }
  for (const auto& [item, chapter] : firstChapter) sources[fmt::format("Bosses{}", chapter)].insert(item);
}

std::map<std::string, Items> Sources() {
  std::map<std::string, Items> sources{
      {"Battles", Where(TbEnemyExpWeight, [](const Config::EnemyExpWeight& enemy) { return !enemy.IsBoss; })},
      {"Eggs", In({&TbItemDropPool})},
      {"Wishes", In({&TbGachaPoolDetail})},
      {"Tasks", In({&TbDailyTask, &TbWeeklyTask, &TbTaskProgressReward})},
      {"Chests", In({&TbTaskProgressReward})},
      {"Week", Where(TbTaskProgressReward, [](const auto& chest) { return chest.TaskType == TaskType::Weekly; })},
      {"Goals", In({&TbAchievementTask})},
      {"Shop", In({&TbResDailyDeal, &TbResPurchase, &TbResExchange})},
      {"Exchange", In({&TbResExchange})},
      {"Starter", In({&TbPackageStarter})},
      {"Wheel", In({&TbEndlessLuckyWheel})},
      {"BestTen", Where(TbLeaderboardRewardTires, [](const auto& band) { return band.EndRank == 10; })},
      {"MoonStamps", Where(TbActivityResExchange, [](const auto& good) { return good.Mode == "endless"; })},
      {"StairStamps", Where(TbActivityResExchange, [](const auto& good) { return good.Mode == "tower"; })},
      {"Sleepwalk", In({&TbEndlessStageInfo})},
      {"Stairs", In({&TbTowerEndlessWaveReward})},
      // By rules of the code.
      {"Salvage", {IdOf(ResType::Screw)}},
      {"Pets", {IdOf(ResType::Soul)}},
      {"Wished", {IdOf(ResType::Mithril)}},
      {"Time", {IdOf(ResType::Energy)}},
      {"Start", {1300000}}};
  for (const Config::ItemDropPool& pool : TbItemDropPool.DataList()) Gather(pool, sources["Battles"]);
  for (const Config::BattlePassDetail& level : TbBattlePassDetail.DataList()) {
    Gather(level.Pass1Reward, sources["Free"]);
    Gather(level.Pass2Reward, sources["Lantern"]);
    Gather(level.Pass3Reward, sources["Star"]);
  }
  for (const Config::ResMap& res : TbResMap.DataList())
    if (res.AutoRestoreByDay) sources["Daily"].insert(res.Id);
  for (const Config::MonthlyCardTemplate& card : TbMonthlyCardTemplate.DataList())
    if (!card.ProductId) Gather(card, sources["Daily"]);
  for (const Config::ItemBaseTypeInfo& item : TbItemBaseTypeInfo.DataList())
    if (item.HideInBag) sources["Events"].insert(item.Id);  // future events
  AddBosses(sources);
  return sources;
}
}  // namespace

void CheckOrigins(const std::function<void(const std::string&)>& fail) {
  const std::map<std::string, Items> sources = Sources();
  for (const Config::ItemBaseTypeInfo& item : TbItemBaseTypeInfo.DataList()) {
    std::istringstream named(item.ItemShowAccess.substr(item.ItemShowAccess.find(':') + 1));
    for (std::string source; std::getline(named, source, '+');)
      if (const auto found = sources.find(source); found == sources.end() || !found->second.count(item.Id))
        fail(fmt::format("item type {}: ItemShowAccess names the source '{}', which never gives this item", item.Id,
                         source));
  }
}
