#include "game/screens/store/PoolCells.h"

#include <fmt/format.h>

#include <functional>
#include <map>
#include <ranges>

#include "framework/Windows.h"
#include "game/common/Res.h"
#include "game/common/Text.h"
#include "game/config/BattleEnums.h"
#include "game/config/Equip.h"
#include "game/config/EquipActor.h"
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
void UIWidgetDrawItemProb::InitDataForSuit(int itemId) {
  _refItemId = itemId;
  const Config::ItemBaseInfo& item = Tables::TbItemBaseInfo.Get(itemId);
  ShowItemTier(*m_btnTire->GetNode().Get<Image>(), *m_imgIcon, item);
  const auto* pet = Tables::TbPetBaseInfo.GetOrDefault(item.EquipName.value_or(""));
  if (pet && pet->PetIcon) Util::Res::LoadSprite(*m_imgIcon, *pet->PetIcon);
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
// Those that these items may have, the best tiers first. Affixes that are shown by the same name are listed once.
std::vector<std::string> GetAllAffix(const std::vector<const Config::ItemBaseInfo*>& items, bool withFixedPools) {
  std::multimap<Tire, std::string, std::greater<>> names;
  OrderedSet<std::string> showNames;
  auto add = [&](const std::string& name) {
    const Config::AffixBean* affix = AffixUtil::GetAffixBean(name);
    if (showNames.Add(affix ? affix->ShowName.value_or("") : ""))
      names.emplace(affix ? affix->AffixTire : Tire::None, name);
  };
  auto addPools = [&](const std::vector<std::string>& pools, int rank) {
    for (const std::string& pool : pools)
      for (const Config::AffixWeightBean& entry : Tables::TbEquipAffixPool.Get(pool).AffixWeightList)
        if (entry.AffixRank <= rank) add(entry.AffixName);
  };
  for (const Config::ItemBaseInfo* item : items) {
    const Config::EquipBaseInfo* equip = item->EquipName_Ref;
    if (!equip) continue;
    for (const std::string& name : equip->FixedAffix) add(name);
    if (withFixedPools) addPools(equip->FixedAffixPool, item->Rank);
    addPools(equip->AffixPool, item->Rank);
  }
  const auto sorted = names | std::views::values;
  return {sorted.begin(), sorted.end()};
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
