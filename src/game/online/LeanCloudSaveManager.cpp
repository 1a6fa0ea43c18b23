#include "game/online/LeanCloudSaveManager.h"

#include <sstream>

#include "base/Crypto.h"
#include "base/File.h"
#include "base/Format.h"
#include "base/Log.h"
#include "engine/net/Http.h"
#include "framework/Localization.h"
#include "game/common/CloudBackend.h"
#include "game/common/DateUtils.h"
#include "game/common/ShowDialog.h"
#include "game/online/AuthManager.h"
#include "game/online/ChannelUtils.h"
#include "game/online/SavedGame.h"
#include "game/player/GameData.h"
#include "game/save/DataManager.h"
#include "game/save/GameSaveStore.h"
#include "game/save/NativeKeyValueStore.h"

namespace {
constexpr char SaveClass[] = "GameData";
// Seconds of real time.
constexpr double UploadInterval = 180, RetryInterval = 60, LongestFarewell = 2;

// The files of the games that this player did not choose on this device, the last one first. One is offered at each
// start.
std::string OthersKey() { return "other_game_" + AuthManager::Instance().UserId(); }
std::string Others() { return NativeKeyValueStore::GetString(OthersKey(), ""); }
void SetOthers(const std::string& names) {
  NativeKeyValueStore::SetString(OthersKey(), names);
  NativeKeyValueStore::Save();
}
void RememberOther(const std::string& name) {
  const std::string names = Others();
  if (names.find(name) == names.npos) SetOthers(name + " " + names);
}
void ForgetOther(const std::string& name) {
  std::string names = Others();
  if (const size_t at = names.find(name); at != names.npos) SetOthers(names.erase(at, name.size()));
}

void SetHistory(const GameHistory& history) {
  GameSaveStore::SetJsonData(GameHistory::Member, WriteJson(history), true);
}

std::string PathOf(const std::string& name) { return GameSaveStore::folder + "/" + name; }
std::string Keep(const std::string& document) {  // beside the save file; returns the name, "" when the disk is full
  std::string kept;
  const std::string name = fmt::format("replaced-save-{:08x}.json", Crypto::Crc32(document));
  Guarded(name, [&] {
    File::Write(PathOf(name), document);
    kept = name;
  });
  return kept;
}

// Keeps purchases, and what the server grants only once, whichever game goes on.
void TakePurchasesOf(const std::string& otherGame) {
  const Json other = Json::Parse(otherGame);
  PurchaseData purchases;
  FromJsonLeniently(TypeOf<PurchaseData>(), &purchases, other["purchase"]);
  if (!purchases.PaidProducts.empty()) BattlePass().RecalculateSeason();  // a pass opens in the current one
  for (const auto& [trade, product] : purchases.PaidProducts) {
    Purchases().PaidProducts[trade] = product;  // its delivery may have to wait for the next season
    if (PurchaseData::CanBeDelivered(product)) PurchaseData::HandleReissueByProductId(product, 1, false, trade);
  }
  for (const auto& [number, gift] : purchases.Gifts) Purchases().TakeGift(number, gift);
  LeaderboardData seasons;
  FromJsonLeniently(TypeOf<LeaderboardData>(), &seasons, other["leaderboard"]);
  for (const auto& [key, season] : seasons.HistoricalSeasons)
    if (season.isClaimAsked) Leaderboards().HistoricalSeasons[key] = season;  // its answer never came
  Leaderboards().SaveData();
  Purchases().SaveData();
  DataManager::WritePending();
}

// Replaces the game in memory with the one of this document.
void ReplaceGame(const std::string& document, int version) {
  const bool isOwnSave = GameSaveStore::GetUserId() == AuthManager::Instance().UserId();
  const std::string left = isOwnSave ? GameSaveStore::GetJsonRoot() : "{}";
  GameSaveStore::SetJsonRoot(document);
  GameSaveStore::SetInt("version", version, true);
  GameSaveStore::SetUserId(AuthManager::Instance().UserId());
  if (GameData::IsValid()) GameData::Release();
  GameData::Instance();
  DataManager::WritePending();
  const std::string now = GameSaveStore::GetJsonRoot();
  GameHistory history = GameHistory::Of(now);
  history.mark = ProgressChecksum(now);  // what this version of the game adds to it is no change
  SetHistory(history);
  TakePurchasesOf(left);
}

// Stores a decision once the file has the chosen game: the program may be killed before.
Task<> RememberWhenSaved(std::function<void()> remember) {
  co_await GameSaveStore::UntilSaved();
  remember();
}

Task<bool> AskForOther(const char* question, std::string other) {
  const auto isOther = std::make_shared<std::optional<bool>>();
  ShowConfirmDialog(
      "CloudSave:Title",
      FormatText(Localization::GetString(question), DescribeGame(GameSaveStore::GetJsonRoot()), DescribeGame(other)),
      [isOther] { *isOther = false; }, [isOther] { *isOther = true; }, "CloudSave:This", "CloudSave:Other");
  co_await Until([isOther] { return isOther->has_value(); });
  co_return **isOther;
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

// Saves and uploads at once: the player may switch devices. The save store's own listener would write too late.
void LeanCloudSaveManager::Init() {
  const auto sendNow = [this] {
    DataManager::WritePending();
    UpdateHistory();
    GameSaveStore::SaveAtOnce();
    if (std::exchange(waitsForFile, false)) _isSaving = false;  // the one that waits is older
    constexpr bool isForced = false, isLeaving = true;
    SaveToCloud(isForced, isLeaving);
    HttpCall::FinishAll(LongestFarewell);
  };
  atPause = FrameHook::Add(FrameHook::Pause, sendNow);
  atQuit = FrameHook::Add(FrameHook::Quit, sendNow);
  Run();
}

// A player who began without a network is signed in as soon as there is one.
Task<> LeanCloudSaveManager::Run() {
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
  while (true) {
    co_await DelayReal(UploadInterval);
    if (isRefused || !auth.IsLoggedIn()) co_await auth.AutoLogin();
    co_await SaveToCloud(false);
  }
}

Task<bool> LeanCloudSaveManager::LoadFromCloud() {
  _cloudVersion.reset();
  if (!AuthManager::Instance().IsLoggedIn()) co_return false;
  const LeanCloudUser user = *AuthManager::Instance().CurrentUser;
  Json where;
  where["user"] = Pointer(user.objectId);
  LeanCloudResult answer = co_await LeanCloudService::QueryObjectsAsync(
      SaveClass, {{"where", where.Write()}, {"order", "-version"}, {"limit", "1"}}, user.sessionToken);
  isRefused = answer.code != 0;
  try {
    if (!answer.Success || !std::as_const(answer.Data)["results"].As<Json::Array>())
      throw std::runtime_error("no answer");
    const Json::Array& results = std::as_const(answer.Data)["results"].Items();
    CloudCopy copy = results.empty() ? CloudCopy{} : FromJson<CloudCopy>(results.front());
    _saveObjectId = copy.objectId;
    _cloudVersion = copy.version;
    state = StateAfter(copy);
    arrived.reset();
    if (state == State::Undecided) arrived = std::move(copy);
  } catch (const std::exception&) {  // its what() may quote the save
    Log::Error("从云端加载存档失败！后续将只使用本地存档。");
  }
  co_return _cloudVersion.has_value();
}

LeanCloudSaveManager::State LeanCloudSaveManager::StateAfter(const CloudCopy& answer) {
  if (answer.dataVer > GameData::DataVer) return State::Outdated;
  // A game started offline goes on meanwhile: only another game needs the loading screen.
  const bool isPlayed = state == State::Decided || (!isStarting && GameData::IsValid() &&
                                                    GameSaveStore::GetUserId() == AuthManager::Instance().UserId());
  const bool isOlder = isPlayed && UpdateHistory().Contains(GameHistory::Of(answer.data));
  const bool isLost = state == State::Decided && ProgressChecksum(answer.data).empty();  // by the server
  return isOlder || isLost ? State::Decided : State::Undecided;
}

Task<> LeanCloudSaveManager::ResolveSaveConflict() {
  if (!arrived) co_return;
  _isSaving = true;  // no uploads while the player decides
  const CloudCopy copy = *std::exchange(arrived, std::nullopt);
  const std::string user = AuthManager::Instance().UserId(), owner = GameSaveStore::GetUserId();
  if (!owner.empty() && owner != user) {  // the game here belongs to another user
    LogEvent("DataUserMismatch", {});
    Keep(GameSaveStore::GetJsonRoot());
    ReplaceGame("{}", 0);
  }
  GameSaveStore::SetUserId(user);
  if (ProgressChecksum(GameSaveStore::GetJsonRoot()).empty()) TakeOfflineGame();
  if (!co_await ChooseGame(copy))
    arrived = copy;
  else if (!std::exchange(hasAsked, true))
    co_await OfferOtherGame();
  _isSaving = false;
  if (state != State::Outdated) state = arrived ? State::Undecided : State::Decided;  // a copy may have come meanwhile
  if (!GameHistory::Of(copy.data).Contains(UpdateHistory())) SaveToCloud(true);
}

// The history of the game on this device, brought up to date.
GameHistory LeanCloudSaveManager::UpdateHistory() {
  const std::string document = GameSaveStore::GetJsonRoot(), mark = ProgressChecksum(document);
  GameHistory history = GameHistory::Of(document);
  if (mark.empty() || (mark == history.mark && !history.changes.empty())) return history;
  history.Add(run, ++lastChange);
  history.mark = mark;
  SetHistory(history);
  return history;
}

// The player has chosen the game here: devices with the other one go on with this one.
void LeanCloudSaveManager::MergeHistory(const GameHistory& other) {
  GameHistory history = UpdateHistory();
  history.Join(other);
  history.Add(run, ++lastChange);
  SetHistory(history);
}

// The first user who signs in on this device takes over the game that was played here offline.
void LeanCloudSaveManager::TakeOfflineGame() {
  static constexpr char TakenKey[] = "offline_game_taken";
  const std::string game = GameSaveStore::OfflineDocument();
  if (ProgressChecksum(game).empty() || NativeKeyValueStore::GetInt(TakenKey, 0)) return;
  ReplaceGame(game, 1);
  RememberWhenSaved([] {
    NativeKeyValueStore::SetInt(TakenKey, 1);
    NativeKeyValueStore::Save();
  });
}

// Offers the rejected game once more, in case the choice was wrong.
Task<> LeanCloudSaveManager::OfferOtherGame() {
  const std::string here = GameSaveStore::GetJsonRoot();
  std::string name, other;
  std::istringstream(Others()) >> name;
  if (name.empty()) co_return;
  Guarded(name, [&] { other = File::Read(PathOf(name)); });
  const std::string mark = ProgressChecksum(other);
  const bool isWorthIt = !mark.empty() && mark != ProgressChecksum(here);
  const std::string kept = isWorthIt ? Keep(here) : "";
  if (isWorthIt && kept.empty()) co_return;
  const bool isOther = isWorthIt && co_await AskForOther("CloudSave:StillHere", other);
  if (!isOther) co_return ForgetOther(name);
  RememberOther(kept);
  const GameHistory left = UpdateHistory();
  ReplaceGame(other, std::max(GameSaveStore::GetVersion(), _cloudVersion.value_or(0)) + 1);
  MergeHistory(left);
  RememberWhenSaved([name] { ForgetOther(name); });
}

// False on a full disk, which cannot keep the rejected game.
Task<bool> LeanCloudSaveManager::ChooseGame(const CloudCopy& copy) {
  const std::string here = ProgressChecksum(GameSaveStore::GetJsonRoot()), there = ProgressChecksum(copy.data);
  const bool isLater = copy.version > GameSaveStore::GetVersion();
  if (there.empty()) {
    if (isLater) Keep(copy.data);  // it may be damaged
    co_return true;
  }
  const GameHistory mine = UpdateHistory(), others = GameHistory::Of(copy.data);
  const bool hasNews = !mine.Contains(others), isBehind = others.Contains(mine);
  if (here.empty() || isBehind) {
    if (hasNews || isLater) ReplaceGame(copy.data, copy.version);
    co_return true;
  }
  if (!hasNews) co_return true;

  // Both have changed.
  if (here != there) {
    const std::string keptHere = Keep(GameSaveStore::GetJsonRoot()), keptThere = Keep(copy.data);
    if (keptHere.empty() || keptThere.empty()) co_return false;
    hasAsked = true;
    const bool isOther = co_await AskForOther("CloudSave:TwoDevices", copy.data);
    RememberOther(isOther ? keptHere : keptThere);  // first: the game may be killed at any moment
    if (isOther) {  // no other device has the game that is left here: it was never in the cloud
      ReplaceGame(copy.data, copy.version);
      co_return true;
    }
    TakePurchasesOf(copy.data);
  }
  MergeHistory(others);
  co_return true;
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
    result = co_await LeanCloudService::CreateObjectAsync(SaveClass, std::move(payload), user.sessionToken);
    if (result.Success) _saveObjectId = result.Data.Get("objectId", "");
  } else {
    Json where;
    where["version"]["$lt"] = seen + 1;
    result = co_await LeanCloudService::UpdateObjectWithConditionDetailedAsync(
        SaveClass, _saveObjectId, std::move(payload), where, user.sessionToken);
  }
  if (!result.Success) {  // another device was quicker, or the answer got lost
    co_await LoadFromCloud();
    co_return;
  }
  uploadedRevision = revision;
  _cloudVersion = version;
}
