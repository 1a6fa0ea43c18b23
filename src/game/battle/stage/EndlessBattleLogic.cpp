#include "game/battle/stage/EndlessBattleLogic.h"

#include "base/Format.h"
#include "base/Random.h"
#include "engine/navigation/Walkers.h"
#include "framework/Localization.h"
#include "framework/Windows.h"
#include "game/battle/stage/BattleControl.h"
#include "game/common/GameConstant.h"
#include "game/common/GameEvents.h"
#include "game/config/StageType.h"
#include "game/config/TaskConditionType.h"
#include "game/player/ActivityData.h"
#include "game/player/GameProgressData.h"
#include "game/player/LeaderboardData.h"
#include "game/player/StageData.h"

[[maybe_unused]] static const bool isRegistered =
    BattleModeLogicBase::Register<EndlessBattleLogic>({StageType::Endless});

void EndlessBattleLogic::InitializeRunData() {
  floor =
      Tables::TbEndlessStageInfo.Get(LeaderboardData::GetStageConfigSeasonId(GameMode::ENDLESS), _stageInfo.ChapterNo);
  if (!floor) throw KeyNotFound(fmt::format("floor {} has no row in TbEndlessStageInfo", _stageInfo.ChapterNo));
  OrderedMap<std::string, int> enemies;
  for (const auto& [name, count, row] : floor->Enemys) {
    pendingEnemyIds.insert(pendingEnemyIds.end(), count, name);
    enemies[name] += count;
  }
  enemyExpDic = ShareExperience(floor->TotalExp, enemies);
  SetRunData();
  if (!_battleControl) return;
  for (const std::string& name : {floor->EnvironmentPrefabName, std::string("DeadRing")})
    GameEntities().ShowEntity<EntityLogic>(name, GameConstant::EntityGroup::Default, nullptr);
  OnContractChooseEvent.Add<&EndlessBattleLogic::ContractChosen>(this);
  OfferContract(1);
}

void EndlessBattleLogic::SetRunData() {
  BattleRunData& run = Run();
  DropPlan& drops = run.drops;
  drops.hasAllTires = true;
  drops.ItemDropRankList = floor->ItemDropRankList;
  drops.DropNumberTimes = floor->DropNumberTimes;
  drops.targetDrops = RandomNumber(floor->EquipDropTimes);
  drops.expResDropCount = RandomNumber(floor->ResDropTimes);
  drops.bossDropCount = floor->BossDropCount;
  drops.bossDropRule = floor->BossDropRule;
  drops.bossDropResCount = floor->BossResDropCount;
  drops.normalDropPool = floor->ItemDropPool;
  run.InitEnemiesDropRate(floor->Enemys);
  run.Gold = floor->DefaultGold;
  for (const std::string& affix : floor->StageAffixs)
    if (!affix.empty()) run.stageAffixes.push_back(affix);
}

const std::vector<Config::PreBuildingBean>* EndlessBattleLogic::PreBuilding() const {
  return floor->PreGenBuilding_Ref ? &floor->PreGenBuilding_Ref->PreData : nullptr;
}

// ---- Two contracts, then it begins

Task<> EndlessBattleLogic::OfferContract(float delay) {
  co_await Delay(delay);
  // The banner of a contract in force would lie below the next cards.
  co_await Until([] {
    const WindowClass* banner = WindowClass::Find("UIContractActive");
    return !banner || !Windows::IsOpen(*banner);
  });
  if (!Run().IsBattleFinish) Windows::Show("UIContractCardChoose");
}

void EndlessBattleLogic::ContractChosen() {
  if (Run().IsBattleFinish) return;
  if (++contractChooseCount == 1)
    OfferContract(0.5f);
  else
    BattleWaveStart.Send();
}

// ---- Every frame

void EndlessBattleLogic::Tick(float elapsed) {
  if (_battleControl->BattleStatusType != BattleStatusType::InBattle || IsFailed()) return;
  if (_battleControl->totalTime >= GetMaxStageTime()) {
    failReason = EndlessFailReason::TimeLimit;
    return;
  }
  UpdateEnemySpawn(elapsed);
  UpdateEnemyTeleport(elapsed);
}

void EndlessBattleLogic::CheckWaveEnd() {
  if (pendingEnemyIds.empty()) BattleModeLogicBase::CheckWaveEnd();
}

void EndlessBattleLogic::AdjustSpawnInterval(int alive) {
  const float share = static_cast<float>(alive) / static_cast<float>(floor->MaxEnemyCount);
  enemySpawnInterval = share >= 0.8f ? 0.1f : share >= 0.5f ? 0.05f : 0.025f;
}

void EndlessBattleLogic::UpdateEnemySpawn(float elapsed) {
  enemySpawnTimer -= elapsed;
  const int alive = _battleControl->EnemyCount();
  if (alive >= floor->MaxEnemyCount || pendingEnemyIds.empty() || enemySpawnTimer > 0) return;
  const std::optional<Vec3> place = GetDynamicSpawnPosition();
  if (!place) return;
  SpawnEnemyAtSingle(pendingEnemyIds.front(), *place);
  pendingEnemyIds.pop_front();
  AdjustSpawnInterval(alive);
  enemySpawnTimer = enemySpawnInterval;
}

void EndlessBattleLogic::UpdateEnemyTeleport(float elapsed) {
  constexpr float TeleportCheckInterval = 2;  // seconds
  teleportCheckTimer -= elapsed;
  const EntityTargetable* hero = _battleControl->Hero();
  if (teleportCheckTimer > 0 || !hero) return;
  teleportCheckTimer = TeleportCheckInterval;
  for (const auto& [id, enemy] : _battleControl->EnemyDicts()) {
    if (!enemy || Distance(enemy->FootPos(), hero->FootPos()) <= floor->RecycleRadius) continue;
    if (const std::optional<Vec3> place = GetRandomSpawnPosition()) enemy->Teleport(*place);
  }
}

// ---- Places around the hero

std::optional<Vec3> EndlessBattleLogic::BetweenRadii(Vec3 hero, float reach) const {
  const Vec2 direction = Util::EngineRandom.OnCircle();
  const float distance = Util::EngineRandom.Range(floor->BornRadiusInner, floor->BornRadiusOuter);
  return SceneNavigation::Ground().Nearest(hero + ToVector3(direction * distance), reach);
}

std::optional<Vec3> EndlessBattleLogic::GetDynamicSpawnPosition() const {
  const EntityTargetable* hero = _battleControl->Hero();
  if (!hero) return std::nullopt;
  for (int attempt = 0; attempt < 10; attempt++)
    if (auto ground = BetweenRadii(hero->FootPos(), 5)) return ground;
  return hero->FootPos();
}

std::optional<Vec3> EndlessBattleLogic::GetRandomSpawnPosition() const {
  const EntityTargetable* hero = _battleControl->Hero();
  if (!hero) return std::nullopt;
  for (int attempt = 0; attempt < 20; attempt++)
    if (auto ground = BetweenRadii(hero->FootPos(), 2)) return ground;
  for (int attempt = 0; attempt < 10; attempt++)
    if (auto ground = SceneNavigation::Ground().Nearest(
            hero->FootPos() + Util::EngineRandom.InsideUnitCircle(floor->BornRadiusInner), 5))
      return ground;
  return std::nullopt;
}

void EndlessBattleLogic::SpawnEnemyAtSingle(const std::string& name, Vec3 position) {
  if (const auto ground = SceneNavigation::Ground().Nearest(position, 2))
    return _battleControl->SpawnEnemy(name, *ground);
  Log::Error("生成位置 ({}, {}, {}) 不在 NavMesh 上，无法生成敌人 {}", position.x, position.y, position.z, name);
}

void EndlessBattleLogic::SpawnEnemy(const Config::EnemySpawnerBean& entry) {
  const std::optional<Vec3> middle = GetRandomSpawnPosition();
  if (!middle) return;
  for (int i = 0; i < entry.Num; i++) {
    const float angle = 360.f / static_cast<float>(entry.Num) * static_cast<float>(i);
    const Vec3 beside = *middle + Quat::FromEuler({0, angle, 0}).Forward() * Util::EngineRandom.Range(0.5f, 1.5f);
    SpawnEnemyAtSingle(entry.Id,
                       entry.Num == 1 ? *middle : SceneNavigation::Ground().Nearest(beside, 1).value_or(beside));
  }
}

// ---- The end

std::string EndlessBattleLogic::GetFailReason() const {
  switch (failReason) {
    case EndlessFailReason::None:
      return "";
    case EndlessFailReason::PlayerDeath:
      return Localization::GetString("主角死亡");
    case EndlessFailReason::TimeLimit:
      return FormatText(Localization::GetString("时间限制（{0}秒）"), floor->TotalTime);
  }
  return Localization::GetString("未知原因");
}

Task<> EndlessBattleLogic::OnBattleWin() {
  const int number = _stageInfo.ChapterNo;
  Finish(true, _battleControl->totalTime, 1);
  Progress().SetMaxData(TaskConditionType::EndlessStageClear, number);
  Activities().UpdateMaxStageNo(GameMode::ENDLESS, number);
  co_return;
}

Task<> EndlessBattleLogic::OnBattleLose() {
  Finish(false, 0, ShareOf(Run().enemiesTotalKilled, Run().TotalEnemies));
  co_return;
}

void EndlessBattleLogic::Finish(bool isFinish, float time, float progress) {
  Run().stageAffixes.clear();
  Stages().FinishEndlessStage(_stageInfo.ChapterNo, isFinish, time, progress, Run().HeroDeadCount, true);
}
