#include "game/hub/MainMapGate.h"

#include <fmt/format.h>

#include "base/Time.h"
#include "engine/animation/Animator.h"
#include "framework/Windows.h"
#include "game/common/GameEvents.h"
#include "game/hub/ConnectionCamera.h"
#include "game/hub/MainMapControl.h"
#include "game/player/GameUnlockData.h"
#include "game/player/StageData.h"
#include "ui/WorldText.h"

REGISTER(Component, MainMapGate);
REGISTER(Component, MainMapConnection);

void MainMapGate::Created() {
  if (!trigger) return Log::Error("The gate of chapter {} has no trigger", chapter);
  trigger->OnEnter.Add<&MainMapGate::OnEnter>(this);
  trigger->OnExit.Add<&MainMapGate::OnExit>(this);
}

void MainMapGate::Started() {
  InitBubble();
  CheckChapterStatus();
}

void MainMapGate::InitBubble() {
  if (chapter >= StageData::maxChapterNo) return gateBubbleGo->SetActive(false);
  auto [have, need] = Unlocks().GetStarForUnlock(fmt::format("chapter_{}", chapter + 1));
  bool isEnough = have >= need;
  unlockTipTmp->SetActive(isEnough);
  starNumberTmp->Get<WorldText>()->text =
      fmt::format("<sprite name=\"star\"/>{}/{}",
                  isEnough ? std::to_string(have) : fmt::format("<color=red>{}</color>", have), need);
}

void MainMapGate::CheckChapterStatus() {
  _chapterStatus = Stages().GetChapterStatus(chapter);
  switch (_chapterStatus) {
    case ChapterStatus::Default:
      if (Stages().CheckIsReadyToShowDoor(chapter)) ChangeStatus(ChapterStatus::ReadyToShow);
      return Play("Hide");
    case ChapterStatus::ReadyToShow:
      return Play("Hide");
    case ChapterStatus::ShowEnd:
    case ChapterStatus::ReadyToUnlock:
      return Play("ShowIdle");
    case ChapterStatus::ReadyUnlockIdle:
      Play("Ready");
      return Animator::PlayOn(gateBubbleGo.Get(), "Show");
    case ChapterStatus::Unlocked:
      Play("UnlockIdle");
      return gateBubbleGo->SetActive(false);
  }
  throw std::out_of_range("ChapterStatus");
}

void MainMapGate::ChangeStatus(ChapterStatus status) {
  _chapterStatus = status;
  Stages().ChangeChapterStatus(chapter, status);
}

void MainMapGate::Play(std::string_view state) {
  if (auto* animator = GetNode().Get<Animator>()) animator->EnsurePlaying(state);
}

// ---- What the player has just reached

Task<> MainMapGate::PlayShowAni() {
  co_await Delay(0.01);
  {
    ConnectionCamera camera(GetNode());
    co_await Delay(0.1);
    Play("Show");
    ChangeStatus(ChapterStatus::ShowEnd);
    co_await Delay(0.5);
  }
  if (!Stages().CheckIsReadyToUnlockNextChapter(chapter)) co_return;
  ChangeStatus(ChapterStatus::ReadyUnlockIdle);
  CheckChapterStatus();
}

Task<> MainMapGate::PlayReadyToUnlock() {
  Windows::Close("UIMainBase");
  Windows::Close("UILevelChoose");
  Animator::PlayOn(gateBubbleGo.Get(), "Show");
  {
    ConnectionCamera camera(GetNode());
    co_await Delay(0.1);
    ChangeStatus(ChapterStatus::ReadyUnlockIdle);
    co_await Delay(2);
  }
  co_await Windows::ShowAndWait("UIMainBase");
}

// ---- The hero

void MainMapGate::OnEnter() {
  if (!MainMapControl::Instance || MainMapControl::Instance->IsPlayAni) return;
  if (_chapterStatus == ChapterStatus::ReadyUnlockIdle) PlayUnlockAni();
  if (_chapterStatus != ChapterStatus::ShowEnd) return;
  Play("Locktouch");
  if (chapter >= StageData::maxChapterNo) return;  // no stars open the last one
  Animator::PlayOn(gateBubbleGo.Get(), "Show");    // how many stars are still missing
  OnChapterLockByStar.Send();
}

void MainMapGate::OnExit() {
  if (_chapterStatus == ChapterStatus::ShowEnd) Animator::PlayOn(gateBubbleGo.Get(), "Hide");
}

Task<> MainMapGate::PlayUnlockAni() {
  co_await CancelWith(MainMapControl::Instance.Get());
  HubAnimation playing;
  Windows::Close("UIMainBase");
  Windows::Close("UILevelChoose");
  Stages().ChangeStageType(StageType::Normal);
  co_await HubAnimation::Finish(OpenNextChapter());
  co_await Windows::ShowAndWait("UIMainBase");
  Stages().SaveData();
}

// Its first stage opens with it.
Task<> MainMapGate::OpenNextChapter() {
  Ref<MainMapControl> hub = MainMapControl::Instance;
  co_await CancelWith(hub.Get());
  Animator::PlayOn(gateBubbleGo.Get(), "Hide");
  {
    ConnectionCamera camera(GetNode());
    co_await Delay(0.2);
    ChangeStatus(ChapterStatus::Unlocked);
    Play("Unlock");
    co_await Delay(0.3);
  }
  if (MainMapConnection* road = hub->GetConnection(chapter)) co_await road->PlayRoadOpenAni();
  co_await hub->CheckNextStageUnlockAni();
}

// ---- The road

void MainMapConnection::RefreshState() {
  if (Stages().GetChapterStatus(chapter) == ChapterStatus::Unlocked) Animator::PlayOn(&GetNode(), "Over");
}

Task<> MainMapConnection::PlayRoadOpenAni() {
  constexpr double Longest = 5;  // seconds: a motion that never ends must not hold the player
  ConnectionCamera camera(GetNode());
  co_await Delay(0.5);
  Ref<Animator> animator = GetNode().Get<Animator>();
  if (!animator) co_return;
  animator->Play("Show");
  co_await Delay(0.1);
  co_await Until(
      [animator, end = Time.game + Longest] { return !animator || animator->State() != "Show" || Time.game >= end; });
}
