// Opens beside the hero on a stage of the island, and closes when the hero leaves it: the stage, its goals with their
// chests, and the start button. Argument: the StageInfo. It follows the difficulty that is selected on the main screen.
#include "base/Format.h"
#include "engine/animation/Animator.h"
#include "engine/audio/Audio.h"
#include "framework/Localization.h"
#include "framework/Windows.h"
#include "game/common/FirstStage.h"
#include "game/common/GameEvents.h"
#include "game/common/IMainMapControl.h"
#include "game/common/JoystickControl.h"
#include "game/common/Res.h"
#include "game/common/ShowRewards.h"
#include "game/common/Text.h"
#include "game/config/Stage.h"
#include "game/config/Task.h"
#include "game/player/BagData.h"
#include "game/player/GameTutorialData.h"
#include "game/player/StageData.h"
#include "game/screens/common/Tips.h"

namespace {
// One goal of the stage: its star, and the chest that it earns.
class UIWidgetStageTask : public Widget {
 public:
  void InitByData(const StageInfo& stageInfo, const GameTaskStatus& gameTaskStatus) {
    _stageInfo = stageInfo;
    _stageTask = &Tables::TbStageTask.Get(gameTaskStatus.taskId);
    m_textTaskName->SetText(Localization::GetString(_stageTask->TaskName));
    Color star = StageStarColor::GetStarColorByStageType(stageInfo.StageType);
    m_imgStarEmpty->SetColor((star * EmptyStar).WithAlpha(1));
    m_imgStarFull->SetColor(star);
    ShowStatus(gameTaskStatus);
    if (!gameTaskStatus.isFinished || gameTaskStatus.isCollected) return;
    bool isGuided = Tutorial().TryShowChestGuide(m_btnChestReady->GetNode(), {});
    auto* joystick = isGuided ? JoystickControl::Instance() : nullptr;
    if (joystick) joystick->CancelTouch();
  }

 private:
  static constexpr float EmptyStar = 0.7f;  // brightness

  void ShowStatus(const GameTaskStatus& status) {
    m_imgStarFull->GetNode().SetActive(status.isFinished || status.isCollected);
    m_goChestOpened->SetActive(status.isCollected);
    m_btnChestReady->GetNode().SetActive(status.isFinished && !status.isCollected);
    m_btnChestLocked->GetNode().SetActive(!status.isFinished && !status.isCollected);
  }
  // In the profile, which may have been replaced since the window opened.
  GameTaskStatus* Status() const {
    StageStatus* stage = Stages().GetStageStatus(_stageInfo);
    if (!stage) return nullptr;
    auto found = std::ranges::find(stage->StageTask, _stageTask->TaskId, &GameTaskStatus::taskId);
    return found == stage->StageTask.end() ? nullptr : &*found;
  }

  void OnClickChestReadyBtn() {
    GameTaskStatus* status = Status();
    if (status && Stages().CollectStageTask(*status)) ShowRewardPanel(Bag().GetRewards(_stageTask->Rewards), "");
    m_btnChestReady->GetNode().SetActive(false);
    m_goChestOpened->SetActive(true);
    OnStageTaskChestChange.Send();
  }
  void OnClickChestLockedBtn() {
    UIWidgetRewardsTip::Show(AsRewards(_stageTask->Rewards), m_btnChestLocked->GetRect());
  }

  StageInfo _stageInfo;
  const Config::StageTask* _stageTask = nullptr;
  Bound<Label> m_textTaskName{this, "m_textTaskName"};
  Bound<Image> m_imgStarEmpty{this, "Star/m_imgStarEmpty"};
  Bound<Image> m_imgStarFull{this, "Star/m_imgStarFull"};
  Bound<Button> m_btnChestReady{this, "Chest/m_btnChestReady", &UIWidgetStageTask::OnClickChestReadyBtn};
  Bound<Button> m_btnChestLocked{this, "Chest/m_btnChestLocked", &UIWidgetStageTask::OnClickChestLockedBtn};
  Bound<Node> m_goChestOpened{this, "Chest/m_goChestOpened"};
};
REGISTER(Widget, UIWidgetStageTask);

class UILevelChoose : public Window {
 public:
  // Below all windows that the player opens: it comes by itself, cannot be closed, and would cover their way out.
  static constexpr WindowSettings Settings{.layer = CanvasLayer::Bottom};

  void OnCreate() override {
    auto stage = Argument<StageInfo>(0);
    if (!stage) {
      Log::Error("[UILevelChoose] Failed to initialize: Invalid UserData. Expected StageInfo but got {}. Closing UI.",
                 Arguments().TypeName(0));
      return Close();
    }
    _stageInfo = *stage;
    try {
      Fill();
    } catch (const std::exception& e) {
      Log::Error("[UILevelChoose] Failed to initialize after UserData validation: {}", e.what());
      return Close();
    }
    if (IsDestroyed()) return;
    if (IMainMapControl::Instance) IMainMapControl::Instance->IsChooseLevelShow = true;
    Audio::PlayInterface("sfx_ui_PopUpLevels");
  }
  void OnDestroy() override {
    if (IMainMapControl::Instance) IMainMapControl::Instance->IsChooseLevelShow = false;
  }

 private:
  static constexpr int TaskRows = 3;

  bool IsBonus() const { return _stageInfo.StageType == StageType::Bonus; }

  void Fill() {
    if (!IsBonus()) _stageInfo.StageType = Stages().CurStageType;
    for (Node* part : {&m_btnGoBattleBonus->GetNode(), &*m_goBonus}) part->SetActive(IsBonus());
    for (Node* part : {&m_btnGoBattle->GetNode(), &*m_goNormal}) part->SetActive(!IsBonus());
    ShowChapterColors();
    m_tmpLevel->SetText(FormatText("{0}-{1}", _stageInfo.ChapterNo, _stageInfo.StageNo));
    for (int i = 0; i < TaskRows; i++) stageTaskList.push_back(CreateWidgetUnder<UIWidgetStageTask>(m_itemStageTask));
    UpdateState();
    if (IsDestroyed()) return;
    ::OnStageTypeChange.Add<&UILevelChoose::OnStageTypeChange>(this);
    Tutorial().CheckShow("enterGame", "enterStage", &m_btnGoBattle->GetNode());
  }

  // An invalid colour keeps the layout's.
  void ShowChapterColors() {
    const Config::ChapterInfo& chapter = Tables::TbChapterInfo.Get(_stageInfo.ChapterNo);
    for (auto [image, text] : {std::pair{&m_imgBg, &chapter.ImgBgColor},
                               {&m_imgTitleBg, &chapter.ImgTitleBgColor},
                               {&m_imgChapterBg, &chapter.ImgChapterBgColor},
                               {&m_imgBonusBg, &chapter.ImgBonusBgColor}})
      if (auto color = ParseColor(*text)) (*image)->SetColor(*color);
  }

  void UpdateState() {
    const Config::StageData* row = StageRow(_stageInfo);
    const StageStatus* status = Stages().GetStageStatus(_stageInfo);
    if (!row || !status || status->State == StageState::Locked) return Close();
    m_tmpStageName->SetText(Localization::GetString(row->StageName));
    Util::Res::LoadSprite(*m_imgStageImg, row->StageIco);
    if (!IsBonus()) {
      m_imgBattleBg->SetColor(Util::ColorUtil::GetColorByStageType(_stageInfo.StageType));
      difficultyName->SetText(Localization::GetString(FormatText("StageType:{0}", _stageInfo.StageType)));
      Util::Res::LoadSprite(*m_imgDifficulty, FormatText("Difficulty0{0}", static_cast<int>(_stageInfo.StageType)));
    }
    for (size_t i = 0; i < stageTaskList.size(); i++) {
      bool isUsed = i < status->StageTask.size();
      if (isUsed) stageTaskList[i]->InitByData(_stageInfo, status->StageTask[i]);
      stageTaskList[i]->SetVisible(isUsed);
    }
  }

  void OnStageTypeChange() {
    if (IsBonus()) return;
    _stageInfo.StageType = Stages().CurStageType;
    Animator::PlayOn(&GetNode(), "Show");
    UpdateState();
  }

  static bool IsHubBusy() { return IMainMapControl::Instance && IMainMapControl::Instance->IsPlayAni; }

  // Until the first stage is won, every stage starts the guide battle.
  void OnClickGoBattleBtn() {
    if (IsHubBusy()) return;
    Tutorial().FinishSmallStep("enterGame", "enterStage");
    IMainMapLogicEvent::GotoBattle.Send(Stages().IsFinishGuideStage() ? _stageInfo : GuideStage);
  }
  void OnClickGoBattleBonusBtn() {
    if (!IsHubBusy()) IMainMapLogicEvent::GotoBattle.Send(_stageInfo);
  }

  StageInfo _stageInfo;  // in the difficulty that is shown
  std::vector<UIWidgetStageTask*> stageTaskList;
  Bound<Image> m_imgTitleBg{this, "root/tips/bgroot/TitleGroup/m_imgTitleBg"};
  Bound<Label> m_tmpStageName{this, "root/tips/bgroot/TitleGroup/m_imgTitleBg/m_tmpStageName"};
  Bound<Image> m_imgBg{this, "root/tips/bgroot/BGGroup/m_imgBg"};
  Bound<Image> m_imgChapterBg{this, "root/tips/bgroot/BGGroup/m_imgChapterBg"};
  Bound<Image> m_imgStageImg{this, "root/tips/bgroot/BGGroup/m_imgChapterBg/m_imgStageImg"};
  Bound<Node> m_goNormal{this, "root/tips/bgroot/BGGroup/m_goNormal"};
  Bound<Node> m_itemStageTask{this, "root/tips/bgroot/BGGroup/m_goNormal/m_itemStageTask"};
  Bound<Label> m_tmpLevel{this, "root/tips/bgroot/BGGroup/m_goNormal/m_tmpLevel"};
  Bound<Node> m_goBonus{this, "root/tips/bgroot/m_goBonus"};
  Bound<Image> m_imgBonusBg{this, "root/tips/bgroot/m_goBonus/m_imgBonusBg"};
  Bound<Button> m_btnGoBattleBonus{this, "root/btnGoBattleBonusGrp/m_btnGoBattleBonus",
                                   &UILevelChoose::OnClickGoBattleBonusBtn};
  Bound<Button> m_btnGoBattle{this, "root/btnGoBattleGrp/m_btnGoBattle", &UILevelChoose::OnClickGoBattleBtn};
  Bound<Image> m_imgBattleBg{this, "root/btnGoBattleGrp/m_btnGoBattle/root/m_imgBattleBg"};
  Bound<Label> difficultyName{this, "root/btnGoBattleGrp/m_btnGoBattle/root/m_imgBattleBg/name"};
  Bound<Image> m_imgDifficulty{this, "root/btnGoBattleGrp/m_btnGoBattle/root/m_imgBattleBg/m_imgDifficulty"};
};
REGISTER(Window, UILevelChoose);
}  // namespace
