#include <fmt/format.h>

#include <numeric>

#include "game/config/Equip.h"
#include "game/config/Gacha.h"
#include "game/config/ResType.h"
#include "game/config/TaskConditionType.h"
#include "tests/game/player/ShopFixture.h"

using testing::ElementsAre;
using testing::IsEmpty;

namespace {
Tire TireOf(int itemId) { return Bag().GetItemBaseData(itemId)->GetItemBaseInfo().Tire; }

using GachaTest = ShopFixture;

// A pool with simple weights. Its common, legendary and mythical parts give the rings 2, 4 and 5.
struct PityTest : SaveFixture {
  std::vector<Config::GachaPoolDetail> subPools = {SubPool("common", Tire::Common, 2),
                                                   SubPool("legendary", Tire::Legendary, 4),
                                                   SubPool("myth", Tire::Myth, 5),
                                                   {.PoolName = "empty", .Tire = Tire::Rare}};
  Config::GachaPoolBase pool{.PoolKey = "pool",
                             .PoolType = "type",
                             .DrawItemCount = 1,
                             .DrawPool = {"common", "legendary", "myth", "empty"},
                             .PoolWeight = {1, 0, 0, 1}};

  PityTest() {
    tables.Set(Tables::TbItemBaseTypeInfo, std::vector<Config::ItemBaseTypeInfo>{
                                               {.Id = 1, .ItemType = ItemType::Equip, .EquipType = EquipType::Ring}});
    std::vector<Config::ItemBaseInfo> items;
    std::vector<Config::EquipBaseInfo> equips;
    for (int id = 1; id <= 5; id++) {
      items.push_back({id, 1, 1, static_cast<Tire>(id), std::to_string(id)});
      equips.push_back({.EquipName = std::to_string(id)});
    }
    tables.Set(Tables::TbItemBaseInfo, items);
    tables.Set(Tables::TbEquipBaseInfo, equips);
  }
  static Config::GachaPoolDetail SubPool(const char* name, Tire tire, int itemId) {
    return {.PoolName = name, .Tire = tire, .ItemWeightList = {{.ItemId = itemId, .ItemWeight = 1}}};
  }
  // The ids of the drawn items, draw by draw.
  std::string Draw(int count, const std::string& rules) {
    tables.Set(Tables::TbGachaPoolType, std::vector<Config::GachaPoolType>{{"type", rules}});
    tables.Set(Tables::TbGachaPoolDetail, subPools);
    tables.Set(Tables::TbGachaPoolBase, std::vector{pool});
    std::string drawn;
    for (int i = 0; i < count; i++) {
      for (int id : Gacha().DrawOnce("pool")) drawn += std::to_string(Profile().bagData.GetItemBaseData(id)->refItemId);
      drawn += ' ';
    }
    return drawn;
  }
  static int Pity(Tire tire) { return Gacha().GetGachaPoolTypeData("type").PityDict.Get(tire); }
};
const char* const Legendary4Myth6 = R"([{"tire":"Legendary", "count":4}, {"tire":5, "count":6}])";
}  // namespace

TEST_F(PityTest, ATierComesAtTheLatestWhenItIsDue) {
  pool.PoolWeight = {1'000'000'000, 1, 1, 0};
  EXPECT_EQ(Draw(13, Legendary4Myth6), "2 2 2 4 2 5 2 4 2 2 2 4 5 ");  // both at the twelfth: one waits
  EXPECT_THAT(Gacha().GetGachaPoolTypeData("type").GetShowRules(),
              ElementsAre(GuaranteeRule{Tire::Legendary, 3}, GuaranteeRule{Tire::Myth, 6}));
  EXPECT_EQ(Gacha().TotalDrawCount, 13);
  EXPECT_EQ(Profile().progressData.GetData(TaskConditionType::TotalGacha), 13);
}
TEST_F(PityTest, ATierDrawnByChanceResetsItsCount) {
  pool.PoolWeight = {0, 1, 0, 0};
  EXPECT_EQ(Draw(2, Legendary4Myth6), "4 4 ");
  EXPECT_EQ(Pity(Tire::Legendary), 0);
  EXPECT_EQ(Pity(Tire::Myth), 2);
}
TEST_F(PityTest, EverySlotOfADrawGivesSomething) {
  pool.PoolWeight = {1'000'000'000, 1, 1, 1'000'000'000};  // the last one is empty
  pool.DrawItemCount = 3;
  EXPECT_EQ(Draw(1, R"([{"tire":"Legendary", "count":1}, {"tire":"Myth", "count":1}])"), "452 ");
  pool.DrawItemCount = 0;
  EXPECT_EQ(Draw(1, Legendary4Myth6), " ");
  EXPECT_EQ(Pity(Tire::Legendary), 1);
  pool.DrawItemCount = 1;
  ShopFixture::Errors errors;
  EXPECT_EQ(Draw(1, R"([{"tire":"Rare", "count":1}])"), "2 ");
  EXPECT_THAT(errors.lines, ElementsAre("抽奖池配置错误.保底类型Rare的池子不存在!!!!"));
}
TEST_F(PityTest, FixedResultsGiveWayToGuarantees) {
  tables.Set(Tables::TbGachaPoolFixed, std::vector<Config::GachaPoolFixed>{{"fixed", {{2, {3}}, {4, {3}}, {5, {}}}}});
  pool.FixedRule = "fixed";
  pool.PoolWeight = {1'000'000'000, 1, 1, 0};
  EXPECT_EQ(Draw(5, Legendary4Myth6), "2 3 2 4 2 ");
}

// ---- The real tables

TEST_F(GachaTest, APlayerDrawsThroughTheFirstPool) {
  Wallet().AddRes(ResType::GotchaCoin, 10'000);
  EXPECT_THAT(Gacha().GetEnableDrawPool(), ElementsAre("pool_gacha_start", "quarter_2026_3", "wish_1"));
  const Config::GachaPoolBase& row = Gacha().GetGachaPoolData("pool_gacha_start").GetGachaBaseInfo();
  std::vector<Tire> tires;
  while (Gacha().GetGachaPoolData(row.PoolKey).IsPoolEnable()) {
    const DrawOrder order = Gacha().GetGachaPoolData(row.PoolKey).SingleDraw();
    ASSERT_TRUE(Gacha().MayDraw(order));
    std::vector<int> drawn = Gacha().PayAndDraw(order);
    ASSERT_EQ(drawn.size(), 1u);
    EXPECT_EQ(Profile().bagData.GetItemBaseData(drawn[0])->source, ItemSource::Draw);
    tires.push_back(TireOf(drawn[0]));
  }
  EXPECT_EQ(tires.size(), 30u);
  EXPECT_GE(tires[0], Tire::Rare);
  EXPECT_GE(std::ranges::count(tires, Tire::Legendary), 3);
  EXPECT_EQ(Gacha().GetEnableDrawPool().front(), "quarter_2026_3");
  Save();
  Kill();
  Start();
  EXPECT_EQ(Gacha().GetGachaPoolData(row.PoolKey).drawCount, 30);
  EXPECT_FALSE(Gacha().GetGachaPoolData(row.PoolKey).IsPoolEnable());
}

TEST_F(GachaTest, TheLastDrawsOfAPoolCostAsMuchEachAsTen) {
  GachaPoolData& pool = Gacha().GetGachaPoolData("pool_gacha_start");
  Wallet().ClearRes(ResType::GotchaCoin);
  Wallet().AddRes(ResType::GotchaCoin, 900 + 90 - 1);
  pool.drawCount = 30 - 11;
  EXPECT_EQ(Gacha().PayAndDraw(pool.MultiDraw()).size(), 10u);
  EXPECT_FALSE(Gacha().MayDraw(pool.MultiDraw()));  // a coin is missing
  Wallet().AddRes(ResType::GotchaCoin, 1);
  ASSERT_TRUE(Gacha().MayDraw(pool.MultiDraw()));
  EXPECT_EQ(Gacha().PayAndDraw(pool.MultiDraw()).size(), 1u);
  EXPECT_EQ(Wallet().GetRes(ResType::GotchaCoin), 0);
  EXPECT_EQ(Count(TaskConditionType::TotalGacha10s), 2);
  for (const DrawOrder& order : {pool.SingleDraw(), pool.MultiDraw()}) EXPECT_FALSE(Gacha().MayDraw(order));
}

TEST_F(GachaTest, EveryPoolGivesItemsAndKeepsItsGuarantees) {
  const std::vector<GuaranteeRule> promises = Gacha().GetGachaPoolTypeData("wish").GetGuaranteeRule();
  OrderedMap<Tire, int> since;  // draws without it; a Legendary may wait for a Myth that is due in the same draw
  for (const Config::GachaPoolBase& pool : Tables::TbGachaPoolBase.DataList())
    for (int i = 0; i < 20; i++) {
      std::vector<int> drawn = Gacha().DrawOnce(pool.PoolKey);
      ASSERT_EQ(drawn.size(), 1u) << pool.PoolKey;
      Tire tire = TireOf(drawn[0]);
      if (pool.PoolType != "wish") continue;
      for (const auto& [rare, count] : promises) {
        since[rare] = tire == rare ? 0 : since[rare] + 1;
        EXPECT_LT(since[rare], count + (rare == Tire::Legendary)) << EnumName(rare);
      }
    }
}

TEST_F(GachaTest, AGuaranteedMythComesBeforeALegendary) {
  GachaPoolTypeData& wishes = Gacha().GetGachaPoolTypeData("wish");
  for (const auto& [tire, count] : wishes.GetGuaranteeRule()) wishes.PityDict[tire] = count - 1;
  for (Tire due : {Tire::Myth, Tire::Legendary}) EXPECT_EQ(TireOf(Gacha().DrawOnce("wish_1").at(0)), due);
}

TEST_F(GachaTest, StagesAndSeasonsOpenAndCloseThePools) {
  EXPECT_EQ(Gacha().GetEnableDrawPool().back(), "wish_1");
  EXPECT_THAT(Gacha().GetEnableExchangePool(), ElementsAre("foil_Myth_1", "foil_Legendary_1"));
  Profile().stageData.SetStageState(2, 3, StageType::Normal, StageState::Finishing, true);
  EXPECT_EQ(Gacha().GetEnableDrawPool().back(), "wish_2");
  EXPECT_THAT(Gacha().GetEnableExchangePool(), ElementsAre("foil_Myth_2", "foil_Legendary_2"));
  SetTime(2026, 9, 30, 23, 59);
  EXPECT_EQ(Gacha().GetEnableDrawPool()[1], "quarter_2026_3");
  SetTime(2026, 10, 1);
  EXPECT_EQ(Gacha().GetEnableDrawPool()[1], "quarter_2026_4");
}

TEST_F(GachaTest, AnExchangeGivesEachItemOnce) {
  GachaExchangePoolData& foil = Gacha().GetGachaExchangePoolData("foil_Myth_1");
  int itemId = foil.GetGachaExchangeBaseInfo().ExchangeItem[0];
  EXPECT_TRUE(foil.CanExchangeItem(itemId));
  EXPECT_EQ(Profile().bagData.GetItemBaseData(foil.ExchangeItem(itemId))->source, ItemSource::Exchange);
  EXPECT_FALSE(foil.CanExchangeItem(itemId));
  EXPECT_TRUE(foil.CanExchangeItem(foil.GetGachaExchangeBaseInfo().ExchangeItem[1]));
  EXPECT_EQ(Gacha().GetExchangeCount("foil_Myth_1", itemId), 1);
}

TEST_F(GachaTest, FreeDrawsComeBackAtMidnight) {
  SetTime(2026, 7, 31, 20);
  EXPECT_TRUE(Gacha().CheckCanFreeDraw()) << "the island shows it before the window is opened for the first time";
  Gacha().GetGachaPoolTypeData("start").UseFreeDraw();
  auto type = []() -> GachaPoolTypeData& { return Gacha().GetGachaPoolTypeData("wish"); };
  EXPECT_TRUE(type().CanFreeDraw());
  type().UseFreeDraw();
  EXPECT_FALSE(type().CanFreeDraw());
  EXPECT_EQ(type().GetNextFreeDrawTime(), DateTime(2026, 8, 1));
  for (int i = 0; i < 2; i++) {
    EXPECT_TRUE(type().CanVideoDraw());
    EXPECT_TRUE(Gacha().CheckCanFreeDraw());
    type().UseVideoDraw();
  }
  EXPECT_FALSE(type().CanVideoDraw());
  EXPECT_FALSE(Gacha().CheckCanFreeDraw());
  SetTime(2026, 8, 1);
  EXPECT_TRUE(Gacha().CheckCanFreeDraw()) << "the island shows it before the window is opened";
  EXPECT_TRUE(type().CanFreeDraw());
  EXPECT_TRUE(type().CanVideoDraw());
}

TEST_F(GachaTest, FreeDrawsOfClosedPoolsAreNotAnnounced) {
  GachaPoolTypeData& wish = Gacha().GetGachaPoolTypeData("wish");
  wish.UseFreeDraw(), wish.UseVideoDraw(), wish.UseVideoDraw();
  EXPECT_TRUE(Gacha().CheckCanFreeDraw());
  Gacha().GetGachaPoolData("pool_gacha_start").drawCount = 30;  // all of them
  EXPECT_FALSE(Gacha().CheckCanFreeDraw());
}

TEST_F(PityTest, SeveralFreeDrawsADayHaveHoursBetweenThem) {
  tables.Set(Tables::TbGachaPoolType,
             std::vector<Config::GachaPoolType>{{.PoolType = "type", .FreeDrawCount = 2, .FreeDrawHour = 4}});
  GachaPoolTypeData& type = Gacha().GetGachaPoolTypeData("type");  // at noon
  type.UseFreeDraw();
  EXPECT_EQ(type.GetNextFreeDrawTime().Hour(), 16);
  Calendar::Skip({4 * TimeSpan::PerHour - TimeSpan::PerSecond});
  EXPECT_FALSE(type.CanFreeDraw());
  Calendar::Skip({TimeSpan::PerSecond});
  EXPECT_TRUE(type.CanFreeDraw());
}

TEST_F(GachaTest, PoolsThatTheTablesLackDoNoHarm) {
  Restart("gacha", R"({"gachaPool": {"gone": {"poolKey": "gone", "drawCount": 3}},
                       "gachaPoolType": {"gone": {"poolTypeKey": "gone", "drawCount": 3}}})");
  Errors errors;
  EXPECT_TRUE(Gacha().CheckCanFreeDraw());
  EXPECT_TRUE(errors.lines.empty());
  EXPECT_EQ(Gacha().GetEnableDrawPool().size(), 3u);
  EXPECT_THROW(Gacha().DrawOnce("gone"), KeyNotFound);
  EXPECT_EQ(Gacha().TotalDrawCount, 0);
  EXPECT_EQ(Gacha().gachaPoolType.Find("gone")->drawCount, 3);
}

// The chances in the window hold; guarantees only add to them. `--gtest_filter=*ShownChances*` prints the shares.
TEST_F(GachaTest, ShownChancesHoldOverAHundredThousandDraws) {
  constexpr int Draws = 100'000;
  SetTime(2026, 7, 31, 20);
  for (const std::string& key : Gacha().GetEnableDrawPool()) {
    const Config::GachaPoolBase& pool = Tables::TbGachaPoolBase.Get(key);
    OrderedMap<Tire, double> shown, promised, drawn;  // percent
    double total = std::accumulate(pool.PoolWeight.begin(), pool.PoolWeight.end(), 0.0);
    for (size_t i = 0; i < pool.PoolWeight.size(); i++)
      shown[pool.DrawPool_Ref[i]->Tire] += 100 * pool.PoolWeight[i] / total;
    for (const GuaranteeRule& rule : Gacha().GetGachaPoolTypeData(pool.PoolType).GetGuaranteeRule())
      promised[rule.tire] = 100.0 / rule.count;
    for (int i = 0; i < Draws; i++)
      for (int itemId : Gacha().DrawOnce(key)) {
        drawn[TireOf(itemId)] += 100.0 / Draws;
        Bag().DeleteItemById(itemId);
      }
    for (const auto& [tire, chance] : shown) {
      fmt::print("{:20} {:10} shown {:5.2f} %  drawn {:5.2f} %\n", key, EnumName(tire), chance, drawn[tire]);
      if (promised.Find(tire)) EXPECT_GT(drawn[tire], std::max(chance, promised[tire]) - 0.2) << key;
    }
    // The other tiers keep their shown ratio.
    EXPECT_NEAR(drawn[Tire::Rare] / drawn[Tire::Uncommon], shown[Tire::Rare] / shown[Tire::Uncommon], 0.02) << key;
  }
}
