#include "BattleScreenFixture.h"
#include "base/Contains.h"
#include "base/Time.h"
#include "framework/Localization.h"
#include "game/battle/stage/BattleEntityPlaceHolder.h"
#include "game/battle/stage/BuildActions.h"
#include "game/common/GameEvents.h"
#include "game/config/Card.h"
#include "game/config/ResType.h"
#include "game/config/TaskConditionType.h"
#include "game/screens/battle/CardParts.h"
#include "tests/game/battle/RealBattle.h"

namespace {
struct CardWindowTest : BattleScreenFixture {
  static BattleEntityPlaceHolder& Slot(const std::string& name) {
    for (auto* slot : World::FindAll<BattleEntityPlaceHolder>())
      if (slot->holderName == name) return *slot;
    throw std::runtime_error("no slot " + name);
  }
  static std::vector<std::string> Hand(const std::string& window, const std::string& label) {
    std::vector<std::string> names;
    for (const auto& card : At(window + "/m_goChooseItemRoot/m_itemRoot").Children())
      names.push_back(card->Find(label)->Get<Label>()->Text());
    return names;
  }
  static void TapCard(const std::string& window, size_t index = 0) {
    Tap(*At(window + "/m_goChooseItemRoot/m_itemRoot").Children().at(index)->Find("root/m_goPurchase/m_btnPurchase"));
  }
};
constexpr const char* TowerName = "root/m_imgTierbg02/bg/m_tmpCardName";
}  // namespace

TEST_F(CardWindowTest, CancellingATowerRefundsItOnceAndKeepsItsCards) {
  BattleEntityPlaceHolder& slot = Slot("Tower_1");
  Run().Gold = 10;
  Run().BuildingUpgradeCostDiscount = 0.5f;
  ASSERT_TRUE(BuildActions::Build(slot, BuildActions::OffersAt(slot).build.value()));
  Seconds(1);
  EXPECT_TRUE(Time.paused);
  const std::vector<std::string> hand = Hand("UICardChoose", TowerName);
  EXPECT_EQ(hand.size(), 3u);
  Tap("UICardChoose/m_goCancel/m_btnCancel");
  Tap("UICardChoose/m_goCancel/m_btnCancel");
  TapCard("UICardChoose");
  Seconds(1);
  EXPECT_FALSE(Time.paused);
  EXPECT_FALSE(slot.buildingBase);
  EXPECT_EQ(Run().Gold, 10);
  EXPECT_EQ(Progress().TempData().Get(TaskConditionType::GoldSpend), 0);  // cancelling counts for no task

  ASSERT_TRUE(BuildActions::Build(slot, 2));
  Seconds(1);
  EXPECT_EQ(Hand("UICardChoose", TowerName), hand);
  TapCard("UICardChoose", 1);
  Seconds(1);
  EXPECT_TRUE(slot.buildingBase);
}

TEST_F(CardWindowTest, ATowerBuiltAgainOffersItsNextStepAtOnce) {
  BattleEntityPlaceHolder& slot = Slot("Tower_1");
  slot.CreateBuildingByName("Tower_Bow_1", 0.1f, 1);
  Seconds(1);
  EntityTargetable* building = slot.buildingBase.Get();
  slot.BuildingBreak(true);
  GameEntities().HideEntity(building);
  ASSERT_FALSE(IsOpen("UIBuilderTrigger"));
  BattleControl::Instance->Hero()->GetNode().SetWorldPosition(slot.GetNode().WorldPosition());
  ASSERT_TRUE(BuildActions::Rebuild(slot));
  Seconds(1);
  EXPECT_TRUE(IsOpen("UIBuilderTrigger"));
}

TEST_F(CardWindowTest, FreeRefreshesOfBattleAndWindowAreSpentBeforeGold) {
  Run().Gold = 3;
  Run().hands.OnceFreeRefreshCount = 1;
  Run().hands.TotalBuildingFreeRefreshCount = 1;
  Windows::Show("UICardChoose", &Slot("Tower_1"), CardType::Building, 4);
  Seconds(1);
  const std::string refresh = "UICardChoose/m_goRefresh/m_btnRefreshCard";
  const int goldAfter[] = {3, 3, 1, 1};
  for (int gold : goldAfter) {
    Tap(refresh);
    EXPECT_EQ(Run().Gold, gold);
    EXPECT_EQ(Run().hands.TotalBuildingFreeRefreshCount, 0) << "that of the battle is spent first";
  }
  EXPECT_FALSE(Toast().empty());
}

TEST_F(CardWindowTest, TwoChoicesInOneWindow) {
  Run().hands.LevelUpCardCount = 1;
  Run().hands.LevelUpOnceChooseCount = 2;
  int finished = 0;
  auto listener = OnLevelUpChooseFinish.Add([&] { finished++; });
  BattleEntityPlaceHolder& hero = Slot("PlayerBornPoint");
  Windows::Show("UISkillCardChoose", &hero, CardType::Relic);
  for (size_t taken = 1; taken <= 2; taken++) {
    Seconds(1.1);
    TapCard("UISkillCardChoose");
    EXPECT_EQ(hero.affixHolder->allCardList.size(), taken);
  }
  Seconds(1);
  EXPECT_FALSE(IsOpen("UISkillCardChoose"));
  EXPECT_EQ(finished, 1);
}

TEST_F(CardWindowTest, LevelsThatCameTogetherAreChosenInOneWindow) {
  Run().AddHeroExp(25);  // two levels
  ASSERT_EQ(Run().hands.UpgradeLevel, 2);
  int finished = 0;
  auto listener = OnLevelUpChooseFinish.Add([&] { finished++; });
  Seconds(2);
  for (int level = 1; level <= 2; level++) {
    ASSERT_TRUE(IsOpen("UISkillCardChoose"));
    TapCard("UISkillCardChoose");
    Seconds(1.1);
  }
  Seconds(2);
  EXPECT_FALSE(IsOpen("UISkillCardChoose"));
  EXPECT_EQ(finished, 2);
  EXPECT_EQ(Slot("PlayerBornPoint").affixHolder->allCardList.size(), 2u);
}

// These windows open unasked, over the joystick.
TEST_F(CardWindowTest, ADragOrATapAsTheWindowOpensChoosesNothing) {
  for (const auto& [window, choice] : {std::pair("UISkillCardChoose", "/m_goChooseItemRoot/m_itemRoot"),
                                       std::pair("UIStageGuideChoosePanel", "/grp02/m_btnNpc01")}) {
    Windows::Show(window, &Slot("PlayerBornPoint"), CardType::Relic);
    Seconds(0.2);
    const Vec2 thumb = RectTransform::Of(At(std::string(window) + choice)).ScreenRect().Center();
    Pointer::Down(0, thumb);
    Pointer::Up(0, thumb);
    Seconds(1);
    EXPECT_TRUE(IsOpen(window)) << window;
    for (const float way : {60.f, 18.f}) {  // a walk, and a tap that trembles: 12 pixels of a small screen
      Pointer::Down(0, thumb);
      Pointer::Move(0, thumb + Vec2{way, 0});
      Pointer::Up(0, thumb + Vec2{way, 0});
      Seconds(1);
      EXPECT_EQ(IsOpen(window), way == 60) << window;
    }
  }
}

TEST_F(CardWindowTest, ARefreshAfterTheChoiceCostsNothing) {
  Windows::Show("UISkillCardChoose", &Slot("PlayerBornPoint"), CardType::Relic);
  Seconds(1.1);
  At("UISkillCardChoose/m_goRefresh/m_itemRewardVideo").SetActive(true);
  const int tickets = Resources().GetRes(ResType::AdTicket);
  ASSERT_GT(tickets, 0);
  TapCard("UISkillCardChoose");
  Tap("UISkillCardChoose/m_goRefresh/m_itemRewardVideo");
  EXPECT_EQ(Resources().GetRes(ResType::AdTicket), tickets);
}

TEST_F(CardWindowTest, EachLevelBringsACardHoweverManyComeAtOnce) {
  const std::vector<int>& cards = Slot("PlayerBornPoint").affixHolder->allCardList;
  Run().AddHeroExp(8 + 13);  // two levels
  Run().AddHeroExp(18);      // and a third in the same frame
  for (size_t taken = 1; taken <= 3; taken++) {
    Seconds(2.5);
    ASSERT_TRUE(IsOpen("UISkillCardChoose"));
    TapCard("UISkillCardChoose");
    EXPECT_EQ(cards.size(), taken);
  }
  Seconds(4);
  EXPECT_FALSE(IsOpen("UISkillCardChoose"));
}

TEST_F(CardWindowTest, AnEveningGameTeachesMovesOfItsOwnWeapon) {
  const StageInfo bouncyNight{0, 1, StageType::Activity_JumpJoy};
  control->BattleModeLogic = BattleModeLogicBase::CreateBattleModeLogic(bouncyNight.StageType);
  control->BattleModeLogic->Initialize(control.get(), bouncyNight, 0, 0);
  control->BattleModeLogic->InitializeRunData();
  Run().hands.WeaponActionRate = 1;
  Windows::Show("UISkillCardChoose", &Slot("PlayerBornPoint"), CardType::Relic);
  Seconds(1);
  const auto names = Hand("UISkillCardChoose", "root/m_imgNameBg/m_imgTire01/NameBg/m_tmpCardName");
  EXPECT_TRUE(Contains(names, Localization::GetString("Move:Dualsword1")) ||
              Contains(names, Localization::GetString("Move:Dualsword2")));
}

TEST_F(CardWindowTest, AnEmptyHandClosesTheWindow) {
  Run().hands.LevelUpCardCount = 0;
  Windows::Show("UISkillCardChoose", &Slot("PlayerBornPoint"), CardType::Relic);
  Seconds(0.2);
  EXPECT_TRUE(Time.paused);
  Seconds(0.5);
  EXPECT_FALSE(IsOpen("UISkillCardChoose"));
  EXPECT_FALSE(Time.paused);
}

TEST_F(CardWindowTest, ACardThatFailsEndsThePauseAllTheSame) {
  Windows::Show("UIContractCardChoose");
  Seconds(1);
  Tables::TbCardDataDetailContract.Unload();
  Tables::TbCardDataDetailContract.UseAddedRows();  // none
  TapCard("UIContractCardChoose");
  Tables::TbCardDataDetailContract.Unload();
  Seconds(1);
  EXPECT_FALSE(Time.paused);
}

TEST_F(CardWindowTest, MissingElementsAreColouredByATag) {
  Windows::Show("UIContractCardChoose");
  Seconds(1);
  const std::string number = "root/m_imgTierbg02/ContractBoard/UIWidgetContractCardTag/TagLayer/root/Tag1/m_tmpNumber1";
  const std::vector<std::string> hand = Hand("UIContractCardChoose", number);
  EXPECT_FALSE(hand.empty());
  for (const std::string& missing : hand) EXPECT_EQ(missing.find("<color=#FF0000>0/"), 0);
}

TEST_F(CardWindowTest, TapsThatGoOnNeitherUpgradeANewLampNorRefuseAContract) {
  Profile().unlockData.unlockedPhaseIDs = {"contractSystem"};
  Run().Gold = 100;
  auto open = [&] {
    Windows::Show("UIBuilderTrigger", &Slot("BaseCamp"));
    Seconds(0.5);
  };
  open();
  const Vec2 at = RectTransform::Of(At("UIBuilderTrigger/root/m_btnBuild")).ScreenRect().Center();
  auto tap = [&] {
    Pointer::Down(0, at);
    Pointer::Up(0, at);
    Seconds(0.4);
  };
  tap();
  open();  // as the slot does while the hero stands there
  tap();
  EXPECT_EQ(Run().Gold, 100);
  Seconds(1);
  for (int i = 0; i < 6; i++) tap();
  EXPECT_TRUE(IsOpen("UIContractCardChoose"));
}

TEST_F(CardWindowTest, ABuildingMayBeUpgradedTwiceInARow) {
  Run().Gold = 100;
  BattleEntityPlaceHolder& camp = Slot("BaseCamp");
  ASSERT_TRUE(BuildActions::Build(camp, BuildActions::OffersAt(camp).build.value()));
  Seconds(1);
  for (const int level : {2, 3}) {
    Windows::Show("UIBuilderTrigger", &camp);
    Seconds(0.3);
    const Vec2 at = RectTransform::Of(At("UIBuilderTrigger/root/m_btnUpgrade")).ScreenRect().Center();
    Pointer::Down(0, at);
    Pointer::Up(0, at);
    Seconds(0.4);
    EXPECT_EQ(camp.ActorLevel, level);
  }
}

TEST_F(CardWindowTest, OneWindowDoesNotEndThePauseOfAnother) {
  Windows::Show("UISkillCardChoose", &Slot("PlayerBornPoint"), CardType::Relic);
  Windows::Show("UIContractCardChoose");
  Seconds(1);
  Tap("UIContractCardChoose/return/m_btnClose");
  Seconds(1);
  EXPECT_TRUE(Time.paused);
  Windows::Close("UISkillCardChoose");
  EXPECT_FALSE(Time.paused);
}

TEST_F(CardWindowTest, AChoiceWhileThePauseEndsDoesNotBringItBack) {
  Windows::Show("UIContractCardChoose");
  Windows::Show("UIBattlePausePanel");
  Seconds(1);
  Tap("UIBattlePausePanel/ani/resumeGame_button/m_btnResume");
  EXPECT_TRUE(Time.paused);  // the cards still lie there
  Windows::Close("UIContractCardChoose");
  Seconds(1);
  EXPECT_FALSE(Time.paused);
}

namespace {
// All that a card may say, from its first level to its last.
std::vector<std::string> DescriptionsOf(const Config::CardDataBase& card) {
  const std::string plain = Localization::GetString(card.CardDesc);
  if (card.CardType == CardType::Contract) return {plain};
  if (card.CardType == CardType::Building) {
    const Config::AffixBaseInfo* affix = Tables::TbCardDataDetailBuilding.Get(card.Id).FixedAffix_Ref;
    return {affix ? plain + "\n" + AffixText(affix->AffixData.front(), "08CC24") : plain};
  }
  std::vector<std::string> texts;
  const Config::AffixBean* before = nullptr;
  for (const Config::AffixBean& level : AffixOf(card)->AffixData)
    texts.push_back(
        AffixTextFrom(card.CardType == CardType::BuildingProperty ? std::exchange(before, &level) : nullptr, level));
  return texts;
}
}  // namespace

TEST(Cards, EveryDescriptionFitsInThreeLanguages) {
  const RealContent content;
  const auto labels = [](std::initializer_list<std::pair<const char*, const char*>> paths) {
    std::vector<Label*> all;
    for (const auto& [layout, path] : paths)
      all.push_back(Content::Spawn(layout, &Canvas::LayerNode(CanvasLayer::UI))->Find(path)->Get<Label>());
    return all;
  };
  const char* const onCard = "root/m_imgDescBg/m_tmpCardDesc";
  const std::vector<Label*> ofContracts = labels({{"WidgetContractCardItem", onCard},
                                                  {"UIWidgetContractCardItemActive", "m_imgDescBg/m_textCardDesc"},
                                                  {"UIContractActive", "m_textCardDesc"}});
  const std::vector<Label*> ofTowers = labels({{"UIWidgetCardItem", onCard}});
  const std::vector<Label*> others = labels({{"WidgetSkillCardChooseItem", onCard}});
  for (const Language language : {Language::English, Language::Japanese, Language::ChineseSimplified}) {
    Localization::SetLanguage(language);
    for (const Config::CardDataBase& card : Tables::TbCardDataBase.DataList()) {
      const bool isOfTower = card.CardType == CardType::Building || card.CardType == CardType::BuildingProperty;
      for (Label* label : card.CardType == CardType::Contract ? ofContracts : isOfTower ? ofTowers : others)
        for (const std::string& text : DescriptionsOf(card)) {
          label->SetText(text);
          const Vec2 box = label->GetRect().Size();
          EXPECT_LE(label->SizeWithin({box.x, 0}).y, box.y) << card.Id << ": " << text;
        }
    }
  }
  FrameLoop::Reset();
}
