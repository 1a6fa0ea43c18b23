#pragma once
// A player with a save folder, and a game that can be quit, killed and started again.
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "base/Preferences.h"
#include "base/Worker.h"
#include "framework/FrameLoop.h"
#include "game/common/DateUtils.h"
#include "game/player/DataObjects.h"
#include "game/player/GameData.h"
#include "game/save/DataManager.h"
#include "game/save/GameSaveStore.h"
#include "tests/game/TestTables.h"

struct SaveFixture : testing::Test {
  TestFolder files;
  TestTables tables;

  SaveFixture() {
    Calendar::Set(DateTime(2026, 7, 31, 4), {8 * TimeSpan::PerHour});
    Start();
  }
  ~SaveFixture() override {
    File::beforeStep = nullptr;
    FrameLoop::Reset();
    Preferences.Open("");
    GameSaveStore::folder.clear();
    Calendar::Reset();
  }

  static DataObjects& Profile() { return GameData::Objects(); }

  void Start(const std::string& user = "testUser") {
    GameSaveStore::folder = files.path;
    GameSaveStore::SetCurrentObjectId(user);
  }
  void Quit() { FrameLoop::Reset(); }
  // Ends the game without a last write. One that has already begun is completed, unless File::beforeStep ends it.
  void Kill() {
    Worker::Finish();
    GameSaveStore::IsAllowSave = false;
    FrameLoop::Reset();
  }
  static void RunFrames(int count = 1) {
    for (int i = 0; i < count; i++) {
      FrameLoop::Run(1 / 60.0);
      FrameLoop::End();
    }
  }
  // Runs until everything is in the file.
  static void Save() {
    RunFrames();
    for (int i = 0; i < 1000 && GameSaveStore::IsDirty(); i++) {
      Worker::Finish();
      RunFrames();
    }
  }
  std::string Path(const char* name) const { return files.path + "/" + name; }
};
