#include "game/screens/common/ItemCells.h"

#include <fmt/format.h>

#include "base/Format.h"
#include "engine/audio/Audio.h"
#include "framework/Localization.h"
#include "framework/Windows.h"
#include "game/common/Res.h"
#include "game/common/ShowRewards.h"
#include "game/common/Text.h"
#include "game/config/Equip.h"
#include "game/player/ResData.h"
#include "game/screens/common/Tips.h"

void ShowItem(Image& ground, Image& icon, const Config::ItemBaseInfo& item, Image* head) {
  const bool isSuit = item.EquipName_Ref && item.EquipName_Ref->SuitId > 0;
  const int tier = static_cast<int>(item.Tire);
  Util::Res::LoadSprite(ground, isSuit ? "itemBg_TireSuit" : fmt::format("itemBg_Tire{}", tier));
  if (head) Util::Res::LoadSprite(*head, fmt::format("itemHead_Tire{}", tier));
  if (item.ItemBaseType_Ref) Util::Res::LoadSprite(icon, item.ItemBaseType_Ref->ItemIcon);
}

void PlayFind(Tire tire) {
  if (tire >= Tire::Myth) return Audio::PlayInterface("sfx_ui_victory");
  if (tire == Tire::Legendary) return Audio::PlayInterface("sfx_ui_reward");
  Audio::PlayInterface(tire == Tire::Rare ? "sfx_ui_PopUpLevels" : "sfx_player_equipment");
}

// The last argument: whether the id is one of the bag.
void ShowMadeEquipPanel(int itemId) { Windows::Show("UIMysteryEquipPanel", itemId, true); }
void ShowMysteryEquipPanel(int refItemId) { Windows::Show("UIMysteryEquipPanel", refItemId, false); }

bool IsCounted(ItemType type) { return type == ItemType::Res || IsLook(type); }

// ---- Resources

void UIWidgetResItemTip::LoadResItem(int resItemId, int resNumber) {
  _resItemId = resItemId;
  m_goNotEmpty->SetActive(resItemId != 0);
  const Config::ItemBaseInfo* item = Tables::TbItemBaseInfo.GetOrDefault(resItemId);
  if (!item) return;
  ShowItem(*m_btnTireBg->GetNode().Get<Image>(), *m_imgResIcon, *item);
  m_tmpResNumber->SetText(std::to_string(resNumber));
}
void UIWidgetResItemTip::OnClickTireBgBtn() {
  if (_resItemId) UIWidgetResDetailTip::Show(_resItemId, GetRect());
}
REGISTER(Widget, UIWidgetResItemTip);
REGISTER(Widget, UIWidgetCollectResItem);

// ---- Equipment

void UIWidgetCollectEquipItem::InitByData(const ItemData& itemData) {
  itemId = itemData.itemId;
  const Config::ItemBaseInfo& item = itemData.GetItemBaseInfo();
  ShowItem(*m_btnTireBg->GetNode().Get<Image>(), *m_imgItemIcon, item);
  m_tmpRank->SetText(FormatText(Localization::GetString("UIEquipPackPanel:Rank"), item.Rank));
}
void UIWidgetCollectEquipItem::OnClickTireBgBtn() { ShowMadeEquipPanel(itemId); }
REGISTER(Widget, UIWidgetCollectEquipItem);

void UIWidgetEquipItemTip::InitByData(int refItemId) {
  _refItemId = refItemId;
  const Config::ItemBaseInfo& item = Tables::TbItemBaseInfo.Get(refItemId);
  ShowItem(*m_btnTireBg->GetNode().Get<Image>(), *m_imgItemIcon, item);
  m_tmpRank->SetText(Util::RomanNumeralConverter::ToRoman(item.Rank));
}
void UIWidgetEquipItemTip::OnClickTireBgBtn() { ShowMysteryEquipPanel(_refItemId); }
REGISTER(Widget, UIWidgetEquipItemTip);

void UIWidgetPackEquipItemTip::InitByData(std::vector<Config::RewardBean> rewardBeans, int rank) {
  _rewardBeans = std::move(rewardBeans);
  m_tmpRank->SetText(Util::RomanNumeralConverter::ToRoman(rank));
  size_t n = 0;
  for (Node* node : {&*m_itemEquipItemTip1, &*m_itemEquipItemTip2, &*m_itemEquipItemTip3, &*m_itemEquipItemTip4}) {
    auto* cell = CreateWidget<UIWidgetEquipItemTip>(node, n < _rewardBeans.size());
    if (cell && n < _rewardBeans.size()) cell->InitByData(_rewardBeans[n].ItemId);
    n++;
  }
}
void UIWidgetPackEquipItemTip::OnClickClickBtn() { UIWidgetRewardsTip::Show(AsRewards(_rewardBeans), GetRect()); }
REGISTER(Widget, UIWidgetPackEquipItemTip);

// ---- Prices

void ShowPrice(Image& icon, Label& number, ResType resType, int price) {
  if (const Config::ResMap* res = Tables::TbResMap.GetOrDefault(resType); res && res->Id_Ref)
    Util::Res::LoadSprite(icon, res->Id_Ref->ItemBaseType_Ref->ItemIcon);
  number.SetText(std::to_string(price));
}

void UIWidgetSimplePriceItem::SetPrice(ResType resType, int price) {
  _resType = resType;
  _price = price;
  ShowPrice(*m_imgResIcon, *m_textResNumberNeed, resType, price);
  RefreshEnoughStatus();
}
void UIWidgetSimplePriceItem::RefreshEnoughStatus() {
  m_textResNumberNeed->SetColor(PriceColor(Resources().GetRes(_resType) >= _price));
}
REGISTER(Widget, UIWidgetSimplePriceItem);

void UIWidgetSimpleResRecycleItem::SetResData(ResType resType, int price) {
  ShowPrice(*m_imgResIcon, *m_textResNumberNeed, resType, price);
}
REGISTER(Widget, UIWidgetSimpleResRecycleItem);
