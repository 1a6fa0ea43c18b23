#include "game/screens/equipment/BagWidgets.h"

#include <fmt/format.h>

#include "framework/Localization.h"
#include "game/battle/entity/EntityTargetable.h"
#include "game/common/HubHero.h"
#include "game/common/Res.h"
#include "game/common/Text.h"
#include "game/config/AttributeType.h"
#include "game/player/BagData.h"
#include "game/player/GameTutorialData.h"
#include "game/player/GameUnlockData.h"
#include "game/screens/common/ItemCells.h"
#include "game/screens/equipment/EquipDetail.h"
#include "game/screens/equipment/UIEquipPackPanel.h"

// ---- Cells of the grid

UIEquipPackPanel& UIWidgetItemSlot::Panel() const { return *FindOwner<UIEquipPackPanel>(); }

void UIWidgetItemSlot::InitByData(const EquipData& itemData) {
  itemId = itemData.itemId;
  const Config::ItemBaseInfo& item = itemData.GetItemBaseInfo();
  m_tmpRank->SetText(Util::RomanNumeralConverter::ToRoman(item.Rank));
  ShowItem(*m_btnTireBg->GetNode().Get<Image>(), *m_imgItemIcon, item);
  m_goSeniorIcon->SetActive(itemData.IsPaidItem());
  RefreshStatus();
}

void UIWidgetItemSlot::RefreshStatus() {
  BagData& bag = Bag();
  const EquipData* item = IsVisible() ? bag.GetEquipData(itemId) : nullptr;
  if (!item) return;
  const UIEquipPackPanel& panel = Panel();
  bool isEquipped = bag.EquippedItems.Get(item->GetItemBaseTypeInfo().EquipType) == itemId;
  bool isNothingChosen = panel.CurrentChosenItem == UIEquipPackPanel::NoItem;
  m_goLock->SetActive(item->isLocked);
  m_goNew->SetActive(item->isNew);
  m_goEquipped->SetActive(isEquipped);
  m_goSelected->SetActive(isNothingChosen ? isEquipped : panel.CurrentChosenItem == itemId);
  m_goBreakSelected->SetActive(panel.IsBreakMode && panel.breakItemList.Contains(itemId));
  m_tmpLevel->SetText(item->lv > 1 ? fmt::format("+{}", item->lv) : "");
}

void UIWidgetItemSlot::OnClickTireBgBtn() {
  UIEquipPackPanel& panel = Panel();
  if (panel.IsPlayAni) return;
  if (panel.IsBreakMode) return panel.ToggleBreakItem(itemId);
  Bag().SetEquipOld(itemId);
  panel.FinishSmallStep("clickFirstNecklace");
  panel.FinishSmallStep("clickFirstRing");
  panel.CurrentChosenItem = itemId;
  panel.RefreshAllItem();
}
REGISTER(Widget, UIWidgetItemSlot);

// ---- Worn items

UIEquipPackPanel& UIWidgetEquippedItem::Panel() const { return *FindOwner<UIEquipPackPanel>(); }

void UIWidgetEquippedItem::InitDataByEquipType(EquipType equipType) {
  _equipType = equipType;
  const std::string type(EnumName(equipType));
  m_tmpEquipType->SetText(Localization::GetString("EquipType:" + type));
  RefreshStatus();
  bool isUnlocked = Unlocks().IsUseUnlock("equipType" + type);
  m_goUnlockLayer->SetActive(isUnlocked);
  m_goLocked->SetActive(!isUnlocked);
  DelayCheckTutorial();
}

void UIWidgetEquippedItem::RefreshStatus() {
  const ItemData* worn = Bag().GetCurrentEquipData(_equipType);
  m_imgTireBg->GetNode().SetActive(worn);
  shape->SetActive(!worn);
  if (worn) ShowItem(*m_imgTireBg, *m_imgItemIcon, worn->GetItemBaseInfo());
  const bool isShown = Panel().CurrentEquipType == _equipType;
  m_goSelectdBg->SetActive(isShown);
  m_btnUnselectBg->GetNode().SetActive(!isShown);
}

void UIWidgetEquippedItem::OnClickUnselectBgBtn() {
  UIEquipPackPanel& panel = Panel();
  if (panel.CurrentEquipType == _equipType || panel.IsBreakMode) return;
  panel.FinishSmallStep("changeToNecklace");
  panel.FinishSmallStep("changeToRing");
  panel.CurrentEquipType = _equipType;
  panel.RefreshAll();
}

Task<> UIWidgetEquippedItem::DelayCheckTutorial() {
  co_await NextFrame();
  Node* button = &m_btnUnselectBg->GetNode();
  if (_equipType == EquipType::Necklace) Tutorial().CheckShow("equipNecklace", "changeToNecklace", button);
  if (_equipType == EquipType::Ring) Tutorial().CheckShow("equipRing", "changeToRing", button);
}
REGISTER(Widget, UIWidgetEquippedItem);

// ---- Order

void UIWidgetEquipSort::InitSort(bool isPet) {
  enableSortTypes = {SortType::Rank, SortType::Tire};
  if (!isPet) enableSortTypes.insert(enableSortTypes.end(), {SortType::Level, SortType::MainProp});
  std::vector<std::string> texts;
  for (SortType type : enableSortTypes)
    texts.push_back(Localization::GetString(fmt::format("UIPackUpPanel:Sort{}", EnumName(type))));
  auto* dropdown = GetNode().Get<Dropdown>();
  dropdown->SetOptions(std::move(texts));
  dropdown->SetValue(0);
  dropdown->onChange.Add(this, [this](int index) {
    CurrentSortType = enableSortTypes[static_cast<size_t>(index)];
    OnSortChange.Call();
  });
}
REGISTER(Widget, UIWidgetEquipSort);

// ---- Attributes

void UIWidgetAttributeItem::InitAtt(AttributeType attributeType) {
  m_attributeType = attributeType;
  _config = Tables::TbAttributeConfig.GetOrDefault(attributeType);
  if (!_config) return Log::Error("属性{}配置错误,在TbAttributeConfig中不存在", EnumName(attributeType));
  m_tmpAttName->SetText(Localization::GetString(_config->AttName));
  Util::Res::LoadSprite(*m_imgAttrIcon, _config->Icon);
  if (HubHero) HubHero->OnPropertyChanged.Add<&UIWidgetAttributeItem::OnPropertyChanged>(this);
  UpdateData();
}

void UIWidgetAttributeItem::UpdateData() {
  const EntityTargetable* hero = HubHero.Get();
  if (!hero || !hero->stateInfo) return m_tmpAttValue->SetText("");
  const EntityAttributeHolder& attributes = *hero->stateInfo->AttributeHolder;
  if (_config->ShowFormat == ShowFormat::D)
    return m_tmpAttValue->SetText(std::to_string(attributes.GetAttValue(m_attributeType)));
  const bool isArmour = m_attributeType == AttributeType::defense;
  const float value = isArmour ? attributes.GetArmour() : attributes.GetAttValueF(m_attributeType);
  m_tmpAttValue->SetText(AttributeText(*_config, value));
}
void UIWidgetAttributeItem::OnPropertyChanged(const AttributeType& attributeType) {
  if (attributeType == m_attributeType) UpdateData();
}
REGISTER(Widget, UIWidgetAttributeItem);
