#pragma once
// How this build is published: its name among the channels, its version, and whom it asks online. One file for each
// channel lies in content/ChannelConfig; channel.txt names the one that is played when nobody says otherwise.
#include "base/Record.h"
#include "game/common/GameVersion.h"

struct ChannelConfigData {
  std::string version = GameVersion;
  std::string channelName;
  std::string cdnBaseUrl;        // newer content lies there; "" for none
  bool enableLeanCloud = false;  // false: the game plays offline and asks nobody
  std::string leanCloudAppId, leanCloudAppKey;
  std::string leanCloudApiBaseUrl;     // users and saves
  std::string leanCloudEngineBaseUrl;  // functions: clock, leaderboards, analytics
  std::string storeClientId, giftCodeBaseUrl;
  std::string communityUrl, reviewUrl;  // pages for the browser; "" for none
  RECORD(ChannelConfigData, version, channelName, cdnBaseUrl, enableLeanCloud, leanCloudAppId, leanCloudAppKey,
         leanCloudApiBaseUrl, leanCloudEngineBaseUrl, storeClientId, giftCodeBaseUrl, communityUrl, reviewUrl)
};

namespace ChannelUtils {
// Once at start: a name or the path of a file elsewhere, which throws when there is none, or "" for the channel of this
// build, without which it plays the default one.
void Open(std::string channel);
const ChannelConfigData& Data();
inline std::string GetChannelName() { return Data().channelName; }
inline std::string GetVersion() { return Data().version; }
std::string GetCdnUrl();  // of this channel and version, with "/" at the end; "" for none
std::string GetResUrl();
// Tokens, codes and saves travel to these addresses: in the clear only to a server on this machine.
bool IsSafe(const std::string& url);
}  // namespace ChannelUtils
