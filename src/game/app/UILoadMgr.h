#pragma once
// The launcher's two windows, used until the game's first scene is loaded: progress, and questions to the player.
//
//   UILoadMgr::Show(UIDefine::UILoadUpdate, "登录中...");
//   UILoadMgr::ShowMessageBox("网络异常，请重试", MessageShowType::TwoButton, [] { Retry(); }, FrameLoop::Quit);
#include <functional>
#include <string>

#include "base/Record.h"
#include "framework/Event.h"

namespace UIDefine {
inline constexpr char UILoadUpdate[] = "UILoadUpdate";
inline constexpr char UILoadTip[] = "UILoadTip";
}  // namespace UIDefine

ENUM(MessageShowType, None, OneButton, TwoButton, ThreeButton)

// Both take a text, or the key of one.
namespace UILoadMgr {
void Show(const std::string& name, const std::string& text = "");  // an empty text keeps the last one
// The box closes before the action runs, which may ask the next question.
void ShowMessageBox(const std::string& text, MessageShowType type, std::function<void()> confirm,
                    std::function<void()> cancel = {});
bool IsOpen();  // the loading window covers the screen
void HideAll();
}  // namespace UILoadMgr

namespace LoadUpdateLogic {
extern Event<float> DownProgressAction;  // 0 to 1, of the current step
}
extern Event<> RefreshVersion;  // the loading window writes both versions; sent as ProcedurePreload begins
