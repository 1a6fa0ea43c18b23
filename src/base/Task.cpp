#include "base/Task.h"

#include <utility>

#include "base/Log.h"
#include "base/Time.h"

namespace TaskDetail {
struct Loop {
  std::vector<Wait*> update, frameEnd;
  std::vector<Wait*> spare;  // empty: memory for the next Resume
  bool isEnding = false;

  // Waits that begin while this runs are looked at next time.
  void Resume(std::vector<Wait*>& waits) {
    std::vector<Wait*> now = std::exchange(waits, std::exchange(spare, {}));
    size_t kept = 0;
    for (Wait* wait : now) {
      if (IsDue(*wait))
        wait->handle.resume();
      else
        now[kept++] = wait;
    }
    now.resize(kept);
    now.insert(now.end(), waits.begin(), waits.end());
    waits.swap(now);
    now.clear();
    spare = std::move(now);
  }

  bool IsDue(Wait& wait) {
    wait.isCancelled = isEnding || wait.owners->IsGone();
    if (wait.isCancelled) return true;
    try {
      return wait.IsOver();
    } catch (...) {
      wait.error = std::current_exception();
      return true;
    }
  }
};
static Loop loop;

void Wait::Enqueue() { (atFrameEnd ? loop.frameEnd : loop.update).push_back(this); }

void Report(std::exception_ptr error) noexcept {
  if (!error) return;
  try {
    std::rethrow_exception(error);
  } catch (const TaskCancelled&) {
  } catch (const std::exception& e) {
    Log::Error("A task failed: {}", e.what());
  } catch (...) {
    Log::Error("A task failed");
  }
}
}  // namespace TaskDetail

using TaskDetail::loop;

Delay::Delay(double seconds) : due(Time.game + seconds) {}
bool Delay::IsOver() { return Time.game >= due - 1e-9; }
DelayReal::DelayReal(double seconds) : due(Time.real + seconds) {}
bool DelayReal::IsOver() { return Time.real >= due - 1e-9; }

void TaskLoop::Resume() { loop.Resume(loop.update); }
void TaskLoop::ResumeFrameEnd() { loop.Resume(loop.frameEnd); }
size_t TaskLoop::WaitingCount() { return loop.update.size() + loop.frameEnd.size(); }

void TaskLoop::Shutdown() {
  loop.isEnding = true;
  while (WaitingCount() > 0) {
    Resume();
    ResumeFrameEnd();
  }
  loop.isEnding = false;
}
