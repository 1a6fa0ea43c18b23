#pragma once
// The order of one frame. Everything that happens in the game happens inside one of these steps.
#include "base/CallbackList.h"

// Where game code joins the frame. Listeners are called in the order in which they joined, and may leave at any time.
// Pause comes when the player leaves for another app, from which the system may not let the game come back; it has
// nothing to do with pausing a battle.
class FrameHook {
 public:
  enum Step { FixedUpdate, Update, Modules, LateUpdate, Flush, Pause, Resume, Quit, Release, StepCount };
  using Listener = Subscription;  // leaves when it dies
  [[nodiscard]] static Listener Add(Step step, std::function<void()> call);
  static void Call(Step step);
};

namespace FrameLoop {
// One frame of the given real length: input has been read before; drawing comes between Run and End.
// 1. fixed steps: FixedUpdate listeners, components, tweens, walkers, physics and its triggers
// 2. Update listeners
// 3. the modules: records on their way back, procedure, entities, windows, console; then Modules listeners
// 4. components and animators; tweens; tasks
// 5. LateUpdate listeners and components
// 6. Flush listeners: the save
void Run(double realSeconds);
// After drawing: tasks that waited for the picture, hidden entities back to their groups, then memory of what was
// destroyed.
void End();
// Ends the game: procedure, windows, entities and scene, while the services they use still stand; Quit listeners, which
// save; Release listeners, which let the services go; and everything else. Then there are no listeners, and the clocks
// stand at zero: the next game can start in the same process.
void Reset();

// For buttons that leave the game: whoever runs the frames ends with this one.
void Quit();
bool IsQuitting();
}  // namespace FrameLoop
