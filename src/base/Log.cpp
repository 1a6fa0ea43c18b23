#include "base/Log.h"

#include <cstdio>
#include <vector>

namespace {
std::vector<Log::Listener*> listeners;
bool isNotifying = false;
int errorCount = 0;
constexpr const char* Names[] = {"INFO", "WARNING", "ERROR", "FATAL"};
}  // namespace

Log::Listener::Listener(std::function<void(LogLevel, std::string_view)> callback) : callback(std::move(callback)) {
  listeners.push_back(this);
}
Log::Listener::~Listener() { std::erase(listeners, this); }

void Log::Write(LogLevel level, std::string_view text) {
  if (level >= LogLevel::Error) errorCount++;
  std::fprintf(stderr, "[%s] %.*s\n", Names[static_cast<int>(level)], static_cast<int>(text.size()), text.data());
  if (isNotifying) return;
  isNotifying = true;
  for (size_t i = 0; i < listeners.size(); i++) listeners[i]->callback(level, text);
  isNotifying = false;
}

int Log::ErrorCount() { return errorCount; }
