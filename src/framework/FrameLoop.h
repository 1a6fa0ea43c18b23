#pragma once
// The order of one frame. Everything that happens in the game happens inside one of these steps.
#include "base/CallbackList.h"

// Hooks game code into the frame. Listeners run in the order in which they were added, and may unsubscribe at any time.
// Pause means that the game goes to the background, where the system may end it; it has nothing to do with pausing a
// battle.
class FrameHook {
 public:
  enum Step { FixedUpdate, Update, Modules, LateUpdate, Flush, Pause, Resume, Quit, Release, StepCount };
  using Listener = Subscription;  // ends when destroyed
  [[nodiscard]] static Listener Add(Step step, std::function<void()> call);
  static void Call(Step step);
};

namespace FrameLoop {
// Runs one frame of the given real length. Read input before it; draw between Run and End.
// 1. fixed steps: FixedUpdate listeners, components, tweens, walkers, physics and its triggers
// 2. Update listeners
// 3. the modules: pooled records due for release, procedure, entities, windows, console; then Modules listeners
// 4. components and animators; tweens; tasks
// 5. LateUpdate listeners and components
// 6. Flush listeners: the save
void Run(double realSeconds);
// After drawing: resumes tasks that await FrameEnd, returns hidden entities to their groups, then frees destroyed
// objects.
void End();
// Ends the game: first procedure, windows, entities and scene, while the services they use still exist; then Quit
// listeners, which save; Release listeners, which free the services; and everything else. Removes all listeners and
// resets the clocks, so the next game can start in the same process.
void Reset();

// For buttons that quit the game: the main loop ends it after this frame.
void Quit();
bool IsQuitting();
void Restart();  // quits, and starts the game again
bool IsRestarting();
}  // namespace FrameLoop
