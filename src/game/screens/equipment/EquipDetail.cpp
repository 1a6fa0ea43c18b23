#include "game/screens/equipment/EquipDetail.h"

#include <algorithm>

#include "base/Format.h"
#include "framework/Localization.h"
#include "framework/Windows.h"
#include "game/common/Text.h"
#include "game/config/AttributeType.h"
#include "game/config/BattleEnums.h"
#include "game/player/BagData.h"
#include "game/screens/common/ItemCells.h"
#include "game/screens/common/Tips.h"

// ---- Suits

int GetWornPieceCount(int suitId) {
  return static_cast<int>(std::ranges::count_if(Bag().GetAllEquippedItems(), [&](ItemData* item) {
    const Config::EquipBaseInfo* equip = item->GetItemBaseInfo().EquipName_Ref;
    return equip && equip->SuitId == suitId;
  }));
}

void UIWidgetMainValueSuit::ShowSuitInfo(int suitId) {
  const Config::SuitBaseInfo* suit = Tables::TbSuitBaseInfo.GetOrDefault(suitId);
  SetVisible(suit);
  if (!suit) return;
  _suitId = suitId;
  m_tmpSuitName->SetText(Localization::GetString(suit->SuitName));
  m_tmpSuitNumber->SetText(FormatText("{0}/{1}", GetWornPieceCount(suitId), suit->MaxSuitNumber));
}
void UIWidgetMainValueSuit::OnClickSuitBtn() { Windows::Show("UISuitDetailPanel", _suitId); }
REGISTER(Widget, UIWidgetMainValueSuit);

// ---- Values

std::string AttributeText(const Config::AttributeConfig& config, float value) {
  switch (config.ShowFormat) {
    case ShowFormat::None:
      return "";
    case ShowFormat::P:
      return FormatNumber(value, "0.##%");
    case ShowFormat::D:
      return FormatArgument(value).text;
    default:
      return Util::Text::FormatNumberString(config.ShowFormat, value);
  }
}

void MainValues::Show(EquipType type, const EquipStats& stats) {
  bool isWeapon = type == EquipType::Weapon, isJewel = type == EquipType::Necklace || type == EquipType::Ring;
  m_goMainValue->SetActive(isWeapon || isJewel);
  m_goMainValue2->SetActive(isJewel);
  m_tmpAttrName->SetText(Localization::GetString(isWeapon ? "AttributeName:atk" : "AttributeName:hp"));
  m_tmpAttrValue->SetText(std::to_string(stats.main));
  AttributeType critical = type == EquipType::Ring ? AttributeType::critDmgRatio : AttributeType::critRate;
  const Config::AttributeConfig* config = Tables::TbAttributeConfig.GetOrDefault(critical);
  if (!isJewel || !config) return;
  m_tmpAttrName2->SetText(Localization::GetString(config->AttName));
  m_tmpAttrValue2->SetText(AttributeText(*config, stats.second));
}

REGISTER(Widget, MainValues);

void ItemHeading::Show(const Config::ItemBaseInfo& item, const std::string& level) {
  const Config::ItemBaseTypeInfo& type = *item.ItemBaseType_Ref;
  m_tmpItemName->SetText(Localization::GetString(type.ItemShowName));
  m_tmpItemName->SetColor(Util::Tire::GetEquipNameTireColor(item.Tire));
  m_tmpItemType->SetText(Localization::GetString(type.ItemShowType));
  m_tmpRank->SetText(Util::RomanNumeralConverter::ToRoman(item.Rank));
  m_tmpLevel->SetText(level);
  ShowItem(*m_imgTireBg, *m_imgItemIcon, item, &*m_imgHead);
}
REGISTER(Widget, ItemHeading);

void ShowItemTypeDetail(const Config::ItemBaseInfo& item, RectTransform& beside) {
  constexpr float Width = 550;
  const Config::ItemBaseTypeInfo* type = item.ItemBaseType_Ref;
  if (type && !type->ItemShowTypeDetail.empty())
    UIWidgetLinkTip::ShowNormalTip(type->ItemShowTypeDetail, beside, Width);
}

// ---- The card

void UIWidgetExchangeEquipDetail::OnCreate() {
  heading = CreateWidget<ItemHeading>(m_goDetail);
  mainValues = CreateWidget<MainValues>(m_goDetail);
  _suitWidget = CreateWidget<UIWidgetMainValueSuit>(m_itemMainValueSuit, false);
}

void UIWidgetExchangeEquipDetail::LoadData(int itemId, int refItemId) {
  const BaseEquipData* owned = itemId ? Bag().GetBaseEquipData(itemId) : nullptr;
  if (itemId) refItemId = owned ? owned->refItemId : 0;
  const Config::ItemBaseInfo* item = Tables::TbItemBaseInfo.GetOrDefault(refItemId);
  if (!item || !item->ItemBaseType_Ref) return Log::Error("道具编号错误");
  _refItemId = item->Id;
  const Config::ItemBaseTypeInfo& type = *item->ItemBaseType_Ref;
  bool isPet = type.EquipType == EquipType::Pet;

  heading->Show(*item, isPet ? "" : std::to_string(item->MaxLevel));
  m_tmpLevelTitle->GetNode().SetActive(!isPet);
  _suitWidget->ShowSuitInfo(item->EquipName_Ref ? item->EquipName_Ref->SuitId : 0);
  RectTransform::Of(*affixLayer).SetMargin({28, 330, 20, _suitWidget->IsVisible() ? 94.f : 24.f});  // above the suit
  mainValues->Show(type.EquipType, EquipStats::Of(type.EquipType, item->EquipName.value_or(""), 1, 0));
  if (!owned)
    ShowAffixes(affixList, m_itemAffixLayer, *item);
  else if (!isPet)
    ShowAffixes(affixList, m_itemAffixLayer, *owned);
  else
    affixList.Adjust(m_itemAffixLayer, 0, 1, {});
}
void UIWidgetExchangeEquipDetail::OnItemTypeClick() {
  if (const Config::ItemBaseInfo* item = Tables::TbItemBaseInfo.GetOrDefault(_refItemId))
    ShowItemTypeDetail(*item, RectTransform::Of(m_btnItemType->GetNode()));
}
void UIWidgetExchangeEquipDetail::OnClickAffixTipBtn() { ShowMysteryEquipPanel(_refItemId); }
REGISTER(Widget, UIWidgetExchangeEquipDetail);
