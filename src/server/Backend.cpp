#include "server/Backend.h"

#include "base/Crypto.h"
#include "base/DateTime.h"
#include "base/Log.h"

namespace {
constexpr int MostSessions = 10;  // per player; older ones are deleted
constexpr int MostEvents = 200'000;
constexpr size_t MostEventsAtOnce = 5000;
constexpr size_t LongestEvent = 8 << 10, LongestNews = 2000;  // bytes

Refusal NotTheNewest() { return {400, 305, "There is a newer save."}; }
std::string Hash(const std::string& secret) { return Crypto::Hex(Crypto::Sha256(secret)); }

}  // namespace

Backend::Backend(const std::string& databasePath, std::string storeClientId)
    : database(databasePath), rankings(database), storeClientId(std::move(storeClientId)) {
  database.Run(R"(
    CREATE TABLE IF NOT EXISTS users (
      number INTEGER PRIMARY KEY AUTOINCREMENT, id TEXT UNIQUE, open_id TEXT UNIQUE, token TEXT, nickname TEXT,
      avatar TEXT, admin INTEGER DEFAULT 0, blocked INTEGER DEFAULT 0);
    CREATE TABLE IF NOT EXISTS sessions (hash TEXT PRIMARY KEY, user TEXT REFERENCES users (id), created INTEGER);
    CREATE TABLE IF NOT EXISTS saves (
      id TEXT PRIMARY KEY, user TEXT REFERENCES users (id), version INTEGER, body TEXT);
    CREATE INDEX IF NOT EXISTS saves_of_user ON saves (user, version);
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
  if (isPost && request.path.starts_with(functions))
    return Json::Object{{"result", Call(request.path.substr(functions.size()), body, user)}};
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
  return Json::Object{{"objectId", id},
                      {"shortId", std::to_string(100000 + user->Int(1))},
                      {"nickname", nickname},
                      {"avatar", avatar},
                      {"admin", user->Int(2) != 0},
                      {"isBlackList", isBlocked},
                      {"sessionToken", isBlocked ? "" : OpenSession(id)}};
}

// Returns its token. The oldest ones of the user end.
std::string Backend::OpenSession(const std::string& user) {
  const std::string token = Crypto::Hex(Crypto::RandomBytes(32));
  database.Change("INSERT INTO sessions VALUES (?, ?, ?)", Hash(token), user, Now());
  database.Change(
      "DELETE FROM sessions WHERE user = ?1 AND rowid NOT IN (SELECT rowid FROM sessions WHERE user = ?1 "
      "ORDER BY rowid DESC LIMIT ?2)",
      user, int64_t{MostSessions});
  return token;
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

Json Backend::Call(const std::string& function, const Json& parameters, const std::string& user) {
  if (function == "health") return Json::Object{{"ok", true}};
  if (function == "getServerTime")
    return (Calendar::UtcNow().ticks - DateTime::UnixStart) / (TimeSpan::PerSecond / 1000);
  if (function == "logEvent") return LogEvent(parameters, user);
  return rankings.Call(function, parameters, user);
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
