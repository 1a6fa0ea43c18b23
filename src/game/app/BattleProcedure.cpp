#include "game/app/BattleProcedure.h"

#include "base/Time.h"
#include "engine/audio/Audio.h"
#include "game/app/LeaveScene.h"
#include "game/app/MainMapProcedure.h"
#include "game/app/OnLoadingProcedure.h"
#include "game/common/CloudBackend.h"
#include "game/common/FirstStage.h"
#include "game/common/GameConstant.h"
#include "game/common/GameEvents.h"
#include "game/console/BattleDebuggerWindows.h"
#include "game/player/GameProgressData.h"
#include "game/player/GameUnlockData.h"
#include "game/player/StageData.h"
#include "game/player/UnfinishedBattleData.h"
#include "game/save/DataManager.h"

namespace {
constexpr double SnapshotInterval = 2;  // seconds of real time between two snapshots of the battle
constexpr double UntilLootLies = 0.1;   // what the last enemy drops turns up some frames after the end of its wave

template <class T>
void Read(const ProcedureMachine& machine, const char* key, T& value) {
  if (const T* found = machine.GetData<T>(key)) value = *found;
}

// Modes that leave the hero at their point of the island afterwards.
bool IsPlaceOnIsland(StageType type) {
  return type == StageType::Normal || type == StageType::Middle || type == StageType::Hard ||
         type == StageType::Endless || type == StageType::Tower;
}

// Neighbouring chapters share their music. Stages outside chapters have that of the first ones.
const char* MusicOf(const StageInfo& stage) {
  const bool isInChapter = stage.StageType < StageType::Endless || stage.StageType == StageType::Bonus;
  if (!isInChapter || stage.ChapterNo <= 2) return "FightBgm";
  if (stage.ChapterNo <= 4) return "FightBgm_Dunes";
  return stage.ChapterNo <= 6 ? "FightBgm_Attic" : "FightBgm_Night";
}

// The endless mode records its runs itself.
void RecordWin(const StageInfo& played, int difficulty) {
  StageData& stages = Stages();
  const auto& [chapter, stage, type] = played;
  if (type == StageType::Endless) return;
  if (IsActivity(type)) return stages.ActivityWin(type);
  if (type == StageType::Bonus) return stages.UpdateSecretStageFinishCount(chapter, difficulty);
  stages.StageWin(chapter, stage, type);
}
void RecordLoss(const StageInfo& played, int difficulty) {
  StageData& stages = Stages();
  const auto& [chapter, stage, type] = played;
  if (type == StageType::Endless) return;
  if (IsActivity(type)) return stages.ActivityFail(type);
  if (type == StageType::Bonus) return stages.UpdateSecretStageLoseCount(chapter, difficulty);
  stages.StageFail(chapter, stage, Run().CurrentWave - 1, type);
}
void RecordResult(const StageInfo& stage, int difficulty) {
  const StageInfo& played = stage == GuideStage ? FirstStage : stage;  // for the player they are the same
  Run().IsGameWin ? RecordWin(played, difficulty) : RecordLoss(played, difficulty);
}
}  // namespace

// Listens to Pause before cloud and save store, so that they include what is noted here.
void BattleProcedure::OnInit(ProcedureMachine&) {
  onPause = FrameHook::Add(FrameHook::Pause, [this] {
    if (_battleControl) _battleControl->SaveSnapshot();
  });
}

void BattleProcedure::OnEnter(ProcedureMachine& machine) {
  GiveUpUnfinishedBattle();  // of the guide battle, which restarts without the island in between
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
  BattleWaveEnd.Add<&BattleProcedure::SaveSoon>(this);
  nextSnapshot = 0;
  DebugConsole::RegisterPage("测试界面/测试按钮", std::make_unique<BattleDebuggerWindows>());
  Audio::PlayMusic(MusicOf(_stageInfo), MusicVolume);
}

void BattleProcedure::OnUpdate(ProcedureMachine&, float elapsed, float) {
  if (Time.real >= nextSnapshot) {
    nextSnapshot = Time.real + SnapshotInterval;
    _battleControl->SaveSnapshot();
  }
  _battleControl->OnUpdate(elapsed);
  BattleDebuggerWindows::ReadKeys();
}

void BattleProcedure::BackToMainMap() {
  Procedures.SetData(GameConstant::ProcedureNextSceneName, GameConstant::SceneMainMap);
  Procedures.SetData(GameConstant::ProcedureNextProcedure, std::type_index(typeid(MainMapProcedure)));
  Procedures.Change<OnLoadingProcedure>();
}

// Towers fight on after a loss: progress from now on is added when the battle is left.
void BattleProcedure::RecordResult() {
  ::RecordResult(_stageInfo, _difficulty);
  Progress().EndTempCollect();
  Progress().BeginTempCollect();
  _battleControl->SaveSnapshot();
  SaveSoon();
}
void BattleProcedure::SaveSoon() { nextSnapshot = Time.real + UntilLootLies; }

void BattleProcedure::OnLeave(ProcedureMachine&, bool isShutdown) {
  if (isShutdown) {
    _battleControl->SaveSnapshot();
  } else {
    UnfinishedBattle().Set({});
    Progress().EndTempCollect();
  }
  _battleControl->OnLeave(isShutdown);
  _battleControl = nullptr;
  LeaveScene();
  DataManager::SaveNow();  // first: the cloud gets what the save holds, and the result must be in it
  if (!isShutdown) Cloud.ForceSaveToCloud();
}

BattleControl::Loot GiveUpUnfinishedBattle() {
  const std::optional<BattleSnapshot> snapshot = UnfinishedBattle().Battle;
  if (!snapshot) return {};
  BattleControl::Loot loot;
  Guarded("GiveUpUnfinishedBattle", [&] {
    const Pooled<BattleControl> battle = BattleControl::FromSnapshot(*snapshot);
    if (!snapshot->IsDecided) {
      battle->CountLoss();
      RecordResult(snapshot->Stage, snapshot->Difficulty);
    }
    loot = battle->TakeLoot();
  });
  Progress().EndTempCollect();
  UnfinishedBattle().Set({});  // saved together with all that it gave
  BattleRunData::ClearData();
  return loot;
}
