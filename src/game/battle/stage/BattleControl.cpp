#include "game/battle/stage/BattleControl.h"

#include <algorithm>

#include "base/Format.h"
#include "engine/World.h"
#include "engine/audio/Audio.h"
#include "framework/Windows.h"
#include "game/battle/stage/BattleEntityPlaceHolder.h"
#include "game/battle/stage/GuideHelper.h"
#include "game/battle/stage/LevelDesign.h"
#include "game/battle/stage/Minimap.h"
#include "game/common/CloudBackend.h"
#include "game/common/GameConstant.h"
#include "game/common/GameEvents.h"
#include "game/common/ShowTips.h"
#include "game/common/ShowWaveTips.h"
#include "game/player/BagData.h"
#include "game/player/StageData.h"

namespace {
// For the minimap: the animation of a wave may change the ground.
const Config::WaveBean* WaveOfBattle() {
  return BattleControl::Instance && !Run().IsBattleFinish ? Run().GetWaveInfo(Run().CurrentWave) : nullptr;
}
[[maybe_unused]] const bool tellsWave = RunningWave.Set(WaveOfBattle);
}  // namespace

// ---- Entering and leaving

Pooled<BattleControl> BattleControl::Create() {
  auto battle = RecyclePool::Take<BattleControl>();
  IBattleControl::Current = battle.get();
  Instance = battle.get();
  return battle;
}

void BattleControl::OnEnterSecret(const StageInfo& stage, int difficulty, int star) {
  _difficulty = difficulty;
  _star = star;
  OnEnter(stage);
}

void BattleControl::OnEnter(const StageInfo& stage) {
  Guarded(stage.ToString(), [&] {
    Enter(stage);
    isEntered = true;
  });
}

void BattleControl::Enter(const StageInfo& stage) {
  _stageInfo = stage;
  CurStageType = stage.StageType;
  IsStageGuide = !Stages().IsFinishGuideStage();
  ContractController = CreateContractController();
  LootController = CreateLootController();

  BattleModeLogic = BattleModeLogicBase::CreateBattleModeLogic(CurStageType);
  BattleModeLogic->Initialize(this, stage, _difficulty, _star);
  BattleModeLogic->InitializeRunData();
  if (Run().WaveInfo) StagePreGeneration = Tables::TbStagePreGeneration.GetOrDefault(Run().WaveInfo->Id);
  BattleStatusType = ::BattleStatusType::Prepare;
  PrepareWave();

  const Node* design = World::Find("LevelDesign");
  levelDesign = design ? design->Get<LevelDesign>() : nullptr;
  if (!levelDesign) throw std::runtime_error("获取LevelDesign失败");
  ShowField();
  ::BattleWaveStart.Add<&BattleControl::StartWave>(this);
  LogStart();
  GuideHelper::Initialize();
}

void BattleControl::ShowField() {
  auto show = [](const char* name, EntityLoader::Shown onShown) {
    GameEntities().ShowEntity<EntityLogic>(name, GameConstant::EntityGroup::Default, std::move(onShown));
  };
  show("BattleEntityRoot", [this](EntityLogic& root) {
    EntityRoot = &root;
    levelDesign->CreatePlaceHolder();
  });
  for (const char* window : {"UIExperienceBar", "UIBattleResPanel", "UIMinimap"}) Windows::Show(window);
  ShowTipPanelRoot();
  show("ImpulseSource", nullptr);
  show("TextFloatingCanvas", [this](EntityLogic& canvas) { floatingTextControl = &canvas; });
  show("IndicatorCanvas", [this](EntityLogic& canvas) {
    indicatorControl = &canvas;
    CalculateWaveInfo();
  });
}

void BattleControl::LogStart() const {
  if (Run().IsActivity())
    LogEvent("ActivityStart", {{"activityType", EnumName(CurStageType)}});
  else if (CurStageType == StageType::Bonus)
    LogEvent("SecretStart", {{"stage", FormatText("{0}_{1}", _stageInfo.ChapterNo, _difficulty)}});
  else
    LogEvent("BattleStart", {{"stage", _stageInfo.ToString()}});
}

// Hiding entities runs code that still uses the battle and its run data: both go last.
void BattleControl::OnLeave(bool isShutdown) {
  if (isShutdown) return;
  HideTipPanelRoot();
  if (BattleModeLogic) BattleModeLogic->Cleanup();
  if (GameEntityLoader::IsValid()) GameEntityLoader::Instance().Release();
  ContractController = nullptr;
  LootController = nullptr;
  BattleRunData::ClearData();
}

void BattleControl::Clear() {
  BattleModeLogic = nullptr;
  ContractController = nullptr;
  LootController = nullptr;
  BattleStatusType = ::BattleStatusType::None;
  CurStageType = StageType::None;
  StagePreGeneration = nullptr;
  CampBasePos = {};
  IsTutorial = IsStageGuide = isEntered = false;
  totalTime = currentWaveTime = 0;
  _difficulty = _star = 0;
  enemyDicts.clear();
  towerDicts.clear();
  placeHolderDict.clear();
  enemyExpDic.clear();
  spawner = {};
  loot = {};
}

// ---- Every frame

void BattleControl::OnUpdate(float elapsed) {
  if (!isEntered) return IBattleLogicEvent::BackToMainMap.Send();
  if (BattleStatusType == ::BattleStatusType::InBattle) {
    currentWaveTime += elapsed;
    totalTime += elapsed;
    if (levelDesign) spawner.CheckSpawn(currentWaveTime, *levelDesign);
    if (!Run().IsBattleFinish) BattleModeLogic->CheckWaveEnd();  // towers fight on after a loss
  } else if (LootController) {
    LootController->OnUpdate(elapsed);
  }
  BattleModeLogic->Tick(elapsed);
  if (!Run().IsBattleFinish && BattleModeLogic->IsFailed()) BattleLose();
}

// ---- Waves

void BattleControl::PrepareWave() { spawner.Prepare(Run().GetWaveData(Run().CurrentWave)); }

int BattleControl::EnemyCount() const { return static_cast<int>(enemyDicts.size()) + SpawningEnemyCount(); }

bool BattleControl::HasEnemies() const {
  return spawner.HasGroups() || SpawningEnemyCount() > 0 ||
         std::ranges::any_of(enemyDicts, [](const auto& enemy) { return static_cast<bool>(enemy.second); });
}

void BattleControl::StartWave() {
  if (BattleStatusType == ::BattleStatusType::InBattle || Run().IsBattleFinish) return;
  currentWaveTime = 0;
  BattleStatusType = ::BattleStatusType::InBattle;
  Windows::Close("UIBattleLevelStart");
  BattleModeLogic->OnWaveStart();
  Audio::PlayInterface("sfx_ui_start");
  ShowWaveStartTip(Run().CurrentWave);
  HideIndicator();
  if (IsStageGuide && Run().CurrentWave == Run().TotalWave && !GuideHelper::HasTriggered) TriggerGuideChooseLater();
}

Task<> BattleControl::TriggerGuideChooseLater() {
  GuideHelper::HasTriggered = true;
  co_await Delay(10);
  if (Run().IsBattleFinish) co_return;
  Windows::Show("UIStageGuideChoosePanel");
}

void BattleControl::EndWave() {
  const int wave = Run().CurrentWave++;
  BattleStatusType = ::BattleStatusType::Prepare;
  Windows::Close("UITrapStart");    // the offer of a build slot or the countdown to the loot takes its place
  Windows::Close("UIBaseWarning");  // the camp is safe, and the end of the wave is announced below it
  PrepareWave();
  if (spawner.HasGroups()) {
    Audio::PlayInterface("sfx_ui_end");
    ShowWaveEndTip(wave);
    CalculateWaveInfo();
    ::BattleWaveEnd.Send();
    DelayShowLevelStart();
  } else if (GuideHelper::IsActive) {
    RecordWin();
    Windows::Show("UIStageGuideFinishPanel");
  } else {
    BattleWin();
  }
}

Task<> BattleControl::DelayShowLevelStart() {
  co_await Delay(3);
  const bool isWaiting = BattleStatusType == ::BattleStatusType::Prepare;  // the wave may have begun already
  if (isWaiting && !Run().IsBattleFinish) Windows::Show("UIBattleLevelStart");
}

void BattleControl::CalculateWaveInfo() {
  BattleRunData& run = Run();
  const Config::WaveBean* wave = run.GetWaveInfo(run.CurrentWave);
  if (!wave) return;
  const OrderedMap<std::string, int> enemies = ComingEnemies();
  enemyExpDic = ShareExperience(wave->WaveExp, enemies);
  run.TotalWaveEnemies = run.WaveEnemiesKilled = 0;
  run.WaveKillProgress = 0;
  for (const auto& [enemy, count] : enemies) run.TotalWaveEnemies += count;
  ShowIndicator();
}

OrderedMap<std::string, int> BattleControl::ComingEnemies() const {
  OrderedMap<std::string, int> enemies;
  for (const auto& [place, kinds] : NextWaveEnemyInfo())
    for (const auto& [enemy, count] : kinds) enemies[enemy] += count;
  return enemies;
}

float BattleControl::GetExpByEnemyId(const std::string& enemyId) const {
  const float ofMode = BattleModeLogic->GetExpByEnemyId(enemyId);
  return ofMode > 0 ? ofMode : enemyExpDic.Get(enemyId);
}

// ---- Actors on the field

void BattleControl::AddBuildingToDict(int entityId, EntityTargetable& building) {
  towerDicts[entityId] = &building;
  const BattleEntityPlaceHolder* slot = building.entityPlaceHolder.Get();
  if (slot && slot->placeHolderType == PlaceHolderType::BaseCamp) baseCamp = &building;
}

EntityTargetable* BattleControl::GetClosetEnemy(Vec3 position, float radius) const {
  EntityTargetable* nearest = nullptr;
  float least = std::numeric_limits<float>::max();
  for (const auto& [id, enemy] : enemyDicts) {
    if (!enemy) continue;
    const float distance = (enemy->TargetPos() - position).SquaredLength();
    if (distance > radius * radius || distance >= least) continue;
    least = distance;
    nearest = enemy.Get();
  }
  return nearest;
}

// Also for a collider that was just disabled.
bool BattleControl::IsHero(const Collider& body) {
  const auto* actor = body.GetNode().GetInParents<EntityTargetable>();
  return actor && Instance && Instance->playerHero == actor;
}

const Config::WeaponBaseInfo* BattleControl::GetHeroWeapon() const {
  std::string name = BattleModeLogic->GetDefaultHeroWeapon();
  const EquipData* worn = name.empty() ? Bag().GetCurrentWeaponData() : nullptr;
  if (worn) name = worn->GetEquipBaseInfo().EquipName;
  return Tables::TbWeaponBaseInfo.GetOrDefault(name);
}

void BattleControl::ChangeCanBuildStatus(BattleEntityPlaceHolder& slot, bool canBuild) {
  placeHolderDict[slot.Id()] = canBuild;
  OnPlaceHolderCanBuildChange.Send(IsAnyCanBuild());
}

bool BattleControl::IsAnyCanBuild() const {
  return std::ranges::any_of(placeHolderDict, [](const auto& slot) { return slot.second; });
}

bool BattleControl::IsBattleFinish() { return Run().IsBattleFinish; }
void BattleControl::GiveGlobalAffixes(GameLogicEntity& entity) { Run().GiveGlobalAffixes(entity); }

// ---- What floats over the field

void BattleControl::ShowDamageFloating(Vec3 position, DamageInfo& hit) {
  if (auto* canvas = dynamic_cast<IFloatingCanvas*>(floatingTextControl.Get())) canvas->ShowFloatingTmp(position, hit);
}
void BattleControl::ShowOtherFloating(Vec3 position, DamageInfo& hit) {
  if (auto* canvas = dynamic_cast<IFloatingCanvas*>(floatingTextControl.Get()))
    canvas->ShowOtherFloatingTmp(position, hit);
}

// Shows which enemies come from where in the next wave.
Task<> BattleControl::ShowIndicator() {
  co_await Delay(0.2);
  const bool isWaiting = !Run().IsBattleFinish && BattleStatusType == ::BattleStatusType::Prepare;
  if (!isWaiting || !levelDesign) co_return;
  for (const auto& [place, kinds] : NextWaveEnemyInfo()) {
    const BuildHolder* holder = levelDesign->GetHolder(place);
    for (const auto& [enemy, count] : kinds)
      if (holder) ShowIndicator(holder->GetNode(), enemy, count);
  }
}

void BattleControl::ShowIndicator(Node& place, const std::string& actorName, int count) {
  if (auto* canvas = dynamic_cast<IIndicatorCanvas*>(indicatorControl.Get()))
    canvas->ShowIndicator(place, actorName, count);
}

void BattleControl::HideIndicator() {
  if (auto* canvas = dynamic_cast<IIndicatorCanvas*>(indicatorControl.Get())) canvas->HideIndicator();
}

// ---- For developers

void BattleControl::TestSpawnAllEnemyAndKill() {
  spawner.HurryUp();
  TestKillAllEnemy();
}

void BattleControl::TestKillAllEnemy() {
  const auto enemies = enemyDicts;
  for (const auto& [id, enemy] : enemies)
    if (enemy) enemy->DirectDead();
}
