#include "base/File.h"
#include "game/app/BattleProcedure.h"
#include "game/app/MainMapProcedure.h"
#include "game/app/OnLoadingProcedure.h"
#include "tests/game/screens/ScreenFixture.h"

using OnLoadingProcedureTest = ScreenFixture;

// Players keep older versions in other folders. One that is started by mistake would drop the fields it does not know.
TEST_F(OnLoadingProcedureTest, TheSaveOfANewerGameIsNeitherOpenedNorChanged) {
  for (const int newer : {0, 1}) {
    StartUp();
    GameSaveStore::SetInt("dataVer", GameData::DataVer + newer, true);
    Save();
    Quit();
    const std::string before = File::Read(Path("GameSave.dat"));
    Start();
    Procedures.Restart<OnLoadingProcedure, MainMapProcedure, BattleProcedure>();
    Seconds(5);
    EXPECT_EQ(IsOpen("UIConfirmDialog"), newer);
    EXPECT_EQ(GameData::IsValid(), !newer);
    Quit();
    EXPECT_EQ(File::Read(Path("GameSave.dat")) == before, newer);
    Start();
  }
}
