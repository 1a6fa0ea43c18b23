#pragma once
// Developer commands between battles: create items and resources, mark stages as won, enter every mode, and estimate
// the results of the design tables. Estimates are written to the log.
#include "base/Task.h"
#include "framework/DebugConsole.h"
#include "game/common/StageInfo.h"
#include "game/config/StageType.h"

class MainMapDebuggerWindows : public ButtonPage, public Referable {
 public:
  MainMapDebuggerWindows();
  void Draw() override;

  // ---- Drops of a stage. Each estimate plays it 1000 times, some of them in each frame, and plans the drops of each
  // run anew, as a battle does.
  void CalculateDrop(const StageInfo& stage);  // the plan of one run
  Task<> CalculateResDrop(StageInfo stage);
  Task<> CalculateDropEquip(StageInfo stage);
  Task<std::string> CalculateDropEquipSimple(StageInfo stage);  // one line
  Task<> CalculateAllDropEquip();                               // a line for each stage of the main road

  // Of the plan that CalculateDrop drew last. Bosses drop besides.
  int expEquipDropCount = 0, expResDropCount = 0, totalEnemyCount = 0;
  float equipDropRateTimesAdpter = 0, resDropRateTimesAdpter = 0;  // bring chances of drops to the planned number

  // ---- What the tables say
  static void CalculateStageEnemyData(const StageInfo& stage);  // the enemies of each wave
  static void ShowAllCardInfo();                                // and what is wrong with the texts of cards
  static void ShowAllAffixInfo();

 private:
  struct EquipDrops {
    OrderedMap<int, int> items;  // by item id
    int total = 0;
  };
  Task<EquipDrops> RollEquipment(StageInfo stage);
  std::string PlanText() const;

  // Runs one estimate at a time; requests during it are ignored.
  Task<> Estimate(int runs, std::function<Task<>()> estimate);
  bool CountRun();  // true when the frame has done enough
  int runsDone = 0, runsPlanned = 0;

  StageInfo Chosen() const { return {_chapterNo, _stageNo, static_cast<StageType>(_stageType)}; }
  std::string poolName = "pool_Test", equipItemId = "21100110";
  int _chapterNo = 0, _stageNo = 0, _stageType = static_cast<int>(StageType::Normal);
};
