#include "base/Worker.h"

#include <condition_variable>
#include <deque>
#include <mutex>
#include <thread>

namespace {
class Thread {
 public:
  ~Thread() { Finish(); }

  void Add(std::function<void()> job) {
    std::lock_guard lock(mutex);
    jobs.push_back(std::move(job));
    if (!thread.joinable()) thread = std::thread([this] { Work(); });
    changed.notify_one();
  }
  void Finish() {
    {
      std::lock_guard lock(mutex);
      isEnding = true;
      changed.notify_one();
    }
    if (thread.joinable()) thread.join();
    isEnding = false;
  }

 private:
  void Work() {
    std::unique_lock lock(mutex);
    while (true) {
      changed.wait(lock, [this] { return isEnding || !jobs.empty(); });
      if (jobs.empty()) return;
      auto job = std::move(jobs.front());
      jobs.pop_front();
      lock.unlock();
      job();
      job = nullptr;  // destroys its captures outside the lock
      lock.lock();
    }
  }
  std::mutex mutex;
  std::condition_variable changed;
  std::deque<std::function<void()>> jobs;
  bool isEnding = false;
  std::thread thread;
};
Thread worker;
}  // namespace

void Worker::Run(std::function<void()> job) { worker.Add(std::move(job)); }
void Worker::Finish() { worker.Finish(); }
