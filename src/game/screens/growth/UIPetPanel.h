#pragma once
// The pets of the bag, and the details of the chosen one. One pet follows the hero. The mix replaces an affix of the
// chosen pet by one of another pet, which is used up; see PetRemix.cpp.
//
// Pets are known by running id, since any of them may be gone while the window is open.
#include "game/screens/common/ItemCells.h"
#include "game/screens/equipment/BagWidgets.h"
#include "game/screens/equipment/SalvageWindow.h"
#include "game/screens/growth/PetWidgets.h"
#include "ui/VirtualList.h"

class UIPetPanel : public SalvageWindow {
 public:
  static constexpr int NoAffix = -1;

  int CurrentChosenPetId = 0;       // 0: none
  bool IsMergeMode = false;         // pets are mixed
  bool AniLocking = false;          // a pet hops into the mix, or is mixed: most taps are ignored
  int BasePetId = 0, UsePetId = 0;  // one stays, one is used up
  int BasePetAffixIndex = NoAffix, UsePetAffixIndex = NoAffix;

  void OnCreate() override;
  void ChoosePet(int petId);
  void AskForUsePet(int petId, Vec2 at);  // a locked one is unlocked first; `at` is on the screen
  void SelectAffix(int petId, int index);

 private:
  void LoadPetSlotItems();
  void ResetCurrentChoosePet();
  void RefreshChosenPet();
  Task<> CheckTutorial();
  void OnClickFollowBtn();
  void OnClickEggBtn();
  void OnClickCloseBtn();

  // ---- Salvage
  Node* YieldParent() override { return m_goResContent; }
  void ShowBreakMode() override;
  void ReloadItems() override;
  void BreakItemToggled(int petId) override { ChoosePet(petId); }
  void OnClickBatchRecycleBtn();

  // ---- The mix
  void OnClickMergeBtn();
  void OnClickReturnBtn();
  void LoadBasePetInfo(int petId);  // 0: no pet
  void LoadUsePetInfo(int petId);
  Task<> ChooseUsePet(int petId, Vec2 at);
  void RefreshButtonStatus();
  bool RefreshRemixSuccessRatio();  // false for an affix that cannot be mixed
  void OnClickMergeConfirmBtn();
  Task<> MergeWithAni();

  std::vector<int> petList;  // in the order of the list
  int remixPrice = 0;        // Soul
  float successRatio = 0;
  UIWidgetEquipSort* petSort = nullptr;
  UIWidgetPetInfo *petInfoItem = nullptr, *basePetInfo = nullptr, *usePetInfo = nullptr;
  UIWidgetSimplePriceItem* priceItem = nullptr;
  Bound<Node> m_goEquippedBg{this, "bg/m_goEquippedBg"};
  Bound<Node> m_goUnChooseTip{this, "bg/m_goUp/m_goPetRight/m_goUnChooseTip"};
  Bound<Node> m_goBreakMode{this, "m_goPetItemLayer/m_goBreakMode"};
  Bound<VirtualList> m_petScrollView{this, "m_goPetItemLayer/Scroll View"};
  Bound<Node> m_goChooseTarget{this, "TitleImgGrp/petMergeGrp/goTipGrp/m_goTip/m_goChooseTarget"};
  Bound<Node> m_goChooseLeftAffix{this, "TitleImgGrp/petMergeGrp/goTipGrp/m_goTip/m_goChooseLeftAffix"};
  Bound<Node> m_goChooseRightAffix{this, "TitleImgGrp/petMergeGrp/goTipGrp/m_goTip/m_goChooseRightAffix"};
  Bound<Button> m_btnMergeConfirm{this, "TitleImgGrp/petMergeGrp/goTipGrp/m_goTip/m_btnMergeConfirm",
                                  &UIPetPanel::OnClickMergeConfirmBtn};
  Bound<Node> m_itemSimplePriceItem{this,
                                    "TitleImgGrp/petMergeGrp/goTipGrp/m_goTip/m_btnMergeConfirm/m_itemSimplePriceItem"};
  Bound<Node> m_goSuccess{this, "TitleImgGrp/petMergeGrp/goTipGrp/m_goTip/m_goSuccess"};
  Bound<Label> m_textSuccessRatio{this, "TitleImgGrp/petMergeGrp/goTipGrp/m_goTip/m_goSuccess/m_textSuccessRatio"};
  Bound<Node> m_goElfRightGrp{this, "TitleImgGrp/petMergeGrp/ElfUp/ElfRight/m_goElfRightGrp"};
  Bound<Node> m_itemUsePetInfo{this, "TitleImgGrp/petMergeGrp/ElfUp/ElfRight/m_goElfRightGrp/m_itemUsePetInfo"};
  Bound<Node> m_itemBasePetInfo{this, "TitleImgGrp/petMergeGrp/ElfUp/ElfLeft/m_itemBasePetInfo"};
  Bound<Node> m_itemPetInfo{this, "aniPetGrp/goUp/m_itemPetInfo"};
  Bound<Button> m_btnMerge{this, "aniPetGrp/m_goMergeGrp/m_btnMerge", &UIPetPanel::OnClickMergeBtn};
  Bound<Button> m_btnFollow{this, "aniPetGrp/m_goFollowGrp/m_btnFollow", &UIPetPanel::OnClickFollowBtn};
  Bound<Label> m_textTotalCount{this, "aniPetGrp/m_goDownLayer/m_goTotal/m_textTotalCount"};
  Bound<Button> m_btnEgg{this, "aniPetGrp/m_goDownLayer/m_goEggGrp/m_goEgg/m_btnEgg", &UIPetPanel::OnClickEggBtn};
  Bound<Button> m_btnBreakDownOn{this, "aniPetGrp/m_goDownLayer/m_goBreakDownrpGrp/m_goBreakDown/m_btnBreakDownOn",
                                 &UIPetPanel::OnClickBreakDownOnBtn};
  Bound<Button> m_btnConfirmBreak{this, "aniPetGrp/m_goDownLayer/m_goBreakDownrpGrp/m_goBreakDown/m_btnConfirmBreak",
                                  &UIPetPanel::OnClickConfirmBreakBtn};
  Bound<Button> m_btnBreakDownOff{this, "aniPetGrp/m_goDownLayer/m_goBreakDownrpGrp/m_goBreakDown/m_btnBreakDownOff",
                                  &UIPetPanel::OnClickBreakDownOffBtn};
  Bound<Button> m_btnBatchRecycle{this, "aniPetGrp/m_goDownLayer/m_goBreakDownrpGrp/m_goBreakDown/m_btnBatchRecycle",
                                  &UIPetPanel::OnClickBatchRecycleBtn};
  Bound<Node> m_itemPetSort{this, "aniPetGrp/m_goDownLayer/m_itemPetSort"};
  Bound<Node> m_goBreakRes{this, "m_goBreakRes"};
  Bound<Node> m_goResContent{this, "m_goBreakRes/m_goResContent"};
  Bound<Node> m_itemResPanel{this, "m_itemResPanel"};
  Bound<Button> m_btnClose{this, "m_goCloseGrp/m_btnClose", &UIPetPanel::OnClickCloseBtn};
  Bound<Button> m_btnReturn{this, "return/m_return/m_btnReturn", &UIPetPanel::OnClickReturnBtn};
};
