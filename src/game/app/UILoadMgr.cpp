#include "game/app/UILoadMgr.h"

#include "framework/Localization.h"
#include "framework/Windows.h"
#include "game/common/GameStart.h"

Event<float> LoadUpdateLogic::DownProgressAction{"DownProgressAction"};
Event<> RefreshVersion{"RefreshVersion"};

void UILoadMgr::Show(const std::string& name, const std::string& text) {
  if (name.empty()) return;
  const WindowClass* window = WindowClass::Find(name);
  if (!window) return Log::Error("ui not exist: {}", name);
  Windows::Open(*window, text.empty() ? WindowArguments() : WindowArguments::Of(Localization::GetString(text)));
}

void UILoadMgr::ShowMessageBox(const std::string& text, MessageShowType type, std::function<void()> confirm,
                               std::function<void()> cancel) {
  Windows::Open(Windows::Named(UIDefine::UILoadTip),
                WindowArguments::Of(Localization::GetString(text), std::move(confirm), std::move(cancel), type));
}

bool UILoadMgr::IsOpen() { return Windows::IsOpen(Windows::Named(UIDefine::UILoadUpdate)); }

void UILoadMgr::HideAll() {
  Windows::Close(UIDefine::UILoadTip);
  Windows::Close(UIDefine::UILoadUpdate);
}

static const bool tellsOfSignIn =
    GameStart::Join(GameStart::SignInText, [] { UILoadMgr::Show(UIDefine::UILoadUpdate, "登录中..."); });
