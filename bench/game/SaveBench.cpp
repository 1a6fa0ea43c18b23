// The main thread's part of a save, for a player with 3,000 items. The worker thread joins, scrambles and writes.
// While the player is signed in, it includes the checksum of their progress.
#include <benchmark/benchmark.h>

#include <filesystem>

#include "base/Worker.h"
#include "framework/FrameLoop.h"
#include "game/online/SavedGame.h"
#include "game/player/BagData.h"
#include "game/player/StageData.h"
#include "game/save/DataManager.h"
#include "game/save/GameSaveStore.h"

static void OpenProfile() {
  GameSaveStore::folder = std::filesystem::temp_directory_path() / "duskward-save-bench";
  GameSaveStore::SetCurrentObjectId("testUser");
  BagData& bag = Bag();
  for (int i = 1; i <= 3000; i++) {
    EquipData& item = bag.equipDataList.emplace_back();
    item.itemId = i;
    item.refItemId = 21600110;
    item.count = 1;
    item.fixedAffixes = {{"FireDamage", {12.5f, 3}}};
    item.randomAffixes = {{"CritRate", {0.125f}}, {"AttackSpeed", {0.07f}}, {"HpPerSecond", {2}}};
    item.randomPools = {"NormalPool", "NormalPool", "UniquePool"};
  }
  bag.SaveData();
  Stages().LastFinishNormalStageInfo = {.ChapterNo = 1, .StageNo = 3, .StageType = StageType::Normal};
  Stages().SaveData();
  DataManager::SaveNow();
}
static void CloseProfile() {
  FrameLoop::Reset();
  std::filesystem::remove_all(GameSaveStore::folder);
}

static void SaveOfABigBag(benchmark::State& state) {
  OpenProfile();
  BagData& bag = Bag();
  for (auto _ : state) {
    bag.SaveData();
    DataManager::SaveNow();
    state.PauseTiming();
    Worker::Finish();
    FrameLoop::Run(1 / 60.0);
    FrameLoop::End();
    state.ResumeTiming();
  }
  state.counters["bytes"] = static_cast<double>(GameSaveStore::GetJsonRoot().size());
  CloseProfile();
}
BENCHMARK(SaveOfABigBag)->Unit(benchmark::kMillisecond);

static void ChecksumWithABigBag(benchmark::State& state) {  // which has not changed since the last one
  OpenProfile();
  for (auto _ : state) benchmark::DoNotOptimize(ProgressChecksum(GameSaveStore::GetDocument()));
  CloseProfile();
}
BENCHMARK(ChecksumWithABigBag)->Unit(benchmark::kMillisecond);
