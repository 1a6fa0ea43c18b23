#include "server/Backend.h"

#include <algorithm>
#include <cmath>
#include <stdexcept>

#include "base/Crypto.h"
#include "base/DateTime.h"
#include "base/Log.h"

namespace {
constexpr int64_t SeasonLength = 28 * 86400, Settlement = 3600;  // seconds
constexpr int64_t FirstSeasonEnd = 1767225600 + SeasonLength;    // Unix seconds: it began with 2026
constexpr int SubmitInterval = 2;                                // seconds between two results of one player
constexpr int MostSessions = 10;                                 // per player; older ones are deleted
constexpr int MostRows = 100, MostEvents = 200'000;
constexpr size_t MostEventsAtOnce = 5000;
constexpr size_t LongestName = 96, LongestAddress = 300, LongestExtra = 32 << 10, LongestEvent = 8 << 10,
                 LongestNews = 2000;  // bytes
constexpr int64_t HighestScore = 10'000'000;
constexpr const char* Modes[] = {"endless", "tower"};

// Sent to the client: `code` says what went wrong.
struct Refusal : std::runtime_error {
  Refusal(int status, int code, const char* text) : std::runtime_error(text), status(status), code(code) {}
  int status, code;
};
Refusal NotSignedIn() { return {401, 211, "Sign in first."}; }
Refusal NotFound() { return {404, 101, "Not found."}; }
Refusal NotTheNewest() { return {400, 305, "There is a newer save."}; }
Refusal NotAllowed(const char* text) { return {400, 1, text}; }

int64_t Now() { return Calendar::UtcNow().UnixSeconds(); }

std::string Hash(const std::string& secret) { return Crypto::Hex(Crypto::Sha256(secret)); }

// Removes markup: other players see names and addresses.
std::string Plain(std::string text, size_t longest) {
  std::erase_if(text, [](unsigned char c) { return c < ' ' || c == '<' || c == '>'; });
  if (text.size() > longest) {
    while (longest > 0 && (static_cast<unsigned char>(text[longest]) & 0xC0) == 0x80) longest--;  // whole characters
    text.resize(longest);
  }
  return text;
}

std::string ModeOf(const Json& parameters) {
  std::string mode = parameters.Get("mode", "");
  if (std::ranges::find(Modes, mode) == std::end(Modes)) throw NotAllowed("There is no such mode.");
  return mode;
}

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

constexpr char RankingSql[] = R"(
  SELECT rank, id, nickname, avatar, shown, skin FROM
    (SELECT ROW_NUMBER() OVER (ORDER BY score DESC, updated, scores.id) AS rank,
            scores.id AS id, user, nickname, avatar, shown, skin
     FROM scores JOIN users ON users.id = user
     WHERE mode = ? AND season = ? AND blocked = 0) )";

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

Backend::Backend(const std::string& databasePath, std::string storeClientId)
    : database(databasePath), storeClientId(std::move(storeClientId)) {
  database.Run(R"(
    CREATE TABLE IF NOT EXISTS users (
      number INTEGER PRIMARY KEY AUTOINCREMENT, id TEXT UNIQUE, open_id TEXT UNIQUE, token TEXT, nickname TEXT,
      avatar TEXT, admin INTEGER DEFAULT 0, blocked INTEGER DEFAULT 0);
    CREATE TABLE IF NOT EXISTS sessions (hash TEXT PRIMARY KEY, user TEXT REFERENCES users (id), created INTEGER);
    CREATE TABLE IF NOT EXISTS saves (
      id TEXT PRIMARY KEY, user TEXT REFERENCES users (id), version INTEGER, body TEXT);
    CREATE INDEX IF NOT EXISTS saves_of_user ON saves (user, version);
    CREATE TABLE IF NOT EXISTS scores (
      id INTEGER PRIMARY KEY, user TEXT REFERENCES users (id), mode TEXT, season INTEGER, score INTEGER, shown TEXT,
      skin TEXT, extra TEXT, updated INTEGER, submitted INTEGER, UNIQUE (user, mode, season));
    CREATE INDEX IF NOT EXISTS scores_of_season ON scores (mode, season, score);
    CREATE TABLE IF NOT EXISTS claims (user TEXT, mode TEXT, season INTEGER, PRIMARY KEY (user, mode, season));
    CREATE TABLE IF NOT EXISTS seasons (mode TEXT PRIMARY KEY, season INTEGER, end INTEGER);  -- closed by hand
    CREATE TABLE IF NOT EXISTS gifts (code TEXT, item TEXT, count INTEGER, PRIMARY KEY (code, item));
    CREATE TABLE IF NOT EXISTS gift_uses (code TEXT, user TEXT, nonce TEXT, PRIMARY KEY (code, user));
    CREATE TABLE IF NOT EXISTS events (number INTEGER PRIMARY KEY AUTOINCREMENT, user TEXT, time INTEGER, body TEXT);
    CREATE TABLE IF NOT EXISTS news (number INTEGER PRIMARY KEY AUTOINCREMENT, time INTEGER, body TEXT);
  )");
  if (!database.Ask("SELECT 1 FROM pragma_table_info('gift_uses') WHERE name = 'nonce'")->Next())
    database.Run("ALTER TABLE gift_uses ADD COLUMN nonce TEXT");  // of an older server
}

// Every request is one transaction: it does everything or nothing.
Backend::Answer Backend::Handle(const Request& request) {
  Answer answer;
  try {
    database.Run("BEGIN IMMEDIATE");
    Json result = Route(request, answer.status);
    database.Run("COMMIT");
    answer.body = result.Write();
    return answer;
  } catch (const Refusal& refusal) {
    answer = {refusal.status, Json(Json::Object{{"code", refusal.code}, {"error", refusal.what()}}).Write()};
  } catch (const std::invalid_argument&) {  // its text may quote the request
    answer = {400, R"({"code":107,"error":"The request cannot be read."})"};
  } catch (const std::exception& e) {
    Log::Error("{} {}: {}", request.method, request.path, e.what());
    answer = {500, R"({"code":1,"error":"The server has a problem."})"};
  }
  // On a full disk SQLite has rolled back by itself.
  if (database.IsInTransaction()) Guarded("rollback", [&] { database.Run("ROLLBACK"); });
  return answer;
}

Json Backend::Route(const Request& request, int& status) {
  const std::string classes = "/1.1/classes/GameData", functions = "/1.1/functions/";
  const Json body = request.body.empty() ? Json(Json::Object{}) : Json::Parse(request.body);
  const bool isPost = request.method == "POST";
  if (isPost && request.path == "/1.1/users") return SignIn(body, status);
  if (isPost && request.path == "/api/v1.0/cdk/game/submit-simple") return RedeemGift(body);

  const std::string user = UserOf(request.session);
  if (isPost && request.path.starts_with(functions)) {
    const auto found = Functions.find(request.path.substr(functions.size()));
    if (found == Functions.end()) throw NotFound();
    return Json::Object{{"result", (this->*found->second)(body, user)}};
  }
  if (!request.path.starts_with(classes)) throw NotFound();
  if (user.empty()) throw NotSignedIn();
  if (request.path == classes) {
    if (request.method == "GET") return FindSaves(user);
    status = 201;
    return CreateSave(body, user);
  }
  if (request.method != "PUT") throw NotFound();
  const auto where = request.parameters.find("where");
  return UpdateSave(request.path.substr(classes.size() + 1), body,
                    where == request.parameters.end() ? "{}" : where->second, user);
}

// ---- Accounts

// The first sign-in of a store account sets the token that it needs from then on. Its user id is the same on every
// server: the game scrambles saves with it, and must still read them after a server was reset.
Json Backend::SignIn(const Json& body, int& status) {
  const Json& account = body["authData"]["taptap"];
  const std::string openId = account.Get("openid", ""), token = account.Get("access_token", "");
  if (openId.empty() || token.size() < 16 || openId.size() > LongestName) throw NotSignedIn();
  const std::string nickname = Plain(body.Get("nickname", ""), LongestName);
  const std::string avatar = Plain(body.Get("avatar", ""), LongestAddress);
  if (database.Change("INSERT OR IGNORE INTO users (id, open_id, token) VALUES (?, ?, ?)", Hash(openId).substr(0, 32),
                      openId, Hash(token)))
    status = 201;
  auto user =
      database.Ask("SELECT id, number, admin, blocked FROM users WHERE open_id = ? AND token = ?", openId, Hash(token));
  if (!user->Next()) throw Refusal(401, 211, "This account opens with another token.");
  const std::string id = user->Text(0);
  // An empty nickname keeps the one shown with the results.
  database.Change("UPDATE users SET nickname = COALESCE(NULLIF(?, ''), nickname), avatar = ? WHERE id = ?", nickname,
                  avatar, id);
  const bool isBlocked = user->Int(3);
  std::string session;
  if (!isBlocked) {
    session = Crypto::Hex(Crypto::RandomBytes(32));
    database.Change("INSERT INTO sessions VALUES (?, ?, ?)", Hash(session), id, Now());
    database.Change(
        "DELETE FROM sessions WHERE user = ?1 AND rowid NOT IN (SELECT rowid FROM sessions WHERE user = ?1 "
        "ORDER BY rowid DESC LIMIT ?2)",
        id, int64_t{MostSessions});
  }
  return Json::Object{{"objectId", id},
                      {"shortId", std::to_string(100000 + user->Int(1))},
                      {"nickname", nickname},
                      {"avatar", avatar},
                      {"admin", user->Int(2) != 0},
                      {"isBlackList", isBlocked},
                      {"sessionToken", session}};
}

std::string Backend::UserOf(const std::string& session) {
  auto user = database.Ask("SELECT users.id FROM sessions JOIN users ON users.id = user WHERE hash = ? AND blocked = 0",
                           Hash(session));
  return user->Next() ? user->Text(0) : "";
}

// ---- Saves

namespace {
// Keeps only known fields; the server counts `cloudVer`.
std::string SaveBody(const Json& save, int64_t cloudVersion) {
  Json kept;
  for (const char* name :
       {"version", "data", "lastSaveTime", "playTime", "lastNormalStage", "shortId", "dataVer", "appVer"})
    kept[name] = save[name];
  if (!kept["data"].As<std::string>() || !kept["version"].As<int64_t>()) throw NotAllowed("The save is invalid.");
  kept["cloudVer"] = cloudVersion;
  return kept.Write();
}
}  // namespace

// One save per player: when two devices create one at once, the second gets an error.
Json Backend::CreateSave(const Json& save, const std::string& user) {
  if (database.Ask("SELECT 1 FROM saves WHERE user = ?", user)->Next()) throw NotTheNewest();
  const std::string id = Crypto::GuidDigits();
  database.Change("INSERT INTO saves VALUES (?, ?, ?, ?)", id, user, int64_t{save.Get("version", 0)},
                  SaveBody(save, 1));
  return Json::Object{{"objectId", id}};
}

Json Backend::FindSaves(const std::string& user) {
  Json::Array results;
  auto saves = database.Ask("SELECT id, body FROM saves WHERE user = ? ORDER BY version DESC LIMIT 1", user);
  while (saves->Next()) {
    Json save = Json::Parse(saves->Text(1));
    save["objectId"] = saves->Text(0);
    save["user"] = Json::Object{{"__type", "Pointer"}, {"className", "_User"}, {"objectId", user}};
    results.push_back(std::move(save));
  }
  return Json::Object{{"results", std::move(results)}};
}

Json Backend::UpdateSave(const std::string& id, const Json& save, const std::string& where, const std::string& user) {
  auto found = database.Ask("SELECT version, body FROM saves WHERE id = ? AND user = ?", id, user);
  if (!found->Next()) throw NotFound();
  const Json condition = Json::Parse(where);
  if (found->Int(0) >= std::as_const(condition)["version"].Get("$lt", INT64_MAX)) throw NotTheNewest();
  const int64_t cloudVersion = Json::Parse(found->Text(1)).Get("cloudVer", int64_t{0}) + 1;
  database.Change("UPDATE saves SET version = ?, body = ? WHERE id = ?", int64_t{save.Get("version", 0)},
                  SaveBody(save, cloudVersion), id);
  return Json::Object{{"objectId", id}};
}

// ---- Functions

const std::map<std::string, Backend::Function, std::less<>> Backend::Functions = {
    {"health", &Backend::Health},
    {"getServerTime", &Backend::GetServerTime},
    {"logEvent", &Backend::LogEvent},
    {"getLeaderboardConfig", &Backend::GetLeaderboardConfig},
    {"submitScore", &Backend::SubmitScore},
    {"getLeaderboard", &Backend::GetLeaderboard},
    {"getMyRank", &Backend::GetMyRank},
    {"getLeaderboardDetail", &Backend::GetLeaderboardDetail},
    {"getSeasonResult", &Backend::GetSeasonResult},
    {"claimSeasonReward", &Backend::ClaimSeasonReward},
};

Json Backend::Health(const Json&, const std::string&) { return Json::Object{{"ok", true}}; }
Json Backend::GetServerTime(const Json&, const std::string&) {
  return (Calendar::UtcNow().ticks - DateTime::UnixStart) / (TimeSpan::PerSecond / 1000);
}

Json Backend::LogEvent(const Json& parameters, const std::string& user) {
  if (user.empty()) throw NotSignedIn();
  const Json::Array& events = parameters["events"].Items();
  if (events.size() > MostEventsAtOnce) throw NotAllowed("Too much data.");
  for (const Json& event : events)
    if (std::string body = event.Write(); body.size() <= LongestEvent)
      database.Change("INSERT INTO events (user, time, body) VALUES (?, ?, ?)", user, Now(), body);
  database.Change("DELETE FROM events WHERE number <= (SELECT MAX(number) FROM events) - ?", int64_t{MostEvents});
  return Json::Object{};
}

// ---- Leaderboards

// Seasons follow each other by the calendar: a clock that was wrong for a while does no lasting harm, and a server that
// was reset continues with the same ones.
Backend::Season Backend::Running(const std::string& mode) {
  Season season{1, FirstSeasonEnd};
  auto closed = database.Ask("SELECT season, end FROM seasons WHERE mode = ?", mode);
  if (closed->Next()) season = {static_cast<int>(closed->Int(0)), closed->Int(1)};
  const int64_t since = Now() - season.end;
  const int64_t more = since < 0 ? 0 : since / SeasonLength + 1;
  return {season.id + static_cast<int>(more), season.end + more * SeasonLength};
}
void Backend::EndSeasons() {
  for (const char* mode : Modes)
    database.Change("INSERT OR REPLACE INTO seasons VALUES (?, ?, ?)", mode, int64_t{Running(mode).id}, Now());
}

Json Backend::GetLeaderboardConfig(const Json&, const std::string&) {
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

Json Backend::SubmitScore(const Json& parameters, const std::string& user) {
  if (user.empty()) throw NotSignedIn();
  const std::string mode = ModeOf(parameters);
  const Season season = Running(mode);
  if (parameters.Get("seasonId", 0) != season.id || Now() >= season.end - Settlement)
    throw NotAllowed("This season is over.");
  const Json shown = ReadScore(mode, parameters["scoreData"]);
  const int64_t score = shown.Get("best_score", int64_t{0});
  const std::string skin = Limited(parameters["skinData"], LongestAddress);
  const std::string extra = Limited(Json::Object{{"metadata", parameters["metadata"]}}, LongestExtra);
  auto last = database.Ask("SELECT submitted, score FROM scores WHERE user = ? AND mode = ? AND season = ?", user, mode,
                           int64_t{season.id});
  const bool isFirst = !last->Next();
  const int64_t since = isFirst ? SubmitInterval : Now() - last->Int(0);  // below 0 when the clock was set back
  const Json taken = Json::Object{{"code", 0}, {"message", ""}};
  if (since >= 0 && since < SubmitInterval) {
    if (score <= last->Int(1)) return taken;  // a restarted game sends its best result again
    throw NotAllowed("Results are sent too often.");
  }
  if (isFirst)
    database.Change(
        "INSERT INTO scores (user, mode, season, score, shown, skin, extra, updated, submitted) "
        "VALUES (?1, ?2, ?3, ?4, ?5, ?6, ?7, ?8, ?8)",
        user, mode, int64_t{season.id}, score, shown.Write(), skin, extra, Now());
  else if (score > last->Int(1))
    database.Change(
        "UPDATE scores SET score = ?4, shown = ?5, skin = ?6, extra = ?7, updated = ?8, submitted = ?8 WHERE user = ?1 "
        "AND mode = ?2 AND season = ?3",
        user, mode, int64_t{season.id}, score, shown.Write(), skin, extra, Now());
  else
    database.Change("UPDATE scores SET submitted = ? WHERE user = ? AND mode = ? AND season = ?", Now(), user, mode,
                    int64_t{season.id});
  database.Change("UPDATE users SET nickname = ? WHERE id = ?", Plain(parameters.Get("nickname", ""), LongestName),
                  user);
  return taken;
}

Json Backend::GetLeaderboard(const Json& parameters, const std::string&) {
  const std::string sql = std::string(RankingSql) + "WHERE rank >= ? ORDER BY rank LIMIT ?";
  auto rows = database.Ask(sql.c_str(), ModeOf(parameters), int64_t{parameters.Get("seasonId", 0)},
                           int64_t{parameters.Get("startRank", 1)},
                           int64_t{std::clamp(parameters.Get("count", 50), 1, MostRows)});
  Json::Array results;
  while (rows->Next()) results.push_back(ReadRow(*rows));
  return Json::Object{{"code", 0}, {"count", results.size()}, {"results", std::move(results)}};
}

Json Backend::GetMyRank(const Json& parameters, const std::string& user) {
  const std::string sql = std::string(RankingSql) + "WHERE user = ?";
  auto rows = database.Ask(sql.c_str(), ModeOf(parameters), int64_t{parameters.Get("seasonId", 0)}, user);
  Json answer;
  answer["code"] = 0;
  if (rows->Next()) answer["result"] = ReadRow(*rows);
  return answer;
}

Json Backend::GetLeaderboardDetail(const Json& parameters, const std::string&) {
  const std::string sql = std::string(RankingSql) + "WHERE id = ?";
  const int64_t id = parameters.Get("id", int64_t{0});
  auto score = database.Ask("SELECT season, extra FROM scores WHERE id = ? AND mode = ?", id, ModeOf(parameters));
  if (!score->Next()) return Json::Object{{"code", 1}, {"message", "Not found."}};
  auto rows = database.Ask(sql.c_str(), ModeOf(parameters), score->Int(0), id);
  if (!rows->Next()) return Json::Object{{"code", 1}, {"message", "Not found."}};  // the player is blocked
  Json record = ReadRow(*rows);
  record["extra"] = Json::Parse(score->Text(1));
  return Json::Object{{"code", 0}, {"record", std::move(record)}};
}

int Backend::RankOf(const std::string& user, const std::string& mode, int season) {
  const std::string sql = std::string(RankingSql) + "WHERE user = ?";
  auto rows = database.Ask(sql.c_str(), mode, int64_t{season}, user);
  return rows->Next() ? static_cast<int>(rows->Int(0)) : 0;
}

Json Backend::GetSeasonResult(const Json& parameters, const std::string& user) {
  if (user.empty()) throw NotSignedIn();
  const std::string mode = ModeOf(parameters);
  const int season = parameters.Get("seasonId", 0);
  if (season >= Running(mode).id) return Json::Object{{"code", 1}, {"message", "This season is not over."}};
  const int rank = RankOf(user, mode, season);
  auto claim =
      database.Ask("SELECT 1 FROM claims WHERE user = ? AND mode = ? AND season = ?", user, mode, int64_t{season});
  Json answer = Json::Object{{"code", 0}, {"participated", rank > 0}, {"claimed", claim->Next()}};
  if (rank > 0) answer["rank"] = rank;
  return answer;
}

Json Backend::ClaimSeasonReward(const Json& parameters, const std::string& user) {
  Json result = GetSeasonResult(parameters, user);
  const bool isDue = result.Get("participated", false) && !result.Get("claimed", true);
  if (!isDue) return Json::Object{{"code", 1}, {"message", "There is nothing to claim."}};
  database.Change("INSERT INTO claims VALUES (?, ?, ?)", user, ModeOf(parameters),
                  int64_t{parameters.Get("seasonId", 0)});
  result["claimed"] = true;
  return result;
}

// ---- News

void Backend::AddNews(const std::string& text) {
  database.Change("INSERT INTO news (time, body) VALUES (?, ?)", Now(), Plain(text, LongestNews));
}
int Backend::CountNews(int64_t sinceUtc) {
  auto count = database.Ask("SELECT COUNT(*) FROM news WHERE time > ?", sinceUtc);
  return count->Next() ? static_cast<int>(count->Int(0)) : 0;
}
std::string Backend::NewsPage() {
  std::string page =
      "<!doctype html><meta charset=utf-8><meta name=viewport content='width=device-width'><title>Duskward</title>"
      "<body style='max-width:40em;margin:2em auto;font:1.2em sans-serif'><h1>Duskward</h1>";
  auto news = database.Ask("SELECT time, body FROM news ORDER BY number DESC LIMIT 50");
  while (news->Next())
    page += "<p>" + DateTime::FromUnixSeconds(news->Int(0)).ToText().substr(0, 10) + ": " + news->Text(1) + "</p>";
  return page;
}

// ---- Gift codes

// Codes ignore case. All items and uses of a code are stored with its first spelling.
void Backend::AddGift(const std::string& code, const std::string& item, int count) {
  database.Change(
      "INSERT OR REPLACE INTO gifts VALUES "
      "(COALESCE((SELECT MIN(code) FROM gifts WHERE code = ?1 COLLATE NOCASE), ?1), ?2, ?3)",
      code, item, int64_t{count});
}

Json Backend::RedeemGift(const Json& request) {
  const int64_t timestamp = request.Get("timestamp", int64_t{0});
  const std::string player = request.Get("character_id", "");
  const std::string signedText = std::to_string(timestamp) + request.Get("nonce_str", "") + storeClientId;
  auto refuse = [](int error, const char* message) {
    return Json::Object{{"success", false}, {"error", error}, {"message", message}};
  };
  constexpr int64_t MostApart = 600;  // seconds
  if (request.Get("sign", "") != Crypto::Hex(Crypto::Sha1(signedText)))
    return refuse(10001, "This request is not signed.");
  if (timestamp < Now() - MostApart || timestamp > Now() + MostApart)
    return refuse(10001, "Your clock differs from the server's.");
  if (!database.Ask("SELECT 1 FROM users WHERE open_id = ?", player)->Next())
    return refuse(10002, "This player is unknown.");
  auto gifts = database.Ask("SELECT item, count, code FROM gifts WHERE code = ? COLLATE NOCASE ORDER BY code DESC",
                            request.Get("gift_code", ""));
  Json::Array items;
  std::string code;
  while (gifts->Next()) {
    items.push_back(Json::Object{{"name", gifts->Text(0)}, {"number", gifts->Int(1)}});
    code = gifts->Text(2);
  }
  if (items.empty()) return refuse(10003, "There is no such gift.");
  // A repeated request succeeds: its first answer may be lost.
  const std::string nonce = request.Get("nonce_str", "");
  database.Change("INSERT OR IGNORE INTO gift_uses VALUES (?, ?, ?)", code, player, nonce);
  if (!database.Ask("SELECT 1 FROM gift_uses WHERE code = ? AND user = ? AND nonce = ?", code, player, nonce)->Next())
    return refuse(10004, "You have had this gift already.");
  return Json::Object{{"success", true}, {"error", 0}, {"content_obj", std::move(items)}};
}
