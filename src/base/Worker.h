#pragma once
// A background thread for work that would delay a frame, such as writing the save or decoding a picture.
//
//   std::string bytes = co_await OnWorker([text] { return Encode(text); });
//
// Jobs run one after the other, in order. The frame loop resumes the waiting task on the main thread with the result or
// exception of the job. A job holds copies of its data and touches nothing else of the game; it runs to its end even
// when its task has ended.
#include <atomic>
#include <exception>
#include <functional>
#include <memory>
#include <optional>
#include <type_traits>

#include "base/Task.h"

namespace Worker {
void Run(std::function<void()> job);  // must not throw
void Finish();                        // blocks until every job is done; call it at quit, after the last save
}  // namespace Worker

namespace WorkerDetail {
template <class T>
struct Outcome {
  std::optional<T> value;
  template <class F>
  void Make(F& job) {
    value = job();
  }
  T Take() { return std::move(*value); }
};
template <>
struct Outcome<void> {
  template <class F>
  void Make(F& job) {
    job();
  }
  void Take() {}
};
template <class T>
struct State : Outcome<T> {
  std::exception_ptr error;
  std::atomic<bool> isDone = false;
};
}  // namespace WorkerDetail

template <class F, class T = std::invoke_result_t<F>>
Task<T> OnWorker(F job) {
  auto state = std::make_shared<WorkerDetail::State<T>>();  // the job may outlive this task
  Worker::Run([state, job = std::move(job)]() mutable {
    try {
      state->Make(job);
    } catch (...) {
      state->error = std::current_exception();
    }
    state->isDone = true;
  });
  co_await Until([&] { return state->isDone.load(); });
  if (state->error) std::rethrow_exception(state->error);
  co_return state->Take();
}
