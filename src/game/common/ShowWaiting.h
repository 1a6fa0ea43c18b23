#pragma once
// Stops every touch while the game waits for an answer from outside. Not counted: one close ends any number of shows.
void ShowWaiting();
void CloseWaiting();

struct Waiting {  // ends with the task, also when the window is closed meanwhile
  Waiting() { ShowWaiting(); }
  ~Waiting() { CloseWaiting(); }
};
