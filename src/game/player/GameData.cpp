#include "game/player/GameData.h"

#include "base/Time.h"
#include "game/common/DateUtils.h"
#include "game/common/GameEvents.h"
#include "game/player/ActivityRedDotManager.h"
#include "game/save/DataManager.h"
#include "game/save/GameSaveStore.h"

namespace {
constexpr char PLAYTIME_KEY[] = "GamePlayTime", DataVerKey[] = "dataVer";
constexpr double DateCheckInterval = 5;  // seconds of game time until a new day is noticed

const bool dropsProfile = GameSaveStore::DropProfile.Set([] {
  if (GameData::IsValid()) GameData::Release();
});
}  // namespace

DataObjects::DataObjects() = default;
DataObjects::~DataObjects() = default;

BagData& Bag() { return GameData::Instance().bagData; }
BaseData& PlayerRecord() { return GameData::Instance().baseData; }
ResData& Resources() { return GameData::Instance().resData; }
SkinData& Skins() { return GameData::Instance().skinData; }
StageData& Stages() { return GameData::Instance().stageData; }
TalentData& Talents() { return GameData::Instance().talentData; }
GameUnlockData& Unlocks() { return GameData::Instance().unlockData; }
GachaSystemData& Gacha() { return GameData::Instance().gachaData; }
TowerUpgradeData& TowerUpgrades() { return GameData::Instance().towerData; }
GameProgressData& Progress() { return GameData::Instance().progressData; }
TaskData& Tasks() { return GameData::Instance().taskData; }
BattlePassData& BattlePass() { return GameData::Instance().battlePassData; }
PurchaseData& Purchases() { return GameData::Instance().purchaseData; }
RewardVideoData& RewardVideos() { return GameData::Instance().rewardVideoData; }
GameTutorialData& Tutorial() { return GameData::Instance().tutorialData; }
EnergyData& Energy() { return GameData::Instance().energyData; }
MonthlyCardData& MonthlyCards() { return GameData::Instance().monthlyCardData; }
PlayerFeatureData& PlayerFeatures() { return GameData::Instance().playerFeatureData; }
OpeningGiftData& OpeningGifts() { return GameData::Instance().openingGiftData; }
ActivityData& Activities() { return GameData::Instance().activityData; }
LeaderboardData& Leaderboards() { return GameData::Instance().leaderboardData; }
UnfinishedBattleData& UnfinishedBattle() { return GameData::Instance().unfinishedBattleData; }

bool GameData::IsSaveOfNewerGame() { return GameSaveStore::GetInt(DataVerKey) > DataVer; }

void GameData::OnLoad() {
  GameSaveStore::SetInt(DataVerKey, DataVer, false);
  playTime = GameSaveStore::GetInt(PLAYTIME_KEY);
  lastUptime = Calendar::UptimeMilliseconds();
  EachObject([](auto& object, const char* key) { GameDataBase::LoadData(object, key); });
  StartUp();
  CheckDate();
  onPause = FrameHook::Add(FrameHook::Pause, [this] { isAway = true; });
}

// The order matters: tasks change counters and resources that the later steps read.
void GameData::StartUp() {
  leaderboardData.InitLeaderboardData();
  taskData.InitTaskData();
  activityData.InitActivityData();
  baseData.InitBaseDate();
  resData.CheckInitRes();
  resData.CheckResAutoFill();
  skinData.InitSkinData();
  bagData.InitBagData();
  stageData.MatchTables();
  unlockData.InitUnlockData();
  battlePassData.InitBattlePassData();
  rewardVideoData.InitRewardVideoData();
  tutorialData.StartTutorialCheck();
  energyData.InitEnergyData();
  monthlyCardData.InitFreeData();
  stageData.CheckStar();
  openingGiftData.InitFirstInitTime();
  purchaseData.InitIapSystem();
}

void GameData::Destroyed() {
  DataManager::WritePending();
  EachObject([](auto& object, const char*) { object.Detach(); });
  GameSaveStore::IsAllowSave = true;  // a tutorial step that blocked saving ends with its profile
}

Task<> GameData::CheckDate() {
  while (true) {
    CheckDateChange();
    bagData.CheckHatchingStart();
    co_await Delay(DateCheckInterval);
  }
}

Task<> GameData::CheckDateChange() {
  if (baseData.lastPlayDay == Util::DateUtils::GetFormattedDate()) co_return;
  monthlyCardData.CleanupExpiredCards();
  taskData.RecalculateDate();  // tasks first: the login must count for those of the new day
  activityData.RecalculateDate();
  Task<> call = baseData.InitBaseDate();
  resData.CheckResAutoFill();
  rewardVideoData.InitRewardVideoData();
  leaderboardData.RecalculateDate();
  if (!battlePassData.CanClaim()) battlePassData.RecalculateSeason();
  co_await call;
  OnNewDay.Send();
}

void GameData::Update() {
  const int64_t uptime = Calendar::UptimeMilliseconds();  // frame times leave out the hours that the device slept
  energyData.UpdateTick(static_cast<float>(uptime - std::exchange(lastUptime, uptime)) / 1000);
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
