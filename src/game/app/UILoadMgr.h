#pragma once
// The launcher's two windows, used until the game's first scene is loaded: progress, and questions to the player
// (UILoadTip.h).
//
//   UILoadMgr::Show(UIDefine::UILoadUpdate, "登录中...");
#include <string>

#include "framework/Event.h"

namespace UIDefine {
inline constexpr char UILoadUpdate[] = "UILoadUpdate";
inline constexpr char UILoadTip[] = "UILoadTip";
}  // namespace UIDefine

namespace UILoadMgr {
// A text, or the key of one; an empty one keeps the last.
void Show(const std::string& name, const std::string& text = "");
bool IsOpen();  // the loading window covers the screen
void HideAll();
}  // namespace UILoadMgr

namespace LoadUpdateLogic {
extern Event<float> DownProgressAction;  // 0 to 1, of the current step
extern Event<float> UnpackedProgressAction;
extern Event<bool> UnpackedCompleteAction;
}  // namespace LoadUpdateLogic
extern Event<> RefreshVersion;  // the loading window writes both versions; sent as ProcedurePreload begins
