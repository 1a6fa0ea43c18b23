#pragma once
// Gives something for a short video. A window binds the button to a key of TbRewardVideoInfo and hands out its own
// reward in OnSuccess. How the player earns it, how often he may, and the count of it are this component's business: a
// video, an ad ticket in its place, or nothing at all for who has bought that. The layout part is RewardVideoButton.
#include "base/DateTime.h"
#include "game/config/Enums.h"
#include "ui/Button.h"
#include "ui/Label.h"

class RewardVideoBtn : public Component {
 public:
  enum RewardVideoType { Video, AdTicket, AdRemove };

  // One of them is shown: what a tap costs, or that the player must wait.
  Ref<Node> rewardVideoGo, adTicketGo, adRemoveGo, coolDownGo;
  Ref<Label> coolDownText;
  RECORD(RewardVideoBtn, rewardVideoGo, adTicketGo, adRemoveGo, coolDownGo, coolDownText)

  void InitByRewardKey(const std::string& rewardKey);  // counts once
  bool IsCoolDown() const { return isCoolDown; }
  void OnRewardClick();  // also for windows whose reward has a control of its own

  // Once for each reward. Who closes the window during the video has earned it all the same: a reward that he keeps
  // gets a data object as its owner, and copies of what it needs.
  //
  //   video->OnSuccess.Add(&Bag(), [poolId] { DrawByVideo(poolId); });
  const std::shared_ptr<CallbackList<>> rewards = std::make_shared<CallbackList<>>("OnSuccess");
  CallbackList<>& OnSuccess = *rewards;

  // All must hold for a tap to go on. The one that does not tells the player why.
  struct Condition {
    Ref<Referable> owner;
    std::function<bool()> holds;
  };
  std::vector<Condition> BeforeClick;
  CallbackList<> OnFail{"OnFail"};  // the ticket or the entitlement was gone when it was needed

  void Created() override;
  void Enabled() override { RefreshStatus(); }
  void Update() override { RefreshCoolDownTime(); }

 private:
  std::function<void()> Reward();
  bool CheckBeforeClick() const;
  void OnResChange(const ResType& resType);
  void RefreshStatus();
  void RefreshCoolDownTime();

  std::string _rewardVideoKey = "Default";
  Ref<Button> rewardBtn;
  DateTime nextRewardVideoTime;
  RewardVideoType rewardVideoType = Video;
  bool isCoolDown = false, isInit = false;
  float tempTime = 1;  // seconds of real time since the countdown was written
};
