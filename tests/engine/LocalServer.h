#pragma once
// An HTTP server inside the test. The handler answers each request, on a thread of its own.
#include <netinet/in.h>
#include <sys/socket.h>
#include <unistd.h>

#include <functional>
#include <string>
#include <thread>
#include <vector>

inline sockaddr_in LocalAddress() {
  sockaddr_in address{.sin_family = AF_INET};
  address.sin_addr.s_addr = htonl(INADDR_LOOPBACK);
  return address;
}
inline int PortOf(int socket) {
  sockaddr_in address{};
  socklen_t size = sizeof address;
  getsockname(socket, reinterpret_cast<sockaddr*>(&address), &size);
  return ntohs(address.sin_port);
}
inline int BoundSocket(int kind) {
  int number = socket(AF_INET, kind, 0);
  sockaddr_in address = LocalAddress();
  bind(number, reinterpret_cast<sockaddr*>(&address), sizeof address);
  return number;
}

class LocalServer {
 public:
  // Gets the whole request and returns the whole answer; "" closes the connection only when the test ends.
  using Handler = std::function<std::string(const std::string& request)>;
  explicit LocalServer(Handler handler) : handler(std::move(handler)), listening(BoundSocket(SOCK_STREAM)) {
    listen(listening, 64);
    url = "http://127.0.0.1:" + std::to_string(PortOf(listening));
    accepting = std::thread([this] {
      for (int client; (client = accept(listening, nullptr, nullptr)) >= 0;) {
        clients.push_back(client);
        serving.emplace_back([this, client] { Serve(client); });
      }
    });
  }
  ~LocalServer() {
    shutdown(listening, SHUT_RDWR);
    accepting.join();
    for (int client : clients) shutdown(client, SHUT_RDWR);
    for (std::thread& thread : serving) thread.join();
    for (int client : clients) close(client);
    close(listening);
  }
  std::string url;

 private:
  void Serve(int client) {
    std::string request;
    char buffer[4096];
    while (!IsWhole(request)) {
      ssize_t count = recv(client, buffer, sizeof buffer, 0);
      if (count <= 0) return;
      request.append(buffer, count);
    }
    std::string answer = handler(request);
    if (answer.empty()) return;
    for (size_t sent = 0; sent < answer.size();) {
      ssize_t count = send(client, answer.data() + sent, answer.size() - sent, MSG_NOSIGNAL);
      if (count <= 0) break;
      sent += count;
    }
    shutdown(client, SHUT_RDWR);
  }
  static bool IsWhole(const std::string& request) {
    size_t body = request.find("\r\n\r\n"), length = request.find("Content-Length: ");
    if (body == request.npos) return false;
    return length == request.npos || request.size() >= body + 4 + std::stoul(request.substr(length + 16));
  }
  Handler handler;
  int listening;
  std::vector<int> clients;
  std::vector<std::thread> serving;
  std::thread accepting;
};
