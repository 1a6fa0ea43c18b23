#pragma once
// The rankings of Sleepwalk ("endless") and the Creaky Stairs ("tower"). Each season keeps the best result of every
// player, and once it is over each may claim one reward.
#include "server/Database.h"
#include "server/Refusal.h"

class Rankings {
 public:
  explicit Rankings(Database& database);

  // Answers a function of the game's protocol. `user` is "" for a caller who is not signed in.
  Json Call(const std::string& function, const Json& parameters, const std::string& user);
  void EndSeasons();  // ends the running ones and begins the next

 private:
  using Function = Json (Rankings::*)(const Json& parameters, const std::string& user);
  static const std::map<std::string, Function, std::less<>> Functions;

  Json GetLeaderboardConfig(const Json&, const std::string&);
  Json SubmitScore(const Json& parameters, const std::string& user);
  Json GetLeaderboard(const Json& parameters, const std::string&);
  Json GetMyRank(const Json& parameters, const std::string& user);
  Json GetLeaderboardDetail(const Json& parameters, const std::string&);
  Json GetSeasonResult(const Json& parameters, const std::string& user);
  Json ClaimSeasonReward(const Json& parameters, const std::string& user);

  struct Season {
    int64_t id = 1;
    int64_t end = 0;  // Unix seconds; includes the settlement
  };
  Season Running(const std::string& mode);
  // The season's results, the best first; `which` is the end of the SQL, with its values.
  template <class... V>
  std::unique_ptr<Database::Rows> Ranked(const char* which, const std::string& mode, int64_t season,
                                         const V&... values);

  Database& database;
};
