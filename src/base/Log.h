#pragma once
// The one log. Every message also reaches the listeners (analytics, developer console, tests), rich text tags included.
#include <fmt/core.h>

#include <functional>
#include <string>
#include <string_view>

enum class LogLevel { Info, Warning, Error, Fatal };

namespace Log {
void Write(LogLevel level, std::string_view text);

template <class... A>
void Info(fmt::format_string<A...> f, A&&... a) {
  Write(LogLevel::Info, fmt::format(f, std::forward<A>(a)...));
}
template <class... A>
void Warning(fmt::format_string<A...> f, A&&... a) {
  Write(LogLevel::Warning, fmt::format(f, std::forward<A>(a)...));
}
template <class... A>
void Error(fmt::format_string<A...> f, A&&... a) {
  Write(LogLevel::Error, fmt::format(f, std::forward<A>(a)...));
}
template <class... A>
void Fatal(fmt::format_string<A...> f, A&&... a) {
  Write(LogLevel::Fatal, fmt::format(f, std::forward<A>(a)...));
}

// Gets every message while it exists. Messages that a listener writes itself reach only stderr, so that a listener that
// fails cannot call itself for ever.
class Listener {
 public:
  explicit Listener(std::function<void(LogLevel, std::string_view)> callback);
  ~Listener();
  Listener(const Listener&) = delete;

 private:
  std::function<void(LogLevel, std::string_view)> callback;
  friend void Write(LogLevel, std::string_view);
};
int ErrorCount();  // errors and fatal errors of this run; scripts can test for them
}  // namespace Log

// Runs f and logs its exception under the given name, so that one broken window, row or handler does not stop the rest.
// The name is read only on failure.
template <class Name, class F>
void Guarded(const Name& what, F&& f) {
  try {
    f();
  } catch (const std::exception& e) {
    Log::Error("{}: {}", what, e.what());
  }
}
