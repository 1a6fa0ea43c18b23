#include "game/online/LeanCloudSaveManager.h"

#include "base/Log.h"
#include "engine/net/Http.h"
#include "game/common/DateUtils.h"
#include "game/online/AuthManager.h"
#include "game/online/ChannelUtils.h"
#include "game/online/SavedGame.h"
#include "game/player/GameData.h"
#include "game/player/StageData.h"
#include "game/save/DataManager.h"
#include "game/save/GameSaveStore.h"

namespace {
constexpr char SAVE_CLASS_NAME[] = "GameData", SAVE_DATA_KEY[] = "data";
// Seconds of real time.
constexpr double AUTO_SAVE_INTERVAL_SECONDS = 180, RetryInterval = 60, LongestFarewell = 2;

Json GetUserPointer(const LeanCloudUser& user) { return ToJson(LCUserPoint{.objectId = user.objectId}); }

Json BuildSavePayload(int version, const LeanCloudUser& user) {
  Json payload;
  payload["version"] = version;
  payload[SAVE_DATA_KEY] = GameSaveStore::GetJsonRoot();
  payload["lastSaveTime"] = ToJson(LeanCloudDate{.iso = LeanCloudService::DateText(Util::DateUtils::GetServerTime())});
  payload["user"] = GetUserPointer(user);
  payload["playTime"] = GameSaveStore::GetInt("GamePlayTime");
  payload["lastNormalStage"] = Stages().LastFinishNormalStageInfo.ToString();
  payload["ACL"] = Json::Object{{user.objectId, Json::Object{{"read", true}, {"write", true}}},
                                {"*", Json::Object{{"read", false}}}};
  payload["shortId"] = user.shortId;
  payload["dataVer"] = GameData::DataVer;
  payload["appVer"] = ChannelUtils::GetVersion();
  payload["cloudVer"] = Json::Object{{"__op", "Increment"}, {"amount", 1}};
  return payload;
}

const bool updatesHistory = GameSaveStore::UpdateHistory.Set([] {
  if (LeanCloudSaveManager::IsValid()) LeanCloudSaveManager::Instance().UpdateHistory();
});
}  // namespace

// Saves and uploads at once: the player may switch devices. The save store's own listener would write too late.
void LeanCloudSaveManager::Init() {
  const auto sendNow = [this] {
    GameSaveStore::SaveAtOnce();
    if (std::exchange(waitsForFile, false)) _isSaving = false;  // the one that waits is older
    constexpr bool isForced = false, isLeaving = true;
    SaveToCloud(isForced, isLeaving);
    HttpCall::FinishAll(LongestFarewell);
  };
  atPause = FrameHook::Add(FrameHook::Pause, sendNow);
  atQuit = FrameHook::Add(FrameHook::Quit, sendNow);
  InitializeCloudSync();
}

// A player who began without a network is signed in as soon as there is one.
Task<> LeanCloudSaveManager::InitializeCloudSync() {
  AuthManager& auth = AuthManager::Instance();
  co_await auth.SignIn();
  bool isAnswered = co_await LoadFromCloud();
  isStarting = false;
  while (!isAnswered) {
    if (auth.IsBlackList()) co_return;
    co_await DelayReal(RetryInterval);
    if (!auth.IsLoggedIn()) co_await auth.AutoLogin();
    isAnswered = co_await LoadFromCloud();
  }
  AutoSaveLoop();
}
Task<> LeanCloudSaveManager::AutoSaveLoop() {
  AuthManager& auth = AuthManager::Instance();
  while (true) {
    co_await DelayReal(AUTO_SAVE_INTERVAL_SECONDS);
    if (isRefused || !auth.IsLoggedIn()) co_await auth.AutoLogin();
    co_await SaveToCloud(false);
  }
}

Task<bool> LeanCloudSaveManager::LoadFromCloud() {
  _cloudVersion.reset();
  if (!AuthManager::Instance().IsLoggedIn()) co_return false;
  const LeanCloudUser user = *AuthManager::Instance().CurrentUser;
  Json where;
  where["user"] = GetUserPointer(user);
  LeanCloudResult answer = co_await LeanCloudService::QueryObjectsAsync(
      SAVE_CLASS_NAME, {{"where", where.Write()}, {"order", "-version"}, {"limit", "1"}}, user.sessionToken);
  isRefused = answer.Error && answer.Error->code != 0;
  if (!answer.Success) {
    Log::Error("从云端加载存档失败！后续将只使用本地存档。");
    co_return false;
  }
  try {
    if (!std::as_const(answer.Data)["results"].As<Json::Array>()) throw std::runtime_error("no list");
    const Json::Array& results = std::as_const(answer.Data)["results"].Items();
    LCObjectData copy = results.empty() ? LCObjectData{} : FromJson<LCObjectData>(results.front());
    _saveObjectId = copy.objectId;
    _cloudVersion = copy.version;
    state = StateAfter(copy);
    arrived.reset();
    if (state == State::Undecided) arrived = std::move(copy);
  } catch (const std::exception&) {  // its what() may quote the save
    Log::Error("从云端加载存档时发生异常");
  }
  co_return _cloudVersion.has_value();
}

LeanCloudSaveManager::State LeanCloudSaveManager::StateAfter(const LCObjectData& answer) {
  if (answer.dataVer > GameData::DataVer) return State::Outdated;
  // A game started offline goes on meanwhile: only another game needs the loading screen.
  const bool isPlayed = state == State::Decided || (!isStarting && GameData::IsValid() &&
                                                    GameSaveStore::GetUserId() == AuthManager::Instance().UserId());
  const bool isOlder = isPlayed && UpdateHistory().Contains(GameHistory::Of(answer.data));
  const bool isLost = state == State::Decided && ProgressChecksum(answer.data).empty();  // by the server
  return isOlder || isLost ? State::Decided : State::Undecided;
}

GameHistory LeanCloudSaveManager::UpdateHistory() {
  const std::string mark = ProgressChecksum(GameSaveStore::GetDocument());
  GameHistory history = GameHistory::Load();
  if (mark.empty() || (mark == history.mark && !history.changes.empty())) return history;
  history.Add(run, ++lastChange);
  history.mark = mark;
  history.Store();
  return history;
}

// Changes made during an upload go with the next one. Without changes it checks for a newer copy from another device.
Task<> LeanCloudSaveManager::SaveToCloud(bool force, bool isLeaving) {
  const AuthManager& auth = AuthManager::Instance();
  // False until decided, and once the store is closed.
  const bool isOwnSave = GameSaveStore::GetUserId() == auth.UserId();
  const bool mayAsk = state != State::Outdated && GameSaveStore::IsAllowSave && auth.IsLoggedIn() && isOwnSave;
  if (_isSaving || !mayAsk) co_return;
  DataManager::WritePending();
  _isSaving = true;
  const bool hasNews = state == State::Decided && (force || uploadedRevision != GameSaveStore::Revision());
  try {
    if (!hasNews || !_cloudVersion) {
      co_await LoadFromCloud();
      isLeaving = false;  // the game goes on
    }
    if (hasNews && _cloudVersion && state == State::Decided) co_await Upload(isLeaving);
  } catch (const std::exception& e) {
    Log::Error("云同步上传时发生异常: {}", e.what());
  }
  _isSaving = false;
}

Task<> LeanCloudSaveManager::Upload(bool isLeaving) {
  if (!AuthManager::Instance().IsLoggedIn()) co_return;
  const LeanCloudUser user = *AuthManager::Instance().CurrentUser;
  const int seen = *_cloudVersion;  // copied: a newer save found while this waits must not be overwritten
  const int version = std::max(GameSaveStore::GetVersion(), seen) + 1;  // higher than any copy before
  GameSaveStore::SetInt("version", version, false);
  UpdateHistory();
  const int64_t revision = GameSaveStore::Revision();
  Json payload = BuildSavePayload(version, user);
  // Writes the file first: a game killed with an older one would take this upload for that of another device.
  if (GameSaveStore::IsDirty() && !isLeaving) {
    waitsForFile = true;
    co_await GameSaveStore::SaveDataOnDemand();
    if (!std::exchange(waitsForFile, false)) co_return;
  }
  LeanCloudResult result;
  if (_saveObjectId.empty()) {
    result = co_await LeanCloudService::CreateObjectAsync(SAVE_CLASS_NAME, std::move(payload), user.sessionToken);
    if (result.Success) _saveObjectId = result.Data.Get("objectId", "");
  } else {
    Json where;
    where["version"]["$lt"] = seen + 1;
    result = co_await LeanCloudService::UpdateObjectWithConditionDetailedAsync(
        SAVE_CLASS_NAME, _saveObjectId, std::move(payload), where, user.sessionToken);
  }
  if (!result.Success) {  // another device was quicker, or the answer got lost
    co_await LoadFromCloud();
    co_return;
  }
  uploadedRevision = revision;
  _cloudVersion = version;
}
