// Levels, affixes and elements of equipment, and what others see of it.
#include <set>

#include "engine/Content.h"
#include "game/config/BattleEnums.h"
#include "game/config/Card.h"
#include "game/config/TaskConditionType.h"
#include "game/player/AffixUtil.h"
#include "game/player/EquipSubmitData.h"
#include "tests/Folders.h"
#include "tests/game/player/BagFixture.h"
#include "tests/game/player/ShopFixture.h"

using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;

namespace {
struct EquipDataTest : BagFixture {
  EquipDataTest() {
    tables.Set(Tables::TbEquipLevelUpConfig,
               std::vector<Config::EquipLevelUpConfig>{{.EquipType = EquipType::Weapon,
                                                        .AttrLevelParam = 0.5f,
                                                        .AttrbreakParam = 1,
                                                        .LevelUpResType = ResType::WeaponUpgrade,
                                                        .BaseLevelUpPrice = 10,
                                                        .LevelUpTireParam = 0.05f,
                                                        .LevelUpRankParam = 0.06f}});
    tables.Set(Tables::TbEquipBreakThroughConfig,
               std::vector<Config::EquipBreakThroughConfig>{{1, ResType::BreakThrough1, 4, 0, 0, 0.5f},
                                                            {2, ResType::BreakThrough2, 4, -2, 0, 0}});
    tables.Set(Tables::TbEquipResetCoinConfig,
               std::vector<Config::EquipResetCoinConfig>{{1, ResType::ResetCoin, 1, 0, 0, 1}});
  }
  void GiveAffixes(std::vector<Config::AffixBaseInfo> rows) { tables.Set(Tables::TbAffixBaseInfo, rows); }
};
using RealEquipTest = ShopFixture;
}  // namespace

TEST_F(EquipDataTest, LevelsStopAtEachTenthUntilTheBreakThrough) {
  EquipData& sword = Make(Sword);
  EXPECT_EQ(sword.GetLevelUpPrice(), (ResPrice{ResType::WeaponUpgrade, 12}));  // 10 + 1.1
  sword.lv = 10;
  EXPECT_FALSE(sword.CanLevelUp());
  EXPECT_EQ(sword.GetBreakThroughPrice(), (ResPrice{ResType::BreakThrough1, 6}));
  sword.EquipBreakThrough(true);
  EXPECT_TRUE(sword.isLocked);
  EXPECT_TRUE(sword.CanLevelUp());
  EXPECT_EQ(sword.GetMainPropertyValue(), 110);  // 10 * 5.5 * 2
  EXPECT_EQ(sword.GetResetPrice(), (ResPrice{ResType::ResetCoin, 2}));
  EXPECT_EQ(sword.GetBreakThroughPrice(), (ResPrice{ResType::BreakThrough2, 1}));  // never free
  sword.lv = 60;
  sword.breakLv = 5;
  EXPECT_FALSE(sword.CanBreakThrough());
  EXPECT_FALSE(sword.CanLevelUp());
  EXPECT_EQ(sword.GetLevelUpPrice(), ResPrice());
}

TEST_F(EquipDataTest, OneKeyGoesAsFarAsTheWalletAndAResetPaysBack) {
  EquipData& sword = Make(Sword);
  Wallet().AddRes(ResType::WeaponUpgrade, 12);
  EXPECT_FALSE(sword.CanOneKeyStrengthen());  // a single level is no more than the other button does
  Wallet().AddRes(ResType::WeaponUpgrade, 200);
  EXPECT_TRUE(sword.CanOneKeyStrengthen());
  sword.OneKeyStrengthen();
  EXPECT_EQ(sword.lv, 10);                                        // nothing to break through with
  EXPECT_EQ(Wallet().GetRes(ResType::WeaponUpgrade), 212 - 144);  // 9 * 10 + 1.1 * 45, each step rounded up
  Wallet().AddRes(ResType::BreakThrough1, 6);
  Save();
  sword.OneKeyStrengthen();
  EXPECT_FALSE(sword.isLocked);

  const int id = sword.itemId;
  Save();
  Kill();
  Start();
  EquipData& kept = *Bag().GetEquipData(id);
  EXPECT_EQ(kept.lv, 13);
  EXPECT_EQ(kept.breakLv, 1);
  kept.EquipReset();
  EXPECT_EQ(kept.lv, 1);
  EXPECT_EQ(kept.breakLv, 0);
  EXPECT_EQ(Wallet().GetRes(ResType::BreakThrough1), 6);
  EXPECT_LE(Wallet().GetRes(ResType::WeaponUpgrade), 212);
  EXPECT_GE(Wallet().GetRes(ResType::WeaponUpgrade), 212 - 12);
}

TEST_F(EquipDataTest, SalvageGivesMoreForWhatWasDrawn) {
  EXPECT_EQ(Make(Sword).GetTotalRecycleRes(), (ResAmounts{{ResType::Screw, 4}}));
  EXPECT_EQ(Make(Sword, ItemSource::Draw).GetTotalRecycleRes(),
            (ResAmounts{{ResType::Mithril, 2}, {ResType::Screw, 4}}));
  PetData& pet = MakePet(Egg);
  EXPECT_EQ(pet.GetTotalRecycleRes(), (ResAmounts{{ResType::Soul, 4}}));
  pet.IsEgg = false;
  EXPECT_EQ(pet.GetTotalRecycleRes(), (ResAmounts{{ResType::Soul, 8}}));
}

TEST_F(EquipDataTest, ARelicAffixAddsTheElementsOfItsCard) {
  GiveAffixes({{.AffixResName = "relic",
                .AffixData = {{.RelateSkill = "RelicCard",
                               .CustomData = R"({"cardId":7})",
                               .ElementList = {ElementType::Fire}}}},
               {.AffixResName = "storm", .AffixData = {{.ElementList = {ElementType::Wind}}}},
               {.AffixResName = "skill", .AffixData = {{.ElementList = {ElementType::Knife}}}}});
  tables.Set(Tables::TbCardDataBase, std::vector<Config::CardDataBase>{{.Id = 7, .CardType = CardType::GlobalSkill}});
  tables.Set(Tables::TbCardDataDetailSkill,
             std::vector<Config::CardDataDetail_Skill>{{.Id = 7, .RelateEffect = "skill"}});
  EquipData& sword = Make(Sword);
  sword.fixedAffixes = {{"relic", {}}};
  sword.randomAffixes = {{"storm", {}}};
  EXPECT_THAT(sword.GetEquipElementType(), ElementsAre(ElementType::Fire, ElementType::Knife, ElementType::Wind));
}

TEST_F(EquipDataTest, AnUnreadableAffixIsNamedAndGivesNothing) {
  GiveAffixes(
      {{.AffixResName = "outer",
        .AffixData = {{.AffixType = AffixType::Effect, .RelateSkill = "GlobalSkill", .TriggeredResName = {"inner"}}}},
       {.AffixResName = "inner", .AffixData = {{.RelateSkill = "CalcAttribute", .CustomData = "{"}}}});
  ShopFixture::Errors errors;
  EXPECT_THAT(AffixUtil::CreateAffixValues("outer", 1, Tire::Common), ElementsAre(0));
  EXPECT_THAT(errors.lines, ElementsAre(HasSubstr("计算词条inner解析CustomData出错! {")));
}

TEST_F(EquipDataTest, RolledValuesLieOnTheStepsOfTheirRange) {
  GiveAffixes({{.AffixResName = "a",
                .AffixData = {{.RelateSkill = "CalcAttribute",
                               .CustomData = R"({"minValue":-10, "maxValue":-20, "partCount":4, "showFormat":"F1"})",
                               .DescKey = "less {0}",
                               .AffixTire = Tire::Rare}}}});
  std::set<float> rolled, higher;
  for (int i = 0; i < 200; i++) {
    rolled.insert(AffixUtil::CreateAffixValues("a", 1, Tire::Common).at(0));
    higher.insert(AffixUtil::CreateAffixValues("a", 2, Tire::Legendary).at(0));
  }
  EXPECT_THAT(rolled, ElementsAre(-17.5f, -15, -12.5f, -10));
  EXPECT_FLOAT_EQ(*higher.rbegin(), -17);  // 1 + 0.2 + 0.5
  EXPECT_EQ(AffixUtil::GetAffixDescWithName("a", {-12.5f}, false), "less <color=#08CC24>12.5</color>");
  EXPECT_EQ(AffixUtil::GetAffixDescWithNameNotCalc("a", 2, Tire::Legendary, false),
            "less <color=#08CC24>17.0~29.8</color>");
  EXPECT_EQ(AffixUtil::GetAffixDescWithNameAll("a", {-12.5f}, false), "less <color=#08CC24>12.5(10.0~20.0)</color>");
}

TEST_F(EquipDataTest, SubmittedEquipmentContainsTheWornItems) {
  int sword = Make(Sword).itemId, pet = MakePet(Egg).itemId;
  Bag().GetEquipData(sword)->lv = 3;
  Bag().GetEquipData(sword)->randomAffixes = {{"a", {1.5f, 2.5f}}};
  Bag().GetPetData(pet)->MainAffix = "purr";
  OrderedMap<EquipType, int> worn{{EquipType::Pet, pet}, {EquipType::Ring, 999}, {EquipType::Weapon, sword}};
  Json sent = ToJson(EquipSubmitData::CreateFromEquippedItems(worn, Bag()));
  EXPECT_EQ(sent.Write(), R"([{"n":"51","l":1,"b":0,"fa":[],"ra":[],"fv":[],"rv":[],"ma":"purr"},)"
                          R"({"n":"21","l":3,"b":0,"fa":[],"ra":["a"],"fv":[],"rv":[[1.5,2.5]],"ma":""}])");
  auto seen = EquipSubmitData::ReadOthers(sent);
  EXPECT_EQ(seen.at(1).GetMainPropertyValue(), Bag().GetEquipData(sword)->GetMainPropertyValue());
}

TEST_F(EquipDataTest, EquipmentSentByOtherPlayersIsClamped) {
  std::string names = R"("a")";
  for (int i = 0; i < 1000; i++) names += R"(,"a")";
  std::string item = R"({"n":"21","l":2147483647,"b":-5,"fa":["x","y"],"fv":[[1]],"ra":[)" + names + "]}";
  auto seen = EquipSubmitData::ReadOthers(Json::Parse("[" + item + R"(,{"n":"none"},{"n":"9"},{},{},{}])"));
  ASSERT_EQ(seen.size(), 4);
  EXPECT_EQ(seen[0].level, 999);
  EXPECT_EQ(seen[0].breakLevel, 0);
  EXPECT_EQ(seen[0].fixedAffixValues, (std::vector<std::vector<float>>{{1}, {}}));
  EXPECT_EQ(seen[0].randomAffixData.size(), 20);
  EXPECT_EQ(seen[0].randomAffixValues.size(), 20);
  for (int unknown : {1, 2}) EXPECT_EQ(seen[unknown].GetMainPropertyValue(), 0);
}

// ---- With the real tables

TEST_F(RealEquipTest, EveryItemGetsDifferentAffixesThatReadWell) {
  Content::Open(ContentFolder);
  BagData& bag = Profile().bagData;
  Errors errors;
  for (const Config::ItemBaseInfo& row : Tables::TbItemBaseInfo.DataList()) {
    if (!row.EquipName_Ref) continue;
    std::unique_ptr<ItemData> item = bag.MakeEquipOnlyByItemId(row.Id, ItemSource::Default);
    const auto& equip = dynamic_cast<const BaseEquipData&>(*item);
    std::vector<std::string> names = equip.GetEquipAffix();
    EXPECT_EQ(names.size(), std::set(names.begin(), names.end()).size()) << row.Id;
    EXPECT_EQ(names.size(), row.EquipName_Ref->AffixCount) << row.Id;
    EXPECT_LE(std::ranges::count(equip.randomPools, "wonders"), row.Rank > 1) << row.Id;
    for (const std::string& name : names) {
      std::vector<float> values = equip.GetCustomValues(name);
      for (const std::string& text : {AffixUtil::GetAffixDescWithName(name, values, true),
                                      AffixUtil::GetAffixDescWithNameNotCalc(name, row.Rank, row.Tire, true),
                                      AffixUtil::GetAffixDescWithNameAll(name, values, true)}) {
        EXPECT_EQ(text.find('{'), text.npos) << text;
        EXPECT_EQ(text.find("Affix:"), text.npos) << text;
      }
    }
  }
  EXPECT_THAT(errors.lines, IsEmpty());
}

TEST_F(RealEquipTest, AllAtOnceMayBreakThroughAtTheHighestLevel) {
  BagData& bag = Profile().bagData;
  for (const auto& row : Tables::TbResMap.DataList()) Profile().resData.AddRes(row.ResType, 10'000'000);
  // Up to level 20, 50 and 70; the tables have no price for a seventh break-through.
  for (auto [refItemId, more] : {std::pair{21100110, 1}, {21500340, 1}, {21700260, 0}}) {
    EquipData &byHand = *bag.GetEquipData(bag.CreateEquipByItemId(refItemId, ItemSource::Default)),
              &atOnce = *bag.GetEquipData(bag.CreateEquipByItemId(refItemId, ItemSource::Default));
    while (byHand.CanLevelUp() || byHand.CanBreakThrough())
      byHand.CanLevelUp() ? byHand.EquipLevelUp(false) : byHand.EquipBreakThrough(false);
    atOnce.OneKeyStrengthen();
    EXPECT_EQ(byHand.lv, byHand.GetMaxLevel());
    EXPECT_EQ(std::pair(atOnce.lv, atOnce.breakLv), std::pair(byHand.lv, byHand.breakLv + more)) << refItemId;
  }
}

TEST_F(RealEquipTest, ARerollBringsAWonderOnlyWhereThereWasNone) {
  BagData& bag = Profile().bagData;
  EquipData& sword = *bag.GetEquipData(bag.CreateEquipByItemId(21100240, ItemSource::Default));
  std::ranges::fill(sword.randomPools, "small");
  auto wonders = [&] {
    int count = 0;
    for (int i = 0; i < 200; i++) {
      sword.RemakeEquip();
      count += sword.IsRemakeContainingSuperAffix();
      bag.GiveUpRemakeEquip(sword);
    }
    return count;
  };
  EXPECT_GT(wonders(), 20);
  sword.randomAffixes.back() = {"Wonder_TwoPlates", {}};
  sword.randomPools.back() = "wonders";
  EXPECT_EQ(wonders(), 0);
}

TEST_F(RealEquipTest, ARerollKeepsLockedAffixesAndWaitsForAnAnswer) {
  BagData& bag = Profile().bagData;
  EquipData& sword = *bag.GetEquipData(bag.CreateEquipByItemId(21200450, ItemSource::Default));
  ASSERT_EQ(sword.randomAffixes.size(), 5);
  bag.LockEquipAffix(sword.itemId, 1, true);
  for (int i = 0; i < 100; i++) {
    std::vector<AffixEntry> before = sword.randomAffixes;
    bag.RemakeEquip(sword.itemId);
    EXPECT_EQ(sword.randomAffixes, before);
    std::vector<AffixEntry> offered = sword.GetRemakeTempAffix();
    ASSERT_EQ(offered.size(), 5);
    EXPECT_EQ(offered[1], before[1]);
    if (i % 2) {
      bag.GiveUpRemakeEquip(sword);
      EXPECT_EQ(sword.randomAffixes, before);
    } else {
      bag.ConfirmRemakeEquip(sword);
      EXPECT_EQ(sword.randomAffixes, offered);
    }
    EXPECT_FALSE(sword.GetIsMaking());
    EXPECT_LE(std::ranges::count(sword.randomPools, "wonders"), 1);
  }
  EXPECT_EQ(sword.remakeCount, 100);
  EXPECT_EQ(Count(TaskConditionType::ReformEquip), 100);
}
