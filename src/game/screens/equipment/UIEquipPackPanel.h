#pragma once
// The equipment bag of the hub: the hero's equipment and attributes, all weapons, necklaces or rings, and the chosen
// one with its details and actions. EquipActions.cpp holds the actions that change the profile.
//
// Items are known by running id, since any of them may be salvaged while the window is open.
#include "game/screens/common/ElementBar.h"
#include "game/screens/equipment/BagWidgets.h"
#include "game/screens/equipment/EquipDetail.h"
#include "game/screens/equipment/SalvageWindow.h"
#include "ui/VirtualList.h"

class UIWidgetSkinShowItem;

class UIEquipPackPanel : public SalvageWindow {
 public:
  static constexpr int NoItem = -1;
  static inline std::string shareEquipName;  // the item shown last, for the title of a shared picture

  int CurrentChosenItem = NoItem;  // in the grid
  int CurrentEquipItem = NoItem;   // worn in the slot that the grid belongs to; its details show while none is chosen
  EquipType CurrentEquipType = EquipType::Weapon;

  void OnCreate() override;

  void RefreshAll();      // reloads the grid and chooses the worn item
  void RefreshAllItem();  // marks and details only
  void LoadCurrentItemDetail();
  void FinishSmallStep(const char* smallStep);  // of the tutorials about necklaces and rings

 private:
  // ---- Views
  Task<> LoadPlayer();
  void LoadPet();
  void LoadEquipByType(EquipType equipType);
  void LoadEquipItems();
  void ShowNewItems();  // keeps the choice
  void LoadAttributeItem();
  void RefreshLevelUpData();
  void ShowLevelUpPrice();
  Task<> CheckClickEquipTutorial();
  void OnSubTypeBtnClick();
  void OnClickCloseBtn();
  void OnClickPetBtn();
  void OnClickResPackBtn();

  // ---- Actions
  EquipData* ShownItem() const;  // the chosen one, else the worn one; may be null
  void OnClickEquipBtn();
  void OnClickItemLockBtn();
  Task<> OnClickLevelUpBtn();
  Task<> OnClickBreakThroughBtn();
  Task<> PlayLevelUp();
  void OnClickLevelMaxBtn();
  void OnClickItemResetBtn();
  void OnClickItemModificationBtn();
  void OnClickBreakOffBtn() { SetBreakMode(true); }  // each is named by the state in which it is shown
  void OnClickBreakOnBtn() { SetBreakMode(false); }
  void OnClickBatchBreakBtn();
  Node* YieldParent() override { return m_goResContent; }
  void ShowBreakMode() override;
  void ReloadItems() override { LoadEquipByType(CurrentEquipType); }
  void BreakItemToggled(int itemId) override;

  int detailedItem = NoItem;  // whose details are shown
  bool IsLevelUpAniPlaying = false;
  std::vector<int> itemList;  // of the grid, in its order
  AffixRows affixList{this};
  UIWidgetEquippedItem *EquippedItemWeapon = nullptr, *EquippedItemNecklace = nullptr, *EquippedItemRing = nullptr;
  UIWidgetElementBar* ElementBar = nullptr;
  UIWidgetEquipSort* _equipSort = nullptr;
  UIWidgetSkinShowItem* skinShowItem = nullptr;
  ItemHeading* heading = nullptr;
  MainValues* mainValues = nullptr;
  UIWidgetMainValueSuit* mainValueSuit = nullptr;

  // ---- The hero
  Bound<Image> m_imgSkinBg{this, "m_goTopLayer/SlimerLayer/mask/m_imgSkinBg"};
  Bound<Node> m_itemSkinItem{this, "m_goTopLayer/SlimerLayer/iconBg/m_itemSkinItem"};
  Bound<Button> m_btnPet{this, "m_goTopLayer/SlimerLayer/m_btnPet", &UIEquipPackPanel::OnClickPetBtn};
  Bound<Node> m_goPetLock{this, "m_goTopLayer/SlimerLayer/m_btnPet/m_goPetLock"};
  Bound<Image> m_imgPetIcon{this, "m_goTopLayer/SlimerLayer/m_btnPet/m_imgPetIcon"};
  Bound<Label> m_textEquipTypePet{this, "m_goTopLayer/SlimerLayer/m_btnPet/equipType/m_textEquipTypePet"};
  Bound<Node> petShape{this, "m_goTopLayer/SlimerLayer/m_btnPet/equipType/m_textEquipTypePet/shape"};
  Bound<Label> m_textNickName{this, "m_goTopLayer/SlimerLayer/m_textNickName"};
  Bound<Image> m_imgTitle{this, "m_goTopLayer/SlimerLayer/m_imgTitle"};
  Bound<Node> m_itemAttributeList{this, "m_goTopLayer/AttributeLayer/m_itemAttributeList"};
  Bound<Node> m_itemElement{this, "m_goTopLayer/m_itemElement"};
  Bound<Node> m_itemEquippedItem1{this, "m_goTopLayer/m_goEquippedLayer/m_itemEquippedItem1"};
  Bound<Node> m_itemEquippedItem2{this, "m_goTopLayer/m_goEquippedLayer/m_itemEquippedItem2"};
  Bound<Node> m_itemEquippedItem3{this, "m_goTopLayer/m_goEquippedLayer/m_itemEquippedItem3"};
  Bound<Node> m_goBreakMode{this, "m_goTopLayer/m_goBreakMode"};

  // ---- The grid
  Bound<Node> m_goChooseArrow1{this, "m_goDownLayer/EquipItemLayer/bg/m_goChooseArrow1"};
  Bound<Node> m_goChooseArrow2{this, "m_goDownLayer/EquipItemLayer/bg/m_goChooseArrow2"};
  Bound<Node> m_goChooseArrow3{this, "m_goDownLayer/EquipItemLayer/bg/m_goChooseArrow3"};
  Bound<VirtualList> m_itemScrollView{this, "m_goDownLayer/EquipItemLayer/SpoilPanel/ItemList/ItemScrollView"};
  Bound<Label> m_textTotalCount{this, "m_goDownLayer/m_goBottom/m_goTotal/m_textTotalCount"};
  Bound<Node> m_itemSort{this, "m_goDownLayer/m_goBottom/m_itemSort"};
  Bound<Button> m_btnBreakOn{this, "m_goDownLayer/m_goBottom/m_goBreak/breakMood/m_btnBreakOn",
                             &UIEquipPackPanel::OnClickBreakOnBtn};
  Bound<Button> m_btnBreakOff{this, "m_goDownLayer/m_goBottom/m_goBreak/breakMood/m_btnBreakOff",
                              &UIEquipPackPanel::OnClickBreakOffBtn};
  Bound<Button> m_btnBatchBreak{this, "m_goDownLayer/m_goBottom/m_goBreak/breakMood/m_btnBatchBreak",
                                &UIEquipPackPanel::OnClickBatchBreakBtn};
  Bound<Button> m_btnConfirmBreak{this, "m_goDownLayer/m_goBottom/m_goBreak/m_btnConfirmBreak",
                                  &UIEquipPackPanel::OnClickConfirmBreakBtn};
  Bound<Button> m_btnResPack{this, "m_goDownLayer/m_goBottom/m_goResPack/m_btnResPack",
                             &UIEquipPackPanel::OnClickResPackBtn};
  Bound<Node> m_goBreakRes{this, "m_goDownLayer/m_goBreakRes"};
  Bound<Node> m_itemShare{this, "m_goDownLayer/m_itemShare"};
  Bound<Node> m_goResContent{this, "m_goDownLayer/m_goBreakRes/m_goResContent"};

  // ---- The chosen item
  Bound<Node> m_goDetail{this, "m_goDownLayer/EquipItemLayer/SpoilPanel/Details/m_goDetail"};
  Bound<Button> m_btnItemType{this, "m_goDownLayer/EquipItemLayer/SpoilPanel/Details/m_goDetail/m_tmpItemType",
                              &UIEquipPackPanel::OnSubTypeBtnClick};
  Bound<Node> m_itemAffixLayer{
      this, "m_goDownLayer/EquipItemLayer/SpoilPanel/Details/m_goDetail/affixLayer/m_itemAffixLayer"};
  Bound<Button> m_btnItemLock{this, "m_goDownLayer/EquipItemLayer/SpoilPanel/Details/m_btnItemLock",
                              &UIEquipPackPanel::OnClickItemLockBtn};
  Bound<Node> m_goItemLock{this, "m_goDownLayer/EquipItemLayer/SpoilPanel/Details/m_btnItemLock/m_goItemLock"};
  Bound<Node> m_goItemUnlock{this, "m_goDownLayer/EquipItemLayer/SpoilPanel/Details/m_btnItemLock/m_goItemUnlock"};
  Bound<Button> m_btnEquip{this, "m_goDownLayer/m_btnEquip", &UIEquipPackPanel::OnClickEquipBtn};
  Bound<Button> m_btnItemModification{this, "m_goDownLayer/m_btnItemModification",
                                      &UIEquipPackPanel::OnClickItemModificationBtn};
  Bound<Node> m_goEquipLevelUp{this, "m_goDownLayer/m_goEquipLevelUp"};
  Bound<Node> m_goConsumeItem{this, "m_goDownLayer/m_goEquipLevelUp/m_goConsumeItem"};
  Bound<Image> m_imgConsumeResIcon{this, "m_goDownLayer/m_goEquipLevelUp/m_goConsumeItem/m_imgConsumeResIcon"};
  Bound<Label> m_tmpConsumeResNumber{this, "m_goDownLayer/m_goEquipLevelUp/m_goConsumeItem/m_tmpConsumeResNumber"};
  Bound<Button> m_btnLevelMax{this, "m_goDownLayer/m_goEquipLevelUp/m_goConsumeItem/m_btnLevelMax",
                              &UIEquipPackPanel::OnClickLevelMaxBtn};
  Bound<Button> m_btnLevelUp{this, "m_goDownLayer/m_goEquipLevelUp/m_goConsumeItem/m_btnLevelUp",
                             &UIEquipPackPanel::OnClickLevelUpBtn};
  Bound<Button> m_btnBreakThrough{this, "m_goDownLayer/m_goEquipLevelUp/m_goConsumeItem/m_btnBreakThrough",
                                  &UIEquipPackPanel::OnClickBreakThroughBtn};
  Bound<Button> m_btnItemReset{this, "m_goDownLayer/m_goEquipLevelUp/m_btnItemReset",
                               &UIEquipPackPanel::OnClickItemResetBtn};
  Bound<Node> m_itemMainValueSuit{this, "m_goDownLayer/m_goEquipLevelUp/m_itemMainValueSuit"};
  Bound<Node> m_goLevelFull{this, "m_goDownLayer/m_goEquipLevelUp/m_goLevelFull"};
  Bound<Button> m_btnClose{this, "returnGrp/m_btnClose", &UIEquipPackPanel::OnClickCloseBtn};
};

// Gives the hero the new values of a worn item.
void AnnounceIfWorn(const ItemData& item);
