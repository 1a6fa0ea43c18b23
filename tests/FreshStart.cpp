// No test finds what another has left: what a game keeps for the whole run of the program is as at its start.
#include <gtest/gtest.h>

#include "framework/Localization.h"
#include "framework/NewerTexts.h"
#include "game/common/CloudBackend.h"
#include "game/common/StorePlatform.h"
#include "tests/TestFolder.h"

namespace {
class FreshStart : public testing::EmptyTestEventListener {
 public:
  // Other test runs may work beside this one: the names that tests give their files are good only in a folder of ours.
  FreshStart() { setenv("TMPDIR", files.path.c_str(), true); }

 private:
  void OnTestProgramStart(const testing::UnitTest&) override {
    cloud = Cloud;
    store = Store;
  }
  void OnTestStart(const testing::TestInfo&) override {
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
