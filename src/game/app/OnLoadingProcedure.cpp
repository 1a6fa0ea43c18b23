#include "game/app/OnLoadingProcedure.h"

#include "base/Time.h"
#include "engine/Content.h"
#include "framework/EntityModule.h"
#include "framework/FrameLoop.h"
#include "framework/Windows.h"
#include "game/app/BattleProcedure.h"
#include "game/app/MainMapProcedure.h"
#include "game/app/UILoadMgr.h"
#include "game/common/CloudBackend.h"
#include "game/common/DateUtils.h"
#include "game/common/FirstStage.h"
#include "game/common/GameConstant.h"
#include "game/common/JoystickControl.h"
#include "game/common/ShowDialog.h"
#include "game/config/Stage.h"
#include "game/player/GameData.h"
#include "game/player/StageData.h"
#include "game/save/GameSaveStore.h"

namespace {
constexpr int ClockLimit = 10000;  // milliseconds
constexpr double CloudLimit = 15;  // seconds of game time

void ShowInLauncher(const char* text) {
  if (UILoadMgr::IsOpen()) UILoadMgr::Show(UIDefine::UILoadUpdate, text);
}

// Until the first chapter is won, the island has another scene.
std::string HubScene() {
  bool isWhole = Stages().IsChapterFinishing(1);
  return isWhole ? GameConstant::SceneMainMap : GameConstant::SceneMainMapFirst;
}
}  // namespace

void OnLoadingProcedure::OnEnter(ProcedureMachine&) { OnLoading(); }

void OnLoadingProcedure::OnLeave(ProcedureMachine& machine, bool) {
  Windows::Close("UILoading");
  machine.RemoveData(GameConstant::ProcedureNextProcedure);
  machine.RemoveData(GameConstant::ProcedureNextSceneName);
}

Task<> OnLoadingProcedure::OnLoading() {
  if (!UILoadMgr::IsOpen()) {
    co_await Windows::OpenAndWait(Windows::Named("UILoading"));
    co_await Delay(1);
  }
  JoystickControl::DestroyJoystick();
  EntityModule::ReleaseIdle();
  co_await NextFrame();

  bool mayPlay = co_await SignIn();
  if (!mayPlay) co_return;
  ShowInLauncher("加载存档...");
  bool isUpToDate = co_await WaitForCloud();
  if (!isUpToDate || GameData::IsSaveOfNewerGame()) co_return ShowAlertDialog("", "请更新游戏", FrameLoop::Quit);
  // The profile that chose the next scene; null at the first start. It expires when another save replaces it: there the
  // stage is not paid for, and may not be open.
  Ref<GameData> chooser;
  if (Procedures.GetData<std::string>(GameConstant::ProcedureNextSceneName)) chooser = &GameData::Instance();
  if (Cloud.IsEnabled()) co_await Cloud.ResolveSaveConflict();
  ShowInLauncher("地图加载中...");
  co_await NextFrame();  // so that the player reads it while the scene is built

  if (!chooser) ChooseBeginning();
  nextScene = *Procedures.GetData<std::string>(GameConstant::ProcedureNextSceneName);
  if (nextScene == GameConstant::SceneMainMap) nextScene = HubScene();
  LoadScene();
}

Task<bool> OnLoadingProcedure::SignIn() {
  if (!Cloud.IsEnabled()) {
    GameSaveStore::SetCurrentObjectId(GameSaveStore::OfflineUser);
    co_return true;
  }
  co_await Until([] { return !Cloud.SignedInUser().empty(); });
  if (Cloud.IsBlackList()) co_return false;
  GameSaveStore::SetCurrentObjectId(Cloud.SignedInUser());
  co_return true;
}

// The clock decides about days and seasons, the cloud may hold a newer save: both are worth a short wait.
Task<bool> OnLoadingProcedure::WaitForCloud() {
  if (!Cloud.IsEnabled()) co_return true;
  // Only at the start: without a network each scene change of the first minute would wait.
  if (!GameData::IsValid()) co_await Util::DateUtils::WaitForNetworkTimeSync(ClockLimit);
  co_await Until([end = Time.game + CloudLimit] { return Cloud.IsCloudSyncFinished() || Time.game >= end; });
  co_return Cloud.IsVersionCheckSuccess();
}

// A new player begins in the guide battle, all others on the island.
void OnLoadingProcedure::ChooseBeginning() {
  if (Stages().IsFinishGuideStage()) {
    Procedures.SetData(GameConstant::ProcedureNextSceneName, GameConstant::SceneMainMap);
    Procedures.SetData(GameConstant::ProcedureNextProcedure, std::type_index(typeid(MainMapProcedure)));
    return;
  }
  const auto* row = StageRow(GuideStage);
  Procedures.SetData(GameConstant::ProcedureNextSceneName, row ? row->StageSceneName : "");
  Procedures.SetData(GameConstant::ProcedureNextProcedure, std::type_index(typeid(BattleProcedure)));
  Procedures.SetData(GameConstant::DataChooseStageInfo, GuideStage);
  Procedures.SetData(GameConstant::DataGuideReportStageInfo, FirstStage);
}

void OnLoadingProcedure::LoadScene() {
  if (!Content::LoadScene(nextScene)) return OnSceneMissing();
  if (UILoadMgr::IsOpen()) LoadUpdateLogic::DownProgressAction.Send(1);
  OnLoadingSceneComplete();
}

void OnLoadingProcedure::OnLoadingSceneComplete() {
  std::type_index next = *Procedures.GetData<std::type_index>(GameConstant::ProcedureNextProcedure);
  Procedures.Change(next);
  UILoadMgr::HideAll();
}

// Back to the island; without an island there is no game.
void OnLoadingProcedure::OnSceneMissing() {
  Log::Error("There is no scene '{}'", nextScene);
  if (nextScene.starts_with(GameConstant::SceneMainMap))
    return ShowAlertDialog("", "UILoading:HubFailed", FrameLoop::Quit);
  ShowAlertDialog("", "UILoading:SceneFailed", [this] {
    Procedures.SetData(GameConstant::ProcedureNextProcedure, std::type_index(typeid(MainMapProcedure)));
    nextScene = HubScene();
    LoadScene();
  });
}
