#pragma once
// Developer commands between battles: create items and resources, mark stages as won, enter every mode, and estimate
// the results of the design tables. Estimates are written to the log.
#include "framework/DebugConsole.h"
#include "game/common/StageInfo.h"
#include "game/config/StageType.h"

class MainMapDebuggerWindows : public ButtonPage {
 public:
  MainMapDebuggerWindows();
  void Draw() override;

  // ---- Drops of a stage. Each estimate plays it 1000 times before it returns, and plans the drops of each run anew,
  // as a battle does.
  void CalculateDrop(const StageInfo& stage);  // the plan of one run
  void CalculateResDrop(const StageInfo& stage);
  void CalculateDropEquip(const StageInfo& stage);
  std::string CalculateDropEquipSimple(const StageInfo& stage);  // one line
  void CalculateAllDropEquip();                                  // a line for each stage of the main road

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
  EquipDrops RollEquipment(const StageInfo& stage);
  std::string PlanText() const;

  StageInfo Chosen() const { return {_chapterNo, _stageNo, static_cast<StageType>(_stageType)}; }
  std::string poolName = "pool_Test", equipItemId = "21100110";
  int _chapterNo = 0, _stageNo = 0, _stageType = static_cast<int>(StageType::Normal);
};
