// The controls over the island: buttons for the hero's windows, activities and settings, and the difficulty in which
// the island shows its stages. The hub reopens it after each battle: until then only its attention marks are updated.
#include "base/Format.h"
#include "base/Time.h"
#include "engine/World.h"
#include "engine/animation/Animator.h"
#include "engine/visual/VirtualCamera.h"
#include "framework/Localization.h"
#include "framework/Windows.h"
#include "game/common/GameEvents.h"
#include "game/common/IMainMapControl.h"
#include "game/common/JoystickControl.h"
#include "game/config/Stage.h"
#include "game/online/ChannelUtils.h"
#include "game/player/GameTutorialData.h"
#include "game/player/GameUnlockData.h"
#include "game/player/StageData.h"
#include "game/screens/common/Buying.h"
#include "game/screens/main/FeatureButtons.h"
#include "game/screens/main/MainWidgets.h"

namespace {
class UIMainBase : public Window {
 public:
  void OnCreate() override {
    Node* map = World::Find("MapCamera");
    if (auto* camera = map ? map->Get<VirtualCamera>() : nullptr) camera->priority = -1;
    Tutorial().StartTutorialCheck();
    CreateMainFeatures();
    CreateStageTypes();
    CreateFeatureButtons();
    ::OnStageTypeChange.Add<&UIMainBase::OnStageTypeChange>(this);
    DeliverPaid();
  }

  // The hint where to go hides while the player walks or chooses a stage, and returns after a rest.
  void OnUpdate() override {
    JoystickControl* joystick = JoystickControl::Instance();
    if (!joystick) return;
    // A held stick would move the hero on under an open window, into stages and gates.
    if (joystick->IsDrag() && joystick->IsCovered()) joystick->CancelTouch();
    const bool isChoosing = IMainMapControl::Instance && IMainMapControl::Instance->IsChooseLevelShow;
    // Beside a stage or the stairs nothing else can be opened.
    const bool isBeside = isChoosing || Windows::IsOpen(Windows::Named("UIEndlessTowerPanel"));
    for (Node* group : {&*topLeft, &*topRight, &*m_goBtnGroup}) group->SetActive(!isBeside);
    if (joystick->IsDrag() && joystick->mValue > 0) {
      lastDragTime = Time.real;
      SetStartShown(false);
    } else if (isChoosing) {
      SetStartShown(false);
    } else if (!isShowStart && Time.real - lastDragTime > RestBeforeHint) {
      if (const std::string hint = NextStep(); !hint.empty()) {
        startText->SetText(hint);
        SetStartShown(true);
      }
    }
  }

 private:
  static constexpr double RestBeforeHint = 3;  // seconds of real time

  // The next step in the chosen difficulty; empty when nothing is left to do there. Medium and Hard begin at the first
  // stage again, wherever the hero stands, and open a stage once it was won in the difficulty before.
  static std::string NextStep() {
    const StageType chosen = Stages().CurStageType;
    if (const std::string presents = WaitingPresents(chosen); !presents.empty()) return presents;
    if (chosen == StageType::Normal) return NextNormalStep();
    if (const std::string gate = ReadyGate(); !gate.empty()) return gate;  // stars are collected for it
    bool hasLocked = false;
    for (const Config::StageData& row : Tables::TbStageData.DataList()) {
      if (row.StageType != chosen) continue;
      const StageState state = Stages().GetStageState(row.Chapter, row.Id, chosen);
      if (state == StageState::Unlocked) return NameOfNext(row.Chapter, row.Id);
      hasLocked |= state < StageState::Unlocked;
    }
    if (!hasLocked) return "";
    const auto before = static_cast<StageType>(static_cast<int>(chosen) - 1);
    return FormatText(Localization::GetString("UIMainBase:WinBefore"),
                      Localization::GetString(FormatText("StageType:{0}", before)));
  }
  // Named by its number, since its glow may be out of sight.
  static std::string NameOfNext(int chapter, int stage) {
    return FormatText(Localization::GetString("UIMainBase:NextStage"), chapter, stage);
  }
  // The first won stage with a full chest, or empty.
  static std::string WaitingPresents(StageType chosen) {
    for (const Config::StageData& row : Tables::TbStageData.DataList()) {
      if (row.StageType != chosen) continue;
      const StageStatus* status = Stages().GetStageStatus({row.Chapter, row.Id, chosen});
      if (status && status->HasChest())
        return FormatText(Localization::GetString("UIMainBase:Presents"), row.Chapter, row.Id);
    }
    return "";
  }
  // The gate that the stars suffice for, or empty. It may be out of sight, so it is named by its stage.
  static std::string ReadyGate() {
    const StageInfo last = Stages().LastFinishNormalStageInfo;
    if (!Stages().CheckIsReadyToUnlockNextChapter(last.ChapterNo)) return "";
    return FormatText(Localization::GetString("UIMainBase:Gate"), last.ChapterNo, last.StageNo);
  }
  // No stage glows while the next gate is shut, or when all are won: then the next difficulty waits.
  static std::string NextNormalStep() {
    const StageInfo next = StageData::GetNextNormalStageInfo(Stages().LastFinishNormalStageInfo);
    const int chapter = next.ChapterNo;
    if (chapter == 0) return AfterTheLastStage();
    if (chapter == 1) return Localization::GetString("UIMainBase:Start");
    if (Stages().GetChapterStatus(chapter - 1) == ChapterStatus::Unlocked) return NameOfNext(chapter, next.StageNo);
    const auto [have, need] = Unlocks().GetStarForUnlock(FormatText("chapter_{0}", chapter));
    if (have < need) return FormatText(Localization::GetString("UIMainBase:GateStars"), have, need);
    return ReadyGate();
  }
  static std::string AfterTheLastStage() {
    for (const StageType harder : {StageType::Middle, StageType::Hard})
      for (const Config::StageData& row : Tables::TbStageData.DataList())
        if (row.StageType == harder && !Stages().IsWon({row.Chapter, row.Id, harder}))
          return FormatText(Localization::GetString("UIMainBase:AllWon"),
                            Localization::GetString(FormatText("StageType:{0}", harder)));
    return "";
  }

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
  void OnStageTypeChange() {
    lastDragTime = Time.real;
    SetStartShown(false);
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
  Bound<Label> startText{this, "Bottom/m_goStart/text"};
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
