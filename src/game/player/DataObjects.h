#pragma once
// All data objects of the profile. This header is for the few sources that handle the profile as a whole, because a
// change of any saved field compiles them again. For one data object, include that object's header and call its
// function: `Bag()`, `Stages()`.
#include "game/player/ActivityData.h"
#include "game/player/BagData.h"
#include "game/player/BaseData.h"
#include "game/player/BattlePassData.h"
#include "game/player/EnergyData.h"
#include "game/player/GachaSystemData.h"
#include "game/player/GameProgressData.h"
#include "game/player/GameTutorialData.h"
#include "game/player/GameUnlockData.h"
#include "game/player/LeaderboardData.h"
#include "game/player/MonthlyCardData.h"
#include "game/player/OpeningGiftData.h"
#include "game/player/PlayerFeatureData.h"
#include "game/player/PurchaseData.h"
#include "game/player/ResData.h"
#include "game/player/RewardVideoData.h"
#include "game/player/SkinData.h"
#include "game/player/StageData.h"
#include "game/player/TalentData.h"
#include "game/player/TaskData.h"
#include "game/player/TowerUpgradeData.h"
#include "game/player/UnfinishedBattleData.h"

struct DataObjects {
  DataObjects();  // in GameData.cpp, like the destructor: inline, every including source would compile them
  ~DataObjects();

  BagData bagData;
  BaseData baseData;
  ResData resData;
  SkinData skinData;
  StageData stageData;
  TalentData talentData;
  GameUnlockData unlockData;
  GachaSystemData gachaData;
  TowerUpgradeData towerData;
  GameProgressData progressData;
  TaskData taskData;
  BattlePassData battlePassData;
  PurchaseData purchaseData;
  RewardVideoData rewardVideoData;
  GameTutorialData tutorialData;
  EnergyData energyData;
  MonthlyCardData monthlyCardData;
  PlayerFeatureData playerFeatureData;
  OpeningGiftData openingGiftData;
  ActivityData activityData;
  LeaderboardData leaderboardData;
  UnfinishedBattleData unfinishedBattleData;

  // f(object, key), in the order in which they are loaded: the keys are members of the save document.
  template <class F>
  void EachObject(F&& f) {
    f(progressData, "progress");
    f(taskData, "task");
    f(activityData, "actData");
    f(baseData, "base");
    f(bagData, "bag");
    f(stageData, "stage");
    f(resData, "res");
    f(skinData, "skin");
    f(talentData, "talent");
    f(unlockData, "unlock");
    f(gachaData, "gacha");
    f(towerData, "towerUpgrade");
    f(battlePassData, "battlePass");
    f(purchaseData, "purchase");
    f(rewardVideoData, "rewardVideo");
    f(tutorialData, "guide");
    f(energyData, "energy");
    f(monthlyCardData, "monthly");
    f(playerFeatureData, "vipFeature");
    f(openingGiftData, "openingGift");
    f(leaderboardData, "leaderboard");
    f(unfinishedBattleData, "battle");
  }
};
