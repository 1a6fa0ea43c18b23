#pragma once
// Started when the launcher hands over to the game, in this order. A service joins by one line in its own .cpp:
//
//   static const bool startsWithGame = GameStart::Join(GameStart::AuthManager, [] { AuthManager::Instance(); });
namespace GameStart {
enum Step {
  SaveData,
  DeveloperPages,
  Procedures,
  SignInText,
  AuthManager,
  LeanCloudService,
  LeanCloudSaveManager,
  Count
};
inline void (*Starts[Count])() = {};  // null: none has joined

inline bool Join(Step step, void (*start)()) {
  Starts[step] = start;
  return true;
}
}  // namespace GameStart
