#include "game/screens/store/Wishing.h"

#include "framework/Windows.h"
#include "game/common/CloudBackend.h"
#include "game/common/GameEvents.h"
#include "game/common/ShowQuickTip.h"
#include "game/common/ShowWaiting.h"
#include "game/config/Gacha.h"
#include "game/player/BagData.h"
#include "game/player/GachaSystemData.h"
#include "game/player/GameProgressData.h"
#include "game/player/GameTutorialData.h"
#include "game/player/ResData.h"
#include "game/save/DataManager.h"
#include "game/screens/store/UIGachaSystemPanel.h"

namespace {
// Checked right before the draw: midnight or another draw may have outdated the button.
bool MayDraw(const DrawOrder& order) {
  const GachaPoolData& pool = Gacha().GetGachaPoolData(order.poolKey);
  const Config::GachaPoolBase& row = pool.GetGachaBaseInfo();
  const GachaPoolTypeData& type = Gacha().GetGachaPoolTypeData(row.PoolType);
  if (row.EnableDrawLimit && pool.drawCount + order.count > row.MaxDrawLimit) return false;
  if (order.payment == DrawOrder::Video) return type.CanVideoDraw();  // it was watched while the pool was open
  if (!pool.IsPoolEnable()) return false;
  return order.payment == DrawOrder::Free ? type.CanFreeDraw() : Resources().GetRes(ResType::GotchaCoin) >= order.price;
}

std::vector<int> PayAndDraw(const DrawOrder& order) {
  GachaSystemData& gacha = Gacha();
  GachaPoolTypeData& type = gacha.GetGachaPoolTypeData(Tables::TbGachaPoolBase.Get(order.poolKey).PoolType);
  if (order.payment == DrawOrder::Coins) Resources().UseRes(ResType::GotchaCoin, order.price);
  if (order.payment == DrawOrder::Free) {
    Tutorial().FinishSmallStep("gacha", "clickFreeDraw");
    type.UseFreeDraw();
  }
  if (order.payment == DrawOrder::Video) type.UseVideoDraw();
  std::vector<int> drawn;
  for (int i = 0; i < order.count; i++)
    for (int itemId : gacha.DrawOnce(order.poolKey)) drawn.push_back(itemId);
  if (order.count > 1) Progress().AddData(TaskConditionType::TotalGacha10s, 1);
  return drawn;
}

// Empty when nothing was drawn; then nothing was paid either.
Task<std::vector<int>> DrawAndSave(DrawOrder order) {
  const bool isPaid = order.payment == DrawOrder::Video;  // it was watched, or a ticket went in its place
  if (!isPaid && (Bag().CheckEquipFull() || !co_await IsCloudInReach())) co_return std::vector<int>();
  if (!MayDraw(order)) {
    ShowQuickTip("UIQuickTips:NotAvailable");
    co_return std::vector<int>();
  }
  std::vector<int> drawn = PayAndDraw(order);
  SaveAtOnce();
  co_return drawn;
}
}  // namespace

void SaveAtOnce() {
  DataManager::SaveNow();
  Cloud.ForceSaveToCloud();
}

Task<> Draw(DrawOrder order) {
  constexpr double UntilCovered = 1;
  std::vector<int> drawn = co_await DrawAndSave(std::move(order));
  if (!drawn.empty()) {
    {
      Waiting untilItStands;  // a second tap must not pay again
      co_await Windows::ShowAndWait("UIGachaResultPanel", std::move(drawn));
    }
    co_await DelayReal(UntilCovered);
  }
  if (auto* wishes = Windows::Find<UIGachaSystemPanel>()) wishes->RefreshPools();
}

Task<> ShowExchanged(std::vector<int> itemIds) {
  SaveAtOnce();
  co_await NextFrame();
  OnGachaEquipExchanged.Send();
  Windows::Show("UIGachaResultPanel", std::move(itemIds));
}
