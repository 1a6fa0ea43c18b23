#include "game/screens/store/Wishing.h"

#include "framework/Windows.h"
#include "game/common/CloudBackend.h"
#include "game/common/GameEvents.h"
#include "game/common/ShowQuickTip.h"
#include "game/common/ShowWaiting.h"
#include "game/player/BagData.h"
#include "game/player/GameTutorialData.h"
#include "game/save/GameSaveStore.h"
#include "game/screens/store/UIGachaSystemPanel.h"

namespace {
// Empty when nothing was drawn; then nothing was paid either.
Task<std::vector<int>> DrawAndSave(DrawOrder order) {
  const bool isPaid = order.payment == DrawOrder::Video;  // it was watched, or a ticket went in its place
  if (!isPaid && (Bag().CheckEquipFull() || !co_await IsCloudInReach())) co_return std::vector<int>();
  if (!Gacha().MayDraw(order)) {  // midnight or another draw may have outdated the button
    ShowQuickTip("UIQuickTips:NotAvailable");
    co_return std::vector<int>();
  }
  if (order.payment == DrawOrder::Free) Tutorial().FinishSmallStep("gacha", "clickFreeDraw");
  std::vector<int> drawn = Gacha().PayAndDraw(order);
  SaveAtOnce();
  co_return drawn;
}
}  // namespace

void SaveAtOnce() {
  GameSaveStore::SaveAtOnce();
  Cloud.ForceSaveToCloud();
}

Task<> Draw(DrawOrder order) {
  constexpr double UntilCovered = 1;
  std::vector<int> drawn = co_await DrawAndSave(std::move(order));
  if (!drawn.empty()) {
    {
      Waiting untilItStands;  // a second tap must not pay again
      co_await UIWidgetGachaDraw::ShowDrawResult(std::move(drawn));
    }
    co_await DelayReal(UntilCovered);
  }
  if (auto* wishes = Windows::Find<UIGachaSystemPanel>()) wishes->RefreshPools();
}

Task<> ShowExchanged(std::vector<int> itemIds) {
  SaveAtOnce();
  co_await NextFrame();
  OnGachaEquipExchanged.Send();
  UIWidgetGachaDraw::ShowDrawResult(std::move(itemIds));
}
