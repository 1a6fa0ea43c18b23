#pragma once
// The game behind the launcher: starts procedures and services, and runs the logic systems every frame.
#include "framework/FrameLoop.h"
#include "game/common/LogicSystem.h"

class GameApp : public Singleton<GameApp> {
 public:
  static void Entrance();  // once, when the launcher has prepared everything

  void Active() override;
  // False when it is already registered or its OnInit fails.
  bool AddLogicSys(ILogicSys& logicSys);

 private:
  template <class... P, class... A>
  void Call(void (ILogicSys::*callback)(P...), A... a);

  std::vector<Ref<ILogicSys>> systems;  // in the order in which they are called
  std::vector<FrameHook::Listener> listeners;
};
