#include "game/app/GameApp.h"

#include <algorithm>

#include "base/Contains.h"
#include "game/common/GameStart.h"

void GameApp::Entrance() {
  Instance().Active();
  for (auto start : GameStart::Starts)
    if (start) Guarded("start of the game", start);
}

void GameApp::Active() {
  AddLogicSys(BehaviourSingleSystem::Instance());
  Call(&ILogicSys::OnStart);
  auto join = [this](FrameHook::Step step, auto callback, auto... a) {
    listeners.push_back(FrameHook::Add(step, [this, callback, a...] { Call(callback, a...); }));
  };
  join(FrameHook::Update, &ILogicSys::OnUpdate);
  join(FrameHook::FixedUpdate, &ILogicSys::OnFixedUpdate);
  join(FrameHook::LateUpdate, &ILogicSys::OnLateUpdate);
  join(FrameHook::Pause, &ILogicSys::OnApplicationPause, true);
  join(FrameHook::Resume, &ILogicSys::OnApplicationPause, false);
  join(FrameHook::Quit, &ILogicSys::OnDestroy);
}

bool GameApp::AddLogicSys(ILogicSys& logicSys) {
  if (Contains(systems, &logicSys)) {
    Log::Fatal("Repeat add logic system: {}", ClassName(typeid(logicSys)));
    return false;
  }
  if (!logicSys.OnInit()) {
    Log::Fatal("{} Init failed", ClassName(typeid(logicSys)));
    return false;
  }
  systems.emplace_back(&logicSys);
  return true;
}

template <class... P, class... A>
void GameApp::Call(void (ILogicSys::*callback)(P...), A... a) {
  for (size_t i = 0; i < systems.size(); i++)
    if (ILogicSys* system = systems[i].Get()) Guarded("logic system", [&] { (system->*callback)(a...); });
}
