#include "game/online/ChannelUtils.h"

#include <stdexcept>

#include "base/File.h"
#include "base/Json.h"
#include "base/Log.h"
#include "base/Utf8.h"
#include "engine/Content.h"
#include "engine/net/Http.h"

static ChannelConfigData chosen{.channelName = "default"};
static std::string chosenFile;  // "" for a build without any

void ChannelUtils::Open(std::string channel) {
  const std::string folder = Content::Folder() + "/" + ChannelConfigFolder, own = folder + "/channel.txt";
  auto fileOf = [&folder](const std::string& name) { return File::Inside(folder, name + ".json"); };
  std::string path;
  if (channel.empty()) {
    const std::string name = File::Exists(own) ? "channel_" + std::string(Trimmed(File::Read(own))) : DefaultConfigName;
    path = File::Exists(fileOf(name)) ? fileOf(name) : fileOf(DefaultConfigName);
    if (!File::Exists(path)) return Log::Error("未找到渠道配置文件: {} 或 {}", name, DefaultConfigName);
  } else {
    path = channel.ends_with(".json") ? channel : fileOf("channel_" + channel);
    if (!File::Exists(path)) throw std::runtime_error("There is no channel file " + path);
  }
  chosenFile = path;
  Refresh();
}
void ChannelUtils::Refresh() try {
  if (HasFile()) chosen = FromJsonStrictly<ChannelConfigData>(Json::Parse(File::Read(chosenFile)));
} catch (const std::invalid_argument& e) {
  throw std::invalid_argument(chosenFile + ": " + e.what());
}
bool ChannelUtils::HasFile() { return !chosenFile.empty(); }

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

bool ChannelUtils::IsSafe(const std::string& url) { return url.starts_with("https://") || IsOnThisMachine(url); }
