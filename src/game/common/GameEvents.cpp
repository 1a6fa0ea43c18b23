#include "game/common/GameEvents.h"

namespace IMainMapLogicEvent {
Event<> OnMainMapLoaded{"OnMainMapLoaded"};
Event<StageInfo> GotoBattle{"GotoBattle"};
Event<StageInfo, int, int> GotoSecretBattle{"GotoSecretBattle"};
Event<StageInfo> GotoActivityBattle{"GotoActivityBattle"};
Event<int> GotoEndlessBattle{"GotoEndlessBattle"};
Event<> GotoTowerBattle{"GotoTowerBattle"};
}  // namespace IMainMapLogicEvent

namespace IBattleLogicEvent {
Event<> BackToMainMap{"BackToMainMap"};
}  // namespace IBattleLogicEvent

Event<> OnTutorialStateChange{"OnTutorialStateChange"};
Event<> OnNewDay{"OnNewDay"};
Event<> OnStageTypeChange{"OnStageTypeChange"};
Event<> OnChapterLockByStar{"OnChapterLockByStar"};
Event<> OnStageTaskChestChange{"OnStageTaskChestChange"};
Event<int> OnEndlessTaskChestChange{"OnEndlessTaskChestChange"};
Event<> OnTalentChange{"OnTalentChange"};
Event<int> OnEggStatusChange{"OnEggStatusChange"};
Event<int> OnNestStatusChange{"OnNestStatusChange"};
Event<> OnPetAffixSelect{"OnPetAffixSelect"};
Event<> OnTalentRefresh{"OnTalentRefresh"};
Event<Tire> OnUITireChange{"OnUITireChange"};
Event<> OnUIRankChange{"OnUIRankChange"};
Event<> OnTaskRefresh{"OnTaskRefresh"};
Event<EquipType, int> EquipChangeEvent{"EquipChangeEvent"};
Event<> GameResChangeEvent{"GameResChangeEvent"};
Event<ResType> GameResChangeEventByType{"GameResChangeEventByType"};
Event<> BattleWaveStart{"BattleWaveStart"};
Event<> BattleWaveEnd{"BattleWaveEnd"};
Event<> BattleFinish{"BattleFinish"};
Event<BattleEntityPlaceHolder*> BattleBuildingBuild{"BattleBuildingBuild"};
Event<bool> OnPlaceHolderCanBuildChange{"OnPlaceHolderCanBuildChange"};
Event<BattleEntityPlaceHolder*> PropertyChangeByPlaceHolder{"PropertyChangeByPlaceHolder"};
Event<> PlaceHolderRefresh{"PlaceHolderRefresh"};
Event<> GetExpEvent{"GetExpEvent"};
Event<> GetSecondaryExpEvent{"GetSecondaryExpEvent"};
Event<Vec3> NormalExpBallGeneratedEvent{"NormalExpBallGeneratedEvent"};
Event<> LootEquipItemEvent{"LootEquipItemEvent"};
Event<> LootResItemEvent{"LootResItemEvent"};
Event<> GetCoinEvent{"GetCoinEvent"};
Event<> CoinChangeEvent{"CoinChangeEvent"};
Event<> PlayerLevelUpEvent{"PlayerLevelUpEvent"};
Event<> BaseCampLevelUpEvent{"BaseCampLevelUpEvent"};
Event<std::string, EntityTargetable*> WeaponEvent{"WeaponEvent"};
Event<BattleEntityWeaponBase*> OnWeaponStartAttack{"OnWeaponStartAttack"};
Event<DamageInfo*> OnDeadEvent{"OnDeadEvent"};
Event<DamageInfo*> OnHurtEvent{"OnHurtEvent"};
Event<BuffBase*> OnBuffAddEvent{"OnBuffAddEvent"};
Event<> OnHeroDeadEvent{"OnHeroDeadEvent"};
Event<> OnHeroRebornEvent{"OnHeroRebornEvent"};
Event<> OnSpecialActionEvent{"OnSpecialActionEvent"};
Event<BattleEntityPlaceHolder*> OnBuildingBreakEvent{"OnBuildingBreakEvent"};
Event<> OnStageTrapUseEndEvent{"OnStageTrapUseEndEvent"};
Event<Vec3> OnEnemyDeadEvent{"OnEnemyDeadEvent"};
Event<> OnContractChooseEvent{"OnContractChooseEvent"};
Event<> OnContractActiveEvent{"OnContractActiveEvent"};
Event<ContractType> OnContractTypeActiveEvent{"OnContractTypeActiveEvent"};
Event<> OnLevelUpChooseFinish{"OnLevelUpChooseFinish"};
Event<bool> OnBuildingCardChoose{"OnBuildingCardChoose"};
Event<Vec3, bool> OnPlayerArrowTipChange{"OnPlayerArrowTipChange"};
Event<> OnElementChange{"OnElementChange"};
Event<> OnEffectCommandChange{"OnEffectCommandChange"};
Event<ExtraTriggerData, DamageInfo*> OnExtraSkillRelease{"OnExtraSkillRelease"};
Event<Skill*> AfterSkillRelease{"AfterSkillRelease"};
Event<> UpdateAffixByEntityQuery{"UpdateAffixByEntityQuery"};
Event<EntityQuery, std::string, int, std::vector<float>> AddAffixByEntityQuery{"AddAffixByEntityQuery"};
Event<EntityQuery, std::string, int> RemoveAffixByEntityQuery{"RemoveAffixByEntityQuery"};
Event<> OnIapPurchased{"OnIapPurchased"};
Event<> OnMonthlyCardPurchased{"OnMonthlyCardPurchased"};
Event<> OnBattlePassVipChange{"OnBattlePassVipChange"};
Event<> OnGiftClaimed{"OnGiftClaimed"};
Event<> OnBattlePassClaimed{"OnBattlePassClaimed"};
Event<int> OnOpeningGiftPurchased{"OnOpeningGiftPurchased"};
Event<int, int> OnOpeningGiftClaimed{"OnOpeningGiftClaimed"};
Event<> OnRedDotRefresh{"OnRedDotRefresh"};
Event<> OnGachaEquipExchanged{"OnGachaEquipExchanged"};
Event<> OnEndlessTaskChange{"OnEndlessTaskChange"};
Event<> OnActivityConsume{"OnActivityConsume"};
Event<> OnActivityStateChange{"OnActivityStateChange"};
Event<> OnActivityCollectResChange{"OnActivityCollectResChange"};
Event<std::string> OnActivityRedDotStateChange{"OnActivityRedDotStateChange"};
Event<std::string> OnSkinRedDotStateChange{"OnSkinRedDotStateChange"};
Event<> OnSkinChange{"OnSkinChange"};
