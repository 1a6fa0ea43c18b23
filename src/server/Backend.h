#pragma once
// The server's logic: accounts, saves, leaderboards with their seasons, gift codes and events, in the protocol of
// src/game/online. Independent of connections, so it can be tested without one.
//
// Only the session identifies a player, not the body of a request (except for gift codes). Players can change only
// their own data, and cannot read the saves of others.
#include <map>

#include "base/Json.h"
#include "server/Database.h"

class Backend {
 public:
  struct Request {
    std::string method, path;
    std::map<std::string, std::string> parameters;  // of the URL
    std::string body;
    std::string session;  // "" for none
  };
  struct Answer {
    int status = 200;
    std::string body;
  };

  Backend(const std::string& databasePath, std::string storeClientId);
  Answer Handle(const Request& request);  // never throws

  // For the server's operator.
  void AddGift(const std::string& code, const std::string& item, int count);
  void EndSeasons();  // ends the running ones and begins the next
  void AddNews(const std::string& text);
  std::string NewsPage();           // for a browser
  int CountNews(int64_t sinceUtc);  // Unix seconds

 private:
  using Function = Json (Backend::*)(const Json& parameters, const std::string& user);
  static const std::map<std::string, Function, std::less<>> Functions;

  Json Route(const Request& request, int& status);
  Json SignIn(const Json& body, int& status);
  Json CreateSave(const Json& save, const std::string& user);
  Json FindSaves(const std::string& user);
  Json UpdateSave(const std::string& id, const Json& save, const std::string& where, const std::string& user);
  Json RedeemGift(const Json& request);
  std::string UserOf(const std::string& session);

  Json Health(const Json&, const std::string&);
  Json GetServerTime(const Json&, const std::string&);
  Json LogEvent(const Json& parameters, const std::string& user);
  Json GetLeaderboardConfig(const Json&, const std::string&);
  Json SubmitScore(const Json& parameters, const std::string& user);
  Json GetLeaderboard(const Json& parameters, const std::string&);
  Json GetMyRank(const Json& parameters, const std::string& user);
  Json GetLeaderboardDetail(const Json& parameters, const std::string&);
  Json GetSeasonResult(const Json& parameters, const std::string& user);
  Json ClaimSeasonReward(const Json& parameters, const std::string& user);

  struct Season {
    int id = 1;
    int64_t end = 0;  // Unix seconds; includes the settlement
  };
  Season Running(const std::string& mode);
  int RankOf(const std::string& user, const std::string& mode, int season);  // 0: none

  Database database;
  std::string storeClientId;
};
