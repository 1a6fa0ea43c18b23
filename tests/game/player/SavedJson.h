#pragma once
#include <fmt/format.h>
#include <gtest/gtest.h>

#include "base/Json.h"

// Whether everything that was saved is still there; there may be more. A failure names the first difference.
inline testing::AssertionResult Holds(const Json& now, const Json& saved, const std::string& name) {
  if (now.As<Json::Object>() && saved.As<Json::Object>()) {
    for (const auto& [member, value] : saved.Members())
      if (auto result = Holds(now[member], value, name + "." + member); !result) return result;
    return testing::AssertionSuccess();
  }
  if (saved.As<Json::Array>() && now.Items().size() == saved.Items().size()) {
    for (size_t i = 0; i < saved.Items().size(); i++)
      if (auto result = Holds(now.Items()[i], saved.Items()[i], fmt::format("{}[{}]", name, i)); !result) return result;
    return testing::AssertionSuccess();
  }
  if (now == saved) return testing::AssertionSuccess();
  return testing::AssertionFailure() << name << " was " << saved.Write() << " and is now " << now.Write();
}
