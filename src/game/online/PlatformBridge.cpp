#include "game/online/PlatformBridge.h"

namespace {
std::string TextOf(const Json& value) {
  if (const auto* text = value.As<std::string>()) return *text;
  if (const bool* flag = value.As<bool>()) return *flag ? "True" : "False";
  return value.Write();
}
}  // namespace

void ForwardEvent(const std::string& eventName, const Json::Object& data) {
  if (!Platform.AnalyticsCustom) return;
  std::string text;
  for (const auto& [name, value] : data) text += (text.empty() ? "" : ",") + name + "," + TextOf(value);
  Platform.AnalyticsCustom(eventName, data.empty() ? nullptr : &text);
}
