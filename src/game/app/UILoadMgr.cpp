#include "game/app/UILoadMgr.h"

#include "framework/Localization.h"
#include "framework/Windows.h"
#include "game/common/GameStart.h"

Event<float> LoadUpdateLogic::DownProgressAction{"DownProgressAction"};
Event<float> LoadUpdateLogic::UnpackedProgressAction{"UnpackedProgressAction"};
Event<bool> LoadUpdateLogic::UnpackedCompleteAction{"UnpackedCompleteAction"};
Event<> RefreshVersion{"RefreshVersion"};

void UILoadMgr::Show(const std::string& name, const std::string& text) {
  if (name.empty()) return;
  const WindowClass* window = WindowClass::Find(name);
  if (!window) return Log::Error("ui not exist: {}", name);
  Windows::Open(*window, text.empty() ? WindowArguments() : WindowArguments::Of(Localization::GetString(text)));
}

bool UILoadMgr::IsOpen() { return Windows::IsOpen(Windows::Named(UIDefine::UILoadUpdate)); }

void UILoadMgr::HideAll() {
  Windows::Close(UIDefine::UILoadTip);
  Windows::Close(UIDefine::UILoadUpdate);
}

static const bool tellsOfSignIn =
    GameStart::Join(GameStart::SignInText, [] { UILoadMgr::Show(UIDefine::UILoadUpdate, "登录中..."); });
