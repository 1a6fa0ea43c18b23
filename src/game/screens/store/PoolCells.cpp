#include "game/screens/store/PoolCells.h"

#include <fmt/format.h>

#include "framework/Windows.h"
#include "game/common/Res.h"
#include "game/common/Text.h"
#include "game/player/AffixUtil.h"
#include "game/screens/common/ItemCells.h"
#include "game/screens/common/Tips.h"

void UIWidgetDrawItemProb::InitData(int itemId, float probability) {
  _refItemId = itemId;
  ShowItem(*m_btnTire->GetNode().Get<Image>(), *m_imgIcon, Tables::TbItemBaseInfo.Get(itemId));
  m_tmpProb->SetText(probability > 0 ? Util::Text::FormatNumberString(ShowFormat::P3, probability) : "");
}
void UIWidgetDrawItemProb::InitPiece(int itemId) {
  InitData(itemId, 0);
  const Config::ItemBaseInfo& item = Tables::TbItemBaseInfo.Get(itemId);
  Util::Res::LoadSprite(*m_btnTire->GetNode().Get<Image>(), fmt::format("itemBg_Tire{}", static_cast<int>(item.Tire)));
  m_tmpProb->SetText(Util::RomanNumeralConverter::ToRoman(item.Rank));
}
void UIWidgetDrawItemProb::OnClickTireBtn() { Windows::Show("UIMysteryEquipPanel", _refItemId, false); }
REGISTER(Widget, UIWidgetDrawItemProb);

void UIWidgetPoolShowAffixName::InitData(const std::string& affixName, int rank, Tire tire) {
  _affixName = affixName, _rank = rank, _tire = tire;
  m_tmpAffixName->SetText(AffixUtil::GetAffixNameOnly(affixName));
  if (const Config::AffixBean* affix = AffixUtil::GetAffixBean(affixName))
    Util::Res::LoadSprite(*m_imgTire, fmt::format("affix_Tire{}", static_cast<int>(affix->AffixTire)));
}
void UIWidgetPoolShowAffixName::OnClickBgBtn() { UIWidgetAffixDetailTip::Show(_affixName, _rank, _tire, GetRect()); }
REGISTER(Widget, UIWidgetPoolShowAffixName);
