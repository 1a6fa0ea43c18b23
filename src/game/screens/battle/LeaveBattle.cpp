#include "game/screens/battle/LeaveBattle.h"

#include <algorithm>

#include "engine/World.h"
#include "framework/FrameLoop.h"
#include "framework/Windows.h"
#include "game/battle/stage/BattleControl.h"
#include "game/battle/stage/BattleEntityPlaceHolder.h"
#include "game/battle/stage/BattleRunData.h"
#include "game/common/ShowDialog.h"
#include "game/config/StageType.h"

namespace {
// Something stands or is being built, or the battle had its price: only stages of the island are free.
bool IsSomethingAtStake() {
  const BattleControl* battle = BattleControl::Instance.Get();
  if (!battle || Run().IsBattleFinish) return false;
  return battle->CurStageType > StageType::Expert ||
         std::ranges::any_of(World::FindAll<BattleEntityPlaceHolder>(),
                             [](auto* slot) { return slot->buildingBase || slot->IsInBuildingProgress(); });
}
}  // namespace

bool MayCloseGame() {
  if (!IsSomethingAtStake() || Windows::IsOpen(Windows::Named("UIConfirmDialog"))) return true;
  Windows::Show("UIBattlePausePanel");  // the battle waits for the answer
  ShowConfirmDialog("LeaveBattle:CloseTitle", "LeaveBattle:Close", FrameLoop::Quit, {}, "LeaveBattle:CloseOk",
                    "LeaveBattle:Stay");
  return false;
}
