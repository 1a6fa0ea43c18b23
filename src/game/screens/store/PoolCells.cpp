#include "game/screens/store/PoolCells.h"

#include <fmt/format.h>

#include "framework/Windows.h"
#include "game/common/Res.h"
#include "game/common/Text.h"
#include "game/config/BattleEnums.h"
#include "game/config/Equip.h"
#include "game/player/AffixUtil.h"
#include "game/screens/common/ItemCells.h"
#include "game/screens/common/Tips.h"

void ShowItemTier(Image& ground, Image& icon, const Config::ItemBaseInfo& item) {
  ShowItem(ground, icon, item);
  Util::Res::LoadSprite(ground, fmt::format("itemBg_Tire{}", static_cast<int>(item.Tire)));
}

void UIWidgetDrawItemProb::InitData(int itemId, float probability) {
  _refItemId = itemId;
  ShowItem(*m_btnTire->GetNode().Get<Image>(), *m_imgIcon, Tables::TbItemBaseInfo.Get(itemId));
  m_tmpProb->SetText(probability > 0 ? Util::Text::FormatNumberString(ShowFormat::P3, probability) : "");
}
void UIWidgetDrawItemProb::InitPiece(int itemId) {
  InitData(itemId, 0);
  const Config::ItemBaseInfo& item = Tables::TbItemBaseInfo.Get(itemId);
  ShowItemTier(*m_btnTire->GetNode().Get<Image>(), *m_imgIcon, item);
  m_tmpProb->SetText(Util::RomanNumeralConverter::ToRoman(item.Rank));
}
void UIWidgetDrawItemProb::OnClickTireBtn() { ShowMysteryEquipPanel(_refItemId); }
REGISTER(Widget, UIWidgetDrawItemProb);

void UIWidgetPoolShowAffixName::InitData(const std::string& affixName, int rank, Tire tire) {
  _affixName = affixName;
  _rank = rank;
  _tire = tire;
  m_tmpAffixName->SetText(AffixUtil::GetAffixNameOnly(affixName));
  if (const Config::AffixBean* affix = AffixUtil::GetAffixBean(affixName))
    Util::Res::LoadSprite(*m_imgTire, fmt::format("affix_Tire{}", static_cast<int>(affix->AffixTire)));
}
void UIWidgetPoolShowAffixName::OnClickBgBtn() { UIWidgetAffixDetailTip::Show(_affixName, _rank, _tire, GetRect()); }
REGISTER(Widget, UIWidgetPoolShowAffixName);

namespace {
std::vector<std::string> GetAllAffix(const std::vector<const Config::ItemBaseInfo*>& items, bool withFixedPools) {
  auto tireOf = [](const std::string& name) {
    const Config::AffixBean* affix = AffixUtil::GetAffixBean(name);
    return affix ? affix->AffixTire : Tire::None;
  };
  OrderedSet<std::string> names, showNames;
  auto add = [&](const std::string& name) {
    const Config::AffixBean* affix = AffixUtil::GetAffixBean(name);
    if (showNames.Add(affix ? affix->ShowName.value_or("") : "")) names.Add(name);
  };
  for (const Config::ItemBaseInfo* item : items) {
    const Config::EquipBaseInfo* equip = item->EquipName_Ref;
    if (!equip) continue;
    OrderedSet<std::string> pools;
    for (const std::string& name : equip->FixedAffix) add(name);
    if (withFixedPools)
      for (const std::string& pool : equip->FixedAffixPool) pools.Add(pool);
    for (const std::string& pool : equip->AffixPool) pools.Add(pool);
    for (const std::string& pool : pools)
      for (const Config::AffixWeightBean& entry : Tables::TbEquipAffixPool.Get(pool).AffixWeightList)
        if (entry.AffixRank <= item->Rank) add(entry.AffixName);
  }
  std::vector<std::string> sorted;
  for (int tire = static_cast<int>(Tire::All); tire >= 0; tire--)
    std::ranges::copy_if(names, std::back_inserter(sorted),
                         [&](const std::string& name) { return tireOf(name) == static_cast<Tire>(tire); });
  return sorted;
}
}  // namespace

void ShowAllAffix(AffixNames& chips, Node* grid, const std::vector<const Config::ItemBaseInfo*>& items,
                  bool withFixedPools) {
  constexpr size_t PerFrame = 20;
  std::vector<std::string> names = GetAllAffix(items, withFixedPools);
  size_t count = names.size();
  chips.Adjust(grid, count, PerFrame, [names = std::move(names), items](UIWidgetPoolShowAffixName& chip, size_t i) {
    chip.InitData(names[i], items.front()->Rank, items.front()->Tire);
  });
}
