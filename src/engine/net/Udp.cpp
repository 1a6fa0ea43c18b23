#include "engine/net/Udp.h"

#include <netdb.h>
#include <sys/socket.h>
#include <unistd.h>

#include <atomic>
#include <cerrno>
#include <thread>

#include "base/Time.h"

namespace {
struct Search {
  std::atomic<bool> isOver = false;
  std::optional<sockaddr_storage> address;
};

// getaddrinfo blocks, without a network for half a minute. So it has a detached thread of its own: on the shared worker
// it would hold up a save.
std::shared_ptr<Search> Find(std::string host, int port) {
  auto search = std::make_shared<Search>();
  std::thread([search, host = std::move(host), port] {
    addrinfo wanted{.ai_family = AF_INET, .ai_socktype = SOCK_DGRAM}, *found = nullptr;
    if (getaddrinfo(host.c_str(), std::to_string(port).c_str(), &wanted, &found) == 0) {
      std::copy_n(reinterpret_cast<char*>(found->ai_addr), found->ai_addrlen,
                  reinterpret_cast<char*>(&search->address.emplace()));
      freeaddrinfo(found);
    }
    search->isOver = true;
  }).detach();
  return search;
}

class Socket {
 public:
  // Connected, so that the system drops datagrams from others.
  explicit Socket(const sockaddr_storage& to) : number(socket(AF_INET, SOCK_DGRAM | SOCK_NONBLOCK | SOCK_CLOEXEC, 0)) {
    isOpen = connect(number, reinterpret_cast<const sockaddr*>(&to), sizeof(sockaddr_in)) == 0;
  }
  ~Socket() { close(number); }
  Socket(const Socket&) = delete;

  bool Send(const std::string& message) {
    return isOpen && send(number, message.data(), message.size(), 0) == static_cast<ssize_t>(message.size());
  }
  // False while there is no answer yet. An error, such as a closed port, ends the wait without one.
  bool Receive(std::optional<std::string>& answer) {
    char buffer[2048];
    ssize_t count = recv(number, buffer, sizeof buffer, 0);
    if (count >= 0) answer.emplace(buffer, count);
    return count >= 0 || (errno != EAGAIN && errno != EINTR);
  }

 private:
  int number;
  bool isOpen;
};
}  // namespace

Task<std::optional<std::string>> SendUdpRequest(std::string host, int port, std::string message, double seconds) {
  double end = Time.real + seconds;
  auto search = Find(std::move(host), port);
  co_await Until([&] { return search->isOver || Time.real > end; });
  std::optional<std::string> answer;
  if (!search->isOver || !search->address) co_return answer;
  Socket socket(*search->address);
  if (!socket.Send(message)) co_return answer;
  co_await Until([&] { return socket.Receive(answer) || Time.real > end; });
  co_return answer;
}
