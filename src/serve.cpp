// The server of a developer, a tester, or somebody with a few friends: answers on this machine only, over plain HTTP.
// For others, put a proxy with a certificate in front of it. tools/server starts it.
#include <cstdio>
#include <filesystem>
#include <mutex>
#include <stdexcept>

#define CPPHTTPLIB_LISTEN_BACKLOG 64
#include <httplib.h>

#include "base/File.h"
#include "server/Backend.h"

namespace {
constexpr char Help[] =
    "tools/server [--channel FILE.json] [--data FOLDER] [command]\n"
    "  (no command)           serves the channel, content/ChannelConfig/channel_local.json when none is given\n"
    "  gift CODE ITEM COUNT   a code that every player may redeem once\n"
    "  news TEXT              for the community page; players see that there is something new\n"
    "  nonsense               serves answers that are none, to see what the game makes of them\n"
    "  end-seasons            closes the running seasons of the leaderboards; the next ones begin\n";
constexpr size_t LargestRequest = 4 << 20;  // bytes
constexpr size_t MostConnections = 256;
constexpr int TimeLimit = 10;  // seconds for a request to arrive

struct Channel {
  std::string id, key, storeClientId;
  int port = 0;
};
Channel ReadChannel(const std::string& path) {
  const Json file = Json::Parse(File::Read(path));
  const std::string url = file.Get("leanCloudApiBaseUrl", "");
  return {file.Get("leanCloudAppId", ""), file.Get("leanCloudAppKey", ""), file.Get("storeClientId", ""),
          std::stoi(url.substr(url.rfind(':') + 1))};
}

int Serve(Backend& backend, const Channel& channel, bool talksNonsense) {
  httplib::Server server;
  std::mutex oneAtATime;
  auto handle = [&](const httplib::Request& request, httplib::Response& response) {
    if (talksNonsense) return response.set_content("<html>Welcome to the hotel", "text/html");
    if (request.path.starts_with("/community")) {
      std::scoped_lock lock(oneAtATime);
      if (request.path == "/community") return response.set_content(backend.NewsPage(), "text/html");
      const int64_t since = std::atoll(request.get_param_value("since").c_str());
      return response.set_content(std::to_string(backend.CountNews(since)), "text/plain");
    }
    const bool isStore = request.path.starts_with("/api/");  // which knows no keys, but signatures
    if (!isStore &&
        (request.get_header_value("X-LC-Id") != channel.id || request.get_header_value("X-LC-Key") != channel.key)) {
      response.status = 401;
      return response.set_content(R"({"code":401,"error":"Unknown game."})", "application/json");
    }
    Backend::Request asked{request.method, request.path, {}, request.body, request.get_header_value("X-LC-Session")};
    for (const auto& [name, value] : request.params) asked.parameters.emplace(name, value);
    std::scoped_lock lock(oneAtATime);
    Backend::Answer answer = backend.Handle(asked);
    response.status = answer.status;
    response.set_content(answer.body, "application/json");
  };
  server.Get(".*", handle);
  server.Post(".*", handle);
  server.Put(".*", handle);
  server.set_payload_max_length(LargestRequest);
  server.set_read_timeout(TimeLimit);
  server.set_write_timeout(TimeLimit);
  server.set_tcp_nodelay(true);
  // A game keeps its connection for the next request, and each one holds a thread meanwhile.
  server.new_task_queue = [] { return new httplib::ThreadPool(MostConnections); };
  std::printf("Serving on port %d. Play against it: ./play --channel local\n", channel.port);
  std::fflush(stdout);
  if (server.listen("127.0.0.1", channel.port)) return 0;
  std::fprintf(stderr, "Port %d is taken\n", channel.port);
  return 1;
}
}  // namespace

int main(int count, char** arguments) try {
  std::vector<std::string> words(arguments + 1, arguments + count);
  auto take = [&](std::string_view option, std::string fallback) {
    for (size_t i = 0; i + 1 < words.size(); i++)
      if (words[i] == option) {
        fallback = words[i + 1];
        words.erase(words.begin() + static_cast<std::ptrdiff_t>(i), words.begin() + static_cast<std::ptrdiff_t>(i + 2));
        break;
      }
    return fallback;
  };
  const Channel channel = ReadChannel(take("--channel", "content/ChannelConfig/channel_local.json"));
  const std::string data = take("--data", "build/server");
  std::filesystem::create_directories(data);
  Backend backend(data + "/server.db", channel.storeClientId);
  const bool talksNonsense = words.size() == 1 && words[0] == "nonsense";
  if (words.empty() || talksNonsense) return Serve(backend, channel, talksNonsense);
  if (words[0] == "gift" && words.size() == 4) return backend.AddGift(words[1], words[2], std::stoi(words[3])), 0;
  if (words[0] == "news" && words.size() == 2) return backend.AddNews(words[1]), 0;
  if (words[0] == "end-seasons" && words.size() == 1) return backend.EndSeasons(), 0;
  return std::fputs(Help, stderr), 2;
} catch (const std::exception& e) {
  std::fprintf(stderr, "%s\n", e.what());
  return 2;
}
