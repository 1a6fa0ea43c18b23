#include "game/screens/equipment/AffixRows.h"

#include <algorithm>

#include "framework/Localization.h"
#include "game/player/AffixUtil.h"
#include "game/screens/common/Tips.h"

// ---- Tags

void UIWidgetShowType::LoadData(AffixShowType showType) {
  affixShowTypeInfo = &Tables::TbAffixShowTypeInfo.Get(showType);
  m_tmpShowType->SetText(Localization::GetString(affixShowTypeInfo->Name));
  if (auto color = ParseColor(affixShowTypeInfo->BgColor)) m_btnShowType->GetNode().Get<Box>()->SetColor(*color);
  if (auto color = ParseColor(affixShowTypeInfo->TextColor)) m_tmpShowType->SetColor(*color);
}
void UIWidgetShowType::OnClickShowTypeBtn() {
  if (affixShowTypeInfo) UIWidgetLinkTip::ShowNormalTip(affixShowTypeInfo->Desc, GetRect());
}
REGISTER(Widget, UIWidgetShowType);

// ---- One affix

void UIWidgetAffixItem::OnCreate() {
  for (Node* node : {m_itemTag1.Get(), m_itemTag2.Get(), m_itemTag3.Get(), m_itemTag4.Get(), m_itemTag5.Get()})
    if (node) tags.push_back(CreateWidget<UIWidgetShowType>(node, false));
}

void UIWidgetAffixItem::LoadAffixData(const std::string& affixName, bool isFixedLocked, bool isManualLocked,
                                      const std::vector<float>& customValueList,
                                      const Config::ItemBaseInfo& itemBaseInfo) {
  const Config::AffixBaseInfo* affix = Tables::TbAffixBaseInfo.GetOrDefault(affixName);
  m_goUnknown->SetActive(!affix);
  m_goTag->SetActive(affix);
  if (!affix) {
    m_tmpAffixName->SetText("???");
    m_tmpAffixDesc->SetText("???");
    return;
  }
  m_tmpAffixName->SetText(AffixUtil::GetAffixNameWithElement(affixName));
  m_tmpAffixDesc->SetText(customValueList.empty() ? AffixUtil::GetAffixDescWithNameNotCalc(affixName, itemBaseInfo.Rank,
                                                                                           itemBaseInfo.Tire, false)
                                                  : AffixUtil::GetAffixDescWithName(affixName, customValueList, false));
  std::vector<AffixShowType> affixTagList = affix->ShowType;
  if (isFixedLocked || isManualLocked) affixTagList.insert(affixTagList.begin(), AffixShowType::LockAffix);
  LoadTag(std::move(affixTagList));
}

void UIWidgetAffixItem::LoadTag(std::vector<AffixShowType> affixTagList) {
  std::ranges::sort(affixTagList, std::greater(),
                    [](AffixShowType type) { return Tables::TbAffixShowTypeInfo.Get(type).SortOrder; });
  for (size_t i = 0; i < tags.size(); i++) {
    tags[i]->SetVisible(i < affixTagList.size());
    if (i < affixTagList.size()) tags[i]->LoadData(affixTagList[i]);
  }
}
REGISTER(Widget, UIWidgetAffixItem);

// ---- All of an item

namespace {
struct ShownAffix {
  AffixEntry affix;
  bool isFixed = false, isLocked = false;
};
void ShowRows(AffixRows& rows, Node* parent, std::vector<ShownAffix> affixes, const Config::ItemBaseInfo& item) {
  constexpr size_t PerFrame = 10;
  size_t count = affixes.size();
  rows.Adjust(parent, count, PerFrame, [affixes = std::move(affixes), &item](UIWidgetAffixItem& row, size_t i) {
    const auto& [affix, isFixed, isLocked] = affixes[i];
    row.LoadAffixData(affix.name, isFixed, isLocked, affix.values, item);
  });
}
}  // namespace

void ShowAffixes(AffixRows& rows, Node* parent, const BaseEquipData& item) {
  std::vector<ShownAffix> affixes;
  for (const AffixEntry& affix : item.fixedAffixes) affixes.push_back({affix, true});
  auto* equip = dynamic_cast<const EquipData*>(&item);
  for (int slot = 0; slot < static_cast<int>(item.randomAffixes.size()); slot++)
    affixes.push_back({item.randomAffixes[static_cast<size_t>(slot)], false, equip && equip->IsLock(slot)});
  ShowRows(rows, parent, std::move(affixes), item.GetItemBaseInfo());
}
void ShowAffixes(AffixRows& rows, Node* parent, const Config::ItemBaseInfo& item) {
  std::vector<ShownAffix> affixes;
  if (const Config::EquipBaseInfo* equip = item.EquipName_Ref) {
    for (const std::string& name : equip->FixedAffix) affixes.push_back({{name, {}}, true});
    affixes.resize(std::max(affixes.size(), static_cast<size_t>(std::max(0, equip->AffixCount))));
  }
  ShowRows(rows, parent, std::move(affixes), item);
}
