// Which of two games goes on: the one on this device or another device's, which is in the cloud. The other one is kept.
#include <sstream>

#include "base/Crypto.h"
#include "base/File.h"
#include "base/Format.h"
#include "framework/Localization.h"
#include "game/common/CloudBackend.h"
#include "game/common/ShowDialog.h"
#include "game/online/AuthManager.h"
#include "game/online/LeanCloudSaveManager.h"
#include "game/online/SavedGame.h"
#include "game/player/BattlePassData.h"
#include "game/player/GameData.h"
#include "game/player/LeaderboardData.h"
#include "game/player/PurchaseData.h"
#include "game/save/DataManager.h"
#include "game/save/GameSaveStore.h"
#include "game/save/NativeKeyValueStore.h"

namespace {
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
  history.Store();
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
}  // namespace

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

// The player has chosen the game here: devices with the other one go on with this one.
void LeanCloudSaveManager::MergeHistory(const GameHistory& other) {
  GameHistory history = UpdateHistory();
  history.Join(other);
  history.Add(run, ++lastChange);
  history.Store();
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
