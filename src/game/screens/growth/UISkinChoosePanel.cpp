// The wardrobe: heroes' skins, titles and backgrounds, each with a tab. A tap tries a thing on, also one that the
// player does not have; it is worn once it is saved. The hero changes when the window closes.
#include "base/Contains.h"
#include "engine/animation/Tween.h"
#include "engine/audio/Audio.h"
#include "framework/Localization.h"
#include "framework/Windows.h"
#include "game/common/GameEvents.h"
#include "game/common/Res.h"
#include "game/common/ShowQuickTip.h"
#include "game/config/Item.h"
#include "game/player/SkinData.h"
#include "game/screens/common/ItemCells.h"

namespace {
class UISkinChoosePanel;

// ---- One thing to wear. Item id 0 stands for none.

class UIWidgetSkinItemBase : public Widget {
 public:
  void InitData(ItemType itemType, int itemId) {
    m_itemType = itemType;
    m_itemId = itemId;
    m_goTire0->SetActive(!itemId);
    m_imgItemIcon->GetNode().SetActive(itemId);
    if (!itemId) return Util::Res::LoadSprite(*m_imgGround, "itemBg_Tire0");
    const Config::ItemBaseInfo& item = Tables::TbItemBaseInfo.Get(itemId);
    ShowItem(*m_imgGround, *m_imgItemIcon, item);
    if (itemType == ItemType::Skin) Util::Res::LoadSprite(*m_imgItemIcon, SkinData::GetSkinShowPic(itemId));
    int tire = item.Tire <= Tire::Myth ? static_cast<int>(item.Tire) : 0;
    for (Node* pip : {&*m_goTire1, &*m_goTire2, &*m_goTire3, &*m_goTire4, &*m_goTire5}) pip->SetActive(tire-- > 0);
  }
  void UpdateSelectionState(int selectedItemId) {
    m_goLock->SetActive(!IsUnlocked());
    m_goSelected->SetActive(selectedItemId == m_itemId);
    m_goEquipped->SetActive(IsEquipped());
    m_goRed->SetActive(IsNewSkin());
  }
  int GetItemId() const { return m_itemId; }
  bool IsUnlocked() const { return !m_itemId || Skins().IsUnlock(m_itemId); }
  bool IsEquipped() const { return m_itemId && Skins().GetEquipSkinId(m_itemType) == m_itemId; }
  bool IsNewSkin() const { return Contains(Skins().GetNewSkinList(m_itemType), m_itemId); }

 private:
  void OnClickItemBtn();
  ItemType m_itemType = ItemType::None;
  int m_itemId = 0;
  Bound<Button> m_btnItem{this, "m_btnItem", &UIWidgetSkinItemBase::OnClickItemBtn};
  Bound<Image> m_imgGround{this, "m_btnItem/m_imgGround"};
  Bound<Node> m_goTire0{this, "m_btnItem/rarity/m_goTire0"};
  Bound<Node> m_goTire1{this, "m_btnItem/rarity/m_goTire1"};
  Bound<Node> m_goTire2{this, "m_btnItem/rarity/m_goTire2"};
  Bound<Node> m_goTire3{this, "m_btnItem/rarity/m_goTire3"};
  Bound<Node> m_goTire4{this, "m_btnItem/rarity/m_goTire4"};
  Bound<Node> m_goTire5{this, "m_btnItem/rarity/m_goTire5"};
  Bound<Image> m_imgItemIcon{this, "m_btnItem/m_imgItemIcon"};
  Bound<Node> m_goLock{this, "m_btnItem/m_goLock"};
  Bound<Node> m_goSelected{this, "m_btnItem/m_goSelected"};
  Bound<Node> m_goEquipped{this, "m_btnItem/m_goEquipped"};
  Bound<Node> m_goRed{this, "m_btnItem/m_goRed"};
};
class UIWidgetSkinItem : public UIWidgetSkinItemBase {};
class UIWidgetTitleItem : public UIWidgetSkinItemBase {};
class UIWidgetBgItem : public UIWidgetSkinItemBase {};
REGISTER(Widget, UIWidgetSkinItem);
REGISTER(Widget, UIWidgetTitleItem);
REGISTER(Widget, UIWidgetBgItem);

// ---- A tab

const char* NameOf(ItemType type) { return type == ItemType::Skin ? "皮肤" : type == ItemType::Bg ? "背景" : "称号"; }

class UIWidgetSkinType : public Widget {
 public:
  void InitByItemType(ItemType itemType) {
    m_itemType = itemType;
    m_tmpTypeName->SetText(Localization::GetString(NameOf(itemType)));
    UpdateRedDot();
  }
  ItemType GetItemType() const { return m_itemType; }
  void SetSelected(bool isSelected) { m_goSelected->SetActive(isSelected); }
  void UpdateRedDot() { m_goRed->SetActive(Skins().HasNewSkin(m_itemType)); }

 private:
  void OnClickTypeBtn();
  ItemType m_itemType = ItemType::None;
  Bound<Button> m_btnType{this, "m_btnType", &UIWidgetSkinType::OnClickTypeBtn};
  Bound<Label> m_tmpTypeName{this, "m_btnType/mask/m_tmpTypeName"};
  Bound<Node> m_goSelected{this, "m_goSelected"};
  Bound<Node> m_goRed{this, "m_goRed"};
};
REGISTER(Widget, UIWidgetSkinType);

// ---- The window

class UISkinChoosePanel : public Window {
 public:
  void OnCreate() override {
    Skins().InitSkinData();
    AddKind<UIWidgetSkinItem>(ItemType::Skin, m_itemBtnSkin, m_goSkinChoose, m_itemSkinContent, m_imgSkinShow);
    AddKind<UIWidgetBgItem>(ItemType::Bg, m_itemBtnBg, m_goBgChoose, m_itemBgContent, m_imgBgShow);
    AddKind<UIWidgetTitleItem>(ItemType::Title, m_itemBtnTitle, m_goTitleChoose, m_itemTitleContent, m_imgTitleShow);
    ::OnSkinRedDotStateChange.Add<&UISkinChoosePanel::OnSkinRedDotStateChanged>(this);
    OnTabClicked(ItemType::Skin);
  }
  void OnDestroy() override {
    if (isSkinDirty) OnSkinChange.Send();
  }

  // Drops choices that were not saved.
  void OnTabClicked(ItemType itemType) {
    if (shown && shown->type == itemType) return;
    shown = &*std::ranges::find(kinds, itemType, &Kind::type);
    for (Kind& kind : kinds) {
      const bool isShown = &kind == shown;
      kind.tab->SetSelected(isShown);
      kind.grid->SetActive(isShown);
      kind.preview->GetNode().SetActive(isShown);
      kind.chosen = kind.saved;
      UpdateItemSelectionStates(kind);
    }
    UpdatePreview();
  }
  void OnItemSelected(int itemId) {
    shown->chosen = itemId;
    UpdateItemSelectionStates(*shown);
    UpdatePreview();
    if (shown->type == ItemType::Bg) return;
    Node& preview = shown->preview->GetNode();  // a short squash on each change
    preview.SetScale({1.08f, 0.85f, 1});
    Tween::To({preview, "scale"}, 1, 0.25f).SetEase(Ease::OutBack).SetClock(Tween::Real);
  }

 private:
  struct Kind {
    ItemType type;
    UIWidgetSkinType* tab;
    Node* grid;
    Image* preview;
    std::vector<UIWidgetSkinItemBase*> items;
    int saved, chosen;  // item ids; 0 is none
  };

  template <class Item>
  void AddKind(ItemType type, Node* tab, Node* grid, Node* content, Image* preview) {
    const int worn = Skins().GetEquipSkinId(type);
    Kind& kind = kinds.emplace_back(type, CreateWidget<UIWidgetSkinType>(tab), grid, preview);
    kind.saved = worn;
    kind.tab->InitByItemType(type);
    std::vector<int> ids = GetItemsByType(type);
    if (type != ItemType::Skin) ids.insert(ids.begin(), 0);  // a hero always wears a skin
    for (int id : ids) {
      kind.items.push_back(CreateWidgetUnder<Item>(content));
      kind.items.back()->InitData(type, id);
    }
  }
  static std::vector<int> GetItemsByType(ItemType type) {  // lowest tier first
    std::vector<std::pair<Tire, int>> found;
    for (const Config::ItemBaseInfo& item : Tables::TbItemBaseInfo.DataList())
      if (item.ItemBaseType_Ref && item.ItemBaseType_Ref->ItemType == type) found.emplace_back(item.Tire, item.Id);
    std::ranges::sort(found);
    std::vector<int> ids;
    for (const auto& item : found) ids.push_back(item.second);
    return ids;
  }
  static void UpdateItemSelectionStates(const Kind& kind) {
    for (UIWidgetSkinItemBase* item : kind.items) item->UpdateSelectionState(kind.chosen);
  }

  void UpdatePreview() {
    const int id = shown->chosen;
    const Config::ItemBaseInfo* item = Tables::TbItemBaseInfo.GetOrDefault(id);
    Util::Res::LoadSprite(*shown->preview, item ? SkinData::GetSkinShowPic(id) : "");
    m_tmpItemName->SetText(item ? Localization::GetString(item->ItemBaseType_Ref->ItemShowName) : "");
    m_tmpItemDesc->SetText(item ? Localization::GetString(item->ItemBaseType_Ref->ItemShowAccess) : "");
    m_btnSave->GetNode().SetActive(id != shown->saved && (!id || Skins().IsUnlock(id)));
  }

  void OnClickSaveBtn() {
    SkinData& skins = Skins();
    skins.SaveSkin(shown->type, shown->chosen);
    if (skins.GetEquipSkinId(shown->type) != shown->chosen) return ShowQuickTip("保存失败");
    shown->saved = shown->chosen;
    isSkinDirty = true;
    UpdateItemSelectionStates(*shown);
    UpdatePreview();
    ShowQuickTip("保存成功", QuickTip::News);
    Audio::PlayInterface("sfx_ui_equipment");
  }
  void OnClickCloseBtn() { Close(); }

  // With the name of a kind, or "all".
  void OnSkinRedDotStateChanged(const std::string& changed) {
    for (Kind& kind : kinds) {
      if (changed != "all" && changed != EnumName(kind.type)) continue;
      kind.tab->UpdateRedDot();
      UpdateItemSelectionStates(kind);
    }
  }

  std::vector<Kind> kinds;
  Kind* shown = nullptr;
  bool isSkinDirty = false;  // something was saved
  Bound<Image> m_imgSkinShow{this, "m_goShow/m_imgSkinShow"};
  Bound<Image> m_imgTitleShow{this, "m_goShow/m_imgTitleShow"};
  Bound<Image> m_imgBgShow{this, "m_goShow/m_imgBgShow"};
  Bound<Label> m_tmpItemDesc{this, "m_goShow/m_goShowDesc/m_tmpItemDesc"};
  Bound<Label> m_tmpItemName{this, "m_goShow/m_goShowName/m_tmpItemName"};
  Bound<Node> m_goSkinChoose{this, "m_goChoose/m_goSkinChoose"};
  Bound<Node> m_itemSkinContent{this, "m_goChoose/m_goSkinChoose/Viewport/m_itemSkinContent"};
  Bound<Node> m_goBgChoose{this, "m_goChoose/m_goBgChoose"};
  Bound<Node> m_itemBgContent{this, "m_goChoose/m_goBgChoose/Viewport/m_itemBgContent"};
  Bound<Node> m_goTitleChoose{this, "m_goChoose/m_goTitleChoose"};
  Bound<Node> m_itemTitleContent{this, "m_goChoose/m_goTitleChoose/Viewport/m_itemTitleContent"};
  Bound<Button> m_btnSave{this, "m_btnSave", &UISkinChoosePanel::OnClickSaveBtn};
  Bound<Button> m_btnClose{this, "m_goCloseGrp/m_btnClose", &UISkinChoosePanel::OnClickCloseBtn};
  Bound<Node> m_itemBtnSkin{this, "tab/m_itemBtnSkin"};
  Bound<Node> m_itemBtnTitle{this, "tab/m_itemBtnTitle"};
  Bound<Node> m_itemBtnBg{this, "tab/m_itemBtnBg"};
};
REGISTER(Window, UISkinChoosePanel);

void UIWidgetSkinItemBase::OnClickItemBtn() {
  FindOwner<UISkinChoosePanel>()->OnItemSelected(m_itemId);
  Skins().RemoveFromNewSkins(m_itemType, m_itemId, true);
}
void UIWidgetSkinType::OnClickTypeBtn() { FindOwner<UISkinChoosePanel>()->OnTabClicked(m_itemType); }
}  // namespace
