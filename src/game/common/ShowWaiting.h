#pragma once
// Stops every touch while the game waits for an answer from outside. Not counted: one close ends any number of shows.
#include "base/Task.h"

void ShowWaiting();
void CloseWaiting();

// Shows it as long as this lives. In a task that waits it ends with the task, also when the task's window is closed.
struct Waiting {
  Waiting() { ShowWaiting(); }
  ~Waiting() { CloseWaiting(); }
  Waiting(const Waiting&) = delete;
  Waiting& operator=(const Waiting&) = delete;
};

// Await this before a payment that needs the cloud. Tells the player when the cloud is out of reach.
Task<bool> IsCloudInReach();
