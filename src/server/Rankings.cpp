#include "server/Rankings.h"

#include <algorithm>
#include <cmath>

namespace {
constexpr int64_t SeasonLength = 28 * 86400, Settlement = 3600;  // seconds
constexpr int64_t FirstSeasonEnd = 1767225600 + SeasonLength;    // Unix seconds: it began with 2026
constexpr int64_t RecordInterval = 2;                            // seconds between two records of one player
constexpr int64_t MostRows = 100;
constexpr size_t LongestExtra = 32 << 10;  // bytes
constexpr int64_t HighestScore = 10'000'000;
constexpr const char* Modes[] = {"endless", "tower"};

std::string ModeOf(const Json& parameters) {
  std::string mode = parameters.Get("mode", "");
  if (std::ranges::find(Modes, mode) == std::end(Modes)) throw NotAllowed("There is no such mode.");
  return mode;
}

int64_t SeasonOf(const Json& parameters) { return parameters.Get("seasonId", int64_t{0}); }

// A number from 0 to `most`; anything else is rejected as a forged result.
double Number(const Json& parameters, const char* name, double most) {
  const double value = parameters.Get(name, -1.0);
  if (!std::isfinite(value) || value < 0 || value > most) throw NotAllowed("The result is invalid.");
  return value;
}

// The result's fields for the ranking, named as the game reads them.
Json ReadScore(const std::string& mode, const Json& score) {
  Json shown;
  if (mode == "endless") {
    const double parts = Number(score, "progressScore", HighestScore) + Number(score, "timeScore", HighestScore) +
                         Number(score, "surviveScore", HighestScore);
    if (parts != Number(score, "bestScore", HighestScore)) throw NotAllowed("The result is invalid.");
    shown["max_level"] = static_cast<int64_t>(Number(score, "level", 1000));
  } else {
    shown["finish_wave"] = static_cast<int64_t>(Number(score, "finishWave", 1000));
    shown["total_time"] = Number(score, "totalTime", 86400);
  }
  shown["best_score"] = static_cast<int64_t>(Number(score, "bestScore", HighestScore));
  return shown;
}

std::string Limited(const Json& json, size_t longest) {
  std::string text = json.Write();
  if (text.size() > longest) throw NotAllowed("Too much data.");
  return text;
}

Json ReadRow(const Database::Rows& rows) {
  Json row = Json::Parse(rows.Text(4));
  row["rank"] = rows.Int(0);
  row["id"] = rows.Int(1);
  row["nickname"] = rows.Text(2);
  row["avatar"] = rows.Text(3);
  row["skin_data"] = Json::Parse(rows.Text(5));
  return row;
}
}  // namespace

Rankings::Rankings(Database& database) : database(database) {
  database.Run(R"(
    CREATE TABLE IF NOT EXISTS scores (
      id INTEGER PRIMARY KEY, user TEXT REFERENCES users (id), mode TEXT, season INTEGER, score INTEGER, shown TEXT,
      skin TEXT, extra TEXT, updated INTEGER, UNIQUE (user, mode, season));
    CREATE INDEX IF NOT EXISTS scores_of_season ON scores (mode, season, score);
    CREATE TABLE IF NOT EXISTS claims (user TEXT, mode TEXT, season INTEGER, PRIMARY KEY (user, mode, season));
    CREATE TABLE IF NOT EXISTS seasons (mode TEXT PRIMARY KEY, season INTEGER, end INTEGER);  -- closed by hand
  )");
}

const std::map<std::string, Rankings::Function, std::less<>> Rankings::Functions = {
    {"getLeaderboardConfig", &Rankings::GetLeaderboardConfig},
    {"submitScore", &Rankings::SubmitScore},
    {"getLeaderboard", &Rankings::GetLeaderboard},
    {"getMyRank", &Rankings::GetMyRank},
    {"getLeaderboardDetail", &Rankings::GetLeaderboardDetail},
    {"getSeasonResult", &Rankings::GetSeasonResult},
    {"claimSeasonReward", &Rankings::ClaimSeasonReward},
};

Json Rankings::Call(const std::string& function, const Json& parameters, const std::string& user) {
  const auto found = Functions.find(function);
  if (found == Functions.end()) throw NotFound();
  return (this->*found->second)(parameters, user);
}

// ---- Seasons

// Seasons follow each other by the calendar: a clock that was wrong for a while does no lasting harm, and a server that
// was reset continues with the same ones.
Rankings::Season Rankings::Running(const std::string& mode) {
  Season season{1, FirstSeasonEnd};
  auto closed = database.Ask("SELECT season, end FROM seasons WHERE mode = ?", mode);
  if (closed->Next()) season = {closed->Int(0), closed->Int(1)};
  const int64_t since = Now() - season.end;
  const int64_t more = since < 0 ? 0 : since / SeasonLength + 1;
  return {season.id + more, season.end + more * SeasonLength};
}
void Rankings::EndSeasons() {
  for (const char* mode : Modes)
    database.Change("INSERT OR REPLACE INTO seasons VALUES (?, ?, ?)", mode, Running(mode).id, Now());
}

Json Rankings::GetLeaderboardConfig(const Json&, const std::string&) {
  Json::Array configs;
  for (const char* mode : Modes) {
    const Season season = Running(mode);
    configs.push_back(Json::Object{{"mode", mode},
                                   {"currentSeason", season.id},
                                   {"previousSeason", season.id - 1},
                                   {"seasonEndUtc", season.end},
                                   {"settlementDurationSeconds", Settlement},
                                   {"currentState", ""}});
  }
  return Json::Object{{"configs", std::move(configs)}, {"lastUpdateTimeUtc", Now()}};
}

Json Rankings::SubmitScore(const Json& parameters, const std::string& user) {
  if (user.empty()) throw NotSignedIn();
  const std::string mode = ModeOf(parameters);
  const Season season = Running(mode);
  if (SeasonOf(parameters) != season.id || Now() >= season.end - Settlement) throw NotAllowed("This season is over.");
  const Json shown = ReadScore(mode, parameters["scoreData"]);
  const int64_t score = shown.Get("best_score", int64_t{0});
  const std::string skin = Limited(parameters["skinData"], LongestAddress);
  const std::string extra = Limited(Json::Object{{"metadata", parameters["metadata"]}}, LongestExtra);
  const int isRecord = database.Change(R"(
      INSERT INTO scores (user, mode, season, score, shown, skin, extra, updated)
      VALUES (?1, ?2, ?3, ?4, ?5, ?6, ?7, ?8)
      ON CONFLICT (user, mode, season) DO UPDATE
      SET score = ?4, shown = ?5, skin = ?6, extra = ?7, updated = ?8
      WHERE score < ?4 AND ABS(?8 - updated) >= ?9)",
                                       user, mode, season.id, score, shown.Write(), skin, extra, Now(), RecordInterval);
  // Every run is sent, also one that is no record.
  constexpr char HasLess[] = "SELECT 1 FROM scores WHERE user = ? AND mode = ? AND season = ? AND score < ?";
  if (!isRecord && database.Ask(HasLess, user, mode, season.id, score)->Next())
    throw NotAllowed("Results are sent too often.");
  database.Change("UPDATE users SET nickname = ? WHERE id = ?", Plain(parameters.Get("nickname", ""), LongestName),
                  user);
  return Json::Object{{"code", 0}, {"message", ""}};
}

// ---- Ranks

template <class... V>
std::unique_ptr<Database::Rows> Rankings::Ranked(const char* which, const std::string& mode, int64_t season,
                                                 const V&... values) {
  const std::string sql = R"(
    SELECT rank, id, nickname, avatar, shown, skin FROM
      (SELECT ROW_NUMBER() OVER (ORDER BY score DESC, updated, scores.id) AS rank,
              scores.id AS id, user, nickname, avatar, shown, skin
       FROM scores JOIN users ON users.id = user
       WHERE mode = ? AND season = ? AND blocked = 0) )";
  return database.Ask((sql + which).c_str(), mode, season, values...);
}

Json Rankings::GetLeaderboard(const Json& parameters, const std::string&) {
  auto rows = Ranked("WHERE rank >= ? ORDER BY rank LIMIT ?", ModeOf(parameters), SeasonOf(parameters),
                     parameters.Get("startRank", int64_t{1}),
                     std::clamp(parameters.Get("count", int64_t{50}), int64_t{1}, MostRows));
  Json::Array results;
  while (rows->Next()) results.push_back(ReadRow(*rows));
  return Json::Object{{"code", 0}, {"count", results.size()}, {"results", std::move(results)}};
}

Json Rankings::GetMyRank(const Json& parameters, const std::string& user) {
  auto rows = Ranked("WHERE user = ?", ModeOf(parameters), SeasonOf(parameters), user);
  Json answer;
  answer["code"] = 0;
  if (rows->Next()) answer["result"] = ReadRow(*rows);
  return answer;
}

Json Rankings::GetLeaderboardDetail(const Json& parameters, const std::string&) {
  const int64_t id = parameters.Get("id", int64_t{0});
  auto score = database.Ask("SELECT season, extra FROM scores WHERE id = ? AND mode = ?", id, ModeOf(parameters));
  if (!score->Next()) return Json::Object{{"code", 1}, {"message", "Not found."}};
  auto rows = Ranked("WHERE id = ?", ModeOf(parameters), score->Int(0), id);
  if (!rows->Next()) return Json::Object{{"code", 1}, {"message", "Not found."}};  // the player is blocked
  Json record = ReadRow(*rows);
  record["extra"] = Json::Parse(score->Text(1));
  return Json::Object{{"code", 0}, {"record", std::move(record)}};
}

Json Rankings::GetSeasonResult(const Json& parameters, const std::string& user) {
  if (user.empty()) throw NotSignedIn();
  const std::string mode = ModeOf(parameters);
  const int64_t season = SeasonOf(parameters);
  if (season >= Running(mode).id) return Json::Object{{"code", 1}, {"message", "This season is not over."}};
  auto claim = database.Ask("SELECT 1 FROM claims WHERE user = ? AND mode = ? AND season = ?", user, mode, season);
  auto own = Ranked("WHERE user = ?", mode, season, user);
  const bool hasTakenPart = own->Next();
  Json answer = Json::Object{{"code", 0}, {"participated", hasTakenPart}, {"claimed", claim->Next()}};
  if (hasTakenPart) answer["rank"] = own->Int(0);
  return answer;
}

Json Rankings::ClaimSeasonReward(const Json& parameters, const std::string& user) {
  Json result = GetSeasonResult(parameters, user);
  const bool isDue = result.Get("participated", false) && !result.Get("claimed", true);
  if (!isDue) return Json::Object{{"code", 1}, {"message", "There is nothing to claim."}};
  database.Change("INSERT INTO claims VALUES (?, ?, ?)", user, ModeOf(parameters), SeasonOf(parameters));
  result["claimed"] = true;
  return result;
}
