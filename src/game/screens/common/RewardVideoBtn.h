#pragma once
// A button that rewards watching a short video. A window binds it to a key of TbRewardVideoInfo and gives out its own
// reward in OnSuccess. This component handles the price (a video, an ad ticket instead, or nothing for players who
// removed ads), the cool-down and the count. The layout part is RewardVideoButton.
#include "base/DateTime.h"
#include "ui/Button.h"
#include "ui/Label.h"

enum class ResType;

class RewardVideoBtn : public Component {
 public:
  enum RewardVideoType { Video, AdTicket, AdRemove };

  // One of them is shown: what a tap costs, or that the player must wait.
  Ref<Node> rewardVideoGo, adTicketGo, adRemoveGo, coolDownGo;
  Ref<Label> coolDownText;
  RECORD(RewardVideoBtn, rewardVideoGo, adTicketGo, adRemoveGo, coolDownGo, coolDownText)

  void InitByRewardKey(const std::string& rewardKey);  // works once
  bool IsCoolDown() const { return isCoolDown; }
  void OnRewardClick();  // also for windows whose reward has a control of its own

  // Called once for each reward. For a reward that must be given even if the window closes during the video, subscribe
  // with a data object as the owner, and with copies of the needed values.
  //
  //   video->OnSuccess.Add(&Bag(), [poolId] { DrawByVideo(poolId); });
  const std::shared_ptr<CallbackList<>> rewards = std::make_shared<CallbackList<>>("OnSuccess");
  CallbackList<>& OnSuccess = *rewards;

  // All must hold, or the tap is ignored. A condition may tell the player why.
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
