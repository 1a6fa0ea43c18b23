#include <gmock/gmock.h>

#include "game/config/Card.h"
#include "tests/game/battle/BattleFixture.h"

using testing::ElementsAre;

namespace {
struct ActorStateTest : BattleFixture {
  EntityTargetable& actor = Show("Enemy");
  EntityActorStateInfo& state = *actor.stateInfo;
};

// Records the calls it gets.
struct TestSkills : ISkillController {
  static inline std::vector<std::string> calls;
  void Say(const char* what, int id) { calls.push_back(what + std::to_string(id)); }
  void AddSkill(int id) override { Say("skill ", id); }
  void RemoveSkill(int id) override { Say("no skill ", id); }
  void AddGlobalSkill(int id) override { Say("global ", id); }
  void RemoveGlobalSkill(int id) override { Say("no global ", id); }
  void AddRelic(int id) override { Say("relic ", id); }
  void RemoveRelic(int id) override { Say("no relic ", id); }
  void AddAffixOnly(Pooled<AddAffixInfo> request) override {
    calls.push_back(request->affixName + " from " + request->affixFromStr);
  }
  void RemoveAffixOnly(Pooled<AddAffixInfo> request) override {
    calls.push_back("no " + request->affixName + " from " + request->affixFromStr);
  }
  std::vector<Skill*> GetAutoSkills() override { return {}; }
  bool HasBannedAffix() override { return false; }
  void Clear() override {}
};

struct TestContracts : IContractController {
  std::map<ElementType, int> counts;
  void AddElements(const std::vector<ElementType>& elements) override {
    for (ElementType element : elements) counts[element]++;
  }
  void RemoveElements(const std::vector<ElementType>& elements) override {
    for (ElementType element : elements) counts[element]--;
  }
  bool IsContractActive(ContractType) override { return false; }
  IContract* GetContract(ContractType) override { return nullptr; }
  void Clear() override {}
};

struct CardTest : BattleFixture {
  TestContracts contracts;
  decltype(CreateSkillController)::Function given = CreateSkillController.Get();
  CardTest() {
    TestSkills::calls.clear();
    CreateSkillController.Set(
        [](EntityAffixHolderInfo&) -> Pooled<ISkillController> { return RecyclePool::Take<TestSkills>(); });
    IContractController::Current = &contracts;
    tables.Set<Config::CardDataDetail_Building>(
        Tables::TbCardDataDetailBuilding,
        {{.Id = 1, .ElementList = {ElementType::Fire, ElementType::Fire}, .FixedAffix = "Warm"}, {.Id = 2}});
    tables.Set<Config::CardDataDetail_BuildingProperty>(Tables::TbCardDataDetailBuildingProperty,
                                                        {{.Id = 3, .FixedAffix = {"Stout", "Tall"}}});
  }
  ~CardTest() override { CreateSkillController.Set(given); }
};
}  // namespace

TEST_F(ActorStateTest, TheHighestControlCounts) {
  std::vector<ControlType> heard;
  Subscription listening = state.OnControlTypeChange.Add([&](ControlType type) { heard.push_back(type); });
  using enum ControlType;
  state.AddControlType(Freeze);
  state.AddControlType(Stun);
  state.AddControlType(Stun);
  state.AddControlType(Knockup);
  state.RemoveControlType(Slow);
  state.RemoveControlType(Stun);
  EXPECT_EQ(state.CurrentControlType, Stun);
  state.RemoveControlType(Stun);
  state.RemoveControlType(Knockup);
  state.RemoveControlType(Freeze);
  EXPECT_THAT(heard, ElementsAre(Freeze, Stun, Knockup, Freeze, Normal));
}

TEST_F(ActorStateTest, AFightEndsTwoSecondsOfRealTimeAfterTheLastBlow) {
  int changes = 0;
  Subscription listening = state.OnCombatStateChangeCallback.Add([&] { changes++; });
  state.Combat();
  RunSeconds(1.5);
  state.Combat();
  Time.paused = true;
  RunSeconds(1.8);
  Time.paused = false;
  RunFrames(1);
  EXPECT_TRUE(state.IsCombating());
  EXPECT_EQ(changes, 1);
  RunSeconds(0.3);
  EXPECT_FALSE(state.IsCombating());
  EXPECT_EQ(changes, 2);
}

TEST_F(CardTest, CardsOfAnEmptySlotApplyInOrderOnceABuildingStands) {
  auto slot = EntityAffixHolderInfo::Create();
  slot->AddCard(1, CardType::Building);
  slot->AddCard(3, CardType::BuildingProperty);
  slot->AddCard(4, CardType::Skill);
  slot->AddCard(5, CardType::GlobalSkill);
  slot->AddCard(6, CardType::Relic);
  slot->AddCard(2, CardType::Building);
  slot->AddCard(7, CardType::Consume);
  RunFrames(3);
  EXPECT_TRUE(TestSkills::calls.empty());
  EXPECT_THAT(slot->allCardList, ElementsAre(1, 3, 4, 5, 6, 2, 7));

  EntityTargetable& tower = Show("Tower");
  slot->AddStateInfo(EntityActorStateInfo::Create(tower));
  RunFrames(1);
  EXPECT_THAT(TestSkills::calls,
              ElementsAre("Warm from 1", "Stout from 3", "Tall from 3", "skill 4", "global 5", "relic 6"));
  EXPECT_EQ(contracts.counts[ElementType::Fire], 2);
  EXPECT_EQ(slot->skillController->targetable, &tower);

  slot->RemoveCard(4, CardType::Skill);
  slot->RemoveCard(6, CardType::Relic);
  EXPECT_EQ(TestSkills::calls.back(), "no skill 4");
  slot->RemoveAttributes(1, CardType::Building);
  slot->RemoveAttributes(3, CardType::BuildingProperty);
  EXPECT_EQ(TestSkills::calls.back(), "no Tall from 3");
  slot->RemoveStateInfo();
  EXPECT_FALSE(slot->skillController->targetable);
  slot = nullptr;
  EXPECT_EQ(contracts.counts[ElementType::Fire], 0);
}

TEST_F(CardTest, AWaitingCardNeverReachesAnotherHolder) {
  auto slot = EntityAffixHolderInfo::Create();
  slot->AddCard(4, CardType::Skill);
  slot = nullptr;
  Show("Tower");  // takes the same record
  RunFrames(2);
  EXPECT_TRUE(TestSkills::calls.empty());
}

TEST_F(CardTest, ActorsRefuseContractsAndUnknownCards) {
  EntityTargetable& tower = Show("Tower");
  const int errors = Log::ErrorCount();
  tower.affixHolderInfo->AddCard(9, CardType::Contract);
  tower.affixHolderInfo->AddCard(99, CardType::Building);  // has no row
  tower.affixHolderInfo->AddCard(4, CardType::Skill);
  RunFrames(2);
  EXPECT_EQ(Log::ErrorCount(), errors + 2);
  EXPECT_THAT(TestSkills::calls, ElementsAre("skill 4"));
}
