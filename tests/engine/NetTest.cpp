#include <dlfcn.h>
#include <gtest/gtest.h>
#include <netdb.h>

#include <atomic>

#include "LocalServer.h"
#include "base/Time.h"
#include "engine/net/Http.h"
#include "engine/net/Udp.h"

// The system's blocking host lookup. For slow.test it fails after 5 seconds; without a network it may take longer.
extern "C" int getaddrinfo(const char* host, const char* service, const addrinfo* wanted, addrinfo** found) {
  static const auto search = reinterpret_cast<decltype(&getaddrinfo)>(dlsym(RTLD_NEXT, "getaddrinfo"));
  if (!host || host != std::string("slow.test")) return search(host, service, wanted, found);
  std::this_thread::sleep_for(std::chrono::seconds(5));
  return EAI_AGAIN;
}

namespace {
std::string Answer(const std::string& status, const std::string& body, const std::string& header = "") {
  return "HTTP/1.1 " + status + "\r\nConnection: close\r\nContent-Length: " + std::to_string(body.size()) + "\r\n" +
         header + "\r\n" + body;
}

std::string Serve(const std::string& request) {
  std::string path = request.substr(request.find('/'), request.find(" HTTP") - request.find('/'));
  if (path == "/echo") return Answer("201 Created", request);
  if (path == "/wrong") return Answer("404 Not Found", "{\"code\":101}");
  if (path == "/large") return Answer("200 OK", std::string(100000, 'x'));
  if (path == "/moved") return Answer("302 Found", "", "Location: /large\r\n");
  if (path == "/away") return Answer("302 Found", "", "Location: http://play.test/\r\n");
  if (path == "/round") return Answer("302 Found", "", "Location: /round\r\n");
  if (path == "/file") return Answer("302 Found", "", "Location: file:///etc/passwd\r\n");
  return "";  // never answers
}

// Frames until the condition holds, two seconds at most.
template <class F>
bool RunUntil(F&& condition) {
  for (int i = 0; i < 400 && !condition(); i++) {
    std::this_thread::sleep_for(std::chrono::milliseconds(5));
    Time.Advance(0.005);
    TaskLoop::Resume();
  }
  return condition();
}

Task<HttpResponse> Send(HttpRequest request) { co_return co_await HttpCall(std::move(request)); }

HttpResponse Ask(HttpRequest request) {
  Task<HttpResponse> task = Send(std::move(request));
  EXPECT_TRUE(RunUntil([&] { return task.IsDone(); }));
  return task.await_resume();
}
}  // namespace

TEST(Http, SendsMethodHeadersAndBody) {
  LocalServer server(Serve);
  for (const char* method : {"GET", "POST", "PUT", "DELETE"}) {
    std::string body = method == std::string("GET") ? "" : "{\"text\":\"\u706b\"}";
    HttpResponse response =
        Ask({.method = method, .url = server.url + "/echo", .headers = {{"X-Key", "k1"}}, .body = body});
    EXPECT_EQ(response.failure, HttpFailure::None) << response.error;
    EXPECT_EQ(response.status, 201);
    EXPECT_TRUE(response.body.starts_with(method + std::string(" /echo HTTP/1.1\r\n"))) << response.body;
    EXPECT_NE(response.body.find("X-Key: k1\r\n"), response.body.npos);
    EXPECT_TRUE(response.body.ends_with("\r\n\r\n" + body));
  }
}

TEST(Http, TellsKindsOfFailureApart) {
  LocalServer server(Serve);
  HttpResponse wrong = Ask({.url = server.url + "/wrong"});
  EXPECT_EQ(wrong.failure, HttpFailure::Status);
  EXPECT_EQ(wrong.status, 404);
  EXPECT_EQ(wrong.body, "{\"code\":101}");
  EXPECT_EQ(Ask({.url = server.url + "/moved"}).body.size(), 100000u);
  EXPECT_EQ(Ask({.url = server.url + "/large", .maxResponseSize = 99999}).failure, HttpFailure::Processing);
  EXPECT_EQ(Ask({.url = server.url + "/round"}).failure, HttpFailure::Processing);
  EXPECT_EQ(Ask({.url = server.url + "/file"}).failure, HttpFailure::Processing);
  EXPECT_EQ(Ask({.url = "file:///etc/passwd"}).failure, HttpFailure::Processing);
  EXPECT_EQ(Ask({.url = server.url + "/echo", .headers = {{"A", "b\r\nX-Key: stolen"}}}).failure,
            HttpFailure::Processing);
  EXPECT_EQ(Ask({.url = server.url + "/silent", .timeLimit = 0.05}).failure, HttpFailure::Connection);
  EXPECT_EQ(Ask({.url = "http://127.0.0.1:1/"}).failure, HttpFailure::Connection);
}

TEST(Http, ASlowHostLookupDoesNotBlockTheGame) {
  using Clock = std::chrono::steady_clock;
  const auto start = Clock::now();
  EXPECT_EQ(Ask({.url = "http://slow.test/", .timeLimit = 0.05}).failure, HttpFailure::Connection);
  EXPECT_LT(Clock::now() - start, std::chrono::seconds(3)) << "the game stands still meanwhile";
}

TEST(Http, LocalRequestsBypassTheProxy) {
  LocalServer server(Serve);
  setenv("http_proxy", "http://127.0.0.1:1", 1);
  EXPECT_EQ(Ask({.url = server.url + "/echo"}).status, 201);
  for (const std::string& url : {std::string("http://play.test/"), server.url + "/away"})
    EXPECT_NE(Ask({.url = url}).error.find("port 1 "), std::string::npos) << "other hosts need the proxy: " << url;
  unsetenv("http_proxy");
}

TEST(Http, CallsOverlapAndEndWithTheirOwner) {
  LocalServer server(Serve);
  struct Panel : Referable {
    int answers = 0;
    Task<> Load(std::string url) {
      co_await HttpCall({.url = url});
      answers++;
    }
  } closed, open;
  closed.Load(server.url + "/silent");
  for (int i = 0; i < 20; i++) open.Load(server.url + "/echo");
  closed.ExpireRefs();
  EXPECT_TRUE(RunUntil([&] { return open.answers == 20; }));
  EXPECT_EQ(closed.answers, 0);
  EXPECT_EQ(TaskLoop::WaitingCount(), 0u);
}

TEST(Udp, AsksAndListensToTheHostItAskedAlone) {
  int server = BoundSocket(SOCK_DGRAM), stranger = BoundSocket(SOCK_DGRAM);
  timeval patience{.tv_sec = 3, .tv_usec = 0};  // a missing request must not hang the test
  setsockopt(server, SOL_SOCKET, SO_RCVTIMEO, &patience, sizeof patience);
  std::thread answering([&] {
    char buffer[64];
    sockaddr_in from{};
    socklen_t size = sizeof from;
    ssize_t count = recvfrom(server, buffer, sizeof buffer, 0, reinterpret_cast<sockaddr*>(&from), &size);
    sendto(stranger, "false", 5, 0, reinterpret_cast<sockaddr*>(&from), size);
    std::this_thread::sleep_for(std::chrono::milliseconds(20));
    if (count > 0) sendto(server, buffer, static_cast<size_t>(count), 0, reinterpret_cast<sockaddr*>(&from), size);
  });
  auto task = SendUdpRequest("127.0.0.1", PortOf(server), "time?", 2);
  EXPECT_TRUE(RunUntil([&] { return task.IsDone(); }));
  EXPECT_EQ(task.await_resume(), "time?");
  answering.join();
  auto silent = SendUdpRequest("127.0.0.1", PortOf(stranger), "time?", 0.03);
  EXPECT_TRUE(RunUntil([&] { return silent.IsDone(); }));
  EXPECT_FALSE(silent.await_resume());
  close(server);
  close(stranger);
}
