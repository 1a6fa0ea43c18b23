// Sleepwalk: no waves and no building. A set number of enemies spawns around the hero, up to a limit at once, and all
// must be defeated before the time is up. Two contracts are chosen first.
#include <deque>

#include "base/Format.h"
#include "base/Random.h"
#include "engine/navigation/Walkers.h"
#include "framework/Localization.h"
#include "framework/Windows.h"
#include "game/battle/stage/BattleControl.h"
#include "game/common/GameConstant.h"
#include "game/common/GameEvents.h"
#include "game/config/Endless.h"
#include "game/config/TaskConditionType.h"
#include "game/player/ActivityData.h"
#include "game/player/GameProgressData.h"
#include "game/player/LeaderboardData.h"
#include "game/player/StageData.h"

ENUM(EndlessFailReason, None, PlayerDeath, TimeLimit)

namespace {
class EndlessBattleLogic : public BattleModeLogicBase {
 public:
  void InitializeRunData() override {
    floor = Tables::TbEndlessStageInfo.Get(LeaderboardData::GetStageConfigSeasonId(GameMode::ENDLESS),
                                           _stageInfo.ChapterNo);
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
  void InitializeStageDropRate() override {}

  void CheckWaveEnd() override {
    if (pendingEnemyIds.empty()) BattleModeLogicBase::CheckWaveEnd();
  }
  void Tick(float elapsed) override {
    if (_battleControl->BattleStatusType != BattleStatusType::InBattle || IsFailed()) return;
    if (_battleControl->totalTime >= static_cast<float>(floor->TotalTime)) {
      failReason = EndlessFailReason::TimeLimit;
      return;
    }
    UpdateEnemySpawn(elapsed);
    UpdateEnemyTeleport(elapsed);
  }
  bool IsFailed() const override { return failReason != EndlessFailReason::None; }
  std::string GetFailReason() const override {
    return IsFailed() ? FormatText(Localization::GetString("时间限制（{0}秒）"), floor->TotalTime) : "";
  }

  float CalcHpRatio() const override { return floor->HpTimes; }
  float CalcDmgRatio() const override { return floor->DmgRatioTimes; }
  float GetWaveExp() const override { return static_cast<float>(floor->TotalExp); }
  float GetExpByEnemyId(const std::string& enemyId) const override { return enemyExpDic.Get(enemyId); }
  const std::vector<Config::PreBuildingBean>* PreBuilding() const override {
    return floor->PreGenBuilding_Ref ? &floor->PreGenBuilding_Ref->PreData : nullptr;
  }

  Task<> OnBattleWin() override {
    const int number = _stageInfo.ChapterNo;
    Finish(true, _battleControl->totalTime, 1);
    Progress().SetMaxData(TaskConditionType::EndlessStageClear, number);
    Activities().UpdateMaxStageNo(GameMode::ENDLESS, number);
    co_return;
  }
  Task<> OnBattleLose() override {
    Finish(false, 0,
           static_cast<float>(Run().enemiesTotalKilled) / static_cast<float>(std::max(Run().TotalEnemies, 1)));
    co_return;
  }

 private:
  static constexpr float TeleportCheckInterval = 2;  // seconds

  void SetRunData() {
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

  // ---- Two contracts, then it begins
  Task<> OfferContract(float delay) {
    co_await Delay(delay);
    // The banner of a contract in force would lie below the next cards.
    co_await Until([] {
      const WindowClass* banner = WindowClass::Find("UIContractActive");
      return !banner || !Windows::IsOpen(*banner);
    });
    if (!Run().IsBattleFinish) Windows::Show("UIContractCardChoose");
  }
  void ContractChosen() {
    if (Run().IsBattleFinish) return;
    if (++contractChooseCount == 1)
      OfferContract(0.5f);
    else
      BattleWaveStart.Send();
  }

  // ---- Around the hero
  // Seconds between two spawns: more when the field is fuller.
  float SpawnInterval(int alive) const {
    const float share = static_cast<float>(alive) / static_cast<float>(floor->MaxEnemyCount);
    return share >= 0.8f ? 0.1f : share >= 0.5f ? 0.05f : 0.025f;
  }
  void UpdateEnemySpawn(float elapsed) {
    enemySpawnTimer -= elapsed;
    const int alive = _battleControl->EnemyCount();
    if (alive >= floor->MaxEnemyCount || pendingEnemyIds.empty() || enemySpawnTimer > 0) return;
    const std::optional<Vec3> place = PlaceNearHero();
    if (!place) return;
    _battleControl->SpawnEnemy(pendingEnemyIds.front(), *place);
    pendingEnemyIds.pop_front();
    enemySpawnTimer = SpawnInterval(alive);
  }
  void UpdateEnemyTeleport(float elapsed) {
    teleportCheckTimer -= elapsed;
    const EntityTargetable* hero = _battleControl->Hero();
    if (teleportCheckTimer > 0 || !hero) return;
    teleportCheckTimer = TeleportCheckInterval;
    for (const auto& [id, enemy] : _battleControl->EnemyDicts()) {
      if (!enemy || Distance(enemy->FootPos(), hero->FootPos()) <= floor->RecycleRadius) continue;
      if (const std::optional<Vec3> place = PlaceNearHero()) enemy->Teleport(*place);
    }
  }
  // On the ground between both radii, else at the hero. None without a hero.
  std::optional<Vec3> PlaceNearHero() const {
    const EntityTargetable* hero = _battleControl->Hero();
    if (!hero) return std::nullopt;
    for (int attempt = 0; attempt < 10; attempt++) {
      const Vec2 way = Scatter.OnCircle() * Scatter.Float(floor->BornRadiusInner, floor->BornRadiusOuter);
      if (auto ground = SceneNavigation::Ground().Nearest(hero->FootPos() + Vec3{way.x, 0, way.y}, 5)) return ground;
    }
    return hero->FootPos();
  }

  void Finish(bool isFinish, float time, float progress) {
    Run().stageAffixes.clear();
    Stages().FinishEndlessStage(_stageInfo.ChapterNo, isFinish, time, progress, Run().HeroDeadCount, true);
  }

  const Config::EndlessStageInfo* floor = nullptr;
  std::deque<std::string> pendingEnemyIds;  // still to spawn, in order
  OrderedMap<std::string, float> enemyExpDic;
  float enemySpawnTimer = 0, teleportCheckTimer = 0;
  int contractChooseCount = 0;
  EndlessFailReason failReason = EndlessFailReason::None;
};

const bool isRegistered = BattleModeLogicBase::Register<EndlessBattleLogic>({StageType::Endless});
}  // namespace
