#include "game/screens/main/MainWidgets.h"

#include "base/Format.h"
#include "framework/Localization.h"
#include "framework/Windows.h"
#include "game/common/GameEvents.h"
#include "game/common/IMainMapControl.h"
#include "game/common/Res.h"
#include "game/common/ShowQuickTip.h"
#include "game/config/Growth.h"
#include "game/player/BagData.h"
#include "game/player/GachaSystemData.h"
#include "game/player/GameTutorialData.h"
#include "game/player/GameUnlockData.h"
#include "game/player/StageData.h"
#include "game/player/TowerUpgradeData.h"

namespace {
// The window that a button opens, and the tutorials that begin with it.
struct MainFeature {
  const char* name;
  const char* window;
  const char* tutorialStep;  // the small one
  std::vector<const char*> tutorials;
};
const MainFeature MainFeatures[] = {
    {"equipSystem", "UIEquipPackPanel", "openEquipUI", {"equipNecklace", "equipRing"}},
    {"gachaSystem", "UIGachaSystemPanel", "openGachaUI", {"gacha"}},
    {"talentSystem", "UIUpgradeSystemPanel", "openTalentUI", {"talent"}},
    {"petSystem", "UIEggPanel", "openEggUI", {"pet"}},
    {"marketSystem", "UIShopSystemPanel", "", {}},
};
const MainFeature* FeatureOf(const std::string& name) {
  auto found = std::ranges::find(MainFeatures, name, &MainFeature::name);
  return found == std::end(MainFeatures) ? nullptr : &*found;
}

bool HasNewTalent() {
  return std::ranges::any_of(Tables::TbTalentGridInfo.DataList(), [](const Config::TalentGridInfo& grid) {
    return Unlocks().IsNewFeature(FormatText("talentGrid_{0}", grid.Id));
  });
}
}  // namespace

// ---- Lower edge

REGISTER(Widget, UIWidgetMainFeature);

void UIWidgetMainFeature::InitByFeatureName(const std::string& featureName) {
  _featureName = featureName;
  _systemLockState = Unlocks().GetFeatureState(featureName);
  m_goLock->SetActive(_systemLockState != FeatureState::Available);
  m_btnFeature->interactable = _systemLockState != FeatureState::Hidden;
  Util::Res::LoadSprite(*m_imgIcon, "mbIcon_" + featureName);
  Util::Res::LoadSprite(*m_imgIconLocked, "mbIcon_" + featureName);
  Util::Res::LoadSprite(*m_btnFeature->GetNode().Get<Image>(), "mbBg_" + featureName);
  m_tmpFeatureName->SetText(Localization::GetString("FeatureName:" + featureName));
  OnRedDotRefresh.Add<&UIWidgetMainFeature::CheckRedDot>(this);
  CheckRedDot();
  DelayCheckTutorial();
}

// Shown while the feature is new or something in its window waits for the player.
void UIWidgetMainFeature::CheckRedDot() {
  const bool isOpen = _systemLockState == FeatureState::Available;
  const bool hasChance =
      isOpen && ((_featureName == "talentSystem" && (HasNewTalent() || TowerUpgrades().HasAnyUpgradable())) ||
                 (_featureName == "petSystem" && Bag().HaveHatchingFinishEgg()) ||
                 (_featureName == "gachaSystem" && Gacha().CheckCanFreeDraw()));
  m_goNew->SetActive(hasChance || Unlocks().IsNewFeature(_featureName));
}

void UIWidgetMainFeature::OnClickFeatureBtn() {
  const IMainMapControl* island = IMainMapControl::Instance.Get();
  if (island && island->IsChooseLevelShow) return;
  if (_systemLockState == FeatureState::VisibleLocked) return ShowQuickTipText(Unlocks().GetLockString(_featureName));
  Unlocks().SetFeatureOld(_featureName);
  const MainFeature* feature = FeatureOf(_featureName);
  if (!feature) return;
  // Highlights are hidden while the island plays an animation: a tutorial would begin without guidance.
  if (!island || !island->IsPlayAni)
    for (const char* tutorial : feature->tutorials) Tutorial().FinishSmallStep(tutorial, feature->tutorialStep);
  Windows::Show(feature->window);
}

Task<> UIWidgetMainFeature::DelayCheckTutorial() {
  co_await Delay(0.001);
  co_await Until([this] { return GetNode().IsActiveInTree(); });
  if (const MainFeature* feature = FeatureOf(_featureName))
    for (const char* tutorial : feature->tutorials)
      Tutorial().CheckShow(tutorial, feature->tutorialStep, &m_btnFeature->GetNode());
}

// ---- Difficulties

REGISTER(Widget, UIWidgetStageType);

void UIWidgetStageType::OnCreate() {
  ::OnChapterLockByStar.Add<&UIWidgetStageType::OnChapterLockByStar>(this);
  OnRedDotRefresh.Add<&UIWidgetStageType::CheckRedDot>(this);
}

void UIWidgetStageType::InitByStageType(StageType stageType) {
  _stageType = stageType;
  _featureName = FormatText("stage{0}", stageType);
  m_textStageTypeName->SetText(Localization::GetString(FormatText("StageType:{0}", stageType)));
  CheckRedDot();
  bool isOpen = Unlocks().GetFeatureState(_featureName) == FeatureState::Available;
  m_goLock->SetActive(!isOpen);
  m_toggleStageType->interactable = isOpen;
  if (Stages().CurStageType == stageType) m_toggleStageType->SetOn(true);
}

void UIWidgetStageType::CheckRedDot() { m_goTip->SetActive(Unlocks().IsNewFeature(_featureName)); }

void UIWidgetStageType::OnToggleStageTypeChange(bool isOn) {
  if (!isOn) return;
  Stages().ChangeStageType(_stageType);
  Unlocks().SetFeatureOld(_featureName);
}

// The player has too few stars for a gate: there are more of them in the next difficulty.
void UIWidgetStageType::OnChapterLockByStar() {
  if (_stageType == StageType::Middle) Tutorial().TryShowStageTypeChangeGuide(m_toggleStageType->GetNode(), {});
}
