#include "framework/FrameLoop.h"

#include "base/Task.h"
#include "base/Time.h"
#include "engine/World.h"
#include "engine/animation/Tween.h"
#include "engine/navigation/Walkers.h"
#include "engine/physics/Colliders.h"
#include "framework/DebugConsole.h"
#include "framework/EntityModule.h"
#include "framework/Procedure.h"
#include "framework/Windows.h"
#include "ui/Canvas.h"
#include "ui/Keyboard.h"
#include "ui/Pointer.h"

namespace {
CallbackList<> listeners[FrameHook::StepCount];
bool isQuitting = false, isRestarting = false;
}  // namespace

FrameHook::Listener FrameHook::Add(Step step, std::function<void()> call) {
  return listeners[step].Add(std::move(call));
}
void FrameHook::Call(Step step) { listeners[step].Call(); }

void FrameLoop::Run(double realSeconds) {
  Time.Advance(realSeconds);
  World::Start();
  Time.sinceStep += Time.delta;
  while (Time.sinceStep >= Time.FixedStep) {
    Time.sinceStep -= Time.FixedStep;
    FrameHook::Call(FrameHook::FixedUpdate);
    World::FixedUpdate();
    Tween::Step(Tween::Fixed, Time.FixedStep);
    SceneNavigation::Step();
    Physics::Step();
  }
  FrameHook::Call(FrameHook::Update);
  RecyclePool::Update();
  Procedures.Update();
  EntityModule::Update();
  Windows::Update();
  DebugConsole::Update();
  FrameHook::Call(FrameHook::Modules);
  World::Update();
  Tween::Step(Tween::Game, Time.delta);
  Tween::Step(Tween::Real, Time.realDelta);
  TaskLoop::Resume();
  FrameHook::Call(FrameHook::LateUpdate);
  World::LateUpdate();
  FrameHook::Call(FrameHook::Flush);
}

void FrameLoop::End() {
  TaskLoop::ResumeFrameEnd();
  Procedures.FreeRetired();
  EntityModule::Recycle();
  World::FreeDestroyed();
}

void FrameLoop::Reset() {
  Procedures.Shutdown();
  Windows::CloseAll();
  DebugConsole::Reset();
  EntityModule::Reset();
  World::DestroyScene();
  FrameHook::Call(FrameHook::Quit);
  FrameHook::Call(FrameHook::Release);
  TaskLoop::Shutdown();
  Tween::Reset();
  World::Reset();
  Physics::Reset();
  SceneNavigation::Reset();
  Procedures.FreeRetired();
  AnyEvent::ClearAll();
  for (auto& step : listeners) step.Clear();
  RecyclePool::Reset();
  Canvas::Reset();
  Pointer::Reset();
  Keyboard::Reset();
  Time = {};
  isQuitting = isRestarting = false;
}

void FrameLoop::Quit() { isQuitting = true; }
bool FrameLoop::IsQuitting() { return isQuitting; }
void FrameLoop::Restart() { isQuitting = isRestarting = true; }
bool FrameLoop::IsRestarting() { return isRestarting; }
