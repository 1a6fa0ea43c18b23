// Resets clocks, chance, volume, language, texts, cloud and store before each test, so that tests do not affect each
// other. Tests reset everything else that they change, such as the world.
#include <gtest/gtest.h>

#include "base/Crash.h"
#include "base/Random.h"
#include "base/Time.h"
#include "engine/audio/Audio.h"
#include "framework/Localization.h"
#include "framework/NewerTexts.h"
#include "game/common/CloudBackend.h"
#include "game/common/StorePlatform.h"
#include "tests/TestFolder.h"

namespace {
class FreshStart : public testing::EmptyTestEventListener {
 public:
  FreshStart() {
    // Parallel test runs use the same file names, so each run gets a temporary folder of its own.
    setenv("TMPDIR", files.path.c_str(), true);
    InstallCrashHandlers();
    std::setvbuf(stdout, nullptr, _IOLBF, 0);  // a log tells which test crashed
  }

 private:
  void OnTestProgramStart(const testing::UnitTest&) override {
    cloud = Cloud;
    store = Store;
  }
  void OnTestStart(const testing::TestInfo&) override {
    Time = {};
    Util::InitRandom(1);
    for (const auto group : {Audio::Group::Music, Audio::Group::Sound, Audio::Group::Interface, Audio::Group::All})
      Audio::SetVolume(group, 1);
    Localization::SetLanguage(Language::ChineseSimplified);
    Localization::Replace({});
    Cloud = cloud;
    Store = store;
  }
  TestFolder files;
  CloudBackend cloud;
  StorePlatform store;
};
const bool isHeard = (testing::UnitTest::GetInstance()->listeners().Append(new FreshStart), true);
}  // namespace
