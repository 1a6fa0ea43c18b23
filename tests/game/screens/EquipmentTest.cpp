#include "ScreenFixture.h"
#include "framework/Localization.h"
#include "game/battle/entity/EntityTargetable.h"
#include "game/common/CloudBackend.h"
#include "game/common/HubHero.h"
#include "game/config/AttributeType.h"
#include "game/config/ResType.h"
#include "game/player/AffixUtil.h"
#include "game/screens/common/ItemCells.h"
#include "game/screens/equipment/UIConfirmDialogReset.h"
#include "game/screens/equipment/UIEquipPackPanel.h"

namespace {
const std::string Down = "UIEquipPackPanel/m_goDownLayer/", Break = Down + "m_goBottom/m_goBreak/",
                  Level = Down + "m_goEquipLevelUp/m_goConsumeItem/", Dialog = "UIConfirmDialog/center/";

struct EquipmentTest : ScreenFixture {
  EquipmentTest() {
    StartUp();
    Profile().unlockData.unlockedPhaseIDs = {"remakeSystem", "equipTypeRing"};
  }
  static BagData& Bag() { return Profile().bagData; }
  static int Give(int refItemId) { return Bag().CreateEquipByItemId(refItemId, ItemSource::Loot); }
  static int Worn() { return Bag().GetCurrentWeaponData()->itemId; }
  static UIEquipPackPanel& Panel() { return *Windows::Find<UIEquipPackPanel>(); }
  static void TapCell(int itemId) {
    for (Widget* widget : Panel().Widgets())
      if (auto* cell = dynamic_cast<UIWidgetItemSlot*>(widget); cell && cell->ItemId() == itemId)
        return Tap(*cell->Find("m_btnTireBg"));
    ADD_FAILURE() << "no cell for " << itemId;
  }
  static void Answer(const char* button) {
    Seconds(0.5);
    Tap(Dialog + button);
    Seconds(0.5);
  }
  static std::vector<std::string> TextsBelow(const std::string& path, const std::string& label) {
    std::vector<std::string> texts;
    for (const auto& child : At(path).Children()) texts.push_back(child->Find(label)->Get<Label>()->Text());
    return texts;
  }
};

TEST_F(EquipmentTest, EachPieceKeepsAndShowsItsOwnLevel) {
  const int former = Worn(), find = Give(21100140);
  Bag().GetEquipData(former)->lv = 9;
  Show("UIEquipPackPanel");
  TapCell(find);
  EXPECT_EQ(At(Down + "m_goEquipLevelUp/m_goMainValue/m_tmpAttrValue").Get<Label>()->Text(),
            std::to_string(Bag().GetEquipData(find)->GetMainPropertyValue()));
  Tap(Down + "m_btnEquip");
  Seconds(0.5);
  EXPECT_EQ(Worn(), find);
  EXPECT_EQ(Bag().GetEquipData(find)->lv, 1);
  EXPECT_EQ(Bag().GetEquipData(former)->lv, 9);
}

TEST_F(EquipmentTest, WhatIsWornHidesTheShapeOfItsEmptySlot) {
  Profile().unlockData.unlockedPhaseIDs.push_back("petSystem");
  const std::string top = "UIEquipPackPanel/m_goTopLayer/",
                    ring = top + "m_goEquippedLayer/m_itemEquippedItem3/root/m_goEquipType/m_tmpEquipType/shape",
                    pet = top + "SlimerLayer/m_btnPet/equipType/m_textEquipTypePet/shape";
  for (const bool isWorn : {false, true}) {
    if (isWorn)
      for (const int item : {23100110, 24600110}) Bag().EquipItem(Give(item));
    Show("UIEquipPackPanel");
    for (const std::string& shape : {ring, pet}) EXPECT_NE(At(shape).IsActiveInTree(), isWorn) << shape;
    Windows::Close<UIEquipPackPanel>();
  }
}

TEST_F(EquipmentTest, SalvagePaysOnceAlsoWhenTheWindowIsClosedMeanwhile) {
  int item = Give(21100110), kept = Give(21100110);
  ResAmounts yield = Bag().GetEquipData(item)->GetTotalRecycleRes();
  int before = Wallet().GetRes(ResType::Screw);
  Show("UIEquipPackPanel");
  Tap(Break + "breakMood/m_btnBreakOff");
  TapCell(Worn());
  EXPECT_TRUE(Panel().breakItemList.empty());
  TapCell(item);
  Tap(Break + "m_btnConfirmBreak");
  TapCell(kept);  // too late to join
  Windows::Close<UIEquipPackPanel>();
  Seconds(1);
  EXPECT_FALSE(Bag().GetEquipData(item));
  EXPECT_TRUE(Bag().GetEquipData(kept));
  EXPECT_EQ(Wallet().GetRes(ResType::Screw), before + yield.Get(ResType::Screw));
}

TEST_F(EquipmentTest, SalvagingLockedOrPreciousItemsNeedsConfirmation) {
  int precious = Give(21100140), strengthened = Give(21100110);
  Bag().GetEquipData(strengthened)->breakLv = 4;
  ASSERT_TRUE(Bag().GetEquipData(precious)->isLocked);
  Show("UIEquipPackPanel");
  Tap(Break + "breakMood/m_btnBreakOff");
  TapCell(strengthened);
  Tap(Break + "m_btnConfirmBreak");
  Answer("m_btnCancel");
  EXPECT_TRUE(Bag().GetEquipData(strengthened));
  TapCell(strengthened);
  TapCell(precious);
  Answer("m_btnCancel");
  EXPECT_TRUE(Panel().breakItemList.empty());
  TapCell(precious);
  Answer("m_btnOk");
  EXPECT_TRUE(Panel().breakItemList.Contains(precious));
  Tap(Break + "m_btnConfirmBreak");
  Answer("m_btnCancel");
  EXPECT_TRUE(Bag().GetEquipData(precious));
  Tap(Break + "m_btnConfirmBreak");
  Answer("m_btnOk");
  EXPECT_FALSE(Bag().GetEquipData(precious));
  EXPECT_FALSE(Panel().IsBreakMode);
}

TEST_F(EquipmentTest, ButtonsActOnTheItemWhoseDetailsAreShown) {
  int other = Give(21100110);
  auto canEquip = [] { return At(Down + "m_btnEquip").Get<Button>()->interactable; };
  Show("UIEquipPackPanel");
  TapCell(other);
  EXPECT_TRUE(canEquip());
  At(Down + "m_goBottom/m_itemSort").Get<Dropdown>()->SetValue(1);  // the worn one is chosen now
  EXPECT_FALSE(canEquip());

  TapCell(other);
  Bag().DeleteEquipById(other);
  Panel().RefreshAllItem();
  EXPECT_TRUE(At(Level + "m_btnLevelUp").IsActiveInTree());  // of the worn one again
}

TEST_F(EquipmentTest, ALockSurvivesAGameThatEndsWithTheBagOpen) {
  int item = Give(21100110);
  Save();
  Show("UIEquipPackPanel");
  TapCell(item);
  Tap(Down + "EquipItemLayer/SpoilPanel/Details/m_btnItemLock");
  Save();
  Kill();
  Start();
  EXPECT_TRUE(Bag().GetEquipData(item)->isLocked);
}

TEST_F(EquipmentTest, ALevelIsPaidInFullAndReachesTheHero) {
  EquipData& weapon = *Bag().GetCurrentWeaponData();
  ResPrice price = weapon.GetLevelUpPrice();
  int told = 0;
  EquipChangeEvent.Add(&weapon, [&](EquipType, int) { told++; });
  Wallet().ClearRes(price.type);
  Wallet().AddRes(price.type, price.amount - 1);
  Show("UIEquipPackPanel");
  Tap(Level + "m_btnLevelUp");
  EXPECT_EQ(weapon.lv, 1);
  EXPECT_EQ(Wallet().GetRes(price.type), price.amount - 1);

  Wallet().AddRes(price.type, 1);
  Tap(Level + "m_btnLevelUp");
  Windows::Close<UIEquipPackPanel>();
  EXPECT_EQ(weapon.lv, 2);
  EXPECT_EQ(Wallet().GetRes(price.type), 0);
  EXPECT_EQ(told, 1);
}

TEST_F(EquipmentTest, SalvagingManySparesWornLockedAndBetterItems) {
  int common = Give(21100110), rare = Give(22100130), higher = Give(21100210), locked = Give(21200110);
  Bag().LockEquipById(locked, true);
  int worn = Worn(), closed = 0;
  ShowRecycle(EquipType::Weapon, [&] { closed++; });
  Seconds(0.5);
  Tap("UIRecycleEquipPanel/m_btnRecycle");
  Tap("UIRecycleEquipPanel/m_btnClose");  // not while it works
  Seconds(0.5);
  EXPECT_FALSE(Bag().GetEquipData(common));
  for (int id : {rare, higher, locked, worn}) EXPECT_TRUE(Bag().GetEquipData(id)) << id;

  At("UIRecycleEquipPanel/filter/m_dropTire").Get<Dropdown>()->SetValue(2);
  Tap("UIRecycleEquipPanel/m_btnRecycle");
  Seconds(0.5);
  EXPECT_FALSE(Bag().GetEquipData(rare));
  EXPECT_TRUE(Bag().GetEquipData(higher));
  EXPECT_EQ(closed, 0);

  int spared = Give(21100110);
  At("UIRecycleEquipPanel/filter/m_dropTire").Get<Dropdown>()->SetValue(0);
  Tap("UIRecycleEquipPanel/ItemScrollView/Viewport/m_itemContent/1/m_btnTireBg");  // deselected: none is left
  Tap("UIRecycleEquipPanel/m_btnRecycle");
  Seconds(0.5);
  Tap("UIRecycleEquipPanel/m_btnRecycle");
  EXPECT_TRUE(Bag().GetEquipData(spared));
  Tap("UIRecycleEquipPanel/m_btnClose");
  EXPECT_EQ(closed, 1);
}

TEST_F(EquipmentTest, APreviewListsWhatTheRankAllowsTheBestFirst) {
  const std::string grid = "UIMysteryEquipPanel/affixScroll/Viewport/m_itemAffixGrid";
  std::vector<std::string> names[2];
  for (int rank : {1, 2}) {
    ShowMysteryEquipPanel(21100040 + 100 * rank);
    Seconds(0.5);
    names[rank - 1] = TextsBelow(grid, "m_tmpAffixName");
    EXPECT_EQ(std::set(names[rank - 1].begin(), names[rank - 1].end()).size(), names[rank - 1].size());
  }
  EXPECT_LT(names[0].size(), names[1].size());  // wonders ask for rank II, and are the best there is
  EXPECT_NE(names[0].front(), names[1].front());
  EXPECT_EQ(names[0].back(), names[1].back());
}

TEST_F(EquipmentTest, APreviewMarksLockedAffixesAndHidesUnrolledOnes) {
  const std::string rows =
      "UIMysteryEquipPanel/m_itemExchangeEquipDetail/m_goDetail/affixLayer/Scroll View/Viewport/m_itemAffixLayer";
  EquipData& owned = *Bag().GetEquipData(Give(21100130));
  ASSERT_EQ(owned.randomAffixes.size(), 3);
  owned.SetLock(1, true);
  ShowMadeEquipPanel(owned.itemId);
  Seconds(0.5);
  ASSERT_EQ(At(rows).Children().size(), 3);
  for (size_t i = 0; i < 3; i++) {
    Node& tag = *At(rows).Children()[i]->Find("root/m_goAffixName/m_goTag/m_itemTag1");
    bool isLocked =
        tag.IsActive() && tag.GetInChildren<Label>()->Text() == Localization::GetString("AffixTag:LockAffix");
    EXPECT_EQ(isLocked, i == 1) << i;
  }
  ShowMysteryEquipPanel(owned.refItemId);
  Seconds(0.5);
  EXPECT_THAT(TextsBelow(rows, "root/m_goAffixName/m_tmpAffixName"), testing::Each("???"));
}

TEST_F(EquipmentTest, ARerollIsPaidOnceAndKeepsLockedAffixes) {
  const std::string panel = "UIAffixReformPanel/", rows = panel + "Details/m_goDetail/affixLayer/m_itemAffixLayer";
  EquipData& item = *Bag().GetEquipData(Give(22300140));  // its first affix is fixed
  ASSERT_EQ(item.fixedAffixes.size(), 1);
  std::vector<AffixEntry> old = item.randomAffixes;
  auto open = [&] {
    Windows::Show("UIAffixReformPanel", item.itemId);
    Seconds(0.5);
  };
  auto setWallet = [&](int screws, int stones) {
    Wallet().ClearRes(ResType::Screw), Wallet().ClearRes(ResType::LockStone);
    Wallet().AddRes(ResType::Screw, screws), Wallet().AddRes(ResType::LockStone, stones);
  };
  int price = item.GetEquipBaseInfo().ReformPrice;
  open();
  size_t firstRandom = item.fixedAffixes.size();
  Tap(*At(rows).Children()[firstRandom]->Find("m_goNotEmpty/m_btnItemUnlock"));
  setWallet(price, 0);  // the locked affix costs a stone too
  Tap(panel + "m_btnReform");
  EXPECT_FALSE(item.GetIsMaking());
  EXPECT_EQ(Wallet().GetRes(ResType::Screw), price);

  setWallet(price, 1);
  Tap(panel + "m_btnReform");
  EXPECT_EQ(Wallet().GetRes(ResType::Screw) + Wallet().GetRes(ResType::LockStone), 0);
  ASSERT_TRUE(item.GetIsMaking());
  EXPECT_EQ(item.randomAffixes, old);
  std::vector<AffixEntry> rolled = item.GetRemakeTempAffix();
  EXPECT_EQ(rolled[0], old[0]);
  Tap(panel + "m_btnSure");
  EXPECT_EQ(item.randomAffixes, rolled);

  setWallet(price, 1);
  Tap(panel + "m_btnReform");
  Windows::Close(Windows::Named("UIAffixReformPanel"));  // not by its button
  Seconds(0.1);
  EXPECT_EQ(item.randomAffixes, rolled);
  EXPECT_FALSE(item.GetIsMaking());
  EXPECT_EQ(item.GetLockCount(), 0);
}

TEST_F(EquipmentTest, ARerollIsNotBegunWithWhatWasSpentWhileTheCloudAnswered) {
  EquipData& item = *Bag().GetEquipData(Give(22300140));
  Wallet().AddRes(ResType::Screw, item.GetEquipBaseInfo().ReformPrice);
  Cloud.IsEnabled = [] { return true; };
  Cloud.GetServerTime = []() -> Task<std::optional<DateTime>> { co_return std::nullopt; };
  Cloud.IsHealthy = []() -> Task<bool> {
    Wallet().ClearRes(ResType::Screw);
    co_return true;
  };
  Windows::Show("UIAffixReformPanel", item.itemId);
  Seconds(0.5);
  Tap("UIAffixReformPanel/m_btnReform");
  Seconds(0.5);
  EXPECT_FALSE(item.GetIsMaking());
  EXPECT_EQ(Wallet().GetRes(ResType::Screw), 0);
}

TEST_F(EquipmentTest, TheElementsBelowTheHeroFollowAReroll) {
  Bag().EquipItem(Give(21100230));
  EquipData& weapon = *Bag().GetCurrentWeaponData();
  auto hasElement = [](const AffixEntry& affix) { return !AffixUtil::GetAffixBean(affix.name)->ElementList.empty(); };
  weapon.fixedAffixes.clear();
  do weapon.RemakeEquip(), weapon.ConfirmRemake();
  while (!weapon.GetEquipElementType().empty());
  Show("UIEquipPackPanel");
  const Node& bar = At("UIEquipPackPanel/m_goTopLayer/m_itemElement/root");
  EXPECT_FALSE(bar.IsActiveInTree());
  do weapon.RemakeEquip();
  while (std::ranges::none_of(weapon.GetRemakeTempAffix(), hasElement));
  Windows::Show("UIAffixReformPanel", weapon.itemId);
  Seconds(0.5);
  Tap("UIAffixReformPanel/m_btnSure");
  Windows::Close(Windows::Named("UIAffixReformPanel"));
  EXPECT_TRUE(bar.IsActiveInTree());
}

TEST_F(EquipmentTest, GivingUpALegendaryPowerNeedsConfirmation) {
  EquipData& item = *Bag().GetEquipData(Give(21100240));
  do {
    item.ConfirmRemake();  // it may have had such a power already, and then no other comes
    item.RemakeEquip();
  } while (!item.IsRemakeContainingSuperAffix());
  Windows::Show("UIAffixReformPanel", item.itemId);
  Seconds(0.5);
  for (const char* answer : {"m_btnCancel", "m_btnOk"}) {
    EXPECT_TRUE(item.GetIsMaking());
    Tap("UIAffixReformPanel/m_btnGiveUp");
    Answer(answer);
  }
  EXPECT_FALSE(item.GetIsMaking());
}

TEST_F(EquipmentTest, AResetIsPaidAndGivesBackWhatTheLevelsCost) {
  EquipData &first = *Bag().GetEquipData(Give(21100110)), &second = *Bag().GetEquipData(Give(21100110));
  for (EquipData* item : {&first, &second}) {
    item->EquipLevelUp(true);
    item->breakLv = 4;  // until then it costs nothing
  }
  ResPrice price = second.GetResetPrice(), level = first.GetLevelUpPrice(1);
  ASSERT_GT(price.amount, 0);
  int done = 0;
  auto ask = [&](EquipData& item) {
    ShowConfirmDialogReset("", "", [&] { done++; }, {}, "", "", item.itemId);
    Seconds(0.1);
  };
  Wallet().ClearRes(ResType::ResetCoin);
  ask(first);
  Tap("UIConfirmDialogReset/center/m_btnOk");
  EXPECT_EQ(first.lv, 2);
  Tap("UIConfirmDialogReset/center/m_btnCancel");
  Wallet().AddRes(ResType::ResetCoin, price.amount);
  ask(second);  // while the first question is still closing
  int before = Wallet().GetRes(level.type);
  Tap("UIConfirmDialogReset/center/m_btnOk");
  EXPECT_EQ(first.lv, 2);
  EXPECT_EQ(second.lv, 1);
  EXPECT_EQ(Wallet().GetRes(ResType::ResetCoin), 0);
  EXPECT_EQ(Wallet().GetRes(level.type), before + level.amount);
  EXPECT_EQ(done, 1);
}

TEST_F(EquipmentTest, TheResourceBagDescribesTheChosenResource) {
  const std::string pack = "UIResPackPanel/root/EquipItemLayer/ResItemPackPanel/";
  Show("UIResPackPanel");
  const auto& cells = At(pack + "ItemList/ItemScrollView/Viewport/m_itemResContent").Children();
  std::vector<ItemData*> held = Wallet().GetResInBag();
  ASSERT_GE(held.size(), 2);
  ASSERT_EQ(cells.size(), std::max<size_t>(held.size(), 12));
  auto nameOf = [](const ItemData& item) { return Localization::GetString(item.GetItemBaseTypeInfo().ItemShowName); };
  Label& name = *At(pack + "Details/bg/iconLayer/m_textResName").Get<Label>();
  EXPECT_TRUE(cells[0]->Find("m_goSelected")->IsActive());
  EXPECT_EQ(name.Text(), nameOf(*held[0]));
  Tap(*cells[1]->Find("m_btnTireBg"));
  EXPECT_FALSE(cells[0]->Find("m_goSelected")->IsActive());
  EXPECT_EQ(name.Text(), nameOf(*held[1]));
}

TEST_F(EquipmentTest, ACostFollowsTheWallet) {
  Show("UIEquipPackPanel");
  auto* panel = Panel().CreateWidgetUnder<UIWidgetConsumePanel>(&Panel().GetNode());
  Wallet().ClearRes(ResType::Screw);
  Wallet().AddRes(ResType::Screw, 3);
  panel->LoadConsumeItems({{ResType::Screw, 5}, {ResType::Diamond, 0}});
  const std::string cells = panel->GetNode().Path() + "/bg/m_itemConsumeLayer";
  EXPECT_THAT(TextsBelow(cells, "m_textResNumberNeed"), testing::ElementsAre("<color=red>3</color>/5", "0/0"));
  Wallet().AddRes(ResType::Screw, 2);
  EXPECT_EQ(TextsBelow(cells, "m_textResNumberNeed")[0], "5/5");
}

TEST_F(EquipmentTest, ArmourTakesAwayFourFifthsAtMost) {
  auto* hero = World::Create("hero")->Add<EntityTargetable>();
  Pooled<EntityActorStateInfo> state = EntityActorStateInfo::Create(*hero);
  hero->stateInfo = state.get();
  HubHero = hero;
  Show("UIEquipPackPanel");
  const auto& rows = At("UIEquipPackPanel/m_goTopLayer/AttributeLayer/m_itemAttributeList").Children();
  for (auto [base, defense, text] : {std::tuple(0.5f, 0.2f, "60.0 %"), {1.f, 0.5f, "80.0 %"}, {0.f, 0.3f, "30.0 %"}}) {
    state->AttributeHolder->AddAttribute(AttributeType::baseDefense, AlgorithmType::initial, base, "test");
    state->AttributeHolder->AddAttribute(AttributeType::defense, AlgorithmType::initial, defense, "test");
    hero->OnPropertyChanged.Call(AttributeType::defense);
    EXPECT_EQ(rows.back()->Find("m_tmpAttValue")->Get<Label>()->Text(), text);
  }
}
}  // namespace
