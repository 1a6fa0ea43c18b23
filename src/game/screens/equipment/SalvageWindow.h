#pragma once
// A window with a list of SalvageCells, in which the player can pick items to salvage.
#include "framework/Window.h"
#include "game/screens/equipment/CostCells.h"
#include "game/screens/equipment/Salvage.h"

class SalvageCell : public Widget {
 public:
  int ItemId() const { return itemId; }
  const BaseEquipData* ItemData() const;  // null once it is salvaged
  virtual void RefreshStatus() = 0;       // its marks; does nothing once the item is gone
  void DoBreakShake();

 protected:
  int itemId = 0;
};

class SalvageWindow : public Window {
 public:
  bool IsBreakMode = false;  // the player picks items to salvage
  bool IsPlayAni = false;    // the picked items are being salvaged
  ItemIds breakItemList;

  void OnDestroy() override;  // saves "new" marks once, however the window closes

  // A tap on a cell while items are picked. Ignores worn items; asks before it picks a locked one.
  void ToggleBreakItem(int itemId);
  void AddBreakItem(int itemId);
  void RemoveBreakItem(int itemId);
  void RefreshCells();

 protected:
  void SetBreakMode(bool isOn);
  void RefreshRecycleData();  // yield of the picked items
  // Each of the two buttons bears the name of the state in which it is shown.
  void OnClickBreakDownOffBtn() { SetBreakMode(true); }
  void OnClickBreakDownOnBtn() { SetBreakMode(false); }
  void OnClickConfirmBreakBtn();
  virtual Node* YieldParent() = 0;                           // of the cells that show the yield
  virtual void ShowBreakMode() = 0;                          // shows the salvage controls, or the usual ones
  virtual void ReloadItems() = 0;                            // some are gone
  virtual void BreakItemToggled([[maybe_unused]] int id) {}  // by the player

 private:
  Task<> BreakAni();
  RecycleResCells recycleResItemList{this};
};
