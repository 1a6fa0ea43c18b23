#include "base/File.h"
#include "base/Json.h"
#include "game/config/ResType.h"
#include "game/config/TaskConditionType.h"
#include "game/player/HeroWeaponDataManager.h"
#include "game/save/SaveFile.h"
#include "tests/Folders.h"
#include "tests/game/player/SaveFixture.h"
#include "tests/game/player/SavedJson.h"

using SaveTest = SaveFixture;

namespace {
int Screws() { return Resources().resGetDict.Get(ResType::Screw); }
void SetScrews(int count) {
  Resources().resGetDict[ResType::Screw] = count;
  Resources().SaveData();
}
}  // namespace

TEST_F(SaveTest, QuittingWritesWhatTheLastFrameChanged) {
  SetScrews(5);
  Quit();
  Start();
  EXPECT_EQ(Screws(), 5);
  EXPECT_EQ(Profile().stageData.CurrentStageInfo, (StageInfo{1, 1, StageType::Normal}));
}

// The system may kill the game in the background, without another frame.
TEST_F(SaveTest, LeavingForAnotherAppWritesWhatTheLastFrameChanged) {
  SetScrews(4);
  RunFrames();  // the write of these is under way
  SetScrews(5);
  FrameHook::Call(FrameHook::Pause);
  Kill();
  Start();
  EXPECT_EQ(Screws(), 5);
}

TEST_F(SaveTest, AnObjectIsWrittenOnceAFrame) {
  Profile();
  Save();
  int version = GameSaveStore::GetVersion();
  SetScrews(1);
  SetScrews(2);
  EXPECT_EQ(DataManager::pendingSaveData.size(), 1u);
  Save();
  EXPECT_EQ(GameSaveStore::GetVersion(), version + 1);
  RunFrames(5);
  EXPECT_EQ(GameSaveStore::GetVersion(), version + 1);  // nothing changed, nothing written
}

// At each step of the write the power goes, or the step fails: the old or the new state is left.
TEST_F(SaveTest, NothingIsLostWhereverAWriteStops) {
  using enum File::WriteStep;
  for (bool isKilled : {false, true})
    for (File::WriteStep last : {Create, Fill, Flush, Rename, SyncFolder}) {
      SetScrews(1);
      Save();
      File::beforeStep = [=](File::WriteStep step) {
        if (step != last) return true;
        if (isKilled) throw std::runtime_error("killed");
        return false;
      };
      SetScrews(2);
      RunFrames(2);
      Worker::Finish();
      RunFrames();
      EXPECT_TRUE(GameSaveStore::IsDirty());
      Kill();
      File::beforeStep = nullptr;
      File::RemoveTemporary(files.path);
      Start();
      EXPECT_TRUE(Screws() == 1 || Screws() == 2) << Screws();
    }
}

TEST_F(SaveTest, AFailedWriteIsTriedAgain) {
  Profile();
  RunFrames(150);  // until the login is counted
  Save();
  File::beforeStep = [](File::WriteStep) { return false; };  // a full disk
  SetScrews(3);
  RunFrames(3);
  Worker::Finish();
  RunFrames();
  EXPECT_TRUE(GameSaveStore::IsDirty());
  File::beforeStep = nullptr;
  for (int i = 0; i < 150; i++) RunFrames();  // more than two seconds
  Worker::Finish();
  RunFrames();
  EXPECT_FALSE(GameSaveStore::IsDirty());
}

// Between the two renames of a save, and after a file was damaged, another file takes its place.
TEST_F(SaveTest, TheNewestWholeFileIsFound) {
  SetScrews(1);
  Save();
  SetScrews(2);
  Save();
  Kill();
  std::string whole = File::Read(Path("GameSave.dat"));
  struct {
    const char* what;
    std::function<void()> harm;
    int screws;
  } cases[] = {
      {"empty", [&] { File::Write(Path("GameSave.dat"), ""); }, 1},
      {"cut off", [&] { File::Write(Path("GameSave.dat"), whole.substr(0, whole.size() / 2)); }, 1},
      {"one bit",
       [&] { whole[whole.size() / 2] ^= 1, File::Write(Path("GameSave.dat"), whole), whole[whole.size() / 2] ^= 1; },
       1},
      {"not yet renamed", [&] { File::Move(Path("GameSave.dat"), Path("GameSave.next")); }, 2},
  };
  std::string old = File::Read(Path("GameSave.old"));
  for (auto& [what, harm, screws] : cases) {
    for (const std::string& name : File::List(files.path)) File::Delete(files.path + "/" + name);
    File::Write(Path("GameSave.dat"), whole);
    File::Write(Path("GameSave.old"), old);
    harm();
    Start();
    EXPECT_EQ(Screws(), screws) << what;
    Kill();
  }
}

TEST_F(SaveTest, EachUserHasTheirOwnSave) {
  SetScrews(7);
  Quit();
  Start("another");
  EXPECT_EQ(Screws(), 0);
  SetScrews(8);
  Quit();
  Start();
  EXPECT_EQ(Screws(), 7);
  Quit();
  Start("another");
  EXPECT_EQ(Screws(), 8);
}

TEST_F(SaveTest, AfterAUserHasLeftNothingOfTheirsChangesOrReachesTheNext) {
  SetScrews(7);
  GameSaveStore::ClearCurrentObjectId();
  SetScrews(8);
  GameSaveStore::Save();
  Start("another");
  EXPECT_EQ(Screws(), 0);
  SetScrews(3);
  GameSaveStore::ClearCurrentObjectId();
  Start();
  EXPECT_EQ(Screws(), 7);
}

TEST_F(SaveTest, ChangesBeforeTheUserIsKnownDoNotReachTheSave) {
  SetScrews(7);
  Quit();
  GameSaveStore::folder = files.path;
  SetScrews(1);  // a profile of defaults
  RunFrames(3);
  EXPECT_EQ(GameSaveStore::GetInt("GamePlayTime", -1), -1);
  Start();
  EXPECT_EQ(Screws(), 7);
}

TEST_F(SaveTest, AReplacedRootWritesNothingIntoTheNewDocument) {
  Ref<GameData> old = &GameData::Instance();
  SetScrews(1);
  GameSaveStore::SetJsonRoot(R"({"res": {"resGetDict": {"Screw": 40}}, "version": 9})");
  GameData::Release();
  EXPECT_EQ(Screws(), 40);
  EXPECT_FALSE(old);
  Save();
  Quit();
  Start();
  EXPECT_EQ(Screws(), 40);
  EXPECT_THROW(GameSaveStore::SetJsonRoot("[]"), std::invalid_argument);
  EXPECT_THROW(GameSaveStore::SetJsonRoot("{"), std::invalid_argument);
  EXPECT_EQ(GameSaveStore::GetInt("version"), 10);
}

TEST_F(SaveTest, AHeldBackStepIsSavedWholeOrNotAtAll) {
  SetScrews(1);
  Save();
  GameSaveStore::IsAllowSave = false;
  SetScrews(2);
  RunFrames(200);
  EXPECT_TRUE(GameSaveStore::IsDirty());
  Quit();
  Start();
  EXPECT_EQ(Screws(), 1);
  GameSaveStore::IsAllowSave = false;
  GameData::Release();
  EXPECT_TRUE(GameSaveStore::IsAllowSave);  // it was the old profile's step
}

TEST_F(SaveTest, AnUnreadablePartIsKeptInAFileOfItsOwn) {
  GameSaveStore::SetJsonRoot(R"({"res": {"DataKey": "bag", "resGetDict": [1]}, "skin": {"DataKey": ""}})");
  EXPECT_EQ(Screws(), 0);
  EXPECT_EQ(Profile().resData.DataKey, "res");
  EXPECT_EQ(Profile().skinData.DataKey, "skin");
  EXPECT_THAT(File::Read(Path("res.json.kept1")), testing::HasSubstr("[1]"));
}

// Names that this version does not know come from a newer version, or from an older one that had more. Everything else
// in the save is kept.
TEST_F(SaveTest, ANameThatThisVersionDoesNotKnowCostsOnlyItself) {
  const std::string saved = File::Read(SourceFolder + "/tests/game/player/profile-8.json");
  auto loaded = [&](const Json& document) {
    GameSaveStore::SetJsonRoot(document.Write());
    GameData::Release();
    Json all;
    Profile().EachObject([&](auto& object, const char* key) { all[key] = ToJson(object); });
    return all;
  };
  const Json whole = loaded(Json::Parse(saved));
  struct {
    const char *object, *member, *name;
  } cases[] = {{"bag", "EquippedItems", "FutureSlot"},
               {"res", "resGetDict", "FutureRes"},
               {"progress", "dataDict", "FutureTask"},
               {"stage", "activityWinCount", "FutureMode"},
               {"task", "dailyTaskStatus", "FutureTask"}};
  for (auto& [object, member, name] : cases) {
    Json document = Json::Parse(saved);
    ASSERT_FALSE(document[object][member].IsNull()) << member;
    document[object][member][name] = 5;
    EXPECT_EQ(loaded(document), whole) << member;
    EXPECT_THAT(File::Read(Path(object) + ".json.kept1"), testing::HasSubstr(name));
  }
  Json document = Json::Parse(saved);
  document["stage"]["CurStageType"] = "Nightmare";
  EXPECT_EQ(loaded(document)["stage"]["stageStatusDict"], whole["stage"]["stageStatusDict"]);
}

TEST_F(SaveTest, AFileForOlderGamesIsReadAndBroughtUpToDate) {
  GameSaveStore::SetInt("CurrentHeroWeapon", 7, true);
  GameSaveStore::UseV3Encryption = false;
  Save();
  const std::string older = File::Read(Path("GameSave.dat"));
  EXPECT_NO_THROW(SaveFile::Decode(older, "anybody"));
  Quit();
  Start();
  EXPECT_EQ(HeroWeaponDataManager::Instance().GetCurrentHeroWeaponId(), 7);
  GameSaveStore::ForceUpgradeToV3();
  Save();
  EXPECT_THROW(SaveFile::Decode(File::Read(Path("GameSave.dat")), "anybody"), std::runtime_error);
}

TEST_F(SaveTest, ModesOfStorage) {
  SetScrews(3);
  Save();
  GameSaveStore::SwitchStorageMode(StorageMode::Json);
  SetScrews(4);
  Save();
  EXPECT_TRUE(File::Exists(Path("GameSave.json")));
  EXPECT_FALSE(File::Exists(Path("GameSave.dat")));
  EXPECT_EQ(Json::Parse(File::Read(Path("GameSave.json")))["res"]["resGetDict"]["Screw"], Json(4));
  Quit();
  Start();
  EXPECT_EQ(Screws(), 4);
  GameSaveStore::SwitchStorageMode(StorageMode::Native);
  GameSaveStore::SetInt("number", 12, true);
  GameSaveStore::SetJsonData("object", R"({"a":1})", true);
  EXPECT_EQ(Preferences.Get("number", 0), 12);
  EXPECT_TRUE(GameSaveStore::HasKey("number"));
  EXPECT_EQ(GameSaveStore::GetJsonData("object")["a"], Json(1));
  EXPECT_FALSE(GameSaveStore::IsDirty());
  Preferences.DeleteAll();
}

TEST(SaveFile, ReadsEveryVersion) {
  std::string document = R"({"text":"a|b|c"})", phrase = "Lantern-Tide-42";
  auto scrambled = [&](std::string text) {
    for (size_t i = 0; i < text.size(); i++) text[i] ^= phrase[i % phrase.size()];
    return text;
  };
  EXPECT_EQ(SaveFile::Decode(SaveFile::Encode(document, "me"), "me"), document);
  EXPECT_EQ(SaveFile::Decode(SaveFile::Encode(document, ""), "me"), document);
  EXPECT_EQ(SaveFile::Decode(scrambled("v2|2745614147|{}"), "me"), "{}");
  EXPECT_EQ(SaveFile::Decode(scrambled(document), "me"), document);
  EXPECT_THROW(SaveFile::Decode("", "me"), std::runtime_error);
  EXPECT_THROW(SaveFile::Decode(SaveFile::Encode(document, "you"), "me"), std::runtime_error);
  EXPECT_THROW(SaveFile::Decode(scrambled("v2|1|{}"), "me"), std::runtime_error);
}

TEST_F(SaveTest, PlayTimeLeavesOutTheTimeAway) {
  Profile();
  for (int i = 0; i < 5; i++) FrameLoop::Run(0.5);
  EXPECT_EQ(GameData::Instance().PlayTime(), 2);
  FrameHook::Call(FrameHook::Pause);
  FrameLoop::Run(3600);
  FrameLoop::Run(0.5);  // with the half second from before
  EXPECT_EQ(GameData::Instance().PlayTime(), 3);
  SetScrews(1);
  Quit();
  Start();
  EXPECT_EQ(GameData::Instance().PlayTime(), 3);
}

// After an update of the tables, or with a profile from a newer game.
TEST_F(SaveTest, AProfileOfRowsThatAreGoneIsPlayableAndKeepsWhatWasReached) {
  Json saved = Json::Parse(File::Read(SourceFolder + "/tests/game/player/profile-8.json"));
  GameSaveStore::SetJsonRoot(saved.Write());
  DataObjects& player = Profile();
  RunFrames(300);
  player.stageData.StageFail(1, 1, 0, StageType::Normal);
  player.progressData.BeginTempCollect();
  player.progressData.AddTempData(TaskConditionType::TotalKill, 1);
  player.progressData.EndTempCollect();
  player.taskData.CanCollectAny();
  player.taskData.GetDisplayAchievementList();
  player.tutorialData.StartTutorialCheck();
  player.unlockData.GetAndClearFeaturesForPopup();
  player.stageData.GetDefaultEndlessLevel();
  Save();
  Json now = Json::Parse(GameSaveStore::GetJsonRoot());
  for (auto [key, member] : {std::pair("stage", "stageStatusDict"),
                             {"stage", "endlessStageStatusV2"},
                             {"task", "achievementTaskStatus"},
                             {"unlock", "unlockedPhaseIDs"},
                             {"guide", "finishTutorialList"},
                             {"talent", "boughtTalentList"}})
    EXPECT_TRUE(Holds(now[key][member], saved[key][member], member));
}
