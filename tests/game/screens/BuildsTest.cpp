// What becomes of a hero in a battle: cards of the real tables, dealt to players who take any of them, or improve their
// skills whenever they can.
#include <algorithm>

#include "game/battle/stage/BattleRunData.h"
#include "game/common/FirstStage.h"
#include "game/player/StageData.h"
#include "game/screens/battle/CardHand.h"
#include "tests/game/battle/RealBattle.h"

namespace {
struct BuildsTest : testing::Test, RealContent {
  TestFolder files;
  BuildsTest() {
    GameSaveStore::folder = files.path;
    GameSaveStore::SetCurrentObjectId("test");
  }
  ~BuildsTest() override {
    FrameLoop::Reset();
    GameSaveStore::folder.clear();
  }

  static bool IsUpgrade(const Config::CardDataBase* card) {
    const auto* skill = Tables::TbCardDataDetailSkill.GetOrDefault(card->Id);
    return skill && !skill->IsBaseCard;
  }
  // How many hands after the first one hold an upgrade.
  static int Play(int hands, WeaponSubType weapon, bool isKeen) {
    BattleRunData::ClearData();
    const Config::WeaponBaseInfo inHand{.WeaponSubType = weapon};
    CardTaker taker{.weapon = &inHand};
    int upgrades = 0;
    for (int i = 0; i < hands; i++) {
      CardDealer dealer;  // each window has its own
      using enum CardType;
      const CardHand hand = dealer.DealLevelUp(AvailableCards({Relic, Skill, WeaponAction, GlobalSkill}, taker), 3);
      BattleRunData::Instance().hands.UpdateCardChooseRate(hand);
      const auto upgrade = std::ranges::find_if(hand, IsUpgrade);
      upgrades += upgrade != hand.end();
      taker.owned.push_back((isKeen && upgrade != hand.end() ? *upgrade : hand.front())->Id);
    }
    return upgrades;
  }
};
}  // namespace

// Otherwise a battle ends with many small skills, and the player could not say what it was about.
TEST_F(BuildsTest, AboutEverySecondHandImprovesASkill) {
  constexpr int Battles = 30;  // with each kind of weapon
  const struct {
    int won, hands;  // stages; in a battle of that time
  } times[] = {{0, 4}, {2, 6}, {6, 8}, {12, 10}};
  int won = 0;
  StageInfo next = FirstStage;
  for (const auto& time : times) {
    for (; won < time.won; won++, next = StageData::GetNextNormalStageInfo(next))
      Stages().StageWin(next.ChapterNo, next.StageNo, next.StageType);
    for (const bool isKeen : {false, true}) {
      int upgrades = 0, hands = 0;
      for (auto weapon = WeaponSubType::Broadsword; weapon <= WeaponSubType::Spear;
           weapon = static_cast<WeaponSubType>(static_cast<int>(weapon) + 1))
        for (int i = 0; i < Battles; i++, hands += time.hands - 1) upgrades += Play(time.hands, weapon, isKeen);
      const double share = static_cast<double>(upgrades) / hands;
      EXPECT_GT(share, 0.4) << won << " stages won";
      EXPECT_LT(share, 0.67) << won << " stages won: new skills are as welcome";
    }
  }
}
