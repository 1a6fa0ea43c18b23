// The season's rewards for each place in the ranking of a mode.
#include "base/Format.h"
#include "framework/Localization.h"
#include "framework/WidgetList.h"
#include "framework/Windows.h"
#include "game/common/DateUtils.h"
#include "game/common/Text.h"
#include "game/config/Season.h"
#include "game/player/LeaderboardData.h"
#include "game/screens/common/ItemCells.h"

namespace {
std::string FormatRemainTime(int64_t seconds) {
  const TimeSpan left = TimeSpan::FromSeconds(static_cast<double>(seconds));
  if (left.Days() == 0) return FormatText("{0:D2}:{1:D2}:{2:D2}", left.Hours(), left.Minutes(), left.Seconds());
  return FormatText(Localization::GetString("{0}天 {1:D2}:{2:D2}:{3:D2}"), left.Days(), left.Hours(), left.Minutes(),
                    left.Seconds());
}

// A range of places; an end of 0 leaves it open.
std::string RankText(const Config::LeaderboardRewardTires& band) {
  if (band.StartRank == band.EndRank) return std::to_string(band.StartRank);
  if (band.EndRank <= 0) return FormatText(Localization::GetString("{0}~"), band.StartRank);
  return Util::Text::FormatRange(std::to_string(band.StartRank), std::to_string(band.EndRank));
}

class UIWidgetRankingRewardItem : public Widget {
 public:
  void LoadByReward(const Config::LeaderboardRewardTires& band) {
    m_tmpRank->SetText(RankText(band));
    if (auto color = ParseColor(band.BgColor)) m_imgBg->SetColor(*color);
    const std::vector<Config::RewardBean>& rewards = band.FeatureRewards;
    size_t n = 0;
    for (Node* cell : {&*m_itemRes1, &*m_itemRes2, &*m_itemRes3, &*m_itemRes4}) {
      const bool isUsed = n < rewards.size();
      cell->SetActive(isUsed);
      if (isUsed) CreateWidget<UIWidgetResItemTip>(cell)->LoadResItem(rewards[n].ItemId, rewards[n].Count);
      n++;
    }
  }

 private:
  Bound<Image> m_imgBg{this, "m_imgBg"};
  Bound<Label> m_tmpRank{this, "m_tmpRank"};
  Bound<Node> m_itemRes1{this, "m_goItem/m_itemRes1"};
  Bound<Node> m_itemRes2{this, "m_goItem/m_itemRes2"};
  Bound<Node> m_itemRes3{this, "m_goItem/m_itemRes3"};
  Bound<Node> m_itemRes4{this, "m_goItem/m_itemRes4"};
};
REGISTER(Widget, UIWidgetRankingRewardItem);

// Opened with a mode.
class UIRankingReward : public Window {
 public:
  void OnCreate() override {
    m_mode = Argument<std::string>(0, GameMode::ENDLESS);
    UpdateLeftTimeLoopAsync();
    std::vector<const Config::LeaderboardRewardTires*> bands;
    for (const Config::LeaderboardRewardTires& band : Tables::TbLeaderboardRewardTires.DataList())
      if (band.Mode == m_mode) bands.push_back(&band);
    const size_t count = bands.size();
    m_rewardItems.Adjust(
        m_itemRank, count, count,
        [bands = std::move(bands)](UIWidgetRankingRewardItem& row, size_t i) { row.LoadByReward(*bands[i]); });
  }

 private:
  Task<> UpdateLeftTimeLoopAsync() {
    while (true) {
      m_tmpLeftTime->SetText(LeftTime());
      co_await Delay(1);
    }
  }
  std::string LeftTime() const {
    const LeaderboardRuntimeInfo* season = Leaderboards().CurrentLeaderboards.Find(m_mode);
    if (!season) return "--";
    switch (Leaderboards().GetLeaderboardState(m_mode)) {
      case LeaderboardSeasonState::Active:
        return FormatRemainTime(std::max<int64_t>(0, season->seasonEndUtc - Util::DateUtils::GetUTCTimeSeconds()));
      case LeaderboardSeasonState::Settling:
        return Localization::GetString("结算中");
      default:
        return Localization::GetString("已结束");
    }
  }
  void OnClickCloseBtn() { Close(); }

  std::string m_mode;
  WidgetList<UIWidgetRankingRewardItem> m_rewardItems{this};
  Bound<Node> m_itemRank{this, "Scroll View/Viewport/m_itemRank"};
  Bound<Label> m_tmpLeftTime{this, "m_tmpLeftTime"};
  Bound<Button> m_btnClose{this, "btnGoBattleGrp/m_btnClose", &UIRankingReward::OnClickCloseBtn};
};
REGISTER(Window, UIRankingReward);
}  // namespace
