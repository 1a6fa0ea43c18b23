#include "game/online/LeaderboardManager.h"

#include <charconv>

#include "base/Format.h"
#include "base/Log.h"
#include "base/Utf8.h"
#include "framework/Localization.h"
#include "game/common/ShowQuickTip.h"
#include "game/config/Item.h"
#include "game/online/AuthManager.h"
#include "game/online/ChannelUtils.h"
#include "game/player/LeaderboardData.h"
#include "game/player/SkinData.h"
#include "game/player/StageData.h"
#include "game/player/TalentData.h"

namespace {
constexpr int SUBMIT_RATE_LIMIT_SECONDS = 2, MostRows = 100;
constexpr size_t LongestName = 24;  // characters

std::string Plain(const std::string& name) {
  std::string plain;
  std::string_view rest = name;
  for (size_t length = 0; !rest.empty() && length < LongestName;) {
    const std::string_view before = rest;
    const char32_t c = NextCharacter(rest);
    if (c < ' ' || c == '<' || c == '>' || c == 0xFFFD) continue;
    plain += before.substr(0, before.size() - rest.size());
    length++;
  }
  return plain;
}

// Players without a name are ranked by this word and their number. Each game shows the word in its own language.
const std::string Nameless = "玩家";
std::string ShownName(const std::string& nickname) {
  std::string name = Plain(nickname);
  if (name.starts_with(Nameless) && name.find_first_not_of("0123456789", Nameless.size()) == std::string::npos)
    name.replace(0, Nameless.size(), Localization::GetString(Nameless));
  return name;
}

// Data of other players is not trusted: what cannot be read stays empty.
LeaderboardEntry ReadEntry(Json row) {
  if (const auto* text = row["id"].As<std::string>()) {
    int64_t id = 0;
    std::from_chars(text->data(), text->data() + text->size(), id);
    row["id"] = id;
  }
  LeaderboardEntry entry;
  FromJsonLeniently(TypeOf<LeaderboardEntry>(), &entry, row);
  entry.nickname = ShownName(entry.nickname);
  for (auto& [kind, item] : entry.skinData) {
    const Config::ItemBaseTypeInfo* row = Tables::TbItemBaseTypeInfo.GetOrDefault(item);
    if (!row || row->ItemType != kind) item = 0;
  }
  return entry;
}

// The answer of a leaderboard function; none when it failed or refused. The log tells the purpose of a request that
// failed, with the mode in place of {0}, and names the mode of a refused one if the purpose does.
Task<std::optional<Json>> Ask(std::string function, std::string purpose, Json parameters) {
  const std::string mode = parameters.Get("mode", "");
  std::optional<Json> answer = co_await LeanCloudService::CallCloudFunctionAsync(function, std::move(parameters));
  if (!answer) {
    if (LeanCloudService::IsEnabled()) Log::Error("[LeaderboardManager] Failed to {}", FormatText(purpose, mode));
    co_return std::nullopt;
  }
  if (const int code = answer->Get("code", -1)) {
    if (purpose.find("{0}") != purpose.npos) function += " (" + mode + ")";
    Log::Error("[LeaderboardManager] {} code={}, message={}", function, code, Plain(answer->Get("message", "")));
    co_return std::nullopt;
  }
  co_return answer;
}

std::string UserId() {
  const auto& user = AuthManager::Instance().CurrentUser;
  return user ? user->objectId : "";
}

Task<std::optional<SeasonResultResponse>> AskForSeason(std::string function, std::string purpose, std::string mode,
                                                       int seasonId) {
  std::optional<Json> answer = co_await Ask(
      function, purpose,
      Json::Object{
          {"mode", mode}, {"seasonId", seasonId}, {"channel", ChannelUtils::GetChannelName()}, {"userId", UserId()}});
  std::optional<SeasonResultResponse> result;
  if (answer) FromJsonLeniently(TypeOf<SeasonResultResponse>(), &result.emplace(), *answer);
  co_return result;
}

Task<std::optional<ServerConfig::LeaderboardServerConfig>> GetConfig() {
  std::optional<ServerConfig::LeaderboardServerConfig> config;
  if (!LeanCloudService::IsEnabled()) co_return config;
  std::optional<Json> answer = co_await LeanCloudService::CallCloudFunctionAsync(
      "getLeaderboardConfig", Json::Object{{"channel", ChannelUtils::GetChannelName()}});
  if (answer && answer->As<Json::Object>()) config = FromJson<ServerConfig::LeaderboardServerConfig>(*answer);
  co_return config;
}

const bool servesProfile = [] {
  Ranking = {
      .GetConfig = GetConfig,
      .GetSeasonResult = LeaderboardManager::GetSeasonResultAsync,
      .ClaimSeasonReward = LeaderboardManager::ClaimSeasonRewardAsync,
      .SubmitEndlessResult =
          [](int level, bool isCompleted, float finishTime, float progress, int deadCount,
             const EndlessLevelScore& score) {
            LeaderboardManager::Instance().SubmitEndlessLevelResultAsync(
                level, isCompleted, finishTime, progress, deadCount, score.progressScore, score.timeScore,
                score.surviveScore, score.Total(), 0);
          },
      .SubmitTowerResult =
          [](int finishWave, float totalTime, int bestScore) {
            LeaderboardManager::Instance().SubmitTowerLevelResultAsync(finishWave, totalTime, bestScore, 0);
          },
  };
  return true;
}();
}  // namespace

// ---- Results

Task<bool> LeaderboardManager::SubmitEndlessLevelResultAsync(int level, bool isCompleted, float finishTime,
                                                             float progress, int deadCount, int progressScore,
                                                             int timeScore, int surviveScore, int bestScore,
                                                             int seasonId) {
  return SubmitAsync(GameMode::ENDLESS,
                     Json::Object{{"level", level},
                                  {"isCompleted", isCompleted},
                                  {"finishTime", finishTime},
                                  {"progress", progress},
                                  {"deadCount", deadCount},
                                  {"progressScore", progressScore},
                                  {"timeScore", timeScore},
                                  {"surviveScore", surviveScore},
                                  {"bestScore", bestScore}},
                     bestScore, seasonId);
}
Task<bool> LeaderboardManager::SubmitTowerLevelResultAsync(int finishWave, float totalTime, int bestScore,
                                                           int seasonId) {
  return SubmitAsync(GameMode::TOWER,
                     Json::Object{{"finishWave", finishWave}, {"totalTime", totalTime}, {"bestScore", bestScore}},
                     bestScore, seasonId);
}

Task<bool> LeaderboardManager::SubmitAsync(std::string mode, Json scoreData, int bestScore, int seasonId) {
  if (!LeanCloudService::IsEnabled()) co_return true;
  if (!AuthManager::Instance().IsLoggedIn()) co_return false;
  if (!Leaderboards().CanSubmitScore(mode)) {
    ShowQuickTip("本期排行榜已结束,不能提交得分");
    co_return false;
  }
  if (!Leaderboards().CheckSubmitRateLimit(mode, SUBMIT_RATE_LIMIT_SECONDS)) co_return false;
  const LeanCloudUser user = *AuthManager::Instance().CurrentUser;
  const auto [nickname, avatar] = co_await GetUserDisplayInfoAsync(user);
  Json payload;
  payload["mode"] = mode;
  payload["seasonId"] = seasonId ? seasonId : Leaderboards().GetCurrentSeasonId(mode);
  payload["user_id"] = user.objectId;
  payload["channel"] = ChannelUtils::GetChannelName();
  payload["nickname"] = nickname;
  payload["avatar"] = avatar;
  payload["scoreData"] = std::move(scoreData);
  payload["metadata"]["equipData"] = ToJson(EquipSubmitData::CreateFromEquippedItems(Bag().EquippedItems, Bag()));
  payload["metadata"]["talentData"] = ToJson(Talents().boughtTalentList);
  payload["skinData"] = ToJson(Skins().EquippedSkins);
  std::optional<Json> answer = co_await LeanCloudService::CallCloudFunctionAsync("submitScore", std::move(payload));
  if (!answer || answer->Get("code", 0) != 0) {
    Log::Error("[LeaderboardManager] Failed to submit score");
    co_return false;
  }
  Leaderboards().RecordSubmitTime(mode);
  Leaderboards().UpdateBestScore(mode, 0, bestScore);
  co_return true;
}

// ---- Rankings

Task<std::optional<std::vector<LeaderboardEntry>>> LeaderboardManager::GetLeaderboardAsync(std::string mode,
                                                                                           int startRank, int count,
                                                                                           int seasonId) {
  std::optional<Json> answer = co_await Ask("getLeaderboard", "get {0} leaderboard data",
                                            Json::Object{{"mode", mode},
                                                         {"seasonId", seasonId},
                                                         {"startRank", std::max(startRank, 1)},
                                                         {"count", count > 0 ? count : 50},
                                                         {"channel", ChannelUtils::GetChannelName()}});
  if (!answer) co_return std::nullopt;
  std::vector<LeaderboardEntry> entries;
  for (const Json& row : std::as_const(*answer)["results"].Items())
    if (entries.size() < MostRows) entries.push_back(ReadEntry(row));
  co_return entries;
}

Task<std::optional<LeaderboardEntry>> LeaderboardManager::GetMyRankAsync(std::string mode, int seasonId) {
  if (!AuthManager::Instance().IsLoggedIn()) co_return std::nullopt;
  const LeanCloudUser user = *AuthManager::Instance().CurrentUser;
  std::optional<Json> answer = co_await Ask("getMyRank", "get my rank ({0})",
                                            Json::Object{{"mode", mode},
                                                         {"seasonId", seasonId},
                                                         {"channel", ChannelUtils::GetChannelName()},
                                                         {"user_id", user.objectId}});
  if (!answer) co_return std::nullopt;
  const Json& row = std::as_const(*answer)["result"];
  if (row.As<Json::Object>()) co_return ReadEntry(row);
  const auto [nickname, avatar] = co_await GetUserDisplayInfoAsync(user);
  co_return LeaderboardEntry{.nickname = ShownName(nickname), .avatar = avatar};
}

Task<std::optional<LeaderboardRecord>> LeaderboardManager::GetLeaderboardDetailAsync(std::string mode, int64_t id,
                                                                                     int seasonId,
                                                                                     std::optional<bool> ended) {
  if (id <= 0) {
    Log::Error("[LeaderboardManager] Invalid id: {}", id);
    co_return std::nullopt;
  }
  Json parameters =
      Json::Object{{"id", id}, {"mode", mode}, {"seasonId", seasonId}, {"channel", ChannelUtils::GetChannelName()}};
  if (ended) parameters["ended"] = *ended;
  std::optional<Json> answer =
      co_await Ask("getLeaderboardDetail", "get leaderboard detail ({0})", std::move(parameters));
  if (!answer) co_return std::nullopt;
  const Json& row = std::as_const(*answer)["record"];
  LeaderboardRecord record{.entry = ReadEntry(row)};
  try {
    const Json& metadata = row["extra"]["metadata"];
    record.ParsedEquipData = EquipSubmitData::ReadOthers(metadata["equipData"]);
    record.ParsedTalentData = FromJson<std::vector<int>>(metadata["talentData"]);
  } catch (const std::exception&) {  // what was read before it stays
  }
  co_return record;
}

// ---- Players

Task<std::pair<std::string, std::string>> LeaderboardManager::GetUserDisplayInfoAsync(LeanCloudUser user) {
  co_return std::pair(user.nickname.empty() ? Nameless + user.shortId : user.nickname,
                      user.avatar.empty() ? "default" : user.avatar);
}
Task<std::string> LeaderboardManager::GetUserNicknameAsync() {
  const AuthManager& auth = AuthManager::Instance();
  if (!auth.IsLoggedIn()) co_return "";
  co_return ShownName((co_await GetUserDisplayInfoAsync(*auth.CurrentUser)).first);
}

// ---- Seasons

Task<std::optional<SeasonResultResponse>> LeaderboardManager::GetSeasonResultAsync(std::string mode, int seasonId) {
  return AskForSeason("getSeasonResult", "get season result", std::move(mode), seasonId);
}
Task<std::optional<SeasonResultResponse>> LeaderboardManager::ClaimSeasonRewardAsync(std::string mode, int seasonId) {
  return AskForSeason("claimSeasonReward", "claim season reward", std::move(mode), seasonId);
}

Task<> LeaderboardManager::InitializeAsync() { return Leaderboards().InitLeaderboardData(); }
Task<> LeaderboardManager::RefreshLeaderboardDataAsync() {
  co_await Leaderboards().RefreshServerConfig();
  Leaderboards().RefreshLeaderboardStates();
}
Task<bool> LeaderboardManager::RecalculateLeaderboardDateAsync() { return Leaderboards().RecalculateDate(); }
bool LeaderboardManager::ManualMigrateSeasonData(const std::string& mode, int oldSeasonId) {
  Leaderboards().MigrateSeasonData(mode, oldSeasonId);
  return true;
}
