#pragma once
// A window in whose list the player may pick things to take apart. The list's cells are SalvageCells.
#include "framework/Window.h"
#include "game/screens/equipment/CostCells.h"
#include "game/screens/equipment/Salvage.h"

class SalvageCell : public Widget {
 public:
  int ItemId() const { return itemId; }
  virtual void RefreshStatus() = 0;  // its marks; does nothing once the item is gone

 protected:
  int itemId = 0;
};

class SalvageWindow : public Window {
 public:
  bool IsBreakMode = false;  // things are picked
  bool IsPlayAni = false;    // and are just being taken apart
  ItemIds breakItemList;

  // A tap on a cell while things are picked. What is worn stays; for what is locked the player is asked first.
  void ToggleBreakItem(int itemId);
  void RefreshCells();

 protected:
  void SetBreakMode(bool isOn);
  void RefreshRecycleData();  // what the picked ones bring
  // Each of the two buttons bears the name of the state in which it is shown.
  void OnClickBreakDownOffBtn() { SetBreakMode(true); }
  void OnClickBreakDownOnBtn() { SetBreakMode(false); }
  void OnClickConfirmBreakBtn();
  virtual Node* YieldParent() = 0;                           // of the cells that show what comes back
  virtual void ShowBreakMode() = 0;                          // its controls appear, and what does not belong to it goes
  virtual void ReloadItems() = 0;                            // some are gone
  virtual void BreakItemToggled([[maybe_unused]] int id) {}  // by the player

 private:
  void AddBreakItem(int itemId);
  void RemoveBreakItem(int itemId);
  Task<> BreakAni();
  RecycleResCells recycleResItemList{this};
};
