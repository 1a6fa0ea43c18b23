#include "game/battle/stage/BattleRunData.h"

#include <algorithm>

#include "engine/audio/Audio.h"
#include "framework/Localization.h"
#include "framework/Windows.h"
#include "game/battle/entity/Neighbours.h"
#include "game/battle/stage/BattleControl.h"
#include "game/common/GameEvents.h"
#include "game/config/Actor.h"
#include "game/config/Card.h"
#include "game/config/GlobalConfig.h"
#include "game/config/Growth.h"
#include "game/config/StageType.h"
#include "game/config/TaskConditionType.h"
#include "game/player/GameProgressData.h"
#include "game/player/GameUnlockData.h"
#include "game/player/TalentData.h"
#include "ui/Label.h"

// ---- Stage and waves

void BattleRunData::SetWaveInfo(const Config::WaveInfo* info, const Config::WaveDetailData* details) {
  WaveInfo = info;
  WaveDetailData = details;
  TotalWave = info ? static_cast<int>(info->Wave.size()) : 0;
}

const Config::WaveBean* BattleRunData::GetWaveInfo(int wave) const {
  if (!WaveInfo || wave < 1 || wave > static_cast<int>(WaveInfo->Wave.size())) return nullptr;
  return &WaveInfo->Wave[static_cast<size_t>(wave - 1)];
}

const Config::WaveDetail* BattleRunData::GetWaveData(int wave) const {
  if (!WaveDetailData || wave < 1 || wave > static_cast<int>(WaveDetailData->Wave.size())) return nullptr;
  return &WaveDetailData->Wave[static_cast<size_t>(wave - 1)];
}

bool BattleRunData::IsActivity() const { return ::IsActivity(StageInfo.StageType); }

static const BattleModeLogicBase* CurrentMode() {
  return BattleControl::Instance ? BattleControl::Instance->BattleModeLogic.get() : nullptr;
}
float BattleRunData::CalcHpRatio() const { return CurrentMode() ? CurrentMode()->CalcHpRatio() : 0; }
float BattleRunData::CalcDmgRatio() const { return CurrentMode() ? CurrentMode()->CalcDmgRatio() : 0; }

OrderedMap<std::string, float> ShareExperience(int total, const OrderedMap<std::string, int>& enemies) {
  OrderedMap<std::string, int> weights;
  int sum = 0;
  for (const auto& [enemy, count] : enemies) {
    const Config::EnemyExpWeight* row = Tables::TbEnemyExpWeight.GetOrDefault(enemy);
    if (!row) Log::Error("{} 找不到对应的权重. 默认为1", enemy);
    weights[enemy] = row ? row->ExpWeight : 1;
    sum += weights[enemy] * count;
  }
  OrderedMap<std::string, float> shares;
  for (const auto& [enemy, weight] : weights)
    shares[enemy] = static_cast<float>(weight) / static_cast<float>(std::max(sum, 1)) * static_cast<float>(total);
  return shares;
}

// ---- Camp

// Endless begins by itself. No offer if the player gave up while the camp was being built.
static void OfferFirstWave(const BattleRunData& run) {
  if (run.StageInfo.StageType != StageType::Endless && !run.IsBattleFinish) Windows::Show("UIBattleLevelStart");
}

void BattleRunData::AddCampLevel() {
  CurrentCampLevel++;
  const bool isTutorial = BattleControl::Instance && BattleControl::Instance->IsTutorial;
  if (CurrentCampLevel == 1 && !isTutorial) OfferFirstWave(*this);
  if (CurrentCampLevel > 1 && !IsBattleFinish && Unlocks().IsUseUnlock(FeatureName_ContractSystem) &&
      static_cast<int>(choosedContractCardList.size()) < Tables::TbGameConfig->MaxContractCount)
    Windows::Show("UIContractCardChoose");
  BaseCampLevelUpEvent.Send();
}

void BattleRunData::SetCampLevel(int level) {
  CurrentCampLevel = level;
  Log::Info("SetCampLevel:{}", level);
  OfferFirstWave(*this);
  BaseCampLevelUpEvent.Send();
}

// ---- Gold

bool BattleRunData::UseGold(int cost) {
  if (Gold < cost) return false;
  Gold -= cost;
  Progress().AddTempData(TaskConditionType::GoldSpend, cost);
  CoinChangeEvent.Send();
  return true;
}

void BattleRunData::GiveBack(int cost) {
  Progress().AddTempData(TaskConditionType::GoldSpend, -cost);
  AddGold(cost);
}

void BattleRunData::AddGold(int amount) {
  Gold += amount;
  CoinChangeEvent.Send();
}

void BattleRunData::CheckPriceColor(Label& text, int cost, Color enough, Color tooMuch) const {
  text.SetText(cost == 0 ? Localization::GetString("UIBuilderTrigger:Free") : std::to_string(cost));
  text.color = cost == 0 || Gold >= cost ? enough : tooMuch;
}

// ---- Skills

void BattleRunData::RemoveGlobalSkill(const IGlobalSkill& skill) {
  auto found = std::ranges::find(globalSkills, &skill, &GlobalSkill::skill);
  if (found != globalSkills.end()) globalSkills.erase(found);
}

std::vector<BattleRunData::GlobalSkill> BattleRunData::GetGlobalSkillByTag(const EntityLogicTag& tag) const {
  std::vector<GlobalSkill> matching;
  for (const GlobalSkill& entry : globalSkills)
    if (entry.life && entry.skill->GetEntityQuery().Matches(tag)) matching.push_back(entry);
  return matching;
}

void BattleRunData::GiveGlobalAffixes(GameLogicEntity& entity) const {
  for (const auto& [life, skill] : GetGlobalSkillByTag(entity.logicTag)) {
    if (!life) continue;  // ended by the affix of another
    for (const std::string& affix : skill->GetRelateAffixResNames())
      entity.OnAddAffixByEntityQuery(skill->GetEntityQuery(), affix, life->InstanceId(), skill->GetCustomValueList());
  }
}

// ---- Hero

void BattleRunData::InitHeroLevel() {
  const Config::HeroBattleExp* next = Tables::TbHeroBattleExp.GetOrDefault(CurrentHeroLevel + 1);
  NeedExp = next ? static_cast<float>(next->Exp) : NoMoreLevels;
}

void BattleRunData::AddHeroExp(float amount) {
  const int level = CurrentHeroLevel;
  HeroExp += amount;
  HeroLevelUpCheck();
  if (CurrentHeroLevel > level) {
    Audio::PlayInterface("sfx_player_level");
    PlayerLevelUpEvent.Send();
  }
  GetExpEvent.Send();
}

void BattleRunData::LoseExpByDead() {
  HeroExp = 0;
  GetExpEvent.Send();
}

void BattleRunData::HeroLevelUpCheck() {
  while (HeroExp >= NeedExp && !AlmostEqual(NeedExp, NoMoreLevels)) {
    CurrentHeroLevel++;
    HeroExp -= NeedExp;
    hands.UpgradeLevel++;
    Progress().AddTempData(TaskConditionType::HeroUpgrade, 1);  // also for experience after the last wave
    InitHeroLevel();
  }
}

// Evening games are played without talents. A talent missing from the tables gives nothing.
const OrderedMap<int, std::string>& BattleRunData::GetAllTalentAffix() {
  if (allTalentAffix) return *allTalentAffix;
  allTalentAffix.emplace();
  if (IsActivity()) return *allTalentAffix;
  for (int id : Talents().boughtTalentList) {
    const Config::TalentBaseInfo* talent = Tables::TbTalentBaseInfo.GetOrDefault(id);
    if (talent && talent->TalentType == TalentType::Attribute)
      (*allTalentAffix)[id] = talent->AffixResName.value_or("");
  }
  return *allTalentAffix;
}

// ---- Defeated enemies and their drops

void BattleRunData::InitStageDropRate() {
  if (!WaveDetailData) return;
  DropPlan::Enemies enemies;
  for (const Config::WaveDetail& wave : WaveDetailData->Wave) enemies.Add(wave);
  TotalEnemies = enemies.count;
  drops.CalculateDrop(enemies);
}

void BattleRunData::InitWaveDropRate() {
  const Config::WaveDetail* wave = GetWaveData(CurrentWave);
  if (!wave) return;
  DropPlan::Enemies enemies;
  enemies.Add(*wave);
  drops.CalculateDrop(enemies);
}

void BattleRunData::InitEnemiesDropRate(const std::vector<Config::EnemySpawnerBean>& group) {
  DropPlan::Enemies enemies;
  enemies.Add(group);
  TotalEnemies = enemies.count;
  drops.CalculateDrop(enemies);
}

float BattleRunData::WaveDropTimes() const {
  const Config::WaveBean* wave = GetWaveInfo(CurrentWave);
  return wave ? wave->WaveDropNumberTimes : 0;
}

void BattleRunData::UpdateProgress() {
  totalProgress = ShareOf(enemiesTotalKilled, TotalEnemies);
  WaveKillProgress = ShareOf(WaveEnemiesKilled, TotalWaveEnemies);
}

DropPlan::Drops BattleRunData::CountNormalEnemy(const std::string& enemyName) {
  enemiesTotalKilled++;
  WaveEnemiesKilled++;
  UpdateProgress();
  return drops.CountNormalEnemy(enemyName, WaveDropTimes());
}
DropPlan::Drops BattleRunData::CountBoss(const std::string& enemyName) {
  enemiesTotalKilled++;
  WaveEnemiesKilled++;
  return drops.CountBoss(enemyName, WaveDropTimes());
}

static void Leave(const DropPlan::Drops& drops, Vec3 position) {
  for (const int itemId : drops.equipment) CreateLootEquip(itemId, position);
  for (const auto& [type, amount] : drops.resources) CreateLootRes(type, amount, position);
}
void BattleRunData::HandleNormalEnemyDeath(const std::string& enemyName, Vec3 position) {
  Leave(CountNormalEnemy(enemyName), position);
}
void BattleRunData::HandleBossDeath(const std::string& enemyName, Vec3 position) {
  Leave(CountBoss(enemyName), position);
}

void BattleRunData::ResetDropStats() {
  drops = {};  // an earlier sweep may have had a boosted pool, which the next stage lacks
  HeroDeadCount = enemiesTotalKilled = TotalWaveEnemies = WaveEnemiesKilled = 0;
  totalProgress = WaveKillProgress = 0;
}

// ---- Loot

void BattleRunData::AddLootItemId(int itemId) {
  LootItemIdList.push_back(itemId);
  LootEquipItemEvent.Send();
}

void BattleRunData::AddLootResId(int itemId, int amount) {
  AddLootRes(itemId, amount);
  LootResItemEvent.Send();
}

void BattleRunData::TestSave() {
  AddGold(100);
  AddHeroExp(1000);
  AffixEffectData["testAffix"] = 100;
  AffixEffectData["testAffix2"] = 10;
}
