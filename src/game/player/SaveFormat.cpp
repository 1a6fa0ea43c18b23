// Everything that the save document holds of the profile, in one place. These names are the file format: players'
// saves, their cloud copies and older versions of the game use them. A field may be added at any time (with old saves
// it keeps its default); none may be renamed or change its meaning. A field whose saved name is another one, or that is
// left out while empty, says so in the `Saved` list of its class.
#include "game/player/GameData.h"

RECORD_THERE(GameDataBase, DataKey)
RECORD_THERE(GameTaskStatus, taskId, isFinished, isCollected)
RECORD_THERE(GameTaskStatusWithProgress, CurrentProgress)

// "progress"
RECORD_THERE(GameProgressData, dataDict)

// "task"
RECORD_THERE(TaskData, refreshDate, dailyTaskStatus, dailyTaskCollectChest, currentWeekId, weeklyTaskStatus,
             weeklyTaskCollectChest, achievementTaskStatus)

// "actData"
RECORD_THERE(ActivityRuntimeInfo, mode, activityId, dailyTaskStatus, taskStatus, activityTaskProgress,
             dailyActivityTaskProgress, maxStageNo, exchangeConsume, exchangeCountsV2, giftCountsV2, vipFeatureKeys,
             dailyDropResCount, hasLeftovers)
RECORD_THERE(ActivityData::ActivitySettleRecord, mode, res)
RECORD_THERE(ActivityData, CurActivityInfos, PassActivityInfos, settleRes, refreshDate)

// "base"
RECORD_THERE(BaseData, installTime, installDay, lastPlayDay, playDayCount, isGetSidebarReward, IsGetShortcutReward,
             shareVideoRewardCount)

// "bag"
RECORD_THERE(ItemCount, v)
RECORD_THERE(ItemData, itemId, refItemId, count, source, isLocked, isNew)
RECORD_THERE(AffixEntry, name, values)
RECORD_THERE(BaseEquipData, lv, breakLv, fixedAffixes, randomAffixes, randomPools, fixedPools)
RECORD_THERE(EquipData, remakeCount)
RECORD_THERE(PetData, IsEgg, IsHatching, StartHatchingTime, MainAffix, TotalSpeedUpTicks)
RECORD_THERE(NestData, nestNo, eggId)
RECORD_THERE(BagData, isInit, petDataList, nestDataDict, itemGenerateId, equipDataList, EquippedItems)

// "stage"
RECORD_THERE(StageStatus, FinishCount, MaxFinishWave, State, StageTask)
RECORD_THERE(SecretStageStatus, chapter, difficult, finishCount, loseCount)
RECORD_THERE(EndlessStageStatus, isFinish, finishTime, finishProgress, deadCount, timeScore, progressScore,
             surviveScore, bestScore, claimTaskList)
RECORD_THERE(TowerStageStatus, wave, isFinish, finishProgress, finishTime)
RECORD_THERE(StageData, CurrentStageInfo, CurStageType, LastFinishNormalStageInfo, CurrentSecretChapter,
             chapterStatusDict, stageStatusDict, secretStageStatusDict, isInitCheck, activityWinCount,
             activityFailCount, stageSeason, endlessStageStatusV2, towerStageStatus, maxTowerEndlessFinishWaveV2,
             bestTowerEndlessTimeV2, bestTowerEndlessScoreV2, lastTowerMaxLevelV2, towerWaveRewardClaimed)

// "res"
RECORD_THERE(ResData, resDataList, resConsumeDict, resGetDict, isInit, lastAutoFillDate)

// "skin"
RECORD_THERE(SkinData, EquippedSkins, unlockSkinList, isInit, NewSkins)

// "talent"
RECORD_THERE(TalentData, talentDict, talentGridStepDict, boughtTalentList, completeGridIdList)

// "unlock"
RECORD_THERE(GameUnlockData, unlockedPhaseIDs, newFeatureList, _featuresToShowUnlockPopup)

// "gacha"
RECORD_THERE(GachaPoolData, poolKey, drawCount)
RECORD_THERE(GachaPoolTypeData, poolTypeKey, drawCount, consumeCount, PityDict, refreshDate, useFreeCount, lastUseTime,
             useVideoCount)
RECORD_THERE(GachaExchangePoolData, poolKey, exchangeCount, exchanges)
RECORD_THERE(GachaSystemData, gachaPool, gachaPoolType, exchangePoolData, TotalDrawCount, IsAutoRecycle,
             IsLuckyDrawSkipAni)

// "towerUpgrade"
RECORD_THERE(TowerUpgradeData, attrLevelDict)

// "battlePass"
RECORD_THERE(BattlePassData::BattlePassDetailData, isUnlockVip1, isUnlockVip2, freeClaimList, vip1ClaimList,
             vip2ClaimList, exp)
RECORD_THERE(BattlePassData, LastSeason, LastBattleExp, CurrentSeason, battlePassDetailData)

// "purchase"
RECORD_THERE(PurchaseData, PurchasedProductList, CumulativeRechargeAmount, HasCalculatedLegacyRecharge, DeliveredTrades,
             PaidProducts, Gifts)

// "rewardVideo"
RECORD_THERE(RewardVideoStatus, useCount, lastUseTime)
RECORD_THERE(RewardVideoData, totalUseCount, rewardVideoDetailData, refreshDate)

// "guide"
RECORD_THERE(GameTutorialData, finishTutorialList, finishedConditionGuides)

// "energy"
RECORD_THERE(EnergyData, recoveryTimer, lastLogoutTime)

// "monthly"
RECORD_THERE(PlayerMonthlyCardInfo, CardTemplateId, PurchaseDate, ExpireDate, LastClaimDate, ClaimCount)
RECORD_THERE(MonthlyCardData, ActiveCards)

// "vipFeature"
RECORD_THERE(PlayerFeatureData, ActiveFeatures)

// "openingGift"
RECORD_THERE(OpeningGiftData, PurchasedPackages, DailyClaimStatus, PlayerFirstInitTime, DailyUIPopupRecord)

// "leaderboard"
RECORD_THERE(LeaderboardRuntimeInfo, mode, seasonId, state, serverState, seasonEndUtc, settlementEndUtc, bestRank,
             bestScore, lastSubmitTimeUtc, recounts)
RECORD_THERE(HistoricalSeasonData, seasonId, mode, isClaimReward, isClaimAsked)
RECORD_THERE(LeaderboardData, CurrentLeaderboards, HistoricalSeasons, configRefreshDate)

// "battle"
RECORD_THERE(BattleSoFar, Stage, Difficulty, Star, IsDecided, Wave, HeroDeaths, Enemies, Fallen, HasTowers, Seconds,
             Counted, Equipment, Resources)
RECORD_THERE(UnfinishedBattleData, Battle)
