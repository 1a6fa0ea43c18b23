#pragma once
// Opens and closes windows; there is at most one of each class.
//
//   Windows::Open<UISuitDetailPanel>(suitId);
//   UILoading* loading = co_await Windows::OpenAndWait<UILoading>();
//   Windows::Close<UIWaiting>();
//
// Code below the screens knows no window class and gives its name: Windows::Show("UIWaveTips", wave).
//
// A new window stands a moment after the call, never inside it. Opening one that exists, also while it is hidden, gives
// it the new arguments, calls its OnRefresh and brings it to the top of its layer.
#include "base/Task.h"
#include "framework/Window.h"

using WindowClass = ClassOf<Window>;

namespace Windows {
const WindowClass& Named(std::string_view name);  // throws when there is no such class

void Open(const WindowClass& which, WindowArguments arguments = {});
// The window after its creation calls; null when its creation failed or it was closed meanwhile.
Task<Window*> OpenAndWait(const WindowClass& which, WindowArguments arguments = {});
Window* Find(const WindowClass& which);       // null while it loads; hidden ones are found
Task<Window*> Get(const WindowClass& which);  // waits while it loads; null when nobody has opened it
bool IsOpen(const WindowClass& which);        // stands and is not waiting, hidden, for its end
void Close(const WindowClass& which);         // one that still loads will not appear
void Hide(const WindowClass& which);          // and closes it after the close delay of its class

// For leaving the hub or a battle. Windows may act while they are closed, but opening others is refused meanwhile.
void CloseAll();

template <class T, class... A>
void Open(A&&... arguments) {
  Open(WindowClass::Get<T>(), WindowArguments::Of(std::forward<A>(arguments)...));
}
template <class T, class... A>
Task<T*> OpenAndWait(A... arguments) {
  Window* window = co_await OpenAndWait(WindowClass::Get<T>(), WindowArguments::Of(std::move(arguments)...));
  co_return static_cast<T*>(window);
}
template <class T>
T* Find() {
  return static_cast<T*>(Find(WindowClass::Get<T>()));
}
template <class T>
Task<T*> Get() {
  Window* window = co_await Get(WindowClass::Get<T>());
  co_return static_cast<T*>(window);
}
template <class T>
bool IsOpen() {
  return IsOpen(WindowClass::Get<T>());
}
template <class T>
void Close() {
  Close(WindowClass::Get<T>());
}
template <class T>
void Hide() {
  Hide(WindowClass::Get<T>());
}

// For code that does not know the class and goes on without the window: one that does not exist is told in the log when
// it is to be shown, and is closed anyway.
template <class... A>
void Show(const char* name, A&&... arguments) {
  Guarded(name, [&] { Open(Named(name), WindowArguments::Of(std::forward<A>(arguments)...)); });
}
void Close(std::string_view name);

// The window after its creation calls, null when there is none.
template <class... A>
Task<Window*> ShowAndWait(const char* name, A... arguments) {
  Show(name, std::move(arguments)...);
  const WindowClass* which = WindowClass::Find(name);
  if (!which) co_return nullptr;
  Window* window = co_await Get(*which);
  co_return window;
}

// Once a frame: what was asked for appears, what is hidden long enough ends, and all OnUpdate run.
void Update();
}  // namespace Windows
