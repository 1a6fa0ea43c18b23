// Everything that the save document holds of the profile, in one place. These names are the file format: players'
// saves, their cloud copies and older versions of the game use them. A field may be added at any time (with old saves
// it keeps its default), but then raise DataVer. None may be renamed or change its meaning. A field whose saved name is
// another one, or that is left out while empty, says so in the `Saved` list of its class.
#include "game/config/AttributeType.h"
#include "game/config/ResType.h"
#include "game/config/StageType.h"
#include "game/config/TaskConditionType.h"
#include "game/player/DataObjects.h"
#include "game/player/GameData.h"

// A save with a higher one, here or in the cloud, belongs to a newer game and is not opened: this one would drop its
// new fields.
const int GameData::DataVer = 8;

RECORD_DEFINE(GameTaskStatus, taskId, isFinished, isCollected)
RECORD_DEFINE(GameTaskStatusWithProgress, CurrentProgress)

// "progress"
RECORD_DEFINE(GameProgressData, dataDict)

// "task"
RECORD_DEFINE(TaskData, refreshDate, dailyTaskStatus, dailyTaskCollectChest, currentWeekId, weeklyTaskStatus,
              weeklyTaskCollectChest, achievementTaskStatus)

// "actData"
RECORD_DEFINE(ActivityRuntimeInfo, mode, activityId, dailyTaskStatus, taskStatus, activityTaskProgress,
              dailyActivityTaskProgress, maxStageNo, exchangeConsume, exchangeCountsV2, giftCountsV2, vipFeatureKeys,
              dailyDropResCount, hasLeftovers)
RECORD_DEFINE(ActivityData::ActivitySettleRecord, mode, res)
RECORD_DEFINE(ActivityData, CurActivityInfos, PassActivityInfos, settleRes, refreshDate)

// "base"
RECORD_DEFINE(BaseData, installTime, installDay, lastPlayDay, playDayCount, isGetSidebarReward, IsGetShortcutReward,
              shareVideoRewardCount)

// "bag"
RECORD_DEFINE(ItemCount, v)
RECORD_DEFINE(ItemData, itemId, refItemId, count, source, isLocked, isNew)
RECORD_DEFINE(AffixEntry, name, values)
RECORD_DEFINE(BaseEquipData, lv, breakLv, fixedAffixes, randomAffixes, randomPools, fixedPools)
RECORD_DEFINE(EquipData, remakeCount)
RECORD_DEFINE(PetData, IsEgg, IsHatching, StartHatchingTime, MainAffix, TotalSpeedUpTicks)
RECORD_DEFINE(NestData, nestNo, eggId)
RECORD_DEFINE(BagData, isInit, petDataList, nestDataDict, itemGenerateId, equipDataList, EquippedItems)

// "stage"
RECORD_DEFINE(StageStatus, FinishCount, MaxFinishWave, State, StageTask)
RECORD_DEFINE(SecretStageStatus, chapter, difficult, finishCount, loseCount)
RECORD_DEFINE(EndlessStageStatus, isFinish, finishTime, finishProgress, deadCount, timeScore, progressScore,
              surviveScore, bestScore, claimTaskList)
RECORD_DEFINE(TowerStageStatus, wave, isFinish, finishProgress, finishTime)
RECORD_DEFINE(StageData, CurrentStageInfo, CurStageType, LastFinishNormalStageInfo, CurrentSecretChapter,
              chapterStatusDict, stageStatusDict, secretStageStatusDict, isInitCheck, activityWinCount,
              activityFailCount, stageSeason, endlessStageStatusV2, towerStageStatus, maxTowerEndlessFinishWaveV2,
              bestTowerEndlessTimeV2, bestTowerEndlessScoreV2, lastTowerMaxLevelV2, towerWaveRewardClaimed)

// "res"
RECORD_DEFINE(ResData, resDataList, resConsumeDict, resGetDict, isInit, lastAutoFillDate)

// "skin"
RECORD_DEFINE(SkinData, EquippedSkins, unlockSkinList, isInit, NewSkins)

// "talent"
RECORD_DEFINE(TalentData, talentDict, talentGridStepDict, boughtTalentList, completeGridIdList)

// "unlock"
RECORD_DEFINE(GameUnlockData, unlockedPhaseIDs, newFeatureList, _featuresToShowUnlockPopup)

// "gacha"
RECORD_DEFINE(GachaPoolData, poolKey, drawCount)
RECORD_DEFINE(GachaPoolTypeData, poolTypeKey, drawCount, consumeCount, PityDict, refreshDate, useFreeCount, lastUseTime,
              useVideoCount)
RECORD_DEFINE(GachaExchangePoolData, poolKey, exchangeCount, exchanges)
RECORD_DEFINE(GachaSystemData, gachaPool, gachaPoolType, exchangePoolData, TotalDrawCount, IsAutoRecycle,
              IsLuckyDrawSkipAni)

// "towerUpgrade"
RECORD_DEFINE(TowerUpgradeData, attrLevelDict)

// "battlePass"
RECORD_DEFINE(BattlePassData::BattlePassDetailData, isUnlockVip1, isUnlockVip2, freeClaimList, vip1ClaimList,
              vip2ClaimList, exp)
RECORD_DEFINE(BattlePassData, LastSeason, LastBattleExp, CurrentSeason, battlePassDetailData)

// "purchase"
RECORD_DEFINE(PurchaseData, PurchasedProductList, CumulativeRechargeAmount, HasCalculatedLegacyRecharge,
              DeliveredTrades, PaidProducts, Gifts)

// "rewardVideo"
RECORD_DEFINE(RewardVideoStatus, useCount, lastUseTime)
RECORD_DEFINE(RewardVideoData, totalUseCount, rewardVideoDetailData, refreshDate)

// "guide"
RECORD_DEFINE(GameTutorialData, finishTutorialList, finishedConditionGuides)

// "energy"
RECORD_DEFINE(EnergyData, recoveryTimer, lastLogoutTime)

// "monthly"
RECORD_DEFINE(PlayerMonthlyCardInfo, CardTemplateId, PurchaseDate, ExpireDate, LastClaimDate)
RECORD_DEFINE(MonthlyCardData, ActiveCards)

// "vipFeature"
RECORD_DEFINE(PlayerFeatureData, ActiveFeatures)

// "openingGift"
RECORD_DEFINE(OpeningGiftData, PurchasedPackages, DailyClaimStatus, PlayerFirstInitTime, DailyUIPopupRecord)

// "leaderboard"
RECORD_DEFINE(LeaderboardRuntimeInfo, mode, seasonId, state, serverState, seasonEndUtc, settlementEndUtc, bestRank,
              bestScore, lastSubmitTimeUtc)
RECORD_DEFINE(HistoricalSeasonData, seasonId, mode, isClaimReward, isClaimAsked)
RECORD_DEFINE(LeaderboardData, CurrentLeaderboards, HistoricalSeasons, configRefreshDate)

// "battle"
RECORD_DEFINE(BattleSnapshot, Stage, Difficulty, Star, IsDecided, Wave, HeroDeaths, Enemies, Fallen, HasTowers, Seconds,
              Counted, Equipment, Resources)
RECORD_DEFINE(UnfinishedBattleData, Battle)
