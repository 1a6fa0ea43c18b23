// The server for developers, testers and small groups of friends: listens on this machine only, over plain HTTP. Others
// connect through a proxy with a certificate: docs/server.md. tools/server starts it.
#include <httplib.h>
#include <malloc.h>
#include <sys/socket.h>

#include <algorithm>
#include <cerrno>
#include <cstdio>
#include <cstdlib>
#include <cstring>
#include <filesystem>
#include <mutex>
#include <stdexcept>

#include "base/File.h"
#include "base/Log.h"
#include "game/config/ConfigSystem.h"
#include "game/config/Item.h"
#include "server/Backend.h"

namespace {
constexpr char Help[] =
    "Usage: tools/server [--channel FILE.json] [--data FOLDER] [COMMAND]\n"
    "Without a command it runs the online services of the game on this machine.\n"
    "\n"
    "  --channel FILE.json   port, app id and key, as in the channel file of the players;\n"
    "                        default content/ChannelConfig/channel_local.json\n"
    "  --data FOLDER         where the database is; default ~/.local/share/duskward-server\n"
    "\n"
    "Commands\n"
    "  gift CODE ITEM COUNT  adds a gift code that every player can redeem once. Repeat it\n"
    "                        with the same CODE and another ITEM to give both\n"
    "  news TEXT             adds TEXT to the community page; players see that it is new\n"
    "  end-seasons           ends the running seasons of the leaderboards and starts new ones\n"
    "  nonsense              for tests: answers every request with invalid data\n"
    "\n"
    "docs/server.md describes how to run it for friends.\n";
constexpr size_t LargestRequest = 16 << 20;  // bytes: a save with all finds of three years
constexpr size_t MostConnections = 256;
constexpr int TimeLimit = 10;  // seconds without progress after which a connection is closed

struct Channel {
  std::string path, id, key, storeClientId;
  int port = 8720;  // for https channels, whose URL is that of the proxy
};
Channel ReadChannel(const std::string& path) try {
  const Json file = Json::Parse(File::Read(path));
  Channel channel{path, file.Get("leanCloudAppId", ""), file.Get("leanCloudAppKey", ""), file.Get("storeClientId", "")};
  const std::string url = file.Get("leanCloudApiBaseUrl", "");
  if (url.starts_with("http://127.0.0.1:") || url.starts_with("http://localhost:"))
    channel.port = ReadText<uint16_t>(url.substr(url.rfind(':') + 1));
  else if (!url.starts_with("https://"))
    throw std::invalid_argument("leanCloudApiBaseUrl must begin with https://, or be http://127.0.0.1:PORT");
  return channel;
} catch (const std::invalid_argument& e) {
  throw std::runtime_error(path + ": " + e.what());
}

void AnswerCommunity(Backend& backend, const httplib::Request& request, httplib::Response& response) {
  if (request.path == "/community") return response.set_content(backend.NewsPage(), "text/html");
  const int64_t since = std::atoll(request.get_param_value("since").c_str());
  response.set_content(std::to_string(backend.CountNews(since)), "text/plain");
}

bool HasKey(const httplib::Request& request, const Channel& channel) {
  return request.get_header_value("X-LC-Id") == channel.id && request.get_header_value("X-LC-Key") == channel.key;
}

void Answer(Backend& backend, const Channel& channel, const httplib::Request& request, httplib::Response& response) {
  if (request.path.starts_with("/community")) return AnswerCommunity(backend, request, response);
  const bool isStore = request.path.starts_with("/api/");  // signed requests without keys
  if (!isStore && !HasKey(request, channel)) {
    if (request.has_header("X-LC-Id"))
      Log::Warning("A game was refused: the app id or key in its channel file differs from this server's");
    response.status = 401;
    return response.set_content(R"({"code":401,"error":"Unknown game."})", "application/json");
  }
  Backend::Request asked{request.method, request.path, {}, request.body, request.get_header_value("X-LC-Session")};
  for (const auto& [name, value] : request.params) asked.parameters.emplace(name, value);
  Backend::Answer answer = backend.Handle(asked);
  response.status = answer.status;
  response.set_content(answer.body, "application/json");
}

int Serve(Backend& backend, const Channel& channel, bool talksNonsense) {
  mallopt(M_ARENA_MAX, 1);  // else nearly every thread keeps memory for the largest save that it has seen
  httplib::Server server;
  std::mutex oneAtATime;  // neither the backend nor the log is thread-safe
  auto handle = [&](const httplib::Request& request, httplib::Response& response) {
    if (talksNonsense) return response.set_content("<html>Welcome to the hotel", "text/html");
    std::scoped_lock lock(oneAtATime);
    Answer(backend, channel, request, response);
  };
  server.Get(".*", handle);
  server.Post(".*", handle);
  server.Put(".*", handle);
  server.set_payload_max_length(LargestRequest);
  server.set_read_timeout(TimeLimit);
  server.set_write_timeout(TimeLimit);
  server.set_tcp_nodelay(true);
  // A game keeps its connection open for the next request, and each one occupies a thread.
  server.new_task_queue = [] { return new httplib::ThreadPool(MostConnections); };
  // httplib's default, SO_REUSEPORT, would let a second server take half of the requests.
  int listening = -1;
  server.set_socket_options([&listening](int socket) {
    const int yes = 1;
    setsockopt(socket, SOL_SOCKET, SO_REUSEADDR, &yes, sizeof yes);
    listening = socket;
  });
  if (!server.bind_to_port("127.0.0.1", channel.port)) {
    std::fprintf(stderr, "Cannot open port %d: %s\n", channel.port, std::strerror(errno));
    return 1;
  }
  listen(listening, MostConnections);  // the library's backlog is 5, and clients beyond it retry only a second later
  std::printf("Serving on port %d. Play against it: ./play --channel '%s'\n", channel.port, channel.path.c_str());
  std::fflush(stdout);
  return server.listen_after_bind() ? 0 : 1;
}

void AddGift(Backend& backend, const std::string& code, const std::string& item, int count) {
  if (!Tables::TbItemBaseInfo.GetOrDefault(ReadText<int>(item)))
    throw std::invalid_argument("There is no item " + item + "; content/tables/constants.table lists some");
  if (count < 1) throw std::invalid_argument("COUNT must be at least 1");
  backend.AddGift(code, item, count);
}
}  // namespace

int main(int count, char** arguments) try {
  std::vector<std::string> words(arguments + 1, arguments + count);
  auto take = [&](const std::string& option, std::string fallback) {
    const auto found = std::ranges::find(words, option);
    if (found == words.end()) return fallback;
    if (found + 1 == words.end()) throw std::runtime_error(option + " needs a value");
    fallback = found[1];
    words.erase(found, found + 2);
    return fallback;
  };
  if (words == std::vector<std::string>{"--help"}) return std::fputs(Help, stdout), 0;
  const std::filesystem::path build = std::filesystem::read_symlink("/proc/self/exe").parent_path();
  const char* home = std::getenv("HOME");
  const std::string data = take("--data", std::string(home ? home : ".") + "/.local/share/duskward-server");
  const Channel channel =
      ReadChannel(take("--channel", build.parent_path() / "content/ChannelConfig/channel_local.json"));
  std::filesystem::create_directories(data);
  Backend backend(data + "/server.db", channel.storeClientId);
  const bool talksNonsense = words.size() == 1 && words[0] == "nonsense";
  if (words.empty() || talksNonsense) return Serve(backend, channel, talksNonsense);
  ConfigSystem::Open(build / "tables");
  if (words[0] == "gift" && words.size() == 4) {
    AddGift(backend, words[1], words[2], ReadText<int>(words[3]));
    return 0;
  }
  if (words[0] == "news" && words.size() == 2) {
    backend.AddNews(words[1]);
    return 0;
  }
  if (words[0] == "end-seasons" && words.size() == 1) {
    backend.EndSeasons();
    return 0;
  }
  std::fprintf(stderr, "Unknown or incomplete command: %s\n%s", words[0].c_str(), Help);
  return 2;
} catch (const std::exception& e) {
  std::fprintf(stderr, "%s\n", e.what());
  return 2;
}
