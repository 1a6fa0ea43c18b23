#include <gtest/gtest.h>
#include <unistd.h>

#include <filesystem>

#include "base/File.h"
#include "base/Log.h"
#include "base/Preferences.h"

namespace {
struct FileTest : testing::Test {
  std::string folder = testing::TempDir() + "duskward-files" + std::to_string(getpid());
  std::string path = folder + "/deep/save.dat";
  FileTest() { std::filesystem::remove_all(folder); }
  ~FileTest() override {
    File::beforeStep = nullptr;
    std::filesystem::remove_all(folder);
  }
};
struct Crash {};
}  // namespace

TEST_F(FileTest, AFailureOrCrashAtAnyStepLeavesTheOldOrTheNewContent) {
  std::string newContent(200000, 'n');
  for (bool isCrash : {false, true})
    for (int failing = 0; failing <= static_cast<int>(File::WriteStep::SyncFolder); failing++) {
      File::beforeStep = nullptr;
      File::Write(path, "old");
      File::beforeStep = [&](File::WriteStep step) {
        bool isIt = static_cast<int>(step) == failing;
        if (isIt && isCrash) throw Crash();
        return !isIt;
      };
      EXPECT_ANY_THROW(File::Write(path, newContent));
      bool isReplaced = failing == static_cast<int>(File::WriteStep::SyncFolder);
      EXPECT_EQ(File::Read(path), isReplaced ? newContent : "old") << "step " << failing;
      if (isCrash) File::RemoveTemporary(folder + "/deep");
      EXPECT_EQ(File::List(folder + "/deep"), std::vector<std::string>{"save.dat"});
    }
}

// For example, a folder shared with a virtual machine.
TEST_F(FileTest, AFolderThatCannotBeFlushedTakesFilesAllTheSame) {
  File::beforeStep = [](File::WriteStep step) {
    errno = EINVAL;
    return step != File::WriteStep::SyncFolder;
  };
  File::Write(path, "new");
  EXPECT_EQ(File::Read(path), "new");
}

TEST_F(FileTest, OtherProgramsKeepTheirTemporaryFiles) {
  File::Write(folder + "/thesis.tmp", "their only copy");
  File::RemoveTemporary(folder);
  EXPECT_TRUE(File::Exists(folder + "/thesis.tmp"));
}

TEST_F(FileTest, ReadMoveDelete) {
  EXPECT_THROW(File::Read(path), std::runtime_error);
  EXPECT_TRUE(File::List(folder).empty());
  File::Write(path, std::string("a\0b", 3));
  EXPECT_EQ(File::Read(path, 3).size(), 3u);
  EXPECT_THROW(File::Read(path, 2), std::runtime_error);
  EXPECT_THROW(File::Read(folder), std::runtime_error);
  File::Move(path, folder + "/other/x");
  EXPECT_FALSE(File::Delete(path));
  EXPECT_TRUE(File::Delete(folder + "/other/x"));
}

TEST_F(FileTest, NamesFromOutsideStayInTheirFolder) {
  EXPECT_EQ(File::Inside("/data", "shots/a..b.png"), "/data/shots/a..b.png");
  using Names = std::initializer_list<std::string_view>;
  for (auto wrong : Names{"", "../x", "a/../../x", "/etc/passwd", "..", "a/", "..\\x", {"a\0b", 3}})
    EXPECT_THROW(File::Inside("/data", wrong), std::runtime_error) << wrong;
}

TEST_F(FileTest, PreferencesReachTheDiskWithSaveAlone) {
  PreferenceStore store, other;
  store.Open(folder + "/preferences.json");
  store.Set("Setting.MusicVolume", 0.3f);
  store.Set("GAME_VERSION", "1.2");
  other.Open(folder + "/preferences.json");
  EXPECT_FALSE(other.Has("GAME_VERSION"));
  store.Save();
  other.Open(folder + "/preferences.json");
  EXPECT_EQ(other.Get("Setting.MusicVolume", 1.f), 0.3f);
  EXPECT_EQ(other.Get("GAME_VERSION", ""), "1.2");
  EXPECT_EQ(other.Get("none", true), true);
}

TEST_F(FileTest, PreferencesOnTheWorkerReplaceNoNewerOnes) {
  PreferenceStore store;
  store.Open(folder + "/preferences.json");
  File::beforeStep = [here = gettid()](File::WriteStep) { return gettid() == here || usleep(5000) == 0; };
  store.Set("a", 1);
  Task<> older = store.SaveOnWorker();
  store.Set("a", 2);
  store.Save();
  while (!older.IsDone()) TaskLoop::Resume();
  EXPECT_EQ(Json::Parse(File::Read(folder + "/preferences.json")).Write(), R"({"a":2})");
}

TEST_F(FileTest, PreferencesThatTheWorkerCouldNotWriteComeWithTheNextSave) {
  PreferenceStore store;
  store.Open(folder + "/preferences.json");
  File::beforeStep = [here = gettid()](File::WriteStep) { return gettid() == here; };
  store.Set("a", 1);
  Task<> failing = store.SaveOnWorker();
  store.Save();  // as at quit, when no further frame would notice the failure
  EXPECT_TRUE(File::Exists(folder + "/preferences.json"));
  while (!failing.IsDone()) TaskLoop::Resume();
}

TEST_F(FileTest, DamagedPreferencesAreToldAndReplaced) {
  File::Write(folder + "/preferences.json", "{\"a\":");
  int errors = Log::ErrorCount();
  PreferenceStore store;
  store.Open(folder + "/preferences.json");
  EXPECT_EQ(Log::ErrorCount(), errors + 1);
  File::beforeStep = [](File::WriteStep) { return false; };
  store.Set("b", 1);
  store.Save();
  EXPECT_EQ(Log::ErrorCount(), errors + 2);
  File::beforeStep = nullptr;
  store.Save();
  EXPECT_EQ(Json::Parse(File::Read(folder + "/preferences.json")).Write(), R"({"b":1})");
}
