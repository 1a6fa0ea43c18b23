#include "game/app/BattleProcedure.h"

#include "engine/audio/Audio.h"
#include "game/app/LeaveScene.h"
#include "game/app/MainMapProcedure.h"
#include "game/app/OnLoadingProcedure.h"
#include "game/common/CloudBackend.h"
#include "game/common/FirstStage.h"
#include "game/common/GameConstant.h"
#include "game/common/GameEvents.h"
#include "game/console/BattleDebuggerWindows.h"
#include "game/player/DataManager.h"
#include "game/player/GameProgressData.h"
#include "game/player/GameUnlockData.h"
#include "game/player/StageData.h"

namespace {
template <class T>
void Read(const ProcedureMachine& machine, const char* key, T& value) {
  if (const T* found = machine.GetData<T>(key)) value = *found;
}

// Modes that leave the hero at their point of the island afterwards.
bool IsPlaceOnIsland(StageType type) {
  return type == StageType::Normal || type == StageType::Middle || type == StageType::Hard ||
         type == StageType::Endless || type == StageType::Tower;
}
bool IsActivity(StageType type) {
  return type >= StageType::Activity_InfiniteBullet && type <= StageType::Activity_JumpJoy;
}

// Neighbouring chapters share a colour. Everything that is in no chapter sounds like the harbour.
const char* MusicOf(const StageInfo& stage) {
  const bool isInChapter = stage.StageType < StageType::Endless || stage.StageType == StageType::Bonus;
  if (!isInChapter || stage.ChapterNo <= 2) return "FightBgm";
  if (stage.ChapterNo <= 4) return "FightBgm_Dunes";
  return stage.ChapterNo <= 6 ? "FightBgm_Attic" : "FightBgm_Night";
}
}  // namespace

void BattleProcedure::OnEnter(ProcedureMachine& machine) {
  Progress().BeginTempCollect();
  Read(machine, GameConstant::DataChooseStageInfo, _stageInfo);
  Read(machine, GameConstant::DataChooseDifficulty, _difficulty);
  Read(machine, GameConstant::DataChooseStar, _star);
  Unlocks().CheckUnlockByEnterStage(_stageInfo);
  _battleControl = BattleControl::Create();
  if (_stageInfo.StageType == StageType::Bonus)
    _battleControl->OnEnterSecret(_stageInfo, _difficulty, _star);
  else
    _battleControl->OnEnter(_stageInfo);
  if (IsPlaceOnIsland(_stageInfo.StageType)) Stages().CurrentStageInfo = _stageInfo;
  IBattleLogicEvent::BackToMainMap.Add<&BattleProcedure::BackToMainMap>(this);
  BattleFinish.Add<&BattleProcedure::RecordResult>(this);
  DebugConsole::RegisterPage("测试界面/测试按钮", std::make_unique<BattleDebuggerWindows>());
  Audio::PlayMusic(MusicOf(_stageInfo), MusicVolume);
}

void BattleProcedure::OnUpdate(ProcedureMachine&, float elapsed, float) {
  _battleControl->OnUpdate(elapsed);
  BattleDebuggerWindows::ReadKeys();
}

void BattleProcedure::BackToMainMap() {
  Procedures.SetData(GameConstant::ProcedureNextSceneName, GameConstant::SceneMainMap);
  Procedures.SetData(GameConstant::ProcedureNextProcedure, std::type_index(typeid(MainMapProcedure)));
  Procedures.Change<OnLoadingProcedure>();
}

void BattleProcedure::RecordResult() {
  if (_stageInfo == GuideStage) _stageInfo = FirstStage;  // for the player they are the same
  Run().IsGameWin ? RecordWin() : RecordLoss();
}

// The endless mode records its runs itself.
void BattleProcedure::RecordWin() const {
  StageData& stages = Stages();
  const auto& [chapter, stage, type] = _stageInfo;
  if (type == StageType::Endless) return;
  if (IsActivity(type)) return stages.ActivityWin(type);
  if (type == StageType::Bonus) return stages.UpdateSecretStageFinishCount(chapter, _difficulty);
  stages.StageWin(chapter, stage, type);
}

void BattleProcedure::RecordLoss() const {
  StageData& stages = Stages();
  const auto& [chapter, stage, type] = _stageInfo;
  if (type == StageType::Endless) return;
  if (IsActivity(type)) return stages.ActivityFail(type);
  if (type == StageType::Bonus) return stages.UpdateSecretStageLoseCount(chapter, _difficulty);
  stages.StageFail(chapter, stage, Run().CurrentWave - 1, type);
}

void BattleProcedure::OnLeave(ProcedureMachine&, bool isShutdown) {
  _battleControl->OnLeave(isShutdown);
  _battleControl = nullptr;
  LeaveScene();
  Progress().EndTempCollect();
  DataManager::SaveNow();  // first: the cloud gets what the save holds, and the result must be in it
  if (!isShutdown) Cloud.ForceSaveToCloud();
}
