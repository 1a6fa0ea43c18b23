// What the game sends to the backend, and what it makes of the answers.
#include "tests/game/online/OnlineFixture.h"

namespace {
struct RequestsTest : OnlineFixture {
  RequestsTest() {
    answer = [this](const std::string& request) {
      sent = request;
      return body;
    };
  }
  template <class T>
  static T Answered(Task<T> task) {
    Settle();
    return task.await_resume();
  }
  std::string FirstLine() const { return sent.substr(0, sent.find(" HTTP")); }
  std::string body = R"({"result":1})", sent;
};
}  // namespace

TEST_F(RequestsTest, AddressesAreEscapedAndLeadNowhereElse) {
  using namespace LeanCloudService;
  Answered(GetAsync(server.url + "/any", "", {{"a b", "1&2=\"é\""}, {"c", "x-_.~*()"}}));
  EXPECT_EQ(FirstLine(), "GET /any?a+b=1%262%3d%22%c3%a9%22&c=x-_.~*()");
  Answered(GetAsync(server.url + "/any", ""));
  EXPECT_EQ(FirstLine(), "GET /any");
  Answered(UpdateObjectWithConditionAsync("Any", "7", {}, Json::Object{{"version", 3}}, ""));
  EXPECT_EQ(FirstLine(), "PUT /1.1/classes/Any/7?where=%7b%22version%22%3a3%7d");
  sent.clear();
  EXPECT_FALSE(Answered(UpdateObjectAsync("Any", "../users", {}, "")).first);
  EXPECT_FALSE(Answered(UpdateUserAsync("..", Json::Object{{"nickname", "Fay"}}, "session")));
  EXPECT_EQ(sent, "");
}

TEST_F(RequestsTest, ARefusalTellsItsReason) {
  body = R"({"code":137,"error":"x"})";
  const std::string url = server.url + "/any";
  const LeanCloudResult result = Answered(LeanCloudService::PostDetailedAsync(url, {}, ""));
  EXPECT_FALSE(result.Success);
  EXPECT_EQ(result.RawErrorText, body);
  ASSERT_TRUE(result.Error);
  EXPECT_EQ(result.Error->code, 137);
  EXPECT_EQ(Answered(LeanCloudService::PutAsync(url, {}, "")), std::pair(false, Json::Parse(body)));
  EXPECT_EQ(Answered(LeanCloudService::PostAsync(url, {}, "")), std::pair(false, Json()));
}

// It may be that of a sign-in, which holds the player's token.
TEST_F(RequestsTest, AnAnswerThatBreaksOffIsNotQuoted) {
  LocalServer breakingOff(
      [](const std::string&) { return "HTTP/1.1 200 OK\r\nContent-Length: 99\r\n\r\n{\"sessionToken\":\"secret"; });
  const LeanCloudResult result = Answered(LeanCloudService::PostDetailedAsync(breakingOff.url, {}, ""));
  EXPECT_FALSE(result.Success);
  EXPECT_EQ(result.RawErrorText.find("secret"), std::string::npos) << result.RawErrorText;
}

TEST_F(RequestsTest, FunctionsAreCalledAsThePlayerOrAsWhomTheyAreTold) {
  for (const auto& [token, used] : {std::pair("", "session"), {"another", "another"}}) {
    EXPECT_TRUE(Answered(LeanCloudService::CallCloudFunctionAsync("any", Json::Object{}, token)));
    EXPECT_NE(sent.find("X-LC-Session: " + std::string(used) + "\r\n"), sent.npos) << token;
  }
}
