#include "game/screens/equipment/SalvageWindow.h"

#include "engine/animation/Animator.h"
#include "game/battle/effects/EntityParticle.h"
#include "game/player/BagData.h"

const BaseEquipData* SalvageCell::ItemData() const { return Bag().GetBaseEquipData(itemId); }
void SalvageCell::DoBreakShake() { Animator::PlayOn(&GetNode(), "BreakShake"); }

void SalvageWindow::OnDestroy() { Bag().SaveDataIfDirty(); }

void SalvageWindow::RefreshCells() {
  for (Widget* widget : Widgets())
    if (auto* cell = dynamic_cast<SalvageCell*>(widget)) cell->RefreshStatus();
}

void SalvageWindow::SetBreakMode(bool isOn) {
  if (IsPlayAni) return;
  IsBreakMode = isOn;
  breakItemList.clear();
  ShowBreakMode();
  RefreshRecycleData();
  RefreshCells();
}

void SalvageWindow::ToggleBreakItem(int itemId) {
  BagData& bag = Bag();
  const BaseEquipData* item = bag.GetBaseEquipData(itemId);
  if (!item || IsPlayAni || bag.GetCurrentEquipData(item->GetItemBaseTypeInfo().EquipType) == item) return;
  if (breakItemList.Contains(itemId)) {
    RemoveBreakItem(itemId);
  } else if (!item->isLocked) {
    AddBreakItem(itemId);
  } else {
    return AskToUnlock(itemId, [window = Ref(this), itemId] {
      if (!window || !window->IsBreakMode || window->IsPlayAni) return;
      window->AddBreakItem(itemId);
      window->BreakItemToggled(itemId);
    });
  }
  BreakItemToggled(itemId);
}
void SalvageWindow::AddBreakItem(int itemId) {
  breakItemList.Add(itemId);
  RefreshRecycleData();
  RefreshCells();
}
void SalvageWindow::RemoveBreakItem(int itemId) {
  breakItemList.Erase(itemId);
  RefreshRecycleData();
  RefreshCells();
}
void SalvageWindow::RefreshRecycleData() {
  ShowRecycleRes(recycleResItemList, YieldParent(), GetRecycleRes(breakItemList));
}

void SalvageWindow::OnClickConfirmBreakBtn() {
  if (!IsBreakMode || IsPlayAni) return;
  CheckHighValueEquip(breakItemList, [window = Ref(this)] {
    if (window && window->IsBreakMode && !window->IsPlayAni) window->BreakAni();
  });
}

Task<> SalvageWindow::BreakAni() {
  struct Broken {
    Vec2 at;
    const char* effect;
    bool isPaid;
  };
  std::vector<Broken> broken;
  for (Widget* widget : Widgets()) {
    auto* cell = dynamic_cast<SalvageCell*>(widget);
    if (!cell || !cell->IsVisible() || !breakItemList.Contains(cell->ItemId())) continue;
    const BaseEquipData* item = cell->ItemData();
    if (!item) continue;
    bool isPet = item->GetItemBaseTypeInfo().EquipType == EquipType::Pet;
    broken.push_back({cell->GetRect().ScreenRect().Center(),
                      isPet ? "fx_once_egg_breakDown" : "fx_once_equip_breakDown", item->IsPaidItem()});
    cell->DoBreakShake();
  }
  IsPlayAni = true;
  RecycleItems(breakItemList);  // before the first wait: closing the window loses nothing
  co_await Delay(0.2);
  for (const Broken& cell : broken) {
    EntityParticleOnce::CreateUIParticle(cell.effect, cell.at);
    if (cell.isPaid) EntityParticleOnce::CreateUIParticle("fx_once_paid_breakDown", cell.at);
  }
  co_await Delay(0.05);
  IsPlayAni = false;
  ReloadItems();
  SetBreakMode(false);
}
