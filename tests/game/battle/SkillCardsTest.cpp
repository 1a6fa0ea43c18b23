// Every skill card as the player meets it: real content and tables, and a crowd around the hero.
#include <gtest/gtest.h>

#include <set>

#include "tests/game/battle/RealBattle.h"

struct SkillCardsTest : testing::Test, RealContent, RealBattle {};

struct EverySkillCardTest : SkillCardsTest, testing::WithParamInterface<int> {};

// The first card brings the skill, the other two change it; none may fail.
TEST_P(EverySkillCardTest, MakesItselfFelt) {
  int hits = 0;
  auto listening = OnHurtEvent.Add([&](DamageInfo* hit) {
    hits += hit->Damage > 0 && hit->attackWeapon && hit->attackWeapon->equipName.starts_with("SkillWeapon_");
  });
  Hero().stateInfo->AttributeHolder->AddAttribute(AttributeType::critRate, AlgorithmType::plus, 1, "test");
  Cards().AddCard(GetParam(), CardType::Skill);
  Fight(12);
  EXPECT_GT(hits, 0);
  Cards().AddCard(GetParam() + 1, CardType::Skill);
  Cards().AddCard(GetParam() + 2, CardType::Skill);
  Fight(12);
  EXPECT_EQ(errors, "");
}
INSTANTIATE_TEST_SUITE_P(Cards, EverySkillCardTest, testing::Range(3010, 3190, 10));

// These answer what another card does.
TEST_F(SkillCardsTest, CardsThatStrengthenAnElementNeedOneThatHasIt) {
  struct Case {
    int card, companion;
    const char* seen;  // an object that comes of it
  };
  std::set<std::string> seen;
  auto listening = ShowEntitySuccess.Add([&](EntityLogic& entity) { seen.insert(entity.AssetName()); });
  Hero().stateInfo->AttributeHolder->AddAttribute(AttributeType::critRate, AlgorithmType::plus, 1, "test");
  for (const Case& c : {Case{3190, 3050, "Bullet_FireSpirit"}, Case{3200, 3030, "Bullet_ThunderAoe"},
                        Case{3210, 3100, "Bullet_WaterCounterattack"}, Case{3220, 3110, "Buff_Breeze"},
                        Case{3230, 3140, "EnhanceBountyCoin"}, Case{3240, 3010, "EntityLootSecondaryExp"}}) {
    for (const int card : {c.companion, c.card, c.card + 2}) Cards().AddCard(card, CardType::Skill);
    Fight(30);
    EXPECT_TRUE(seen.contains(c.seen)) << c.seen;
    for (const int card : {c.companion, c.card}) Cards().RemoveCard(card, CardType::Skill);
  }
  EXPECT_EQ(errors, "");
}

TEST_F(SkillCardsTest, CardsOfOtherKindsChangeWhatTheySay) {
  auto& slot = *control->playerHero->entityPlaceHolder;
  EntityTargetable& tower = Build(PlaceHolderType::Tower, "Tower_Bow_1");
  BattleEntityPlaceHolder* towerSlot = tower.entityPlaceHolder.Get();
  struct Case {
    BattleEntityPlaceHolder& slot;
    int card;
    EntityTargetable& who;
    AttributeType type;
    float times;
  };
  for (const Case& c :
       {Case{slot, 5001, Hero(), AttributeType::atk, 1.12f}, Case{slot, 5003, Hero(), AttributeType::hp, 1.2f},
        Case{*towerSlot, 2001, tower, AttributeType::atk, 1.25f}, Case{slot, 4002, tower, AttributeType::hp, 1.4f}}) {
    const float before = c.who.GetAttribute(c.type);
    c.slot.affixHolder->AddCard(c.card, Tables::TbCardDataBase.Get(c.card).CardType);
    Play(0.5);
    EXPECT_NEAR(c.who.GetAttribute(c.type) / before, c.times, 0.01) << c.card;
  }
  // The others must at least be taken without a fault, as often as the player may.
  for (const Config::CardDataBase& card : Tables::TbCardDataBase.DataList()) {
    const bool isOfHero = card.CardType == CardType::Relic || card.CardType == CardType::GlobalSkill;
    const auto held = std::ranges::count(slot.affixHolder->allCardList, card.Id);
    for (auto i = held; isOfHero && i < card.Limit; i++) slot.affixHolder->AddCard(card.Id, card.CardType);
  }
  Fight(10);
  EXPECT_EQ(errors, "");
}
