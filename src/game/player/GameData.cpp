#include "game/player/GameData.h"

#include "base/Time.h"
#include "game/common/DateUtils.h"
#include "game/common/GameEvents.h"
#include "game/player/ActivityRedDotManager.h"
#include "game/player/DataObjects.h"
#include "game/save/DataManager.h"
#include "game/save/GameSaveStore.h"

namespace {
constexpr char PLAYTIME_KEY[] = "GamePlayTime", DataVerKey[] = "dataVer";
constexpr double DateCheckInterval = 60;  // seconds of game time until a new day is noticed

const bool dropsProfile = GameSaveStore::DropProfile.Set([] {
  if (GameData::IsValid()) GameData::Release();
});
}  // namespace

DataObjects::DataObjects() = default;
DataObjects::~DataObjects() = default;
GameData::GameData() : objects(std::make_unique<DataObjects>()) {}
GameData::~GameData() = default;

BagData& Bag() { return GameData::Objects().bagData; }
BaseData& PlayerRecord() { return GameData::Objects().baseData; }
ResData& Resources() { return GameData::Objects().resData; }
SkinData& Skins() { return GameData::Objects().skinData; }
StageData& Stages() { return GameData::Objects().stageData; }
TalentData& Talents() { return GameData::Objects().talentData; }
GameUnlockData& Unlocks() { return GameData::Objects().unlockData; }
GachaSystemData& Gacha() { return GameData::Objects().gachaData; }
TowerUpgradeData& TowerUpgrades() { return GameData::Objects().towerData; }
GameProgressData& Progress() { return GameData::Objects().progressData; }
TaskData& Tasks() { return GameData::Objects().taskData; }
BattlePassData& BattlePass() { return GameData::Objects().battlePassData; }
PurchaseData& Purchases() { return GameData::Objects().purchaseData; }
RewardVideoData& RewardVideos() { return GameData::Objects().rewardVideoData; }
GameTutorialData& Tutorial() { return GameData::Objects().tutorialData; }
EnergyData& Energy() { return GameData::Objects().energyData; }
MonthlyCardData& MonthlyCards() { return GameData::Objects().monthlyCardData; }
PlayerFeatureData& PlayerFeatures() { return GameData::Objects().playerFeatureData; }
OpeningGiftData& OpeningGifts() { return GameData::Objects().openingGiftData; }
ActivityData& Activities() { return GameData::Objects().activityData; }
LeaderboardData& Leaderboards() { return GameData::Objects().leaderboardData; }
UnfinishedBattleData& UnfinishedBattle() { return GameData::Objects().unfinishedBattleData; }

bool GameData::IsSaveOfNewerGame() { return GameSaveStore::GetInt(DataVerKey) > DataVer; }

void GameData::OnLoad() {
  GameSaveStore::SetInt(DataVerKey, DataVer, false);
  playTime = GameSaveStore::GetInt(PLAYTIME_KEY);
  lastUptime = Calendar::UptimeMilliseconds();
  objects->EachObject([](auto& object, const char* key) { GameDataBase::LoadData(object, key); });
  StartUp();
  CheckDate();
  onPause = FrameHook::Add(FrameHook::Pause, [this] { isAway = true; });
}

// The order matters: tasks change counters and resources that the later steps read.
void GameData::StartUp() {
  Leaderboards().InitLeaderboardData();
  Tasks().InitTaskData();
  Activities().InitActivityData();
  PlayerRecord().InitBaseDate();
  Resources().CheckInitRes();
  Resources().CheckResAutoFill();
  Skins().InitSkinData();
  Bag().InitBagData();
  Stages().MatchTables();
  Unlocks().InitUnlockData();
  BattlePass().InitBattlePassData();
  RewardVideos().InitRewardVideoData();
  Tutorial().StartTutorialCheck();
  Energy().InitEnergyData();
  MonthlyCards().InitFreeData();
  Stages().CheckStar();
  OpeningGifts().InitFirstInitTime();
  Purchases().InitIapSystem();
}

void GameData::Destroyed() {
  DataManager::WritePending();
  objects->EachObject([](auto& object, const char*) { object.Detach(); });
  GameSaveStore::IsAllowSave = true;  // a tutorial step that blocked saving ends with its profile
}

Task<> GameData::CheckDate() {
  while (true) {
    CheckDateChange();
    Bag().CheckHatchingStart();
    co_await Delay(DateCheckInterval);
  }
}

Task<> GameData::CheckDateChange() {
  if (PlayerRecord().lastPlayDay == Util::DateUtils::GetFormattedDate()) co_return;
  Task<> call = PlayerRecord().InitBaseDate();
  Resources().CheckResAutoFill();
  RewardVideos().InitRewardVideoData();
  Leaderboards().RecalculateDate();
  co_await call;
  OnNewDay.Send();
}

void GameData::Update() {
  const int64_t uptime = Calendar::UptimeMilliseconds();  // frame times leave out the hours that the device slept
  Energy().UpdateTick(static_cast<float>(uptime - std::exchange(lastUptime, uptime)) / 1000);
  if (!std::exchange(isAway, false)) UpdatePlayTime(Time.realDelta);  // the first frame afterwards spans the time away
  RefreshRedDots();
}

// After every change of the profile, and every second: time alone hatches eggs and brings wishes and videos back.
void GameData::RefreshRedDots() {
  const int second = static_cast<int>(Time.real);
  const bool isNewSecond = std::exchange(redDotSecond, second) != second;
  if (!std::exchange(DataManager::hasChanged, false) && !isNewSecond) return;
  OnRedDotRefresh.Send();
  ActivityRedDotManager::RefreshRedDotState();
}

void GameData::UpdatePlayTime(float deltaTime) {
  tempTime += deltaTime;
  if (tempTime < 1) return;
  int seconds = static_cast<int>(tempTime);
  playTime += seconds;
  tempTime -= static_cast<float>(seconds);
  GameSaveStore::SetInt(PLAYTIME_KEY, playTime, false);
}
