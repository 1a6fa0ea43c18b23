#pragma once
// A player with the real design tables.
#include "game/common/GameEvents.h"
#include "tests/Folders.h"
#include "tests/game/player/SaveFixture.h"

enum class TaskConditionType;

struct ShopFixture : SaveFixture {
  ShopFixture() { ConfigSystem::Open(TableFolder); }

  static ResData& Wallet() { return Profile().resData; }
  static int Count(TaskConditionType condition) { return Profile().progressData.GetData(condition); }
  // In the game's fixed zone.
  static void SetTime(int year, int month, int day, int hour = 0, int minute = 0) {
    Calendar::Set(DateTime(year, month, day, hour, minute).AddHours(-8), {8 * TimeSpan::PerHour});
  }
  static void StartUp() {  // including what starts a moment after the profile
    Profile();
    RunFrames(30);
  }
  template <class T>
  static T Finish(Task<T> task) {
    for (int i = 0; i < 60 && !task.IsDone(); i++) RunFrames();
    return task.await_resume();
  }
  // Starts again with a profile that holds this member.
  void Restart(const char* key, const std::string& json) {
    Profile();
    Save();
    GameSaveStore::SetJsonData(key, json, true);
    GameData::Release();
    StartUp();
  }
  struct Errors {
    std::vector<std::string> lines;
    Log::Listener heard{[this](LogLevel level, std::string_view text) {
      if (level >= LogLevel::Error) lines.emplace_back(text);
    }};
  };
};
