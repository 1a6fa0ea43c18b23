#include "game/online/ChannelUtils.h"

#include <stdexcept>

#include "base/File.h"
#include "base/Json.h"
#include "base/Utf8.h"
#include "engine/Content.h"

static ChannelConfigData chosen{.channelName = "default"};

void ChannelUtils::Open(std::string channel) {
  const std::string folder = Content::Folder() + "/ChannelConfig";
  if (channel.empty()) channel = Trimmed(File::Read(folder + "/channel.txt"));
  const std::string path = channel.ends_with(".json") ? channel : File::Inside(folder, "channel_" + channel + ".json");
  if (!File::Exists(path)) throw std::runtime_error("There is no channel " + channel + " in " + folder);
  chosen = FromJsonStrictly<ChannelConfigData>(Json::Parse(File::Read(path)));
}

const ChannelConfigData& ChannelUtils::Data() { return chosen; }

std::string ChannelUtils::GetCdnUrl() {
  std::string url = chosen.cdnBaseUrl;
  if (url.empty()) return "";
  if (!url.ends_with('/')) url += '/';
  for (const std::string& part : {chosen.channelName, chosen.version})
    if (!part.empty()) url += part + '/';
  return url;
}
std::string ChannelUtils::GetResUrl() { return GetCdnUrl() + "StreamingAssets/package/DefaultPackage"; }

bool ChannelUtils::IsSafe(const std::string& url) {
  return url.starts_with("https://") || url.starts_with("http://127.0.0.1:") || url.starts_with("http://localhost:");
}
