#pragma once
// Calls to the phone's own side of the app. On a computer there is none, and they do nothing.
#include "base/Hook.h"
#include "base/Json.h"

struct PlatformBridge {
  // `data` is a list of names and values: "stage,1-2,time,63"; null when the event brings none.
  Hook<void(const std::string& eventName, const std::string* data)> AnalyticsCustom;
};
inline PlatformBridge Platform;

void ForwardEvent(const std::string& eventName, const Json::Object& data);
