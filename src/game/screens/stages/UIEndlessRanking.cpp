// The ranking of a mode: the results of this season or the one before, and the player's own place below them.
#include "base/Format.h"
#include "framework/Localization.h"
#include "framework/Windows.h"
#include "game/common/DateUtils.h"
#include "game/common/Res.h"
#include "game/common/ShowWaiting.h"
#include "game/online/LeaderboardManager.h"
#include "game/player/LeaderboardData.h"
#include "game/player/SkinData.h"
#include "game/screens/common/UIWidgetSkinShowItem.h"
#include "game/screens/stages/RankedWindow.h"
#include "game/screens/stages/UIRankingEquipmentDetail.h"
#include "ui/VirtualList.h"

namespace {
// Colour of the plate below the rank, and the medal that lies on it.
struct Place {
  uint32_t color;
  const char* medal;
};
constexpr Place Places[] = {
    {0xB1D9BC, ""}, {0x9A2A47, "gold-medal"}, {0xCDA232, "silver-medal"}, {0xDD62D5, "bronze-medal"}};

class UIWidgetRankingItem : public Widget {
 public:
  bool IsMyRankItem = false;  // it keeps the colour of the layout
  void OnCreate() override { skinShowItem = CreateWidget<UIWidgetSkinShowItem>(m_itemSkinItem); }

  void LoadRankData(const LeaderboardEntry& entry, const std::string& mode) {
    recordId = entry.id;
    isEndless = mode == GameMode::ENDLESS;
    const Place& place = Places[entry.rank >= 1 && entry.rank <= 3 ? entry.rank : 0];
    if (!IsMyRankItem) m_btnBg->GetNode().Get<Image>()->SetColor(Color::FromRgb(place.color));
    medal->GetNode().SetActive(*place.medal);
    Util::Res::LoadSprite(*medal, place.medal);
    m_tmpRank->SetText(entry.rank > 0 ? std::to_string(entry.rank) : "-");
    m_tmpRank->GetNode().SetActive(!*place.medal);
    m_textNickName->SetText(entry.nickname.empty() ? Localization::GetString("匿名") : entry.nickname);
    m_tmpLevel->SetText(FormatText(Localization::GetString(isEndless ? "{0}层" : "{0}波"),
                                   isEndless ? entry.maxLevel : entry.finishWave));
    m_tmpScore->SetText(std::to_string(entry.bestScore));
    const int title = entry.skinData.Get(ItemType::Title);
    m_imgTitleShow->GetNode().SetActive(title);
    if (title) Util::Res::LoadSprite(*m_imgTitleShow, SkinData::GetSkinShowPic(title));
    skinShowItem->InitDataByItemId(entry.skinData.Get(ItemType::Skin));
  }

 private:
  void OnClickBgBtn() {
    if (recordId > 0) isEndless ? ShowEndlessRankingDetail(recordId, 0) : ShowTowerRankingDetail(recordId, 0);
  }

  int64_t recordId = 0;  // 0: nothing was submitted
  bool isEndless = true;
  UIWidgetSkinShowItem* skinShowItem = nullptr;
  Bound<Button> m_btnBg{this, "bg/bg01/m_btnBg", &UIWidgetRankingItem::OnClickBgBtn};
  Bound<Image> medal{this, "medal"};
  Bound<Label> m_tmpRank{this, "m_tmpRank"};
  Bound<Label> m_tmpLevel{this, "m_tmpLevel"};
  Bound<Label> m_tmpScore{this, "m_tmpScore"};
  Bound<Node> m_itemSkinItem{this, "m_itemSkinItem"};
  Bound<Label> m_textNickName{this, "m_textNickName"};
  Bound<Image> m_imgTitleShow{this, "m_imgTitleShow"};
};
REGISTER(Widget, UIWidgetRankingItem);

// The time left, settlement included: "2 d 3 h 5 min".
std::string TextLeft(int64_t seconds) {
  const TimeSpan left = TimeSpan::FromSeconds(static_cast<double>(seconds));
  std::string text;
  const auto add = [&text](const char* key, int number) {
    if (number == 0) return;
    const std::string part = FormatText(Localization::GetString(key), number);
    text = text.empty() ? part : FormatText(Localization::GetString("UIEndlessRanking:TimeAndTime"), text, part);
  };
  add("{0}天", left.Days());
  add("{0}小时", left.Hours());
  add("{0}分", left.Minutes());
  return text.empty() ? Localization::GetString("不到1分") : text;
}

// Opened with a mode and a season, 0 for the running one.
class UIEndlessRanking : public RankedWindow {
 public:
  void OnCreate() override {
    mode = Argument<std::string>(0, GameMode::ENDLESS);
    myRankItem = CreateWidget<UIWidgetRankingItem>(m_itemMyRank, false);
    myRankItem->IsMyRankItem = true;
    const int season = Argument<int>(1, 0);
    ReloadForSeason(season ? season : CurrentSeason());
    FollowSeason(mode);
  }

 private:
  static constexpr int rankCount = 100;

  // Choosing a season cancels the one still loading.
  Task<> ReloadForSeason(int targetSeasonId) {
    loading.Cancel();
    co_await CancelWith(&loading);
    seasonId = targetSeasonId;
    ShowSeason();
    Waiting waiting;
    LeaderboardManager& leaderboards = LeaderboardManager::Instance();
    auto askedForPage = leaderboards.GetLeaderboardAsync(mode, 1, rankCount, seasonId);
    auto askedForMine = leaderboards.GetMyRankAsync(mode, seasonId);
    std::optional<std::vector<LeaderboardEntry>> page = co_await askedForPage;
    std::optional<LeaderboardEntry> mine = co_await askedForMine;
    entries = page.value_or(std::vector<LeaderboardEntry>());
    m_goEmpty->SetActive(entries.empty());
    rankList->Show(static_cast<int>(entries.size()), [this](Node& cell, int index) {
      WidgetOn<UIWidgetRankingItem>(cell)->LoadRankData(entries[static_cast<size_t>(index)], mode);
    });
    rankList->ScrollTo(0);
    if (mine) myRankItem->LoadRankData(*mine, mode);
    myRankItem->SetVisible(mine.has_value());
  }

  int CurrentSeason() const { return Leaderboards().GetCurrentSeasonId(mode); }
  bool IsViewingHistorical() const { return seasonId != CurrentSeason(); }

  void ShowSeason() override {
    using enum LeaderboardSeasonState;
    m_tmpSeasonName->SetText(FormatText(Localization::GetString("第{0}期"), seasonId));
    const LeaderboardSeasonState state = IsViewingHistorical() ? Ended : Leaderboards().GetLeaderboardState(mode);
    m_tmpStateActive->SetActive(state == Active);
    m_tmpStateSettle->SetActive(state == Settling);
    m_tmpStateEnd->SetActive(state == Ended);
    m_tmpSeasonTime->SetText(BuildSeasonTimeText());
    m_btnPrevSeason->GetNode().SetActive(!IsViewingHistorical() && CurrentSeason() > 1);
    m_btnNextSeason->GetNode().SetActive(IsViewingHistorical());
  }
  std::string BuildSeasonTimeText() const {
    const LeaderboardRuntimeInfo* season = Leaderboards().CurrentLeaderboards.Find(mode);
    if (IsViewingHistorical() || !season) return Localization::GetString("本期 已结束");
    const int64_t left = season->settlementEndUtc - Util::DateUtils::GetUTCTimeSeconds();
    if (left <= 0) return Localization::GetString("本期已结束");
    return FormatText(Localization::GetString("本期还剩 {0}"), TextLeft(left));
  }

  void OnClickPrevSeasonBtn() { ReloadForSeason(CurrentSeason() - 1); }
  void OnClickNextSeasonBtn() { ReloadForSeason(CurrentSeason()); }
  void OnClickRewardBtn() { Windows::Show("UIRankingReward", mode); }
  void OnClickCloseBtn() { Close(); }

  std::string mode;
  int seasonId = 0;  // that is shown
  std::vector<LeaderboardEntry> entries;
  Cancellation loading;
  UIWidgetRankingItem* myRankItem = nullptr;
  Bound<VirtualList> rankList{this, "root/tips/bgroot/ranking/Scroll View"};
  Bound<Node> m_goEmpty{this, "root/tips/bgroot/ranking/m_goEmpty"};
  Bound<Node> m_itemMyRank{this, "root/m_itemMyRank"};
  Bound<Button> m_btnClose{this, "root/btnGoBattleGrp/m_btnClose", &UIEndlessRanking::OnClickCloseBtn};
  Bound<Button> m_btnReward{this, "root/RewardDisplay/m_goRewardBox/m_btnReward", &UIEndlessRanking::OnClickRewardBtn};
  Bound<Label> m_tmpSeasonName{this, "root/RewardDisplay/m_tmpSeasonName"};
  Bound<Node> m_tmpStateSettle{this, "root/RewardDisplay/m_goSeasonState/m_tmpStateSettle"};
  Bound<Node> m_tmpStateActive{this, "root/RewardDisplay/m_goSeasonState/m_tmpStateActive"};
  Bound<Node> m_tmpStateEnd{this, "root/RewardDisplay/m_goSeasonState/m_tmpStateEnd"};
  Bound<Label> m_tmpSeasonTime{this, "root/RewardDisplay/m_tmpSeasonTime"};
  Bound<Button> m_btnPrevSeason{this, "root/RewardDisplay/choiceGrp/m_btnPrevSeason",
                                &UIEndlessRanking::OnClickPrevSeasonBtn};
  Bound<Button> m_btnNextSeason{this, "root/RewardDisplay/choiceGrp/m_btnNextSeason",
                                &UIEndlessRanking::OnClickNextSeasonBtn};
};
REGISTER(Window, UIEndlessRanking);
}  // namespace
