#include "game/screens/common/UIWidgetResItem.h"

#include "game/common/GameEvents.h"
#include "game/common/Res.h"
#include "game/config/ResType.h"
#include "game/player/EnergyData.h"
#include "game/player/ResData.h"

void UIWidgetResItem::InitByResType(ResType resType) {
  _resType = resType;
  Util::Res::LoadSprite(*m_imgResIcon, ResData::GetResIcon(resType));
  ShowNumber();
  GameResChangeEventByType.Add(this, [this](ResType changed) {
    if (changed == _resType) ShowNumber();
  });
}
void UIWidgetResItem::ShowNumber() { m_tmpResNumber->SetText(std::to_string(Resources().GetRes(_resType))); }
REGISTER(Widget, UIWidgetResItem);

void UIWidgetResItemEnergy::OnCreate() {
  InitByResType(ResType::Energy);
  ShowMax();
  OnMonthlyCardPurchased.Add<&UIWidgetResItemEnergy::ShowMax>(this);
}
void UIWidgetResItemEnergy::ShowMax() { m_tmpResNumberMax->SetText(std::to_string(EnergyData::GetMaxEnergy())); }
REGISTER(Widget, UIWidgetResItemEnergy);
