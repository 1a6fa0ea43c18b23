#pragma once
// Events between the subsystems of the game. Each event has one payload; an actor, weapon or record in it is valid
// only during the call. Inside a class that has a method of the same name, write `::OnSkinChange`.
//
//   OnTalentChange.Add<&TalentPanel::Refresh>(this);
//   IMainMapLogicEvent::GotoBattle.Send(StageInfo{1, 2, StageType::Normal});
#include <string>
#include <vector>

#include "base/Math.h"
#include "framework/Event.h"
#include "game/common/StageInfo.h"

enum class ContractType;
enum class EquipType;
enum class ResType;
enum class Tire;
class BattleEntityPlaceHolder;
class BattleEntityWeaponBase;
class BuffBase;
class EntityTargetable;
class Skill;
struct DamageInfo;
struct EntityQuery;

// ---- Requests: the one listener is the procedure that can answer, while it is the current one

namespace IMainMapLogicEvent {
extern Event<> OnMainMapLoaded;
extern Event<StageInfo> GotoBattle;
extern Event<StageInfo, int, int> GotoSecretBattle;  // difficulty, star
extern Event<StageInfo> GotoActivityBattle;
extern Event<int> GotoEndlessBattle;  // floor
extern Event<> GotoTowerBattle;
}  // namespace IMainMapLogicEvent

namespace IBattleLogicEvent {
extern Event<> BackToMainMap;
}

// ---- Player

extern Event<> OnTutorialStateChange;
extern Event<> OnNewDay;  // while the game runs; the profile is already updated
extern Event<> OnStageTypeChange;
extern Event<> OnChapterLockByStar;
extern Event<> OnStageTaskChestChange;
extern Event<int> OnEndlessTaskChestChange;  // endless level id
extern Event<> OnTalentChange;
extern Event<int> OnEggStatusChange;
extern Event<int> OnNestStatusChange;
extern Event<> OnPetAffixSelect;
extern Event<> OnTalentRefresh;
extern Event<Tire> OnUITireChange;
extern Event<> OnUIRankChange;
extern Event<> OnTaskRefresh;  // the task window closes
extern Event<EquipType, int> EquipChangeEvent;
extern Event<> GameResChangeEvent;
extern Event<ResType> GameResChangeEventByType;

// ---- Battle

extern Event<> BattleWaveStart;
extern Event<> BattleWaveEnd;
extern Event<> BattleFinish;
extern Event<BattleEntityPlaceHolder*> BattleBuildingBuild;
extern Event<bool> OnPlaceHolderCanBuildChange;
extern Event<BattleEntityPlaceHolder*> PropertyChangeByPlaceHolder;
extern Event<> PlaceHolderRefresh;
extern Event<> GetExpEvent;
extern Event<> GetSecondaryExpEvent;
extern Event<Vec3> NormalExpBallGeneratedEvent;  // where
extern Event<> LootEquipItemEvent;
extern Event<> LootResItemEvent;
extern Event<> GetCoinEvent;
extern Event<> CoinChangeEvent;
extern Event<> PlayerLevelUpEvent;
extern Event<> BaseCampLevelUpEvent;
extern Event<std::string, EntityTargetable*> WeaponEvent;  // what happened, owner of the weapon
extern Event<BattleEntityWeaponBase*> OnWeaponStartAttack;
extern Event<DamageInfo*> OnDeadEvent;
extern Event<DamageInfo*> OnHurtEvent;
extern Event<BuffBase*> OnBuffAddEvent;
extern Event<> OnHeroDeadEvent;
extern Event<> OnHeroRebornEvent;
extern Event<> OnSpecialActionEvent;
extern Event<BattleEntityPlaceHolder*> OnBuildingBreakEvent;
extern Event<> OnStageTrapUseEndEvent;
extern Event<Vec3> OnEnemyDeadEvent;  // where
extern Event<> OnContractChooseEvent;
extern Event<> OnContractActiveEvent;
extern Event<ContractType> OnContractTypeActiveEvent;
extern Event<> OnLevelUpChooseFinish;
extern Event<bool> OnBuildingCardChoose;          // a step of building was taken; whether it cost nothing
extern Event<Vec3, bool> OnPlayerArrowTipChange;  // where to, shown or hidden
extern Event<> OnElementChange;
extern Event<> OnEffectCommandChange;

struct ExtraTriggerData {
  float triggerInterval = 0;  // seconds between two extra releases
  int skillType = 0;          // bits of SubEntityTypeTag: which skills release
};
extern Event<ExtraTriggerData, DamageInfo*> OnExtraSkillRelease;  // the hit may be null
extern Event<Skill*> AfterSkillRelease;

// Affixes for all entities that fit: which, affix name, sender id, values.
extern Event<> UpdateAffixByEntityQuery;
extern Event<EntityQuery, std::string, int, std::vector<float>> AddAffixByEntityQuery;
extern Event<EntityQuery, std::string, int> RemoveAffixByEntityQuery;

// ---- Shop, activities, cosmetics

extern Event<> OnIapPurchased;
extern Event<> OnMonthlyCardPurchased;
extern Event<> OnBattlePassVipChange;
extern Event<> OnGiftClaimed;
extern Event<> OnBattlePassClaimed;
extern Event<int> OnOpeningGiftPurchased;     // package id
extern Event<int, int> OnOpeningGiftClaimed;  // package id, day
extern Event<> OnRedDotRefresh;               // red dots may have to appear or disappear
extern Event<> OnGachaEquipExchanged;
extern Event<> OnEndlessTaskChange;
extern Event<> OnActivityConsume;
extern Event<> OnActivityStateChange;
extern Event<> OnActivityCollectResChange;
extern Event<std::string> OnActivityRedDotStateChange;
extern Event<std::string> OnSkinRedDotStateChange;
extern Event<> OnSkinChange;
