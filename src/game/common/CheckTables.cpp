#include "game/common/CheckTables.h"

#include <fmt/format.h>

#include <algorithm>
#include <functional>
#include <map>
#include <set>

#include "base/Contains.h"
#include "base/Json.h"
#include "engine/Content.h"
#include "game/common/CheckOrigins.h"
#include "game/common/CheckStages.h"
#include "game/common/CheckValues.h"
#include "game/common/StageInfo.h"
#include "game/config/Activity.h"
#include "game/config/Actor.h"
#include "game/config/Affix.h"
#include "game/config/BattleEnums.h"
#include "game/config/Card.h"
#include "game/config/Endless.h"
#include "game/config/Equip.h"
#include "game/config/EquipActor.h"
#include "game/config/Gacha.h"
#include "game/config/GlobalConfig.h"
#include "game/config/Growth.h"
#include "game/config/Pass.h"
#include "game/config/ResType.h"
#include "game/config/Season.h"
#include "game/config/SecretRealm.h"
#include "game/config/Shop.h"
#include "game/config/Stage.h"
#include "game/config/Task.h"
#include "game/config/TaskConditionType.h"
#include "game/config/Wave.h"
#include "game/config/Weapon.h"
#include "ui/Graphics.h"

namespace {
using Fail = std::function<void(const std::string&)>;
using namespace Tables;

template <class Rows, class F>
int Count(const Rows& rows, F&& f) {
  return static_cast<int>(std::ranges::count_if(rows, f));
}

// Whether the affix, or one that it sets off, takes its numbers from a roll.
bool IsRolled(const Config::AffixBaseInfo* affix) {
  return affix && std::ranges::any_of(affix->AffixData, [](const Config::AffixBean& level) {
           return level.RelateSkill.starts_with("CalcAttribute") ||
                  std::ranges::any_of(level.TriggeredResName, [](const std::string& name) {
                    return IsRolled(TbAffixBaseInfo.GetOrDefault(name));
                  });
         });
}

// Weapons, necklaces, rings and pets have a table each for their stats.
bool HasNumbers(const std::string& name) {
  return TbWeaponBaseInfo.GetOrDefault(name) || TbNecklaceBaseInfo.GetOrDefault(name) ||
         TbRingBaseInfo.GetOrDefault(name) || TbPetBaseInfo.GetOrDefault(name);
}

void CheckEquipment(const Config::ItemBaseInfo& item, const Fail& fail) {
  if (item.EquipName != std::to_string(item.Id))
    fail(fmt::format("item {}: EquipName must be the id of the item, which the code reads from it", item.Id));
  if (item.Rank < 1 || item.Tire == Tire::None)
    fail(fmt::format("item {}: equipment needs a rank and a tier", item.Id));
  if (!HasNumbers(item.EquipName.value_or("")))
    fail(fmt::format("item {}: no weapon, necklace, ring or pet has this EquipName", item.Id));
}

void CheckItems(const Fail& fail) {
  for (const Config::ItemBaseInfo& item : TbItemBaseInfo.DataList()) {
    const Config::ItemBaseTypeInfo* type = item.ItemBaseType_Ref;
    if (!type) continue;
    if (type->ItemType == ItemType::Equip)
      CheckEquipment(item, fail);
    else if (item.Id != type->Id)
      fail(fmt::format("item {}: its ItemBaseType must have the same id", item.Id));
    if (IsLook(type->ItemType) && !Image::HasSprite(type->ItemIcon + "_show"))
      fail(fmt::format("item {}: there is no picture '{}_show', which shows it worn", item.Id, type->ItemIcon));
    if (type->ItemType == ItemType::Skin && !Image::HasSprite(type->ItemIcon + "_joy"))
      fail(fmt::format("item {}: there is no picture '{}_joy' for victories", item.Id, type->ItemIcon));
  }
  for (int type = 1; type < static_cast<int>(ResType::All); type++)
    if (!TbResMap.GetOrDefault(static_cast<ResType>(type)))
      fail(fmt::format("resource {} has no row in TbResMap", type));
}

void CheckPets(const Fail& fail) {
  for (const Config::PetBaseInfo& pet : TbPetBaseInfo.DataList())
    for (const std::string& name : pet.MainAffixPool)
      if (const Config::EquipAffixPool* pool = TbEquipAffixPool.GetOrDefault(name))
        for (const Config::AffixWeightBean& entry : pool->AffixWeightList)
          if (IsRolled(entry.AffixName_Ref))
            fail(fmt::format("pet {}: main affixes have no rolled values, so {} would do nothing", pet.EquipName,
                             entry.AffixName));
}

// The code reads these lists by tier, rank or type of stage.
void CheckLists(const Fail& fail) {
  const Config::GameConfig& game = TbGameConfig.Data();
  if (game.PetAffixRemixSuccessRatio.size() != 7 || game.PetAffixRemixPriceRatio.size() != 7)
    fail("PetAffixRemixSuccessRatio and PetAffixRemixPriceRatio need 7 entries, one for each tier from None on");
  if (game.AffixRankRatio.size() != 4 || game.AffixTireRatio.size() != 6)
    fail("AffixRankRatio needs 4 entries and AffixTireRatio 6");
  if (game.StageTypeStarColors.size() != 13) fail("StageTypeStarColors needs 13 entries, one for each stage type");
}

void CheckFighters(const Fail& fail) {
  for (const Config::ActorBaseInfo& actor : TbActorBaseInfo.DataList()) {
    if (!TbActorAggroData.GetOrDefault(actor.ActorName) && actor.DefaultWeapon)
      fail(actor.ActorName + " has no row in TbActorAggroData and would never find a target");
    const bool isEnemy = actor.CampType == CampType::Attacker;
    if (actor.CampType == CampType::None || (isEnemy && actor.AttackedTargetType == TargetType::None))
      fail(actor.ActorName + " could never be beaten: it needs a CampType and an AttackedTargetType");
    if (isEnemy && !TbEnemyExpWeight.GetOrDefault(actor.ActorName))
      fail(actor.ActorName + " has no row in TbEnemyExpWeight");
    if (const std::string portrait = "Indicator_" + actor.ActorName; isEnemy && !Image::HasSprite(portrait))
      fail(fmt::format("{}: there is no picture '{}', which announces it before a wave", actor.ActorName, portrait));
  }
}

void CheckWeapons(const Fail& fail) {
  for (const Config::WeaponBaseInfo& weapon : TbWeaponBaseInfo.DataList()) {
    std::string key = weapon.ActionDataKey.value_or(weapon.WeaponName);
    const auto* melee = TbMeleeActionInfo.GetOrDefault(key);
    const auto* range = TbRangeActionInfo.GetOrDefault(key);
    auto isReady = [](const auto& action) { return action.DefaultUnlock && action.Weight > 0; };
    if (!(weapon.WeaponType == WeaponType::Melee ? melee && Count(melee->ActionData, isReady)
                                                 : range && Count(range->RangeActionData, isReady)))
      fail(weapon.WeaponName + " would never attack: it needs an action with DefaultUnlock and a Weight");
    if (!Content::Has(weapon.CustomWeaponPrefab.value_or(weapon.WeaponName)))
      fail(fmt::format("{}: there is no object '{}'", weapon.WeaponName,
                       weapon.CustomWeaponPrefab.value_or(weapon.WeaponName)));
  }
}

// Levels, floors, difficulties and stars are the last part of these keys. A gap would stop the player there.
void CheckSteps(const Fail& fail) {
  for (TableBase* table :
       std::initializer_list<TableBase*>{&TbHeroBattleExp, &TbEquipBreakThroughConfig, &TbTowerUpgradeInfo,
                                         &TbSecretStageDifficulty, &TbSecretStageStar, &TbEndlessStageInfo}) {
    const int first = table == &TbHeroBattleExp ? 2 : 1;  // the hero begins with level 1
    std::set<std::string> keys;
    for (size_t i = 0; i < table->Count(); i++) keys.insert(table->KeyText(i));
    for (const std::string& key : keys) {
      const size_t last = key.rfind(' ') + 1;
      const int step = std::stoi(key.substr(last));
      if (step > first && !keys.count(key.substr(0, last) + std::to_string(step - 1)))
        fail(fmt::format("{} {}: there is no row for the step before", table->File(), key));
    }
  }
}

void CheckTalents(const Fail& fail) {
  for (const Config::TalentGridInfo& grid : TbTalentGridInfo.DataList()) {
    int starts = 0;
    for (int id = grid.Id * 100 + 1; id <= grid.Id * 100 + 25; id++) {
      const Config::TalentBaseInfo* talent = TbTalentBaseInfo.GetOrDefault(id);
      if (!talent) fail(fmt::format("talent {} is missing", id));
      if (talent && talent->TalentType == TalentType::Attribute && !talent->AffixResName_Ref)
        fail(fmt::format("talent {} would do nothing: it needs an AffixResName", id));
      if (!talent || !talent->IsStart) continue;
      starts++;
      if (talent->TalentType == TalentType::Block) fail(fmt::format("talent {}: a blocked cell cannot be a start", id));
    }
    if (starts != 1) fail(fmt::format("talent grid {} needs exactly one talent with IsStart", grid.Id));
  }
}

void CheckAffixes(const Fail& fail) {
  for (const Config::AffixBaseInfo& affix : TbAffixBaseInfo.DataList())
    for (const Config::AffixBean& level : affix.AffixData)
      if (level.Condition != affix.AffixData[0].Condition)
        fail(fmt::format("affix {}: all levels need the same condition", affix.AffixResName));
}

// The features that the game asks for, # for a number. Locking another one has no effect.
const std::string_view Features[] = {
    "chapter_#",        "nest_#",          "talentGrid_#",      "secret#",       "stageNormal",        "stageMiddle",
    "stageHard",        "equipTypeWeapon", "equipTypeNecklace", "equipTypeRing", "equipSystem",        "gachaSystem",
    "marketSystem",     "talentSystem",    "petSystem",         "remakeSystem",  "towerUpgradeSystem", "contractSystem",
    "endlessSystem",    "towerSystem",     "mapBoatSystem",     "taskSystem",    "secretSystem",       "activitySystem",
    "battlePassSystem", "vipSystem",       "giftSystem"};

// Whether the lock can be opened at all. Throws when its parameter cannot be read.
bool CanOpen(const Config::UnlockBean& lock) {
  auto param = [&](const char* name, auto fallback) { return Json::Parse(lock.LockParam).Get(name, fallback); };
  switch (lock.LockType) {
    case FeatureLockType::StageUnlock:
    case FeatureLockType::EnterStage:
      return IsStage(lock.LockParam);
    case FeatureLockType::TalentUnlock:
      return TbTalentGridInfo.GetOrDefault(param("talentGridId", 0));
    case FeatureLockType::VipFeature:
      return TbVipFeature.GetOrDefault(param("VipFeatureKey", ""));
    case FeatureLockType::StarUnlock:
      return param("star", 0) > 0;
    default:
      return true;
  }
}

void CheckUnlocks(const Fail& fail) {
  std::set<std::string> asked(std::begin(Features), std::end(Features));
  for (const Config::CardDataBase& card : TbCardDataBase.DataList())
    if (card.UnlockConfig_Ref) asked.insert(card.UnlockConfig_Ref->FeatureKey);
  for (const Config::TowerUnlockInfo& entry : TbTowerUnlockInfo.DataList())
    if (entry.UnlockConfig_Ref) asked.insert(entry.UnlockConfig_Ref->FeatureKey);
  std::set<std::pair<std::string, bool>> locked;
  for (const Config::UnlockConfig& row : TbUnlockConfig.DataList()) {
    std::string numbered = row.FeatureKey.substr(0, row.FeatureKey.find_last_not_of("0123456789") + 1) + "#";
    if (!asked.count(row.FeatureKey) && !asked.count(numbered))
      fail(fmt::format("unlock {}: the game has no feature '{}'", row.PhaseID, row.FeatureKey));
    bool isForUse = row.PhaseType == FeatureLockPhaseType::Usability;
    if (!locked.emplace(row.FeatureKey, isForUse).second)
      fail(fmt::format("unlock {}: another row locks {} already", row.PhaseID, row.FeatureKey));
    if (!isForUse && row.UnlockData.LockType == FeatureLockType::DefaultUnlock)
      fail(fmt::format(
          "unlock {}: delete this row: a feature that is visible from the start needs none, and would be hidden by it",
          row.PhaseID));
    try {
      if (!CanOpen(row.UnlockData))
        fail(fmt::format("unlock {}: its LockParam can never be met: {}", row.PhaseID, row.UnlockData.LockParam));
    } catch (const std::invalid_argument& e) {
      fail(fmt::format("unlock {}: LockParam: {}", row.PhaseID, e.what()));
    }
  }
}

// A skill that hurts has a card that makes it hurt more.
void CheckDamageOfSkills(const Fail& fail) {
  std::set<std::string> hurting, improved;
  for (const Config::CardDataDetail_Skill& card : TbCardDataDetailSkill.DataList()) {
    const auto* affix = TbAffixBaseInfo.GetOrDefault(card.RelateEffect);
    const auto* base = TbCardDataBase.GetOrDefault(card.Id);
    if (!affix || affix->AffixData.empty() || !base || !base->IsEnable || !card.SkillName) continue;
    const std::string& numbers = affix->AffixData.front().CustomData;
    const auto has = [&](const char* name) { return numbers.find(name) != std::string::npos; };
    if (card.IsBaseCard && (has("mgRatio\":") || has("\"explosionDamage\":"))) hurting.insert(*card.SkillName);
    if (has("\"dmgRatioTimes\":")) improved.insert(*card.SkillName);
  }
  for (const std::string& skill : hurting)
    if (!improved.count(skill)) fail(fmt::format("skill {}: it does damage, but no enabled card adds to that", skill));
}

void CheckCards(const Fail& fail) {
  const std::pair<std::vector<CardType>, std::function<bool(int)>> details[] = {
      {{CardType::Building}, [](int id) { return TbCardDataDetailBuilding.GetOrDefault(id); }},
      {{CardType::BuildingProperty}, [](int id) { return TbCardDataDetailBuildingProperty.GetOrDefault(id); }},
      {{CardType::Skill, CardType::GlobalSkill}, [](int id) { return TbCardDataDetailSkill.GetOrDefault(id); }},
      {{CardType::WeaponAction}, [](int id) { return TbCardDataDetailWeaponAction.GetOrDefault(id); }},
      {{CardType::Relic}, [](int id) { return TbCardDataDetailRelic.GetOrDefault(id); }},
      {{CardType::Contract}, [](int id) { return TbCardDataDetailContract.GetOrDefault(id); }}};
  for (const Config::CardDataBase& card : TbCardDataBase.DataList())
    for (const auto& [types, hasDetail] : details)
      if (Contains(types, card.CardType) && !hasDetail(card.Id))
        fail(fmt::format("card {} has no row in the detail table of its CardType", card.Id));

  std::set<std::string> offered;
  for (const Config::CardDataDetail_Skill& card : TbCardDataDetailSkill.DataList()) offered.insert(card.RelateEffect);
  for (const Config::AffixBaseInfo& affix : TbAffixBaseInfo.DataList())
    if (affix.AffixResName.starts_with("Skill_") && !offered.count(affix.AffixResName))
      fail(fmt::format("affix {}: no row of TbCardDataDetailSkill has it, so no card would bring it",
                       affix.AffixResName));
  CheckDamageOfSkills(fail);
}

// Cards that can be in one hand, with contracts beside them, have pictures of their own. Upgrades of a skill share its
// name.
void CheckHands(const Fail& fail) {
  using enum CardType;
  for (const auto& types :
       {std::vector{Relic, Skill, WeaponAction, GlobalSkill, Contract}, {BuildingProperty, Contract}}) {
    std::map<std::string, std::string> names;  // by picture
    for (const Config::CardDataBase& card : TbCardDataBase.DataList())
      if (Contains(types, card.CardType) &&
          names.try_emplace(card.CardIcon, card.CardName).first->second != card.CardName)
        fail(fmt::format("card {}: a card with another name in the same hand shows {}, too", card.Id, card.CardIcon));
  }
}

void CheckTasks(const Fail& fail) {
  std::set<TaskConditionType> conditions;
  for (const Config::DailyTask& task : TbDailyTask.DataList())
    if (!conditions.insert(task.ConditionType).second)
      fail(fmt::format("daily task {}: another one has the same ConditionType", task.TaskId));
  for (const Config::StageTask& goal : TbStageTask.DataList())
    if (const auto type = goal.ConditionType;
        type != TaskConditionType::FirstClear && !IsGoal(type, "No") && !IsGoal(type, "Require"))
      fail(fmt::format("stage task {}: {} is not a goal of stages: see src/game/config/TaskConditionType.h",
                       goal.TaskId, EnumName(type)));
  for (const Config::AchievementTask& task : TbAchievementTask.DataList())
    if (task.PreTaskId.value_or(0) > 0 && !TbAchievementTask.GetOrDefault(*task.PreTaskId))
      fail(fmt::format("achievement {}: its PreTaskId {} does not exist", task.TaskId, *task.PreTaskId));
}

void CheckPools(const Fail& fail) {
  for (const Config::GachaPoolBase& pool : TbGachaPoolBase.DataList())
    if (pool.PoolWeight.size() != pool.DrawPool.size())
      fail(pool.PoolKey + ": PoolWeight and DrawPool must have the same length");
  for (const Config::GachaPoolDetail& pool : TbGachaPoolDetail.DataList())
    if (pool.ItemWeightList.empty()) fail(pool.PoolName + ": ItemWeightList is empty, so nothing could be drawn");
  for (const Config::ItemDropPool& pool : TbItemDropPool.DataList())
    if (pool.ItemWeightList.empty()) fail(pool.PoolName + ": ItemWeightList is empty, so nothing could drop");
}

void CheckShop(const Fail& fail) {
  for (int id = 1; id <= 7; id++)
    if (!TbPackageChapter.GetOrDefault(id)) fail(fmt::format("there is no chapter package {}", id));
  if (!TbPackageStarter.GetOrDefault(1)) fail("there is no starter package 1");
  for (const Config::MonthlyCardTemplate& card : TbMonthlyCardTemplate.DataList())
    if (card.DailyRewards.size() != 2) fail(fmt::format("monthly card {} needs 2 entries in DailyRewards", card.Id));
  auto isBasket = [](const Config::ResDailyDeal& deal) { return !deal.IsSimple && deal.MultiExchange.size() == 5; };
  if (Count(TbResDailyDeal.DataList(), isBasket) != 1)
    fail("exactly one daily deal must be a basket: not IsSimple, with 5 entries in MultiExchange");
}

void CheckSeasons(const Fail& fail) {
  const Config::ActivityInfo* last = nullptr;
  for (const Config::ActivityInfo& season : TbActivityInfo.DataList()) {
    std::string name = fmt::format("{} season {}", season.Mode, season.ActivityId);
    if (season.ProduceEnd < season.StartTime || season.EndTime < season.ProduceEnd)
      fail(name + " ends before it begins");
    if (last && last->Mode == season.Mode && season.StartTime < last->EndTime)
      fail(name + " overlaps the one before it");
    last = &season;
    auto isOfSeason = [&](const Config::EndlessLuckyWheel& slot) { return slot.SeasonId == season.ActivityId; };
    if (season.Mode == "endless" && Count(TbEndlessLuckyWheel.DataList(), isOfSeason) < 12)
      fail(name + " needs 12 rows in TbEndlessLuckyWheel");
  }
}
}  // namespace

std::vector<std::string> CheckTables() {
  std::vector<std::string> mistakes;
  const Fail fail = [&](const std::string& mistake) { mistakes.push_back(mistake); };
  try {
    for (TableBase* table : TableBase::All()) {
      table->Load();
      CheckValues(*table, fail);
    }
    for (auto check : {CheckItems, CheckPets, CheckLists, CheckOrigins, CheckFighters, CheckWeapons, CheckStages,
                       CheckSteps, CheckTalents, CheckAffixes, CheckUnlocks, CheckCards, CheckHands, CheckTasks,
                       CheckPools, CheckShop, CheckSeasons})
      check(fail);
  } catch (const std::exception& e) {
    mistakes.push_back(e.what());
  }
  return mistakes;
}
