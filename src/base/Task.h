#pragma once
// Coroutines of the main thread.
//
//   Task<> Panel::OnClickBuyBtn() {
//     bool ok = co_await Ask("UIConfirmDialog:Buy");
//     if (!ok) co_return;
//     co_await Delay(0.3);                      // game time; DelayReal does not stop with the game
//     co_await Until([this] { return isLoaded; });
//     label->SetText("...");
//   }
//
// A task starts at once and runs to its first wait; only the frame loop resumes it. It need not be kept or awaited: its
// exceptions then go to the log.
//
// A task belongs to the object whose method it is, or to the Referable& that a free function takes first. When the
// references to that object expire (see Ref.h), the task ends quietly at its wait: nothing after the wait runs. So code
// that changes the player's profile stands before the first wait, or in a free function that holds copies and ids and
// has no owner.
//
// A lambda with captures must not be a task: the captures die with the lambda, at the end of the statement that starts
// it. Take parameters by value: a reference may be gone after the wait.
#include <coroutine>
#include <exception>
#include <functional>
#include <memory>
#include <optional>
#include <utility>
#include <vector>

#include "base/Ref.h"

// Thrown out of a wait whose owner is gone. Never catch it without rethrowing it.
struct TaskCancelled {};

// Ends tasks on demand: `Cancel` ends all that belong to it so far; later ones are not affected.
class Cancellation : public Referable {
 public:
  void Cancel() { ExpireRefs(); }
};

namespace TaskDetail {
// Up to two objects that a task belongs to; it ends as soon as one of them is gone.
struct Owners {
  Ref<Referable> first, second;
  bool hasFirst = false, hasSecond = false;
  bool IsGone() const { return (hasFirst && !first) || (hasSecond && !second); }
};

// One suspended task that waits for the frame loop.
class Wait {
 public:
  virtual bool IsOver() = 0;

  bool await_ready() { return false; }
  template <class P>
  void await_suspend(std::coroutine_handle<P> task) {
    handle = task;
    owners = &task.promise().owners;
    Enqueue();
  }
  void await_resume() {
    if (isCancelled) throw TaskCancelled{};
    if (error) std::rethrow_exception(error);
  }

 protected:
  explicit Wait(bool atFrameEnd = false) : atFrameEnd(atFrameEnd) {}
  ~Wait() = default;

 private:
  friend struct Loop;
  void Enqueue();
  std::coroutine_handle<> handle;
  const Owners* owners = nullptr;
  std::exception_ptr error;  // thrown by a condition
  bool isCancelled = false, atFrameEnd;
};

void Report(std::exception_ptr error) noexcept;

template <class T>
struct Result {
  std::optional<T> value;
  template <class U>
  void return_value(U&& v) {
    value.emplace(std::forward<U>(v));
  }
  T Take() { return std::move(*value); }
};
template <>
struct Result<void> {
  void return_void() {}
  void Take() {}
};

template <class T>
struct Promise;
}  // namespace TaskDetail

template <class T = void>
class Task {
 public:
  using promise_type = TaskDetail::Promise<T>;
  using Handle = std::coroutine_handle<promise_type>;

  explicit Task(Handle h) : handle(h) {}
  Task(Task&& o) noexcept : handle(std::exchange(o.handle, nullptr)) {}
  Task& operator=(Task&& o) noexcept {
    std::swap(handle, o.handle);
    return *this;
  }
  ~Task() { Release(); }
  bool IsDone() const { return !handle || handle.done(); }

  // Awaiting gives the result, throws what the task threw, and TaskCancelled when either side's owner is gone.
  bool await_ready() const noexcept { return handle.done(); }
  template <class P>
  void await_suspend(std::coroutine_handle<P> waiting) noexcept {
    waitingOwners = &waiting.promise().owners;
    handle.promise().waiting = waiting;
  }
  T await_resume() {
    isTaken = true;
    if (waitingOwners && waitingOwners->IsGone()) throw TaskCancelled{};
    if (handle.promise().error) std::rethrow_exception(handle.promise().error);
    return handle.promise().Take();
  }

 private:
  // Without its Task value a coroutine runs on by itself.
  void Release() {
    if (!handle) return;
    promise_type& promise = handle.promise();
    if (!handle.done()) {
      promise.isDetached = true;
      promise.waiting = nullptr;
      return;
    }
    if (!isTaken) TaskDetail::Report(promise.error);
    handle.destroy();
  }
  Handle handle;
  const TaskDetail::Owners* waitingOwners = nullptr;
  bool isTaken = false;
};

template <class T>
struct TaskDetail::Promise : Result<T> {
  Owners owners;
  std::exception_ptr error;
  std::coroutine_handle<> waiting;
  bool isDetached = false;

  Promise() = default;
  template <class Owner, class... A>
    requires std::is_base_of_v<Referable, Owner>
  explicit Promise(Owner& owner, const A&...) {
    owners.first = static_cast<Referable*>(&owner);
    owners.hasFirst = true;
  }
  Task<T> get_return_object() { return Task<T>(std::coroutine_handle<Promise>::from_promise(*this)); }
  std::suspend_never initial_suspend() noexcept { return {}; }
  void unhandled_exception() { error = std::current_exception(); }

  struct Final {
    bool await_ready() noexcept { return false; }
    void await_suspend(std::coroutine_handle<Promise> h) noexcept {
      Promise& promise = h.promise();
      if (auto next = promise.waiting) {
        next.resume();  // may destroy this frame: nothing of it is touched afterwards
      } else if (promise.isDetached) {
        Report(promise.error);
        h.destroy();
      }
    }
    void await_resume() noexcept {}
  };
  Final final_suspend() noexcept { return {}; }
};

// ---- Waits
//
// TaskLoop::Resume tests all but FrameEnd once a frame. A wait that begins earlier in the frame, such as in a
// component's Update, is first tested in that same frame; one that begins during or after Resume, in the next.

struct Until : TaskDetail::Wait {
  explicit Until(std::function<bool()> condition) : condition(std::move(condition)) {}
  bool IsOver() override { return condition(); }
  std::function<bool()> condition;
};
struct NextFrame : TaskDetail::Wait {  // until the next test; NextFrame(2): the one after it
  explicit NextFrame(int frames = 1) : frames(frames) {}
  bool IsOver() override { return --frames <= 0; }
  int frames;
};
struct FrameEnd : TaskDetail::Wait {  // after this frame has been drawn
  FrameEnd() : Wait(true) {}
  bool IsOver() override { return true; }
};
struct Delay : TaskDetail::Wait {  // seconds of game time
  explicit Delay(double seconds);
  bool IsOver() override;
  double due;
};
struct DelayReal : TaskDetail::Wait {
  explicit DelayReal(double seconds);
  bool IsOver() override;
  double due;
};

// From here on the task also ends with `other`: `co_await CancelWith(&loading)`. Goes on at once.
struct CancelWith {
  explicit CancelWith(Referable* other) : other(other) {}
  bool await_ready() { return false; }
  template <class P>
  bool await_suspend(std::coroutine_handle<P> task) {
    task.promise().owners.second = other;
    task.promise().owners.hasSecond = true;
    return false;
  }
  void await_resume() {}
  Ref<Referable> other;
};

inline Task<> WhenAll(std::vector<Task<>> tasks) {
  for (Task<>& task : tasks) co_await task;
}

namespace TaskLoop {
void Resume();          // once a frame: everything whose wait is over, in the order in which the waits began
void ResumeFrameEnd();  // after drawing
void Shutdown();        // ends every task that still waits
size_t WaitingCount();
}  // namespace TaskLoop
