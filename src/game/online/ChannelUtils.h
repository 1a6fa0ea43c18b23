#pragma once
// How this build is published: its channel, its version, and its servers. One file for each channel lies in
// content/ChannelConfig; channel.txt names the one that is used by default.
#include "base/Record.h"
#include "game/common/GameVersion.h"

struct ChannelConfigData {
  std::string version = GameVersion;
  std::string channelName;
  std::string cdnBaseUrl;        // newer content lies there; "" for none
  bool enableLeanCloud = false;  // false: the game plays offline, without servers
  std::string leanCloudAppId, leanCloudAppKey;
  std::string leanCloudApiBaseUrl;     // users and saves
  std::string leanCloudEngineBaseUrl;  // functions: clock, leaderboards, analytics
  std::string storeClientId, giftCodeBaseUrl;
  std::string communityUrl, reviewUrl;  // pages for the browser; "" for none
  RECORD(ChannelConfigData, version, channelName, cdnBaseUrl, enableLeanCloud, leanCloudAppId, leanCloudAppKey,
         leanCloudApiBaseUrl, leanCloudEngineBaseUrl, storeClientId, giftCodeBaseUrl, communityUrl, reviewUrl)
};

namespace ChannelUtils {
inline const std::string ChannelConfigFolder = "ChannelConfig";  // in the folder of the content
inline const std::string DefaultConfigName = "channel_default";  // for a build whose own channel has no file

// Once at start: the name of a channel or the path of a .json file, or "" for the channel of this build, else the
// default one. Throws when a given channel does not exist, or when the file is invalid.
void Open(std::string channel);
void Refresh();  // reads its file again
bool HasFile();  // false for a build without any
const ChannelConfigData& Data();
inline std::string GetChannelName() { return Data().channelName; }
inline std::string GetVersion() { return Data().version; }
std::string GetCdnUrl();  // of this channel and version, with "/" at the end; "" for none
std::string GetResUrl();
// Whether tokens, codes and saves may be sent there: by https, or to this machine.
bool IsSafe(const std::string& url);
}  // namespace ChannelUtils
