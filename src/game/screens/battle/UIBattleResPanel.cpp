// Gold and the income of each wave; in the endless mode the run's progress, and in the tower today's activity drops.
#include <algorithm>
#include <limits>

#include "base/Format.h"
#include "engine/World.h"
#include "engine/animation/Tween.h"
#include "framework/Localization.h"
#include "framework/Window.h"
#include "game/battle/stage/BattleControl.h"
#include "game/battle/stage/BattleEntityPlaceHolder.h"
#include "game/common/GameEvents.h"
#include "game/config/Season.h"
#include "game/config/StageType.h"
#include "game/player/ActivityData.h"
#include "game/player/ServerConfig.h"

namespace {
class UIBattleResPanel : public Window {
 public:
  void OnCreate() override {
    CoinChangeEvent.Add<&UIBattleResPanel::ShowCoins>(this);
    OnEnemyDeadEvent.Add(this, [this](Vec3) { ShowProgress(); });
    ShowCoins();
    const StageType type = BattleControl::Instance ? BattleControl::Instance->CurStageType : StageType::None;
    m_tmpCoinIncome->GetNode().SetActive(type != StageType::Endless);
    m_goProgress->SetActive(type == StageType::Endless);
    m_tmpKillNumber->SetText("0.0%");
    m_goActivity->SetActive(type == StageType::Tower && Activities().IsActivityEnable(GameMode::TOWER));
    if (!m_goActivity->IsActive()) return;
    OnActivityCollectResChange.Add<&UIBattleResPanel::ShowActivity>(this);
    ShowActivity();
  }
  void OnUpdate() override { ShowIncome(); }

 private:
  // Pulses on a gain.
  void ShowCoins() {
    const int gold = Run().Gold;
    m_tmpCoinNumber->SetText(std::to_string(gold));
    if (gold <= std::exchange(shownGold, gold)) return;
    Node& number = m_tmpCoinNumber->GetNode();
    number.SetScale({1.2f, 1.2f, 1});
    Tween::To({number, "scale"}, Vec3{1, 1, 1}, 0.25f).SetClock(Tween::Real);
  }

  // An upgrade removes the old building a moment before the new one stands.
  static bool IsAnyComing() {
    return std::ranges::any_of(World::Running<BattleEntityPlaceHolder>(), [](const Component* slot) {
      return static_cast<const BattleEntityPlaceHolder*>(slot)->IsInBuildingProgress();
    });
  }

  // The income per wave from the buildings and the hero's equipment. The number stays the same during a wave.
  void ShowIncome() {
    const BattleControl* battle = BattleControl::Instance.Get();
    if (!battle || battle->BattleStatusType == BattleStatusType::InBattle || IsAnyComing()) return;
    int income = battle->playerHero ? battle->playerHero->CoinsPerWave() : 0;
    for (const auto& [id, building] : battle->TowerDicts())
      if (building) income += building->CoinsPerWave();
    if (std::exchange(shownIncome, income) == income) return;
    m_tmpCoinIncome->SetText(FormatText(Localization::GetString("UIBattleResPanel:CoinIncome"), income));
  }
  void ShowProgress() {
    if (m_goProgress->IsActive()) m_tmpKillNumber->SetText(FormatText("{0:P1}", Run().totalProgress));
  }

  void ShowActivity() {
    const bool isDoubleDrop = Activities().HasVipFeature(GameMode::TOWER, "double_TowerFallingRate");
    m_tmpDoubleEnable->GetNode().SetActive(isDoubleDrop);
    m_tmpDoubleDisable->GetNode().SetActive(!isDoubleDrop);
    const Config::ActivityInfo* period = Activities().GetCurrentActivityInfo(GameMode::TOWER);
    const ActivityRuntimeInfo* runtime = Activities().GetCurrentRuntimeInfo(GameMode::TOWER);
    if (period && runtime)
      m_tmpActivityResNumber->SetText(
          FormatText("{0}/{1}", runtime->dailyDropResCount, period->MaxDropCountLimit * (isDoubleDrop ? 2 : 1)));
  }

  int shownGold = std::numeric_limits<int>::max(), shownIncome = -1;
  Bound<Label> m_tmpCoinNumber{this, "CoinPanel/m_tmpCoinNumber"};
  Bound<Label> m_tmpCoinIncome{this, "CoinPanel/m_tmpCoinIncome"};
  Bound<Node> m_goProgress{this, "CoinPanel/m_goProgress"};
  Bound<Label> m_tmpKillNumber{this, "CoinPanel/m_goProgress/m_tmpKillNumber"};
  Bound<Node> m_goActivity{this, "CoinPanel/m_goActivity"};
  Bound<Label> m_tmpActivityTitle{this, "CoinPanel/m_goActivity/m_tmpActivityTitle"};
  Bound<Image> m_imgActivityResIcon{this, "CoinPanel/m_goActivity/m_imgActivityResIcon"};
  Bound<Label> m_tmpActivityResNumber{this, "CoinPanel/m_goActivity/m_tmpActivityResNumber"};
  Bound<Node> m_goDoubleFeature{this, "CoinPanel/m_goActivity/m_goDoubleFeature"};
  Bound<Label> m_tmpText{this, "CoinPanel/m_goActivity/m_goDoubleFeature/m_tmpText"};
  Bound<Label> m_tmpDoubleEnable{this, "CoinPanel/m_goActivity/m_goDoubleFeature/m_tmpDoubleEnable"};
  Bound<Label> m_tmpDoubleDisable{this, "CoinPanel/m_goActivity/m_goDoubleFeature/m_tmpDoubleDisable"};
};
REGISTER(Window, UIBattleResPanel);
}  // namespace
