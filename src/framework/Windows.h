#pragma once
// Opens and closes windows; there is at most one of each class.
//
//   Windows::Open<UISuitDetailPanel>(suitId);
//   Windows::Close<UIWaiting>();
//
// Lower layers do not know the window classes and pass a name: Windows::Show("UIWaveTips", wave).
//
// A new window is created in the next Update, never inside the call. Opening an existing window, even a hidden one,
// sets the new arguments, calls its OnRefresh and raises it to the top of its layer.
#include "base/Task.h"
#include "framework/Window.h"

using WindowClass = ClassOf<Window>;

namespace Windows {
const WindowClass& Named(std::string_view name);  // throws when there is no such class

void Open(const WindowClass& which, WindowArguments arguments = {});
// The window after its creation calls; null when its creation failed or it was closed meanwhile.
Task<Window*> OpenAndWait(const WindowClass& which, WindowArguments arguments = {});
Window* Find(const WindowClass& which);       // null while it loads; finds hidden ones
Task<Window*> Get(const WindowClass& which);  // waits while it loads; null when there is none
bool IsOpen(const WindowClass& which);        // exists and is not hidden
void Close(const WindowClass& which);         // also cancels one that still loads
void Hide(const WindowClass& which);          // and closes it after the close delay of its class

// For leaving the hub or a battle. Code that runs while they close cannot open other windows.
void CloseAll();

template <class T, class... A>
void Open(A&&... arguments) {
  Open(WindowClass::Get<T>(), WindowArguments::Of(std::forward<A>(arguments)...));
}
template <class T>
T* Find() {
  return static_cast<T*>(Find(WindowClass::Get<T>()));
}
template <class T>
void Close() {
  Close(WindowClass::Get<T>());
}
template <class T>
void Hide() {
  Hide(WindowClass::Get<T>());
}

// For code that does not know the class and works without the window. For an unknown name Show logs an error and Close
// does nothing.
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

// Once a frame: closes windows hidden long enough, creates requested ones and runs every OnUpdate.
void Update();
}  // namespace Windows
