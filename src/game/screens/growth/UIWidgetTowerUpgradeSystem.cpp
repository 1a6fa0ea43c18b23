#include "game/screens/growth/UIWidgetTowerUpgradeSystem.h"

#include "base/Format.h"
#include "engine/animation/Animator.h"
#include "engine/animation/AnimatorEvent.h"
#include "engine/audio/Audio.h"
#include "framework/Localization.h"
#include "game/battle/effects/EntityParticle.h"
#include "game/common/GameEvents.h"
#include "game/common/GameUtil.h"
#include "game/common/Res.h"
#include "game/common/ShowQuickTip.h"
#include "game/common/Text.h"
#include "game/config/AttributeType.h"
#include "game/config/BattleEnums.h"
#include "game/config/GlobalConfig.h"
#include "game/config/Growth.h"
#include "game/config/ResType.h"
#include "game/player/GameUnlockData.h"
#include "game/player/ResData.h"
#include "game/player/TowerUpgradeData.h"
#include "game/screens/common/ItemCells.h"
#include "game/screens/common/Tips.h"
#include "game/screens/common/UIWidgetResItem.h"

// ---- One attribute of all towers

class UIWidgetTowerUpgradeItem : public Widget {
 public:
  void OnCreate() override {
    if (auto* events = GetNode().Get<AnimatorEvent>())
      events->OnFireEvent.Add(this, [this](std::string_view name) {
        if (name == "UpdateData") UpdateData();
      });
    GameResChangeEventByType.Add(this, [this](ResType changed) {
      if (changed == ResType::Hammer) ShowPrice();
    });
  }
  void InitData(AttributeType attributeType) {
    _attributeType = attributeType;
    UpdateData();
  }
  void UpdateData() {
    const Config::TowerUpgradeInfo* now = TowerUpgrades().GetCurrentUpgradeInfo(_attributeType);
    m_tmpLevel->SetText(FormatText(TextOf("Level"), now ? now->Id : 0));
    m_tmpValue->SetText(
        FormatText(TextOf("Value"), Util::Text::FormatNumberString(ShowFormat::P0, now ? now->Value : 0)));
    m_goMax->SetActive(!Next());
    m_btnUpgrade->GetNode().SetActive(Next());
    ShowPrice();
  }

 private:
  std::string TextOf(const char* what) const {
    return Localization::GetString(FormatText("UI.Tower.Upgrade.{0}.{1}", EnumName(_attributeType), what));
  }
  const Config::TowerUpgradeInfo* Next() const { return TowerUpgrades().GetNextUpgradeInfo(_attributeType); }
  static bool CanPay(const Config::TowerUpgradeInfo& level) {
    return Resources().GetRes(ResType::Hammer) >= level.Price;
  }

  void ShowPrice() {
    const Config::TowerUpgradeInfo* next = Next();
    if (!next) return;
    m_tmpResValue->SetText(std::to_string(next->Price));
    m_tmpResValue->SetColor(PriceColor(CanPay(*next)));
    m_itemRed->SetActive(CanPay(*next));
  }

  // An event of the animation shows the new level.
  void OnClickUpgradeBtn() {
    if (!Util::GameUtil::CanClick("Upgrade", 0.75f)) return;
    if (!Next()) return;
    if (!TowerUpgrades().PayAndUpgrade(_attributeType)) return ShowQuickTip("UIQuickTips:ResNotEnough");
    Audio::PlayInterface("sfx_ui_upgrade");
    Animator::PlayOn(&GetNode(), "LevelUp");
    EntityParticleOnce::CreateUIParticle("fx_once_ui_tower_levelUp",
                                         m_btnUpgrade->GetNode().Get<RectTransform>()->ScreenRect().Center());
  }

  AttributeType _attributeType = AttributeType::None;
  Bound<Label> m_tmpLevel{this, "bg/bg_nm/m_tmpLevel"};
  Bound<Label> m_tmpValue{this, "bg/m_tmpValue"};
  Bound<Button> m_btnUpgrade{this, "m_btnUpgrade", &UIWidgetTowerUpgradeItem::OnClickUpgradeBtn};
  Bound<Label> m_tmpResValue{this, "m_btnUpgrade/m_tmpResValue"};
  Bound<Node> m_itemRed{this, "m_btnUpgrade/m_itemRed"};
  Bound<Node> m_goMax{this, "m_goMax"};
};
REGISTER(Widget, UIWidgetTowerUpgradeItem);

// ---- An unlock of the towers

class UIWidgetTowerUnlockItem : public Widget {
 public:
  void InitByTowerUnlockId(int id) {
    _towerUnlockInfo = &Tables::TbTowerUnlockInfo.Get(id);
    GameUnlockData& unlocks = Unlocks();
    bool isOpen = unlocks.IsUseUnlock(FeatureKey());
    m_goLockMask->SetActive(!isOpen);
    for (Image* icon : {m_imgIcon.Get(), m_imgMaskIcon.Get()}) Util::Res::LoadSprite(*icon, _towerUnlockInfo->Icon);
    m_textItemName->SetText(Localization::GetString(_towerUnlockInfo->UnlockName));
    m_textItemName->GetNode().SetActive(isOpen);
    m_goNew->SetActive(unlocks.IsNewFeature(FeatureKey()));
  }

 private:
  const std::string& FeatureKey() const { return _towerUnlockInfo->UnlockConfig_Ref->FeatureKey; }
  Task<> OnClickBgBtn() {
    co_await NextFrame();
    GameUnlockData& unlocks = Unlocks();
    if (!unlocks.IsUseUnlock(FeatureKey())) {
      ShowQuickTipText(unlocks.GetLockString(FeatureKey()));
      co_return;
    }
    m_goNew->SetActive(false);
    unlocks.SetFeatureOld(FeatureKey());
    constexpr float OneLine = 560;  // also of Japanese, which would else break within words
    UIWidgetLinkTip::ShowNormalTip(_towerUnlockInfo->UnlockDesc, GetRect(), OneLine);
  }
  const Config::TowerUnlockInfo* _towerUnlockInfo = nullptr;
  Bound<Button> m_btnBg{this, "m_btnBg", &UIWidgetTowerUnlockItem::OnClickBgBtn};
  Bound<Node> m_goNew{this, "m_goNew"};
  Bound<Image> m_imgIcon{this, "m_imgIcon"};
  Bound<Node> m_goLockMask{this, "m_goLockMask"};
  Bound<Image> m_imgMaskIcon{this, "m_goLockMask/m_imgMaskIcon"};
  Bound<Label> m_textItemName{this, "m_textItemName"};
};
REGISTER(Widget, UIWidgetTowerUnlockItem);

// ---- The tab

void UIWidgetTowerUpgradeSystem::OnCreate() {
  atkTowerUpgradeItem = CreateWidget<UIWidgetTowerUpgradeItem>(m_itemAtkUpgrade);
  atkTowerUpgradeItem->InitData(AttributeType::atk);
  hpTowerUpgradeItem = CreateWidget<UIWidgetTowerUpgradeItem>(m_itemHpUpgrade);
  hpTowerUpgradeItem->InitData(AttributeType::hp);
  UIWidgetResItem::CreateResItem(*this, GetNode(), ResType::Hammer);
  for (const Config::TowerUnlockInfo& row : Tables::TbTowerUnlockInfo.DataList())
    CreateWidgetUnder<UIWidgetTowerUnlockItem>(m_itemUpgradeContent)->InitByTowerUnlockId(row.Id);
}
void UIWidgetTowerUpgradeSystem::Refresh() {
  atkTowerUpgradeItem->UpdateData();
  hpTowerUpgradeItem->UpdateData();
}
REGISTER(Widget, UIWidgetTowerUpgradeSystem);
