#include "game/app/StartGame.h"

#include "framework/Script.h"
#include "game/app/BattleProcedure.h"
#include "game/app/LauncherProcedures.h"
#include "game/app/MainMapProcedure.h"
#include "game/app/OnLoadingProcedure.h"
#include "game/common/DateUtils.h"
#include "game/common/GameStart.h"

void StartGame() {
  Util::DateUtils::Initialize();
  Procedures
      .Restart<ProcedureLaunch, ProcedureSplash, ProcedureInitPackage, ProcedureInitResources, ProcedureUpdateVersion,
               ProcedureUpdateManifest, ProcedureCreateDownloader, ProcedureDownloadFile, ProcedureDownloadOver,
               ProcedureClearCache, ProcedurePreload, ProcedureLoadAssembly, ProcedureStartGame>();
}

static const bool bringsProcedures = GameStart::Join(
    GameStart::Procedures, [] { Procedures.Restart<OnLoadingProcedure, MainMapProcedure, BattleProcedure>(); });

// start: the game from its first picture on, as a player sees it. Scripts that show single things do without.
SCRIPT_VERB(start, args) {
  StartGame();
  co_return;
}
