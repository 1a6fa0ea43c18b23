#include "game/online/LeanCloudSaveManager.h"

#include "base/File.h"
#include "base/Log.h"
#include "base/Time.h"
#include "game/common/DateUtils.h"
#include "game/online/AnalyticsManager.h"
#include "game/online/AuthManager.h"
#include "game/online/ChannelUtils.h"
#include "game/player/GameData.h"
#include "game/player/GameSaveStore.h"
#include "game/player/NativeKeyValueStore.h"

namespace {
constexpr char SaveClass[] = "GameData";
constexpr double UploadInterval = 180, RetryInterval = 60;  // seconds of real time
constexpr double LongestTrust = 60;                         // that nobody else has written to the cloud

// The last version that cloud and device both had of this player: others play on the device too.
std::string SyncedVersionKey() { return "cloud_version_" + AuthManager::Instance().UserId(); }
int SyncedVersion() { return NativeKeyValueStore::GetInt(SyncedVersionKey(), 0); }
void RememberSynced(int version) {
  NativeKeyValueStore::SetInt(SyncedVersionKey(), version);
  NativeKeyValueStore::Save();
}

void KeepBeside(const char* name, const std::string& save) {
  Guarded(name, [&] { File::Write(GameSaveStore::folder + "/" + name, save); });
}

Json Pointer(const std::string& userId) {
  return Json::Object{{"__type", "Pointer"}, {"className", "_User"}, {"objectId", userId}};
}

Json BuildSavePayload(int version, const LeanCloudUser& user) {
  Json payload;
  payload["version"] = version;
  payload["data"] = GameSaveStore::GetJsonRoot();
  payload["lastSaveTime"] =
      Json::Object{{"__type", "Date"}, {"iso", LeanCloudService::DateText(Util::DateUtils::GetServerTime())}};
  payload["user"] = Pointer(user.objectId);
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
}  // namespace

// A player who began without a network is signed in as soon as there is one.
Task<> LeanCloudSaveManager::Run() {
  AuthManager& auth = AuthManager::Instance();
  co_await auth.SignIn();
  while (!auth.IsLoggedIn() || !(co_await LoadFromCloud())) {
    isAnswered = true;
    if (auth.IsBlackList()) co_return;
    co_await DelayReal(RetryInterval);
    if (!auth.IsLoggedIn()) co_await auth.AutoLogin();
  }
  isAnswered = true;
  while (true) {
    co_await DelayReal(UploadInterval);
    co_await SaveToCloud(false);
  }
}

Task<bool> LeanCloudSaveManager::LoadFromCloud() {
  const LeanCloudUser user = *AuthManager::Instance().CurrentUser;
  Json where;
  where["user"] = Pointer(user.objectId);
  LeanCloudResult answer = co_await LeanCloudService::QueryObjectsAsync(
      SaveClass, {{"where", where.Write()}, {"order", "-version"}, {"limit", "1"}}, user.sessionToken);
  try {
    if (!answer.Success || !std::as_const(answer.Data)["results"].As<Json::Array>())
      throw std::runtime_error("no answer");
    const Json::Array& results = std::as_const(answer.Data)["results"].Items();
    CloudCopy copy = results.empty() ? CloudCopy{} : FromJson<CloudCopy>(results.front());
    _saveObjectId = copy.objectId;
    isVersionCheckSuccess = copy.dataVer <= GameData::DataVer;
    arrived = std::move(copy);
    co_return true;
  } catch (const std::exception&) {  // whose text may quote the save
    Log::Error("从云端加载存档失败！后续将只使用本地存档。");
    co_return false;
  }
}

void LeanCloudSaveManager::DecideBetweenCopies() {
  if (!arrived || !isVersionCheckSuccess) return;
  const CloudCopy copy = *std::exchange(arrived, std::nullopt);
  const std::string user = AuthManager::Instance().UserId(), owner = GameSaveStore::GetUserId();
  const bool isOthers = !owner.empty() && owner != user;
  if (isOthers) AnalyticsManager::Instance().LogEvent("DataUserMismatch");
  const bool isNewer = copy.version > GameSaveStore::GetVersion();
  try {
    if (isOthers || isNewer) ApplyCloudSave(copy);
  } catch (const std::exception&) {
    Log::Error("The cloud's copy of the save is damaged");
    if (isOthers) ApplyCloudSave({.version = copy.version});  // nobody goes on with what somebody else has played
  }
  GameSaveStore::SetUserId(user);
  isDecided = true;
  const bool isFirst = copy.objectId.empty();
  if (!isFirst && (isNewer || GameSaveStore::GetVersion() <= copy.version)) return;
  // Who began anew because the cloud was silent may have played more by now than it holds of him.
  if (copy.version > SyncedVersion()) KeepBeside("replaced-cloud-save.json", copy.data);
  SaveToCloud(true);
}

void LeanCloudSaveManager::ApplyCloudSave(const CloudCopy& copy) {
  const std::string replaced = GameSaveStore::GetJsonRoot();
  const int version = GameSaveStore::GetVersion();
  GameSaveStore::SetJsonRoot(copy.data.empty() ? "{}" : copy.data);
  GameSaveStore::SetInt("version", copy.version, false);
  if (version > 0) KeepBeside("replaced-save.json", replaced);  // the cloud may hold less than this device gave it
  if (GameData::IsValid()) GameData::Release();
  GameData::Instance();
  RememberSynced(copy.version + 1);  // the write that brings it into the file counts one more
}

// What changes while a save travels is not in it, and goes with the next one.
Task<> LeanCloudSaveManager::SaveToCloud(bool force) {
  if (_isSaving || !isDecided || !GameSaveStore::IsAllowSave || !AuthManager::Instance().IsLoggedIn()) co_return;
  if (!force && uploadedRevision == GameSaveStore::Revision()) co_return;
  _isSaving = true;
  try {
    co_await Upload();
  } catch (const std::exception& e) {
    Log::Error("云同步上传时发生异常: {}", e.what());
  }
  _isSaving = false;
}

Task<> LeanCloudSaveManager::Upload() {
  const LeanCloudUser user = *AuthManager::Instance().CurrentUser;
  const bool mayHaveChanged = !_saveObjectId.empty() && Time.real - lastExchange > LongestTrust;
  if (mayHaveChanged && !co_await IsCloudAsLeft()) co_return;
  co_await GameSaveStore::SaveDataOnDemand();
  const int version = GameSaveStore::GetVersion();
  const int64_t revision = GameSaveStore::Revision();
  Json payload = BuildSavePayload(version, user);
  LeanCloudResult result;
  if (_saveObjectId.empty()) {
    result = co_await LeanCloudService::CreateObjectAsync(SaveClass, std::move(payload), user.sessionToken);
    if (result.Success) _saveObjectId = result.Data.Get("objectId", "");
  } else {
    Json where;
    where["version"]["$lt"] = version;
    result = co_await LeanCloudService::UpdateObjectWithConditionDetailedAsync(
        SaveClass, _saveObjectId, std::move(payload), where, user.sessionToken);
  }
  if (!result.Success) co_return;
  uploadedRevision = revision;
  lastExchange = Time.real;
  RememberSynced(version);
}

// Who has left the game open here and played elsewhere must not lose that: the next change of scene decides.
Task<bool> LeanCloudSaveManager::IsCloudAsLeft() {
  if (!co_await LoadFromCloud()) co_return false;
  isDecided = arrived->version <= SyncedVersion();
  if (isDecided) arrived.reset();
  co_return isDecided;
}
