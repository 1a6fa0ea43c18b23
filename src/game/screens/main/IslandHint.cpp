#include "game/screens/main/IslandHint.h"

#include <ranges>

#include "base/Format.h"
#include "framework/Localization.h"
#include "game/common/StageInfo.h"
#include "game/config/Stage.h"
#include "game/player/GameUnlockData.h"
#include "game/player/StageData.h"

namespace {
template <class... A>
std::string Say(const char* key, const A&... values) {
  return FormatText(Localization::GetString(std::string("UIMainBase:") + key), values...);
}

// Stages and gates are named by their number, since their glow may be out of sight.

// The last won stage with a full chest, which is the nearest to the player, or empty.
std::string WaitingPresents(StageType chosen) {
  for (const Config::StageData& row : std::views::reverse(Tables::TbStageData.DataList())) {
    if (row.StageType != chosen) continue;
    const StageStatus* status = Stages().GetStageStatus({row.Chapter, row.Id, chosen});
    if (status && status->HasChest()) return Say("Presents", row.Chapter, row.Id);
  }
  return "";
}

// The gate that the stars suffice for, or empty.
std::string ReadyGate() {
  const StageInfo last = Stages().LastFinishNormalStageInfo;
  if (!Stages().CheckIsReadyToUnlockNextChapter(last.ChapterNo)) return "";
  return Say("Gate", last.ChapterNo, last.StageNo);
}

// The first stage of Medium, then of Hard, that is still to win. Once all are won, the first one that lacks a star:
// those of Hard are worth most.
std::string AfterTheLastStage() {
  const auto find = [](const char* key, StageType type, const auto& isDone) -> std::string {
    for (const Config::StageData& row : Tables::TbStageData.DataList())
      if (row.StageType == type && !isDone(StageInfo{row.Chapter, row.Id, type}))
        return Say(key, Localization::GetString(FormatText("StageType:{0}", type)), row.Chapter, row.Id);
    return "";
  };
  const auto isWon = [](const StageInfo& stage) { return Stages().IsWon(stage); };
  const auto hasAllStars = [](const StageInfo& stage) {
    const StageStatus* status = Stages().GetStageStatus(stage);
    return !status || std::ranges::all_of(status->StageTask, &GameTaskStatus::isFinished);
  };
  for (const StageType type : {StageType::Middle, StageType::Hard})
    if (std::string text = find("AllWon", type, isWon); !text.empty()) return text;
  for (const StageType type : {StageType::Hard, StageType::Middle, StageType::Normal})
    if (std::string text = find("StarsLeft", type, hasAllStars); !text.empty()) return text;
  return "";
}

// No stage glows while the next gate is shut, or when all are won: then the next difficulty waits.
std::string NextNormalStep() {
  const StageInfo next = StageData::GetNextNormalStageInfo(Stages().LastFinishNormalStageInfo);
  if (next.ChapterNo == 0) return AfterTheLastStage();
  if (next.ChapterNo == 1) return Say("Start");
  if (Stages().GetChapterStatus(next.ChapterNo - 1) == ChapterStatus::Unlocked)
    return Say("NextStage", next.ChapterNo, next.StageNo);
  const auto [have, need] = Unlocks().GetStarForUnlock(FormatText("chapter_{0}", next.ChapterNo));
  return have < need ? Say("GateStars", have, need) : ReadyGate();
}

// Medium and Hard begin at the first stage again, wherever the hero stands, and open a stage once it was won in the
// difficulty before.
std::string NextHarderStep(StageType chosen) {
  if (const std::string gate = ReadyGate(); !gate.empty()) return gate;  // stars are collected for it
  bool hasLocked = false;
  for (const Config::StageData& row : Tables::TbStageData.DataList()) {
    if (row.StageType != chosen) continue;
    const StageState state = Stages().GetStageState(row.Chapter, row.Id, chosen);
    if (state == StageState::Unlocked) return Say("NextStage", row.Chapter, row.Id);
    hasLocked |= state < StageState::Unlocked;
  }
  if (!hasLocked) return AfterTheLastStage();
  const auto before = static_cast<StageType>(static_cast<int>(chosen) - 1);
  return Say("WinBefore", Localization::GetString(FormatText("StageType:{0}", before)));
}
}  // namespace

std::string IslandHint() {
  const StageType chosen = Stages().CurStageType;
  const std::string presents = WaitingPresents(chosen);
  if (!presents.empty()) return presents;
  return chosen == StageType::Normal ? NextNormalStep() : NextHarderStep(chosen);
}
