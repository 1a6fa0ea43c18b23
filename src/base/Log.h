#pragma once
// The one log. Every message also reaches the listeners (analytics, developer console, tests), with rich text and all.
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

// Calls the listener for every message until the returned object dies. Messages that a listener writes itself reach the
// other output only, so that a listener that fails cannot call itself for ever.
class Listener {
 public:
  explicit Listener(std::function<void(LogLevel, std::string_view)> heard);
  ~Listener();
  Listener(const Listener&) = delete;

 private:
  std::function<void(LogLevel, std::string_view)> heard;
  friend void Write(LogLevel, std::string_view);
};
int ErrorCount();  // errors and fatal errors of this run; a script that must stay clean asks for it
}  // namespace Log

// Runs f and logs what it throws under the given name: the border at which one broken window, row or handler stops.
// The name is read only then.
template <class Name, class F>
void Guarded(const Name& what, F&& f) {
  try {
    f();
  } catch (const std::exception& e) {
    Log::Error("{}: {}", what, e.what());
  }
}
