#pragma once
// What the subsystems of the game tell each other. Each event has one payload; an actor, weapon or record in it lives
// for the call. Inside a class that has a method of the same name, write `::OnSkinChange`.
//
//   OnTalentChange.Add<&TalentPanel::Refresh>(this);
//   IMainMapLogicEvent::GotoBattle.Send(StageInfo{1, 2, StageType::Normal});
#include <string>
#include <vector>

#include "base/Math.h"
#include "framework/Event.h"
#include "game/common/StageInfo.h"

class BattleEntityPlaceHolder;
class BattleEntityWeaponBase;
class BuffBase;
class EntityTargetable;
class Skill;
struct DamageInfo;
struct EntityQuery;

// ---- Requests: the one listener is the procedure that can answer, while it is the current one

namespace IMainMapLogicEvent {
inline Event<> OnMainMapLoaded{"OnMainMapLoaded"};
inline Event<StageInfo> GotoBattle{"GotoBattle"};
inline Event<StageInfo, int, int> GotoSecretBattle{"GotoSecretBattle"};  // difficulty, star
inline Event<StageInfo> GotoActivityBattle{"GotoActivityBattle"};
inline Event<int> GotoEndlessBattle{"GotoEndlessBattle"};  // floor
inline Event<> GotoTowerBattle{"GotoTowerBattle"};
}  // namespace IMainMapLogicEvent

namespace IBattleLogicEvent {
inline Event<> BackToMainMap{"BackToMainMap"};
}

// ---- Player

inline Event<> SystemLanguageChange{"SystemLanguageChange"};
inline Event<> OnTutorialStateChange{"OnTutorialStateChange"};
inline Event<> OnStageTypeChange{"OnStageTypeChange"};
inline Event<> OnChapterLockByStar{"OnChapterLockByStar"};
inline Event<> OnStageTaskChestChange{"OnStageTaskChestChange"};
inline Event<int> OnEndlessTaskChestChange{"OnEndlessTaskChestChange"};  // endless level id
inline Event<> OnTalentChange{"OnTalentChange"};
inline Event<int> OnEggStatusChange{"OnEggStatusChange"};
inline Event<int> OnNestStatusChange{"OnNestStatusChange"};
inline Event<> OnPetAffixSelect{"OnPetAffixSelect"};
inline Event<> OnTalentRefresh{"OnTalentRefresh"};
inline Event<Tire> OnUITireChange{"OnUITireChange"};
inline Event<> OnUIRankChange{"OnUIRankChange"};
inline Event<> OnTaskRefresh{"OnTaskRefresh"};
inline Event<EquipType, int> EquipChangeEvent{"EquipChangeEvent"};
inline Event<> GameResChangeEvent{"GameResChangeEvent"};
inline Event<ResType> GameResChangeEventByType{"GameResChangeEventByType"};

// ---- Battle

inline Event<> BattleWaveStart{"BattleWaveStart"};
inline Event<> BattleWaveEnd{"BattleWaveEnd"};
inline Event<> BattleFinish{"BattleFinish"};
inline Event<BattleEntityPlaceHolder*> BattleBuildingBuild{"BattleBuildingBuild"};
inline Event<bool> OnPlaceHolderCanBuildChange{"OnPlaceHolderCanBuildChange"};
inline Event<BattleEntityPlaceHolder*> PropertyChangeByPlaceHolder{"PropertyChangeByPlaceHolder"};
inline Event<> PlaceHolderRefresh{"PlaceHolderRefresh"};
inline Event<> GetExpEvent{"GetExpEvent"};
inline Event<> GetSecondaryExpEvent{"GetSecondaryExpEvent"};
inline Event<Vec3> NormalExpBallGeneratedEvent{"NormalExpBallGeneratedEvent"};  // where
inline Event<> LootEquipItemEvent{"LootEquipItemEvent"};
inline Event<> LootResItemEvent{"LootResItemEvent"};
inline Event<> GetCoinEvent{"GetCoinEvent"};
inline Event<> CoinChangeEvent{"CoinChangeEvent"};
inline Event<> PlayerLevelUpEvent{"PlayerLevelUpEvent"};
inline Event<> BaseCampLevelUpEvent{"BaseCampLevelUpEvent"};
inline Event<std::string, EntityTargetable*> WeaponEvent{"WeaponEvent"};  // what happened, owner of the weapon
inline Event<BattleEntityWeaponBase*> OnWeaponStartAttack{"OnWeaponStartAttack"};
inline Event<DamageInfo*> OnDeadEvent{"OnDeadEvent"};
inline Event<DamageInfo*> OnHurtEvent{"OnHurtEvent"};
inline Event<BuffBase*> OnBuffAddEvent{"OnBuffAddEvent"};
inline Event<> OnHeroDeadEvent{"OnHeroDeadEvent"};
inline Event<> OnHeroRebornEvent{"OnHeroRebornEvent"};
inline Event<> OnSpecialActionEvent{"OnSpecialActionEvent"};
inline Event<BattleEntityPlaceHolder*> OnBuildingBreakEvent{"OnBuildingBreakEvent"};
inline Event<> OnStageTrapUseEndEvent{"OnStageTrapUseEndEvent"};
inline Event<Vec3> OnEnemyDeadEvent{"OnEnemyDeadEvent"};  // where
inline Event<> OnContractChooseEvent{"OnContractChooseEvent"};
inline Event<> OnContractActiveEvent{"OnContractActiveEvent"};
inline Event<ContractType> OnContractTypeActiveEvent{"OnContractTypeActiveEvent"};
inline Event<> OnLevelUpChooseFinish{"OnLevelUpChooseFinish"};
inline Event<bool> OnBuildingCardChoose{"OnBuildingCardChoose"};            // the card cost nothing
inline Event<Vec3, bool> OnPlayerArrowTipChange{"OnPlayerArrowTipChange"};  // where to, shown or hidden
inline Event<> OnElementChange{"OnElementChange"};
inline Event<> OnEffectCommandChange{"OnEffectCommandChange"};

struct ExtraTriggerData {
  float triggerInterval = 0;  // seconds between two extra releases
  int skillType = 0;          // bits of SubEntityTypeTag: which skills release
};
inline Event<ExtraTriggerData, DamageInfo*> OnExtraSkillRelease{"OnExtraSkillRelease"};  // the hit may be null
inline Event<Skill*> AfterSkillRelease{"AfterSkillRelease"};

// Affixes for all entities that fit: which, affix name, sender id, values.
inline Event<> UpdateAffixByEntityQuery{"UpdateAffixByEntityQuery"};
inline Event<EntityQuery, std::string, int, std::vector<float>> AddAffixByEntityQuery{"AddAffixByEntityQuery"};
inline Event<EntityQuery, std::string, int> RemoveAffixByEntityQuery{"RemoveAffixByEntityQuery"};

// ---- Shop, activities, cosmetics

inline Event<> OnIapPurchased{"OnIapPurchased"};
inline Event<> OnMonthlyCardPurchased{"OnMonthlyCardPurchased"};
inline Event<> OnBattlePassVipChange{"OnBattlePassVipChange"};
inline Event<> OnGiftClaimed{"OnGiftClaimed"};
inline Event<> OnBattlePassClaimed{"OnBattlePassClaimed"};
inline Event<int> OnOpeningGiftPurchased{"OnOpeningGiftPurchased"};   // package id
inline Event<int, int> OnOpeningGiftClaimed{"OnOpeningGiftClaimed"};  // package id, day
inline Event<> OnRedDotRefresh{"OnRedDotRefresh"};
inline Event<> OnGachaEquipExchanged{"OnGachaEquipExchanged"};
inline Event<> OnEndlessTaskChange{"OnEndlessTaskChange"};
inline Event<> OnActivityConsume{"OnActivityConsume"};
inline Event<> OnActivityStateChange{"OnActivityStateChange"};
inline Event<> OnActivityCollectResChange{"OnActivityCollectResChange"};
inline Event<std::string> OnActivityRedDotStateChange{"OnActivityRedDotStateChange"};
inline Event<std::string> OnSkinRedDotStateChange{"OnSkinRedDotStateChange"};
inline Event<> OnSkinChange{"OnSkinChange"};
