// Which of two games goes on: the one on this device or another device's, which is in the cloud. The other one is kept.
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
bool Keep(const std::string& document) {  // beside the save file; false when the disk is full
  bool isKept = false;
  const std::string name = fmt::format("replaced-save-{:08x}.json", Crypto::Crc32(document));
  Guarded(name, [&] {
    File::Write(GameSaveStore::folder + "/" + name, document);
    isKept = true;
  });
  return isKept;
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

// Replaces the game in memory by the cloud's copy, an empty game, or the one that was played here offline.
void ApplyCloudSave(const std::string& jsonData, int cloudVersion) {
  const bool isOwnSave = GameSaveStore::GetUserId() == AuthManager::Instance().UserId();
  const std::string left = isOwnSave ? GameSaveStore::GetJsonRoot() : "{}";
  GameSaveStore::SetJsonRoot(jsonData);
  GameSaveStore::SetInt("version", cloudVersion, true);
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

constexpr char TakenKey[] = "offline_game_taken";
Task<> MarkOfflineGameTaken() {  // once the file has it: the program may be killed before
  co_await GameSaveStore::UntilSaved();
  NativeKeyValueStore::SetInt(TakenKey, 1);
  NativeKeyValueStore::Save();
}

Task<bool> AskForOther(std::string other) {
  const auto isOther = std::make_shared<std::optional<bool>>();
  ShowConfirmDialog(
      "CloudSave:Title",
      FormatText(Localization::GetString("CloudSave:TwoDevices"), DescribeGame(GameSaveStore::GetJsonRoot()),
                 DescribeGame(other)),
      [isOther] { *isOther = false; }, [isOther] { *isOther = true; }, "CloudSave:This", "CloudSave:Other");
  co_await Until([isOther] { return isOther->has_value(); });
  co_return **isOther;
}
}  // namespace

Task<> LeanCloudSaveManager::ResolveSaveConflict() {
  const std::string user = AuthManager::Instance().UserId(), owner = GameSaveStore::GetUserId();
  const bool isOwn = owner.empty() || owner == user;
  if (!arrived) {
    if (isOwn) TakeOfflineGame();  // the server may not have answered yet
    co_return;
  }
  _isSaving = true;  // no uploads while the player decides
  const LCObjectData copy = *std::exchange(arrived, std::nullopt);
  if (!isOwn) {  // the game here belongs to another user
    LogEvent("DataUserMismatch", {});
    Keep(GameSaveStore::GetJsonRoot());
    ApplyCloudSave("{}", 0);
  }
  GameSaveStore::SetUserId(user);
  TakeOfflineGame();
  if (!co_await ChooseGame(copy)) arrived = copy;
  _isSaving = false;
  if (state != State::Outdated) state = arrived ? State::Undecided : State::Decided;  // a copy may have come meanwhile
  if (!GameHistory::Of(copy.data).Contains(UpdateHistory())) ForceSaveToCloudAsync();
}

// The player has chosen the game here: devices with the other one go on with this one.
void LeanCloudSaveManager::MergeHistory(const GameHistory& other) {
  GameHistory history = UpdateHistory();
  history.Join(other);
  history.Add(run, ++lastChange);
  history.Store();
}

// The first user who signs in on this device takes over the game that was played here offline, unless they have a
// game of their own.
void LeanCloudSaveManager::TakeOfflineGame() {
  const bool hasOwn = !ProgressChecksum(GameSaveStore::GetDocument()).empty();
  if (hasOwn || NativeKeyValueStore::GetInt(TakenKey, 0)) return;
  const std::string game = GameSaveStore::OfflineDocument();
  if (ProgressChecksum(game).empty()) return;
  ApplyCloudSave(game, 1);
  MarkOfflineGameTaken();
}

// False on a full disk, which cannot keep the rejected game.
Task<bool> LeanCloudSaveManager::ChooseGame(const LCObjectData& copy) {
  const std::string here = ProgressChecksum(GameSaveStore::GetDocument()), there = ProgressChecksum(copy.data);
  const bool isLater = copy.version > GameSaveStore::GetVersion();
  if (there.empty()) {
    if (isLater) Keep(copy.data);  // it may be damaged
    co_return true;
  }
  const GameHistory mine = UpdateHistory(), others = GameHistory::Of(copy.data);
  const bool hasNews = !mine.Contains(others), isBehind = others.Contains(mine);
  if (here.empty() || isBehind) {
    if (hasNews || isLater) ApplyCloudSave(copy.data, copy.version);
    co_return true;
  }
  if (!hasNews) co_return true;

  // Both have changed.
  if (here != there) {
    if (!Keep(GameSaveStore::GetJsonRoot()) || !Keep(copy.data)) co_return false;
    if (co_await AskForOther(copy.data)) {  // no other device has the game that is left here: it was never in the cloud
      ApplyCloudSave(copy.data, copy.version);
      co_return true;
    }
    TakePurchasesOf(copy.data);
  }
  MergeHistory(others);
  co_return true;
}
