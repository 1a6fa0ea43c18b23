// The server's rules, tested with raw requests.
#include <gtest/gtest.h>

#include "base/Crypto.h"
#include "base/DateTime.h"
#include "server/Backend.h"
#include "tests/TestFolder.h"

namespace {
class BackendTest : public testing::Test {
 protected:
  void SetUp() override { Calendar::Set(DateTime(2026, 1, 5), {}); }
  void TearDown() override { Calendar::Reset(); }

  Json Ask(const std::string& method, const std::string& path, const Json& body, const std::string& session,
           const std::string& where = "") {
    Backend::Answer answer = backend.Handle({method, path, {{"where", where}}, body.Write(), session});
    status = answer.status;
    return Json::Parse(answer.body);
  }
  Json Call(const std::string& function, const Json& parameters, const std::string& session) {
    return std::as_const(
        static_cast<const Json&>(Ask("POST", "/1.1/functions/" + function, parameters, session)))["result"];
  }
  std::string SignIn(const std::string& name, const std::string& token = "0123456789abcdef") {
    Json body;
    body["authData"]["taptap"] = Json::Object{{"openid", name}, {"access_token", token}};
    body["nickname"] = name;
    return Ask("POST", "/1.1/users", body, "").Get("sessionToken", "");
  }
  Json Save(int version, const std::string& data) { return Json::Object{{"version", version}, {"data", data}}; }
  Json Tower(int season, int score) {
    return Json::Object{{"mode", "tower"},
                        {"seasonId", season},
                        {"nickname", "<size=900>Anna"},
                        {"user_id", "somebody else"},
                        {"scoreData", Json::Object{{"finishWave", 3}, {"totalTime", 60}, {"bestScore", score}}}};
  }

  TestFolder folder;
  Backend backend{folder.path + "/server.db", "game"};
  int status = 0;
};

TEST_F(BackendTest, AnAccountOpensWithItsOwnTokenOnly) {
  EXPECT_NE(SignIn("anna"), "");
  EXPECT_EQ(status, 201);
  EXPECT_NE(SignIn("anna"), "");
  EXPECT_EQ(status, 200);
  EXPECT_EQ(SignIn("anna", "ffffffffffffffff"), "");
  EXPECT_EQ(status, 401);
}

TEST_F(BackendTest, ADatabaseThatCannotBeOpenedThrows) {
  EXPECT_THROW(Backend(folder.path, "game"), std::runtime_error);
}

// The game scrambles its save with the id: with a new one the player would begin anew.
TEST_F(BackendTest, AServerThatLostItsDataKnowsAPlayerByTheSameId) {
  Json body;
  body["authData"]["taptap"] = Json::Object{{"openid", "anna"}, {"access_token", "0123456789abcdef"}};
  const Backend::Request signIn{"POST", "/1.1/users", {}, body.Write(), ""};
  const std::string id = Json::Parse(backend.Handle(signIn).body).Get("objectId", "");
  EXPECT_NE(id, "");
  EXPECT_EQ(Json::Parse(Backend(folder.path + "/next.db", "game").Handle(signIn).body).Get("objectId", ""), id);
}

TEST_F(BackendTest, ABlockedPlayerLosesAccessAtOnce) {
  const std::string anna = SignIn("anna");
  Database(folder.path + "/server.db").Run("UPDATE users SET blocked = 1");
  Ask("GET", "/1.1/classes/GameData", {}, anna);
  EXPECT_EQ(status, 401);
  EXPECT_EQ(SignIn("anna"), "");
}

TEST_F(BackendTest, SavesBelongToTheirPlayer) {
  const std::string anna = SignIn("anna"), ben = SignIn("ben"), saves = "/1.1/classes/GameData";
  const std::string id = Ask("POST", saves, Save(3, "anna's"), anna).Get("objectId", "");
  EXPECT_TRUE(Ask("GET", saves, {}, ben)["results"].Items().empty());
  Ask("PUT", saves + "/" + id, Save(9, "ben's"), ben);
  EXPECT_EQ(status, 404);
  Ask("GET", saves, {}, "' OR 1=1 --");
  EXPECT_EQ(status, 401);
  EXPECT_EQ(Ask("GET", saves, {}, anna)["results"].Items().at(0).Get("data", ""), "anna's");
}

TEST_F(BackendTest, AnOlderSaveDoesNotReplaceANewerOne) {
  const std::string anna = SignIn("anna"), saves = "/1.1/classes/GameData";
  const std::string id = Ask("POST", saves, Save(3, "first"), anna).Get("objectId", "");
  EXPECT_EQ(Ask("PUT", saves + "/" + id, Save(3, "again"), anna, R"({"version":{"$lt":3}})").Get("code", 0), 305);
  EXPECT_EQ(Ask("POST", saves, Save(9, "of a device that knows none"), anna).Get("code", 0), 305);
  Ask("PUT", saves + "/" + id, Save(4, "next"), anna, R"({"version":{"$lt":4}})");
  const Json save = Ask("GET", saves, {}, anna)["results"].Items().at(0);
  EXPECT_EQ(save.Get("data", ""), "next");
  EXPECT_EQ(save.Get("cloudVer", 0), 2);
}

TEST_F(BackendTest, ASeasonRanksRewardsOnceAndEnds) {
  const std::string anna = SignIn("anna"), ben = SignIn("ben");
  const Json mode = Json::Object{{"mode", "tower"}, {"seasonId", 1}};
  Call("getLeaderboardConfig", {}, "");
  EXPECT_EQ(Call("submitScore", Tower(1, 500), anna).Get("code", -1), 0);
  EXPECT_EQ(Call("submitScore", Tower(1, 400), anna).Get("code", -1), 0);  // no record
  Call("submitScore", Tower(1, 900), anna);                                // too soon
  EXPECT_EQ(status, 400);
  EXPECT_EQ(Call("submitScore", Tower(1, 700), ben).Get("code", -1), 0);
  Call("submitScore", Tower(1, 2'000'000'000), ben);
  EXPECT_EQ(status, 400);
  const Json ranking = Call("getLeaderboard", mode, anna);
  ASSERT_EQ(ranking["results"].Items().size(), 2u);
  EXPECT_EQ(ranking["results"].Items()[0].Get("best_score", 0), 700);
  EXPECT_EQ(ranking["results"].Items()[1].Get("nickname", ""), "size=900Anna");
  // A record is found by its mode and id, whatever the season.
  const Json first = Json::Object{{"mode", "tower"}, {"seasonId", 0}, {"id", ranking["results"].Items()[0]["id"]}};
  EXPECT_EQ(Call("getLeaderboardDetail", first, "")["record"].Get("nickname", ""),
            ranking["results"].Items()[0].Get("nickname", ""));

  EXPECT_NE(Call("claimSeasonReward", mode, anna).Get("code", 0), 0);  // it still runs
  backend.EndSeasons();
  EXPECT_EQ(Call("getLeaderboardConfig", {}, "")["configs"].Items()[1].Get("currentSeason", 0), 2);
  EXPECT_EQ(Call("getSeasonResult", mode, anna).Get("rank", 0), 2);
  EXPECT_TRUE(Call("claimSeasonReward", mode, anna).Get("claimed", false));
  EXPECT_NE(Call("claimSeasonReward", mode, anna).Get("code", 0), 0);
}

TEST_F(BackendTest, AClockThatWasWrongForAWhileChangesNoSeason) {
  const auto running = [this] { return Call("getLeaderboardConfig", {}, "")["configs"].Items()[1].Write(); };
  const std::string season = running();
  for (const int year : {2027, 1970}) {
    Calendar::Set(DateTime(year, 1, 5), {});
    running();
    Calendar::Set(DateTime(2026, 1, 5), {});
    EXPECT_EQ(running(), season) << year;
  }
  // Nor does it block later scores.
  const std::string anna = SignIn("anna");
  Calendar::Set(DateTime(2026, 1, 6), {});
  Call("submitScore", Tower(1, 500), anna);
  Calendar::Set(DateTime(2026, 1, 5), {});
  EXPECT_EQ(Call("submitScore", Tower(1, 600), anna).Get("code", -1), 0);
}

TEST_F(BackendTest, AGiftIsGivenOnceAndItsAnswerRepeated) {
  SignIn("anna");
  std::string player = "anna";
  backend.AddGift("DUSK24", "1000003", 5);
  auto redeem = [&](const std::string& nonce, const std::string& code = "DUSK24") {
    const int64_t now = Calendar::UtcNow().UnixSeconds();
    const std::string sign = Crypto::Hex(Crypto::Sha1(std::to_string(now) + nonce + "game"));
    return Ask("POST", "/api/v1.0/cdk/game/submit-simple",
               Json::Object{{"gift_code", code},
                            {"character_id", player},
                            {"nonce_str", nonce},
                            {"timestamp", now},
                            {"sign", sign}},
               "")
        .Get("error", -1);
  };
  EXPECT_EQ(redeem("first"), 0);
  EXPECT_EQ(redeem("first"), 0);
  EXPECT_EQ(redeem("second"), 10004);
  backend.AddGift("dusk24", "1000003", 6);
  EXPECT_EQ(redeem("third", "dusk24"), 10004);
  SignIn("ben");
  player = "ben";
  EXPECT_EQ(redeem("fourth", "Dusk24"), 0);
}
}  // namespace
