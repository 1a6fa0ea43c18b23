// The controls over the island: buttons for the hero's windows, activities and settings, and the difficulty in which
// the island shows its stages. The hub reopens it after each battle: until then only its attention marks are updated.
#include "base/Time.h"
#include "engine/World.h"
#include "engine/animation/Animator.h"
#include "engine/visual/VirtualCamera.h"
#include "framework/Windows.h"
#include "game/common/IMainMapControl.h"
#include "game/common/JoystickControl.h"
#include "game/config/StageType.h"
#include "game/online/ChannelUtils.h"
#include "game/player/GameTutorialData.h"
#include "game/screens/common/Buying.h"
#include "game/screens/main/FeatureButtons.h"
#include "game/screens/main/MainWidgets.h"

namespace {
class UIMainBase : public Window {
 public:
  // Below all windows that the player opens: a gate may bring it back while one is open.
  static constexpr WindowSettings Settings{.layer = CanvasLayer::Bottom};

  void OnCreate() override {
    Node* map = World::Find("MapCamera");
    if (auto* camera = map ? map->Get<VirtualCamera>() : nullptr) camera->priority = -1;
    Tutorial().StartTutorialCheck();
    CreateMainFeatures();
    CreateStageTypes();
    CreateFeatureButtons();
    DeliverPaid();
  }

  // The sign hides while the player walks or chooses a stage, and returns after a rest.
  void OnUpdate() override {
    JoystickControl* joystick = JoystickControl::Instance();
    if (!joystick) return;
    // A held stick would move the hero on under an open window, into stages and gates.
    if (joystick->IsDrag() && joystick->IsCovered()) joystick->CancelTouch();
    const bool isChoosing = IMainMapControl::Instance && IMainMapControl::Instance->IsChooseLevelShow;
    // The window of a stage or of the stairs covers some of them, and none answers beside a stage.
    const bool isBeside = isChoosing || Windows::IsOpen(Windows::Named("UIEndlessTowerPanel"));
    for (Node* group : {&*topLeft, &*topRight, &*m_goBtnGroup}) group->SetActive(!isBeside);
    if (joystick->IsDrag() && joystick->mValue > 0) {
      lastDragTime = Time.real;
      SetStartShown(false);
    } else if (isChoosing) {
      SetStartShown(false);
    } else if (Time.real - lastDragTime > RestBeforeHint) {
      SetStartShown(true);
    }
  }

 private:
  static constexpr double RestBeforeHint = 3;  // seconds of real time

  // One that fails leaves the others.
  void CreateMainFeatures() {
    for (auto [node, feature] : {std::pair{&m_itemEquipSystem, "equipSystem"},
                                 {&m_itemGachaSystem, "gachaSystem"},
                                 {&m_itemTalentSystem, "talentSystem"},
                                 {&m_itemPetSystem, "petSystem"},
                                 {&m_itemMarketSystem, "marketSystem"}})
      if (auto* button = CreateWidget<UIWidgetMainFeature>(*node))
        Guarded(feature, [&] { button->InitByFeatureName(feature); });
  }
  void CreateStageTypes() {
    for (auto [node, stageType] : {std::pair{&m_itemStageTypeNormal, StageType::Normal},
                                   {&m_itemStageTypeMiddle, StageType::Middle},
                                   {&m_itemStageTypeHard, StageType::Hard}})
      if (auto* toggle = CreateWidget<UIWidgetStageType>(*node)) toggle->InitByStageType(stageType);
  }
  // Buttons that may be missing are created hidden. The available ones show themselves a frame later.
  void CreateFeatureButtons() {
    CreateWidget<UIWidgetFeatureBtnTask>(m_itemTask, false);
    CreateWidget<UIWidgetFeatureBtnSecret>(m_itemSecret, false);
    CreateWidget<UIWidgetFeatureBtnBattlePass>(m_itemBattlePass, false);
    CreateWidget<UIWidgetFeatureBtnVip>(m_itemVip, false);
    CreateWidget<UIWidgetFeatureBtnGift>(m_itemGift, false);
    CreateWidget<UIWidgetFeatureBtnOpeningGift>(m_itemOpeningGift, false);
    CreateWidget<UIWidgetFeatureBtnActivity>(m_itemActivity, false);
    CreateWidget<UIWidgetFeatureBtnTTSideBar>(m_itemSideBar, false);
    CreateWidget<UIWidgetFeatureBtnShortcut>(m_itemShortcut, false);
    CreateWidget<UIWidgetFeatureBtnTapMoment>(m_itemTapMoment, !ChannelUtils::Data().communityUrl.empty());
  }

  void SetStartShown(bool isShown) {
    if (isShowStart == isShown) return;
    isShowStart = isShown;
    if (auto* animator = GetNode().Get<Animator>()) animator->SetBool("ShowStart", isShown);
  }
  void OnClickSetBtn() { Windows::Show("UISettingPanel"); }

  double lastDragTime = 0;  // in Time.real
  bool isShowStart = false;
  Bound<Button> m_btnSet{this, "m_btnSet", &UIMainBase::OnClickSetBtn};
  Bound<Node> m_itemTask{this, "topLeft/m_itemTask"};
  Bound<Node> m_itemSecret{this, "topLeft/m_itemSecret"};
  Bound<Node> m_itemActivity{this, "topLeft/m_itemActivity"};
  Bound<Node> m_itemResPanel{this, "placeholderRes/m_itemResPanel"};
  Bound<Node> m_goBtnGroup{this, "Bottom/m_goBtnGroup"};
  Bound<Node> m_itemPetSystem{this, "Bottom/m_goBtnGroup/m_itemPetSystem"};
  Bound<Node> m_itemGachaSystem{this, "Bottom/m_goBtnGroup/m_itemGachaSystem"};
  Bound<Node> m_itemTalentSystem{this, "Bottom/m_goBtnGroup/m_itemTalentSystem"};
  Bound<Node> m_itemEquipSystem{this, "Bottom/m_goBtnGroup/m_itemEquipSystem"};
  Bound<Node> m_itemMarketSystem{this, "Bottom/m_goBtnGroup/m_itemMarketSystem"};
  Bound<Node> topLeft{this, "topLeft"};
  Bound<Node> topRight{this, "topRight"};
  Bound<Node> m_goStart{this, "Bottom/m_goStart"};
  Bound<Node> m_itemBattlePass{this, "topRight/m_itemBattlePass"};
  Bound<Node> m_itemVip{this, "topRight/m_itemVip"};
  Bound<Node> m_itemGift{this, "topRight/m_itemGift"};
  Bound<Node> m_itemOpeningGift{this, "topRight/m_itemOpeningGift"};
  Bound<Node> m_itemSideBar{this, "topRight/m_itemSideBar"};
  Bound<Node> m_itemShortcut{this, "topRight/m_itemShortcut"};
  Bound<Node> m_itemTapMoment{this, "topRight/m_itemTapMoment"};
  Bound<ToggleGroup> m_groupDifficult{this, "topMiddle/m_groupDifficult"};
  Bound<Node> m_itemStageTypeNormal{this, "topMiddle/m_groupDifficult/m_itemStageTypeNormal"};
  Bound<Node> m_itemStageTypeMiddle{this, "topMiddle/m_groupDifficult/m_itemStageTypeMiddle"};
  Bound<Node> m_itemStageTypeHard{this, "topMiddle/m_groupDifficult/m_itemStageTypeHard"};
};
REGISTER(Window, UIMainBase);
}  // namespace
