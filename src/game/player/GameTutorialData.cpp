#include "game/player/GameTutorialData.h"

#include "framework/Localization.h"
#include "game/common/GameEvents.h"
#include "game/common/ShowGuide.h"
#include "game/config/GlobalConfig.h"
#include "game/online/AnalyticsManager.h"
#include "game/player/GameData.h"
#include "game/player/GameSaveStore.h"
#include "game/player/IsKnown.h"
#include "ui/RectTransform.h"

namespace {
// A player who has salvaged what a step works with, or cannot pay for it, could never finish the step, and nothing of
// his would be saved any more. It waits until he can. The bag points to the same pieces.
bool CanBeDone(const std::string& bigStep) {
  struct Need {
    std::string_view bigStep;
    EquipType type;
    int refItemId;
    bool isRerolled;
  };
  constexpr Need Needs[] = {{"equipNecklace", EquipType::Necklace, 22100110, false},
                            {"equipRing", EquipType::Ring, 23100110, true}};
  const Need* need = std::ranges::find(Needs, bigStep, &Need::bigStep);
  if (need == std::end(Needs)) return true;
  return std::ranges::any_of(Bag().GetAllEquipList(need->type, SortType::Rank), [&](const EquipData* item) {
    if (item->refItemId != need->refItemId) return false;
    bool canReroll =
        !item->randomAffixes.empty() && Resources().GetRes(ResType::Screw) >= item->GetEquipBaseInfo().ReformPrice;
    return canReroll || !need->isRerolled;
  });
}

bool IsDue(const Config::GameTutorial& step) {
  if (step.SmallStep.empty()) return false;  // it could never be finished, and would hold back every save
  bool isDue = step.StartStageCondition.empty();
  if (!isDue) Guarded(step.BigStep, [&] { isDue = Stages().IsWon(ReadStage(step.StartStageCondition)); });
  return isDue && CanBeDone(step.BigStep);
}
}  // namespace

// ---- Main steps

void GameTutorialData::StartTutorialCheck() {
  if (isInTutorial) return;
  if (!std::exchange(isInit, true))
    for (const auto* list : {&finishTutorialList, &finishedConditionGuides})
      for (const std::string& step : *list) IsKnown(Tables::TbGameTutorial, step);
  bool hasMain = false, isAllFinished = true;
  for (const auto& step : Tables::TbGameTutorial.DataList()) {
    if (step.GuideType != GuideType::Main) continue;
    hasMain = true;
    if (std::ranges::count(finishTutorialList, step.BigStep)) continue;
    if (IsDue(step)) return Start(step);
    isAllFinished = false;
  }
  isFinishAll = hasMain && isAllFinished;
  currentBigStep.clear();
}

void GameTutorialData::Start(const Config::GameTutorial& step) {
  currentBigStep = step.BigStep;
  currentAllSmallStep = step.SmallStep;
  isInTutorial = true;
  isFinishAll = false;
  HoldSave();
}

void GameTutorialData::HoldSave() { GameSaveStore::IsAllowSave = !isInTutorial || isWritingStep; }

bool GameTutorialData::IsMainTutorialRunning(std::string_view bigStep) const {
  return !isFinishAll && bigStep == currentBigStep && !currentAllSmallStep.empty();
}
bool GameTutorialData::IsRunningTutorial(std::string_view bigStep, std::string_view smallStep) const {
  return IsMainTutorialRunning(bigStep) && smallStep == currentAllSmallStep.front();
}

bool GameTutorialData::FinishSmallStep(const std::string& bigStep, const std::string& smallStep) {
  if (!IsRunningTutorial(bigStep, smallStep)) return false;
  currentAllSmallStep.erase(currentAllSmallStep.begin());
  if (currentAllSmallStep.empty()) FinishBigStep();
  OnTutorialStateChange.Send();
  return true;
}

// The next step may begin before this one is in the file: until then it holds nothing back.
Task<> GameTutorialData::FinishBigStep() {
  finishTutorialList.push_back(currentBigStep);
  isInTutorial = false;
  isWritingStep = true;
  AnalyticsManager::Instance().LogEvent("Tutorial", {{"step", currentBigStep}});
  SaveData();
  co_await NextFrame();
  HoldSave();
  co_await NextFrame();
  Task<> write = GameSaveStore::SaveDataOnDemand();
  co_await NextFrame();
  StartTutorialCheck();
  co_await write;
  isWritingStep = false;
  HoldSave();
}

std::pair<std::string, Vec2> GameTutorialData::GetTutorialTipText(const std::string& bigStep,
                                                                  const std::string& smallStep) {
  const auto* step = Tables::TbGameTutorial.GetOrDefault(bigStep);
  if (!step) return {};
  size_t i = std::ranges::find(step->SmallStep, smallStep) - step->SmallStep.begin();
  if (i >= step->SmallStep.size() || i >= step->HintText.size() || step->HintText[i] == "#") return {};
  return {Localization::GetString(step->HintText[i]), i < step->HintPos.size() ? step->HintPos[i] : Vec2()};
}

void GameTutorialData::TestFinishAll() {
  for (const auto& step : Tables::TbGameTutorial.DataList())
    if (!std::ranges::count(finishTutorialList, step.BigStep)) finishTutorialList.push_back(step.BigStep);
  SaveData();
}

// ---- Hints that are shown once

const Config::GameTutorial* GameTutorialData::NextGuide(std::string_view trigger) const {
  for (const auto& guide : Tables::TbGameTutorial.DataList())
    if (guide.GuideType == GuideType::Condition && guide.TriggerParams == trigger && !guide.SmallStep.empty() &&
        !std::ranges::count(finishedConditionGuides, guide.BigStep))
      return &guide;
  return nullptr;
}

bool GameTutorialData::TryShow(std::string_view trigger, Node& button, std::function<void()> onClick) {
  const auto* guide = NextGuide(trigger);
  if (!guide) return false;
  auto [text, position] = GetTutorialTipText(guide->BigStep, guide->SmallStep.front());
  ShowGuide(button.Get<RectTransform>(), position, std::move(onClick), 0, text);
  finishedConditionGuides.push_back(guide->BigStep);
  SaveData();
  return true;
}

bool GameTutorialData::CanShowChestGuide() const { return NextGuide("HasChestToClaim"); }
bool GameTutorialData::TryShowChestGuide(Node& chestBtn, std::function<void()> onClick) {
  return TryShow("HasChestToClaim", chestBtn, std::move(onClick));
}
bool GameTutorialData::TryShowStageTypeChangeGuide(Node& middleTypeBtn, std::function<void()> onClick) {
  GameData& player = GameData::Instance();
  return player.stageData.CurStageType == StageType::Normal && player.unlockData.IsUseUnlock("stageMiddle") &&
         TryShow("NoEnoughStarToNextChapter", middleTypeBtn, std::move(onClick));
}
