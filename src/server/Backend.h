#pragma once
// The server's logic: accounts, saves, gift codes, news and events, in the protocol of src/game/online; Rankings.h does
// the rest. Independent of connections, so it can be tested without one.
//
// Only the session identifies a player, not the body of a request (except for gift codes). Players can change only
// their own data, and cannot read the saves of others.
#include <map>

#include "base/Json.h"
#include "server/Rankings.h"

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
  void EndSeasons() { rankings.EndSeasons(); }
  void AddNews(const std::string& text);
  std::string NewsPage();           // for a browser
  int CountNews(int64_t sinceUtc);  // Unix seconds

 private:
  Json Route(const Request& request, int& status);
  Json SignIn(const Json& body, int& status);
  std::string OpenSession(const std::string& user);
  Json CreateSave(const Json& save, const std::string& user);
  Json FindSaves(const std::string& user);
  Json UpdateSave(const std::string& id, const Json& save, const std::string& where, const std::string& user);
  Json RedeemGift(const Json& request);
  std::string UserOf(const std::string& session);

  Json Call(const std::string& function, const Json& parameters, const std::string& user);
  Json LogEvent(const Json& parameters, const std::string& user);

  Database database;
  Rankings rankings;  // in the same database
  std::string storeClientId;
};
