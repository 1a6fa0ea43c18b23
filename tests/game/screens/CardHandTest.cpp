#include <algorithm>

#include "game/battle/stage/BattleRunData.h"
#include "game/screens/battle/CardHand.h"
#include "tests/game/player/SaveFixture.h"

namespace {
using Config::CardDataBase;
using enum CardPreCondition;

struct CardHandTest : SaveFixture {
  ~CardHandTest() override { BattleRunData::ClearData(); }

  std::vector<CardDataBase> cards;
  CardHand Cards(std::initializer_list<CardType> types) {
    cards.clear();
    for (CardType type : types) cards.push_back({.Id = static_cast<int>(cards.size()) + 1, .CardType = type});
    CardHand hand;
    for (const CardDataBase& card : cards) hand.push_back(&card);
    return hand;
  }
  static int64_t CountOf(const CardHand& hand, CardType type) {
    return std::ranges::count(hand, type, [](auto* card) { return card->CardType; });
  }
};
}  // namespace

TEST_F(CardHandTest, CardsAreOfferedOnlyWhenTheirConditionsHold) {
  const auto base = [](CardDataBase card) {
    card.IsEnable = true;
    return card;
  };
  const struct {
    const char* what;
    CardDataBase card;
    std::vector<int> owned;
    bool isOffered;
  } cases[] = {
      {"off", {.Id = 1}, {}, false},
      {"not in this kind of stage", base({.ExcludeByStageType = {StageType::Normal}}), {}, false},
      {"limit reached", base({.Id = 1, .Limit = 2}), {1, 3, 1}, false},
      {"below its limit", base({.Id = 1, .Limit = 2}), {1, 3}, true},
      {"without limit", base({.Id = 1}), {1, 1, 1}, true},
      {"any", base({.PreCondition = {{Any, {7, 8}}}}), {8}, true},
      {"all", base({.PreCondition = {{All, {7, 8}}}}), {8}, false},
      {"all of none", base({.PreCondition = {{All, {}}}}), {}, true},
      {"two different ones", base({.PreCondition = {{Count, {7, 8, 9}, 2}}}), {7, 9}, true},
      {"one of them twice", base({.PreCondition = {{Count, {7, 8, 9}, 2}}}), {7, 7}, false},
      {"two whatever they are", base({.PreCondition = {{AnyCount, {}, 2}}}), {7, 7}, true},
      {"one of two conditions", base({.PreCondition = {{Any, {7}}, {Any, {8}}}}), {7}, false},
      {"excluded by another", base({.Mutex = {7}}), {7}, false},
  };
  for (const auto& c : cases) EXPECT_EQ(IsCardAvailable(c.card, {.owned = c.owned}), c.isOffered) << c.what;
}

TEST_F(CardHandTest, SpecialMovesAreForTheWeaponInHand) {
  tables.Set(Tables::TbCardDataDetailWeaponAction,
             std::vector<Config::CardDataDetail_WeaponAction>{
                 {.Id = 1, .WeaponSubType = WeaponSubType::Bow},
                 {.Id = 2, .WeaponNameList = {"Butterslab"}, .WeaponSubType = WeaponSubType::Bow}});
  const Config::WeaponBaseInfo bow{.WeaponName = "Twig", .WeaponSubType = WeaponSubType::Bow},
      sword{.WeaponName = "Butterslab", .WeaponSubType = WeaponSubType::Broadsword};
  const CardDataBase forBows{.Id = 1, .IsEnable = true, .CardType = CardType::WeaponAction},
      forOneSwordToo{.Id = 2, .IsEnable = true, .CardType = CardType::WeaponAction};
  EXPECT_TRUE(IsCardAvailable(forBows, {.weapon = &bow}));
  EXPECT_FALSE(IsCardAvailable(forBows, {.weapon = &sword}));
  EXPECT_TRUE(IsCardAvailable(forOneSwordToo, {.weapon = &sword}));
  EXPECT_FALSE(IsCardAvailable(forBows, {}));
}

TEST_F(CardHandTest, ANewHandAvoidsTheCardsOfTheLastOne) {
  CardDealer dealer;
  const CardHand all = Cards({CardType::Building, CardType::Building, CardType::Building, CardType::Building});
  const CardHand first = dealer.Deal(all, 3);
  ASSERT_EQ(first.size(), 3u);
  EXPECT_FALSE(dealer.isHideRefresh);
  const CardHand second = dealer.Deal(all, 3);
  ASSERT_EQ(second.size(), 3u);
  for (const CardDataBase* card : all)
    if (!std::ranges::count(first, card)) EXPECT_EQ(std::ranges::count(second, card), 1);

  EXPECT_EQ(dealer.Deal({all[0], all[1]}, 3).size(), 2u);
  EXPECT_TRUE(dealer.isHideRefresh);
}

TEST_F(CardHandTest, OverdueCardTypesComeWithALevelUp) {
  using enum CardType;
  CardDealer dealer;
  BattleRunData& run = BattleRunData::Instance();
  CardHand all =
      Cards({Relic, Relic, Relic, Relic, Relic, Relic, Relic, Relic, Relic, Skill, GlobalSkill, WeaponAction});
  const auto deal = [&](int handsBefore, float actionRate, size_t size) {
    run.hands.SkillCardShowCount = handsBefore;
    run.hands.WeaponActionRate = actionRate;
    dealer.lastChooseCard.clear();
    return dealer.DealLevelUp(all, size);
  };
  CardHand hand = deal(3, 1, 3);
  EXPECT_EQ(CountOf(hand, WeaponAction), 1);
  EXPECT_EQ(CountOf(hand, Skill) + CountOf(hand, GlobalSkill), 2);
  EXPECT_EQ(deal(3, 1, 1).size(), 1u);
  int skills = 0, actions = 0;
  for (int i = 0; i < 50; i++) {
    hand = deal(4, 0, 3);
    skills += CountOf(hand, Skill) + CountOf(hand, GlobalSkill) == 2;
    actions += CountOf(hand, WeaponAction) == 1;
  }
  EXPECT_LT(skills, 15);   // by chance one hand in 22
  EXPECT_LT(actions, 30);  // one in four
}
