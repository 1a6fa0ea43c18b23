#include "game/hub/MainMapControl.h"

#include <algorithm>
#include <ranges>

#include "base/Time.h"
#include "engine/World.h"
#include "engine/visual/VirtualCamera.h"
#include "framework/Windows.h"
#include "game/battle/entity/BattleEntityBuildingInfo.h"
#include "game/battle/stage/BattleRunData.h"
#include "game/common/GameConstant.h"
#include "game/common/HubHero.h"
#include "game/common/JoystickControl.h"
#include "game/common/ShowGuide.h"
#include "game/common/ShowTips.h"
#include "game/hub/InMainMapPlayer.h"
#include "game/hub/MainMapBattlePoint.h"
#include "game/hub/MainMapBuildingTrigger.h"
#include "game/hub/MainMapEndlessPoint.h"
#include "game/hub/MainMapGate.h"
#include "game/player/GameTutorialData.h"
#include "game/player/GameUnlockData.h"
#include "game/player/StageData.h"

[[maybe_unused]] static const bool isJoined =
    CreateMainMapControl.Set([]() -> Pooled<IMainMapControl> { return MainMapControl::Create(); });

namespace {
template <class T>
void Gather(std::vector<Ref<T>>& list) {
  list.clear();
  for (T* found : World::FindAll<T>()) list.push_back(found);
}

// In the order of the scene; null when there is none.
template <class T, class F>
T* First(const std::vector<Ref<T>>& list, F&& fits) {
  for (const Ref<T>& entry : list)
    if (entry && fits(*entry)) return entry.Get();
  return nullptr;
}

VirtualCamera* CameraOf(const char* name) {
  const Node* node = World::Find(name);
  return node ? node->Get<VirtualCamera>() : nullptr;
}
}  // namespace

Pooled<MainMapControl> MainMapControl::Create() {
  auto control = RecyclePool::Take<MainMapControl>();
  Instance = control.get();
  return control;
}

void MainMapControl::OnEnter(ProcedureMachine&) {
  entityLoader = EntityLoader::Create();
  Gather(battlePointList);
  Gather(endlessPointList);
  Gather(connectionList);
  Gather(gateList);
  GameEntityLoader::Instance().Active();
  ContractController = CreateContractController();
  CreateMainMapPlayer(BornPosition());
  PlayStageFinishAni();
}

void MainMapControl::OnLeave(bool) {
  if (GameEntityLoader::IsValid()) GameEntityLoader::Instance().Release();
  BattleRunData::ClearData();  // the next battle begins with nothing of the island
  ContractController = nullptr;
  for (const char* window : {"UIMainBase", "UILevelChoose"}) Windows::Close(window);
  HideTipPanelRoot();
  Instance = nullptr;
}

void MainMapControl::Clear() {
  entityLoader = nullptr;
  mainMapPlayer = nullptr;
  IsPlayAni = IsChooseLevelShow = false;
  battlePointList.clear();
  endlessPointList.clear();
  connectionList.clear();
  gateList.clear();
}

// ---- Places

MainMapBattlePoint* MainMapControl::PointOf(const StageInfo& stage) const {
  return First(battlePointList,
               [&](auto& point) { return point.chapter == stage.ChapterNo && point.level == stage.StageNo; });
}
MainMapEndlessPoint* MainMapControl::PointOf(StageType mode) const {
  return First(endlessPointList, [&](auto& point) { return point.stageType == mode; });
}
MainMapConnection* MainMapControl::GetConnection(int chapter) const {
  return First(connectionList, [&](auto& road) { return road.chapter == chapter; });
}

// Where the last battle was entered; the guide stage stands for the first one.
Vec3 MainMapControl::BornPosition() const {
  StageInfo stage = Stages().CurrentStageInfo;
  const Node* born = nullptr;
  if (stage.StageType == StageType::Tower || stage.StageType == StageType::Endless) {
    if (const auto* point = PointOf(stage.StageType)) born = point->GetBornPoint();
  } else {
    stage.StageNo = std::max(stage.StageNo, 1);
    if (const auto* point = PointOf(stage)) born = point->GetBornPoint();
  }
  if (!born && !battlePointList.empty()) born = battlePointList.front()->GetBornPoint();
  return born ? born->WorldPosition() : Vec3{};
}

// ---- The hero

void MainMapControl::CreateMainMapPlayer(Vec3 position) {
  entityLoader->ShowEntity<InMainMapPlayer>(
      "InMainMapPlayer", GameConstant::EntityGroup::Default,
      [this, position](EntityLogic& hero) { ShowWithCamera(hero, position); },
      BattleEntityBuildingInfo::Create(nullptr, "TestPlayer"));
}

void MainMapControl::ShowWithCamera(EntityLogic& hero, Vec3 position) {
  mainMapPlayer = static_cast<InMainMapPlayer*>(&hero);
  HubHero = mainMapPlayer;
  mainMapPlayer->SetPosition(position);
  if (VirtualCamera* camera = CameraOf("PlayerCamera")) {
    camera->follow = &hero.GetNode();
    camera->Cut();
  }
  if (VirtualCamera* camera = CameraOf("MapCamera")) camera->priority = -1;
  ShowTipPanelRoot();
}

// ---- What the last battle has changed

HubAnimation::~HubAnimation() {
  if (!hub) return;
  hub->IsPlayAni = false;
  hub->AnswerHero();
}

// A hero who came to a place during the animation was ignored there, and would wait in vain. A stage and the gate
// beside it may overlap, so these can be two places: the gate, which follows in the scene, answers first. Each place
// waits for lessons: a stage's card replaces the buttons that they need, and may bring a lesson itself.
Task<> MainMapControl::AnswerHero() {
  constexpr float UntilGuided = 0.3f;  // seconds of real time; a lesson that is due shows itself sooner
  std::vector<Ref<MainMapBuildingTrigger>> places;
  for (MainMapBuildingTrigger* place : World::FindAll<MainMapBuildingTrigger>())
    if (place->isHeroHere) places.push_back(place);
  for (const Ref<MainMapBuildingTrigger>& place : places | std::views::reverse) {
    for (float quiet = 0; quiet < UntilGuided;) {
      co_await NextFrame();
      if (IsPlayAni) co_return;  // the end of that animation answers
      const JoystickControl* joystick = JoystickControl::Instance();
      const bool isBusy = IsGuideShown() || (joystick && joystick->IsCovered());
      // The frame after the game was minimised lasts as long as that did, and must not end the wait.
      quiet = isBusy ? 0 : quiet + std::min(Time.realDelta, Time.LongestDelta);
    }
    if (place && place->isHeroHere) place->OnEnter.Call();
  }
}

Task<> HubAnimation::Finish(Task<> scene) {
  try {
    co_await scene;
  } catch (const std::exception& e) {
    Log::Error("An animation of the island failed: {}", e.what());
  }
}

Task<> MainMapControl::PlayStageFinishAni() {
  HubAnimation playing;
  co_await HubAnimation::Finish(ShowWhatHasChanged());
  Tutorial().StartTutorialCheck();
  co_await Windows::ShowAndWait("UIMainBase");
  co_await CheckAndShowNewFeatureUnlockPopup();
}

Task<> MainMapControl::ShowWhatHasChanged() {
  Stages().CheckIsReadyToUnlockNextChapter();
  co_await Delay(0.5);  // in the first frame, hidden gates of won chapters become ReadyToShow
  co_await CheckStageFinishAni();
  if (!co_await CheckChapterShowAni()) co_return;
  co_await CheckNextStageUnlockAni();
  co_await CheckNewStageTypeUnlockAni();
}

// A scene without the point still notes that the player has been here: else the stage would never count as finished.
Task<> MainMapControl::CheckStageFinishAni() {
  StageInfo stage = Stages().CurrentStageInfo;
  const StageStatus* status = Stages().GetStageStatus(stage);
  if (stage.StageType != StageType::Normal || !status || status->State != StageState::Finishing) co_return;
  Windows::Close("UILevelChoose");
  Windows::Close("UIMainBase");
  if (MainMapBattlePoint* point = PointOf(stage))
    co_await point->PlayStageFinishAni();
  else
    Stages().SetStageState(stage.ChapterNo, stage.StageNo, stage.StageType, StageState::Finished, true);
}

// False while the gate of the last finished chapter waits for something: the way ends there.
Task<bool> MainMapControl::CheckChapterShowAni() {
  int chapter = Stages().LastFinishNormalStageInfo.ChapterNo;
  ChapterStatus status = Stages().GetChapterStatus(chapter);
  if (status == ChapterStatus::Default || status == ChapterStatus::Unlocked) co_return true;
  if (status == ChapterStatus::ShowEnd || status == ChapterStatus::ReadyUnlockIdle) co_return false;
  MainMapGate* gate = First(gateList, [&](auto& g) { return g.chapter == chapter; });
  if (!gate) co_return true;
  if (status == ChapterStatus::ReadyToShow)
    co_await gate->PlayShowAni();
  else
    co_await gate->PlayReadyToUnlock();
  co_return false;
}

// The stage after the last one won, and the one behind the open gate: an update may have added stages in front of it.
Task<> MainMapControl::CheckNextStageUnlockAni() {
  const StageInfo last = Stages().LastFinishNormalStageInfo;
  for (const StageInfo next :
       {StageData::GetNextNormalStageInfo(last), StageInfo{last.ChapterNo + 1, 1, StageType::Normal}}) {
    const StageStatus* status = Stages().GetStageStatus(next);
    if (!status || status->State != StageState::Unlocking) continue;
    if (MainMapBattlePoint* point = PointOf(next))
      co_await point->PlayStageUnlockAni();
    else
      Stages().SetStageState(next.ChapterNo, next.StageNo, next.StageType, StageState::Unlocked, false);
  }
}

// One on each arrival.
Task<> MainMapControl::CheckNewStageTypeUnlockAni() {
  for (auto [feature, mode] : {std::pair{"endlessSystem", StageType::Endless}, {"towerSystem", StageType::Tower}}) {
    if (!Unlocks().IsUseUnlock(feature) || !Unlocks().IsNewFeature(feature)) continue;
    if (MainMapEndlessPoint* point = PointOf(mode)) co_await point->PlayStageUnlockAni();
    co_return;
  }
}

// One after the other, each when the player has closed the one before. Until then it stays listed: closing another one
// saves the list, and the game may end before the player has read the rest.
Task<> MainMapControl::CheckAndShowNewFeatureUnlockPopup() {
  while (auto features = Unlocks().GetAndClearFeaturesForPopup()) {
    const std::string feature = features->front();
    Unlocks()._featuresToShowUnlockPopup = std::move(*features);
    Ref<Window> popup = co_await Windows::ShowAndWait("UIFunctionInfo", feature);
    co_await Until([popup] { return !popup || popup->IsHidden(); });
    std::erase(Unlocks()._featuresToShowUnlockPopup, feature);
    Unlocks().SaveData();
  }
}
