#include "game/screens/equipment/Salvage.h"

#include <algorithm>

#include "engine/audio/Audio.h"
#include "framework/Windows.h"
#include "game/common/ShowDialog.h"
#include "game/player/BagData.h"
#include "game/player/ResData.h"

namespace {
void AddTo(ResAmounts& sum, const ResAmounts& yield) {
  for (const auto& [type, amount] : yield) sum[type] = AddCounts(sum[type], amount);
}
bool IsHighValue(const BaseEquipData& item) { return item.breakLv > 3 || item.GetItemBaseInfo().Tire > Tire::Rare; }
}  // namespace

ResAmounts GetRecycleRes(const ItemIds& itemIds) {
  ResAmounts sum;
  for (int id : itemIds)
    if (const BaseEquipData* item = Bag().GetBaseEquipData(id)) AddTo(sum, item->GetTotalRecycleRes());
  return sum;
}

void CheckHighValueEquip(const ItemIds& itemIds, std::function<void()> recycle) {
  bool mustAsk = std::ranges::any_of(itemIds, [](int id) {
    const BaseEquipData* item = Bag().GetBaseEquipData(id);
    return item && IsHighValue(*item);
  });
  if (!mustAsk) return recycle();
  ShowConfirmDialog("UIPackUpPanel:BreakTipSecondTitle", "UIPackUpPanel:BreakTipSecondDesc01", std::move(recycle), {},
                    "UIPackUpPanel:BreakTipSecond_sure", "UIPackUpPanel:BreakTipSecond_cancel");
}

void RecycleItems(const ItemIds& itemIds) {
  if (!itemIds.empty()) Audio::PlayInterface("sfx_ui_salvage");
  ResAmounts sum;
  for (int id : itemIds) {
    ResAmounts yield = GetRecycleRes({id});
    if (Bag().DeleteItemById(id)) AddTo(sum, yield);
  }
  for (const auto& [type, amount] : sum) Resources().AddRes(type, amount);
}

void AskToUnlock(int itemId, std::function<void()> goOn) {
  auto unlock = [itemId, goOn = std::move(goOn)] {
    Bag().LockEquipById(itemId, false);
    goOn();
  };
  ShowConfirmDialog("UIPackUpPanel:UnlockNowTipTitle", "UIPackUpPanel:UnlockNowTipDesc", std::move(unlock), {},
                    "UIPackUpPanel:UnlockNowTip_sure", "UIPackUpPanel:UnlockNowTip_cancel");
}

void ShowRecycle(EquipType equipType, std::function<void()> closeAction) {
  Windows::Show("UIRecycleEquipPanel", equipType, false, std::move(closeAction));
}
void ShowRecyclePet(bool isEgg, std::function<void()> closeAction) {
  Windows::Show("UIRecycleEquipPanel", EquipType::Pet, isEgg, std::move(closeAction));
}
