#include "game/online/GameHistory.h"

#include <algorithm>
#include <iterator>

#include "base/Json.h"
#include "game/save/GameSaveStore.h"

namespace {
GameHistory Read(const Json& json) {
  GameHistory history;
  FromJsonLeniently(TypeOf<GameHistory>(), &history, json);
  return history;
}
}  // namespace

GameHistory GameHistory::Of(const std::string& document) try {
  return Read(Json::Parse(document)[Member]);
} catch (const std::exception&) {  // its what() may quote the save
  return {};
}

GameHistory GameHistory::Load() { return Read(GameSaveStore::GetJsonData(Member)); }
void GameHistory::Store() const { GameSaveStore::SetJsonData(Member, WriteJson(*this), true); }

void GameHistory::Add(const std::string& run, int change) {
  constexpr size_t MostRuns = 500;  // for copies older than that, the player chooses
  changes.Erase(run);
  changes[run] = change;
  while (changes.size() > MostRuns) changes.Erase(std::string(changes.begin()->first));
}

void GameHistory::Join(const GameHistory& other) {
  for (const auto& [run, change] : other.changes) changes[run] = std::max(changes[run], change);
}

bool GameHistory::Contains(const GameHistory& other) const {
  if (other.changes.empty()) return false;
  const auto& [run, change] = *std::next(other.changes.begin(), std::ssize(other.changes) - 1);
  return changes.Get(run) >= change;
}
