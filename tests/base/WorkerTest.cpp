#include <gtest/gtest.h>

#include <stdexcept>
#include <thread>

#include "base/Time.h"
#include "base/Worker.h"

namespace {
Task<> Ask(std::string* log, int job) {
  try {
    int result = co_await OnWorker([job] {
      if (job < 0) throw std::runtime_error("no");
      return job * 2;
    });
    *log += std::to_string(result) + " ";
  } catch (const std::runtime_error& e) {
    *log += e.what();
  }
}
}  // namespace

TEST(Worker, ResultsAndFailuresComeBackWithTheTasksOfAFrame) {
  std::string log;
  for (int job : {1, 2, -1}) Ask(&log, job);
  Worker::Finish();
  EXPECT_EQ(log, "") << "nothing may happen beside the frame";
  TaskLoop::Resume();
  EXPECT_EQ(log, "2 4 no");
}

TEST(Worker, FinishRunsEveryJobAndTheNextOneStartsAgain) {
  std::string order;
  for (char c = 'a'; c <= 'e'; c++)
    Worker::Run([&order, c] {
      std::this_thread::sleep_for(std::chrono::milliseconds(1));
      order += c;
    });
  Worker::Finish();
  EXPECT_EQ(order, "abcde");
  Worker::Run([&order] { order += 'f'; });
  Worker::Finish();
  EXPECT_EQ(order, "abcdef");
}
