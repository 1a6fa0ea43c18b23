#include "game/app/MainMapProcedure.h"

#include "engine/audio/Audio.h"
#include "framework/Localization.h"
#include "framework/Windows.h"
#include "game/app/BattleProcedure.h"
#include "game/app/LeaveScene.h"
#include "game/app/OnLoadingProcedure.h"
#include "game/common/GameConstant.h"
#include "game/common/GameEvents.h"
#include "game/common/ShowRewards.h"
#include "game/config/Activity.h"
#include "game/config/Endless.h"
#include "game/config/Stage.h"
#include "game/console/MainMapDebuggerWindows.h"
#include "game/player/LeaderboardData.h"

namespace {
// `row` is the stage in the table of its mode, which names the scene. Without one the player stays on the island.
template <class Row>
void GoTo(const StageInfo& stage, const Row* row) {
  if (!row) return Log::Error("There is no stage {}", stage.ToString());
  Procedures.SetData(GameConstant::ProcedureNextSceneName, row->StageSceneName);
  Procedures.SetData(GameConstant::ProcedureNextProcedure, std::type_index(typeid(BattleProcedure)));
  Procedures.SetData(GameConstant::DataChooseStageInfo, stage);
  Procedures.Change<OnLoadingProcedure>();
}

// Shows the loot of an unfinished battle, once the island's main screen is open.
Task<> ShowFinds(BattleControl::Loot loot) {
  std::vector<ItemReward> finds;
  for (const int piece : loot.equipment) finds.push_back({piece, 1, ItemType::Equip});
  for (const auto& [item, amount] : loot.resources) finds.push_back({item, amount, ItemType::Res});
  if (finds.empty()) co_return;
  co_await Until([] { return Windows::IsOpen(Windows::Named("UIMainBase")); });
  ShowRewardPanel(finds, Localization::GetString("UIPackUpPanel:Title"));
}
}  // namespace

void MainMapProcedure::OnEnter(ProcedureMachine& machine) {
  ShowFinds(GiveUpUnfinishedBattle());
  if (CreateMainMapControl) {
    mainMapControl = CreateMainMapControl();
    IMainMapControl::Instance = mainMapControl.get();
    mainMapControl->OnEnter(machine);
  }
  IMainMapLogicEvent::GotoBattle.Add<&MainMapProcedure::GotoBattle>(this);
  IMainMapLogicEvent::GotoSecretBattle.Add<&MainMapProcedure::GotoSecretBattle>(this);
  IMainMapLogicEvent::GotoActivityBattle.Add<&MainMapProcedure::GotoActivityBattle>(this);
  IMainMapLogicEvent::GotoEndlessBattle.Add<&MainMapProcedure::GotoEndlessBattle>(this);
  IMainMapLogicEvent::GotoTowerBattle.Add<&MainMapProcedure::GotoTowerBattle>(this);
  DebugConsole::RegisterPage("测试界面/测试按钮", std::make_unique<MainMapDebuggerWindows>());
  Audio::PlayMusic("HomeBgm", MusicVolume);
}

void MainMapProcedure::OnUpdate(ProcedureMachine&, float elapsed, float realElapsed) {
  if (mainMapControl) mainMapControl->OnUpdate(elapsed, realElapsed);
}

void MainMapProcedure::OnLeave(ProcedureMachine&, bool isShutdown) {
  if (mainMapControl) mainMapControl->OnLeave(isShutdown);
  mainMapControl = nullptr;
  LeaveScene();
}

void MainMapProcedure::GotoBattle(StageInfo stageInfo) { GoTo(stageInfo, StageRow(stageInfo)); }

void MainMapProcedure::GotoSecretBattle(StageInfo stageInfo, int difficulty, int star) {
  Procedures.SetData(GameConstant::DataChooseDifficulty, difficulty);
  Procedures.SetData(GameConstant::DataChooseStar, star);
  GotoBattle(stageInfo);
}

void MainMapProcedure::GotoActivityBattle(StageInfo stageInfo) {
  GoTo(stageInfo, Tables::TbActivityStageDetail.Get(stageInfo.StageType, stageInfo.StageNo));
}

void MainMapProcedure::GotoEndlessBattle(int floor) {
  Procedures.SetData(GameConstant::DataChooseFloor, floor);
  GoTo({floor, 1, StageType::Endless},
       Tables::TbEndlessStageInfo.Get(LeaderboardData::GetStageConfigSeasonId("endless"), floor));
}

void MainMapProcedure::GotoTowerBattle() { GotoBattle(TowerStage); }
