#include "game/player/GameTutorialData.h"

#include <algorithm>

#include "base/Contains.h"
#include "base/Time.h"
#include "framework/Localization.h"
#include "game/common/CloudBackend.h"
#include "game/common/GameEvents.h"
#include "game/common/ShowGuide.h"
#include "game/config/GlobalConfig.h"
#include "game/config/Growth.h"
#include "game/config/ResType.h"
#include "game/config/TaskConditionType.h"
#include "game/player/BagData.h"
#include "game/player/GachaSystemData.h"
#include "game/player/GameProgressData.h"
#include "game/player/GameUnlockData.h"
#include "game/player/IsKnown.h"
#include "game/player/ResData.h"
#include "game/player/StageData.h"
#include "game/player/TalentData.h"
#include "game/save/GameSaveStore.h"
#include "ui/Button.h"
#include "ui/RectTransform.h"

namespace {
// Whether a lesson has something to teach, and the player has everything it needs. It never leads them into a window
// where they can do nothing, or away from something better; it waits, and does not block saving meanwhile.
struct Lesson {
  std::string_view bigStep;
  bool (*isUseful)();
};

const ItemData* Worn(EquipType type) { return Bag().GetCurrentEquipData(type); }

bool CanReroll(const EquipData& item) {
  return !item.randomAffixes.empty() && Resources().GetRes(ResType::Screw) >= item.GetEquipBaseInfo().ReformPrice;
}

const Lesson Lessons[] = {
    {"enterGame", [] { return !Stages().IsFinishGuideStage(); }},
    {"equipNecklace",
     [] {
       const auto necklaces = Bag().GetAllEquipList(EquipType::Necklace, SortType::Rank);
       return !Worn(EquipType::Necklace) && Contains(necklaces, BagData::FirstNecklace, &EquipData::refItemId);
     }},
    {"equipRing",
     [] {
       const auto rings = Bag().GetAllEquipList(EquipType::Ring, SortType::Rank);
       const auto* worn = dynamic_cast<const EquipData*>(Worn(EquipType::Ring));
       return !Progress().GetData(TaskConditionType::ReformEquip) && !rings.empty() &&
              CanReroll(worn ? *worn : *rings.front());
     }},
    {"gacha", [] { return Gacha().TotalDrawCount == 0 && Gacha().GetGachaPoolTypeData("start").CanFreeDraw(); }},
    {"talent",
     [] {
       return Talents().boughtTalentList.empty() &&
              std::ranges::any_of(Tables::TbTalentBaseInfo.DataList(), [](const Config::TalentBaseInfo& talent) {
                return talent.IsStart && talent.Id / 100 == 1 && Resources().GetRes(ResType::Gene) >= talent.Price;
              });
     }},
    {"pet", [] {
       std::vector<PetData*> eggs = Bag().GetAllEggList(SortType::Rank);
       return Bag().GetAllPetList(SortType::Rank).empty() && Bag().GetOneEmptyNestNo() == 1 &&
              Resources().GetRes(ResType::Hourglass) > 0 && Contains(eggs, BagData::FirstEgg, &PetData::refItemId);
     }}};

bool IsDue(const Config::GameTutorial& step) {
  if (step.SmallStep.empty()) return false;  // it could never be finished
  bool isDue = step.StartStageCondition.empty();
  if (!isDue) Guarded(step.BigStep, [&] { isDue = Stages().IsWon(ReadStage(step.StartStageCondition)); });
  const Lesson* lesson = std::ranges::find(Lessons, step.BigStep, &Lesson::bigStep);
  return isDue && (lesson == std::end(Lessons) || lesson->isUseful());
}
}  // namespace

// ---- Main steps

void GameTutorialData::StartTutorialCheck() {
  if (!std::exchange(isInit, true))
    for (const auto* list : {&finishTutorialList, &finishedConditionGuides})
      for (const std::string& step : *list) IsKnown(Tables::TbGameTutorial, step);
  isInTutorial = false;
  HoldSave();
  currentBigStep.clear();
  bool hasMain = false, isAllFinished = true;
  for (const auto& step : Tables::TbGameTutorial.DataList()) {
    if (step.GuideType != GuideType::Main) continue;
    hasMain = true;
    if (Contains(finishTutorialList, step.BigStep)) continue;
    if (IsDue(step)) return Start(step);
    isAllFinished = false;
  }
  isFinishAll = hasMain && isAllFinished;
}

void GameTutorialData::Start(const Config::GameTutorial& step) {
  currentBigStep = step.BigStep;
  currentAllSmallStep = step.SmallStep;
  isFinishAll = false;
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
  if (!isInTutorial) StartTutorialCheck();  // what the step works with may have gone while it waited
  if (!IsRunningTutorial(bigStep, smallStep)) return false;
  currentAllSmallStep.erase(currentAllSmallStep.begin());
  const bool hasBegun = std::exchange(isInTutorial, !currentAllSmallStep.empty());
  if (!isInTutorial)
    FinishBigStep();
  else if (!hasBegun)
    HoldSaveWhileGuided();
  OnTutorialStateChange.Send();
  return true;
}

// The highlight lets the player touch nothing else. Without one for that long they have left the step: it ends.
Task<> GameTutorialData::HoldSaveWhileGuided() {
  constexpr float Patience = 5;  // seconds of real time, longer than a pet takes to hatch
  HoldSave();
  for (float left = Patience; isInTutorial; co_await NextFrame()) {
    // The first frame after a phone call is as long as the call.
    left = IsGuideShown() ? Patience : left - std::min(Time.realDelta, Time.LongestDelta);
    if (left < 0) co_return StartTutorialCheck();
  }
}

// The next step may begin before this one is in the file: it must not block saving until then.
Task<> GameTutorialData::FinishBigStep() {
  finishTutorialList.push_back(currentBigStep);
  isWritingStep = true;
  LogEvent("Tutorial", {{"step", currentBigStep}});
  SaveData();
  co_await NextFrame();
  HoldSave();
  co_await NextFrame();
  Task<> write = GameSaveStore::SaveDataOnDemand();
  co_await NextFrame();
  if (!isInTutorial) StartTutorialCheck();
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
    if (!Contains(finishTutorialList, step.BigStep)) finishTutorialList.push_back(step.BigStep);
  SaveData();
}

void GameTutorialData::CheckShow(const std::string& bigStep, const std::string& smallStep, Node* control,
                                 float delayShow) const {
  if (!control || !IsRunningTutorial(bigStep, smallStep)) return;
  const auto* button = control->GetInChildren<Button>(false);  // of a cell
  DirectShow(bigStep, smallStep, button ? button->GetNode() : *control, {}, delayShow);
}
void GameTutorialData::DirectShow(const std::string& bigStep, const std::string& smallStep, Node& control,
                                  std::function<void()> onTargetClicked, float delayShow) {
  auto [text, position] = GetTutorialTipText(bigStep, smallStep);
  ShowGuide(&RectTransform::Of(control), position, std::move(onTargetClicked), delayShow, text);
}

// ---- Hints that are shown once

const Config::GameTutorial* GameTutorialData::NextGuide(std::string_view trigger) const {
  for (const auto& guide : Tables::TbGameTutorial.DataList())
    if (guide.GuideType == GuideType::Condition && guide.TriggerParams == trigger && !guide.SmallStep.empty() &&
        !Contains(finishedConditionGuides, guide.BigStep))
      return &guide;
  return nullptr;
}

bool GameTutorialData::TryShow(std::string_view trigger, Node& button, std::function<void()> onClick) {
  const auto* guide = NextGuide(trigger);
  if (!guide) return false;
  DirectShow(guide->BigStep, guide->SmallStep.front(), button, std::move(onClick));
  finishedConditionGuides.push_back(guide->BigStep);
  SaveData();
  return true;
}

bool GameTutorialData::CanShowChestGuide() const { return NextGuide("HasChestToClaim"); }
bool GameTutorialData::TryShowChestGuide(Node& chestBtn, std::function<void()> onClick) {
  return TryShow("HasChestToClaim", chestBtn, std::move(onClick));
}
bool GameTutorialData::TryShowStageTypeChangeGuide(Node& middleTypeBtn, std::function<void()> onClick) {
  return Stages().CurStageType == StageType::Normal && Unlocks().IsUseUnlock("stageMiddle") &&
         TryShow("NoEnoughStarToNextChapter", middleTypeBtn, std::move(onClick));
}
