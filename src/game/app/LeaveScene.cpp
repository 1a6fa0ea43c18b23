#include "game/app/LeaveScene.h"

#include "engine/audio/Audio.h"
#include "framework/DebugConsole.h"
#include "framework/EntityModule.h"
#include "framework/Windows.h"

void LeaveScene() {
  Audio::StopMusic(0.5f);
  Windows::CloseAll();
  EntityModule::HideAllLoadedEntities();
  EntityModule::HideAllLoadingEntities();
  DebugConsole::SelectPage("Console");
  DebugConsole::UnregisterPage("测试界面");
  DebugConsole::SetFullWindow(false);
}
