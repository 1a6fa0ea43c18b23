#pragma once
// A player who is signed in to a server inside the test.
#include <thread>

#include "engine/net/Http.h"
#include "game/online/AuthManager.h"
#include "game/online/ChannelUtils.h"
#include "tests/engine/LocalServer.h"
#include "tests/game/screens/ScreenFixture.h"

struct OnlineFixture : ScreenFixture {
  OnlineFixture() {
    const std::string url = server.url;
    File::Write(Path("channel.json"), Json(Json::Object{{"channelName", "test"},
                                                        {"enableLeanCloud", true},
                                                        {"leanCloudAppId", "id"},
                                                        {"leanCloudAppKey", "key"},
                                                        {"leanCloudApiBaseUrl", url},
                                                        {"leanCloudEngineBaseUrl", url},
                                                        {"storeClientId", "game"},
                                                        {"giftCodeBaseUrl", url}})
                                          .Write());
    StartUp();
    ChannelUtils::Open(Path("channel.json"));
    AuthManager::Instance().CurrentUser = LeanCloudUser{.objectId = "anna", .sessionToken = "session"};
  }
  ~OnlineFixture() override {
    File::Write(Path("channel.json"), R"({"channelName":"default"})");
    ChannelUtils::Open(Path("channel.json"));
  }
  static void Settle() {
    for (int quiet = 0; quiet < 3; quiet = HttpCall::IsAnyRunning() ? 0 : quiet + 1) {
      Save();  // some requests wait for the file first
      std::this_thread::sleep_for(std::chrono::milliseconds(1));
    }
    RunFrames(3);
  }

  std::function<std::string(const std::string& request)> answer;  // a body; one with a code is a refusal
  LocalServer server{[this](const std::string& request) {
    const std::string body = answer(request);
    return (body.starts_with(R"({"code":)") ? "HTTP/1.1 400 No" : "HTTP/1.1 200 OK") +
           ("\r\nConnection: close\r\nContent-Length: " + std::to_string(body.size())) + "\r\n\r\n" + body;
  }};
};
