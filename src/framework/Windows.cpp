#include "framework/Windows.h"

#include <algorithm>
#include <stdexcept>

#include "base/Log.h"
#include "base/Time.h"
#include "engine/Content.h"
#include "engine/World.h"

// The existing windows in drawing order, and those requested.
struct WindowStack {
  struct Request {
    const WindowClass* which;
    WindowArguments arguments;
  };
  std::vector<Request> requests;
  std::vector<Ref<Window>> windows;
  Ref<Node> veil;  // blocks touches while a window with `blocksInput` is requested
  bool isGameStopped = false;
  bool isClosingAll = false;

  auto FindRequest(const WindowClass& which) {
    return std::ranges::find(requests, &which, [](const Request& r) { return r.which; });
  }
  Window* Find(const WindowClass& which) {
    for (Ref<Window>& window : windows)
      if (window && window->description == &which && !window->isDestroyed) return window.Get();
    return nullptr;
  }

  void UpdateVeil() {
    bool isWanted = std::ranges::any_of(requests, [](Request& r) { return r.which->traits.settings.blocksInput; });
    if (isWanted && !veil) {
      veil = World::Create("veil", &Canvas::LayerNode(CanvasLayer::System));
      veil->Add<TouchArea>();
    } else if (!isWanted && veil) {
      veil->Destroy();
    }
  }

  // The game resumes when the last window that stops it is hidden or closed, whatever their order.
  void UpdatePause() {
    auto stops = [](const WindowClass& which) { return which.traits.settings.stopsGame; };
    const bool isWanted =
        std::ranges::any_of(requests, [&](Request& r) { return stops(*r.which); }) ||
        std::ranges::any_of(windows, [&](Ref<Window>& w) { return w && !w->isHidden && stops(*w->description); });
    if (std::exchange(isGameStopped, isWanted) != isWanted) Time.paused = isWanted;
  }

  bool IsComing(const WindowClass& which) {
    Window* window = Find(which);
    return window ? !window->isPrepared : FindRequest(which) != requests.end();
  }

  void Reopen(Window& window, WindowArguments arguments) {
    window.arguments = std::move(arguments);
    window.isHidden = false;
    UpdatePause();
    RaiseToTop(window);
    if (!window.isPrepared) return;  // reopened by its own creation calls: OnRefresh follows
    UpdateVisibility();              // first: an animation that OnRefresh starts needs a visible node
    Guarded(window.ClassName(), [&] { window.OnRefresh(); });
  }

  void Create(Request request) {
    const WindowSettings& settings = request.which->traits.settings;
    Node* node = Content::Spawn(settings.LayoutOf(request.which->name), &Canvas::LayerNode(settings.layer));
    if (!node) return;
    node->name = request.which->name;
    Window* window = request.which->make();
    window->description = request.which;
    window->arguments = std::move(request.arguments);
    window->Attach(*node, request.which->name, request.which->traits.isUpdating);
    RaiseToTop(*window);
    if (!window->Prepare(true)) node->Destroy();
    UpdateVisibility();
  }

  void RaiseToTop(Window& window) {
    std::erase_if(windows, [&](const Ref<Window>& w) { return !w || w == &window; });
    auto layerOf = [](const Ref<Window>& w) { return w->description->traits.settings.layer; };
    windows.insert(std::ranges::upper_bound(windows, layerOf(&window), {}, layerOf), &window);
    window.GetNode().SetSiblingIndex(SIZE_MAX);
    Guarded(window.ClassName(), [&] { window.OnSortDepth(); });
  }

  // Windows below a full-screen one are not drawn until it is hidden or closed.
  bool IsCovered(size_t index) {
    return std::ranges::any_of(windows.begin() + static_cast<ptrdiff_t>(index) + 1, windows.end(), [](auto& above) {
      return above && above->isPrepared && above->FullScreen() && !above->isHidden;
    });
  }
  void UpdateVisibility() {
    if (isClosingAll) return;
    for (size_t i = 0; i < windows.size(); i++)  // OnSetVisible may open and close
      if (Window* window = windows[i].Get(); window && window->isPrepared)
        window->SetVisible(!window->isHidden && !IsCovered(i));
  }

  void Hide(Window& window) {
    Canvas::FadeOut(window.GetRect());
    window.isHidden = true;
    window.closeTime = Time.real + window.description->traits.settings.closeDelay;
    UpdatePause();
    UpdateVisibility();
  }

  void Update() {
    for (size_t i = 0; i < windows.size(); i++)
      if (Window* window = windows[i].Get(); window && window->isHidden && window->closeTime <= Time.real)
        window->Close();
    // Requests made meanwhile wait for the next frame.
    for (size_t left = requests.size(); left > 0 && !requests.empty(); left--) {
      Request next = std::move(requests.front());
      requests.erase(requests.begin());
      Guarded(next.which->name, [&] { Create(std::move(next)); });
    }
    UpdateVeil();
  }
};

namespace {
WindowStack stack;
}

void Window::Ended() {
  Canvas::FadeOut(GetRect());
  stack.UpdatePause();
  stack.UpdateVisibility();
}

const WindowClass& Windows::Named(std::string_view name) {
  const WindowClass* found = WindowClass::Find(name);
  if (!found) throw std::invalid_argument(fmt::format("There is no window '{}'", name));
  return *found;
}

void Windows::Open(const WindowClass& which, WindowArguments arguments) {
  if (which.name.empty()) throw std::logic_error("A window class has no REGISTER line");
  if (stack.isClosingAll) return;
  if (Window* window = stack.Find(which)) return stack.Reopen(*window, std::move(arguments));
  auto request = stack.FindRequest(which);
  if (request != stack.requests.end())
    request->arguments = std::move(arguments);
  else
    stack.requests.push_back({&which, std::move(arguments)});
  stack.UpdateVeil();
  stack.UpdatePause();
}

Task<Window*> Windows::OpenAndWait(const WindowClass& which, WindowArguments arguments) {
  Open(which, std::move(arguments));
  return Get(which);
}

Window* Windows::Find(const WindowClass& which) { return stack.Find(which); }

Task<Window*> Windows::Get(const WindowClass& which) {
  const WindowClass* wanted = &which;  // classes live as long as the program
  while (stack.IsComing(*wanted)) co_await NextFrame();
  co_return stack.Find(*wanted);
}

bool Windows::IsOpen(const WindowClass& which) {
  Window* window = stack.Find(which);
  return window && !window->IsHidden();
}

void Windows::Close(const WindowClass& which) {
  if (auto request = stack.FindRequest(which); request != stack.requests.end()) stack.requests.erase(request);
  stack.UpdateVeil();
  stack.UpdatePause();
  if (Window* window = stack.Find(which)) window->Close();
}

void Windows::Close(std::string_view name) {
  if (const WindowClass* which = WindowClass::Find(name)) Close(*which);
}

void Windows::Hide(const WindowClass& which) {
  if (Window* window = stack.Find(which))
    stack.Hide(*window);
  else
    Close(which);
}

void Windows::CloseAll() {
  stack.isClosingAll = true;
  stack.requests.clear();
  stack.UpdateVeil();
  stack.UpdatePause();
  while (!stack.windows.empty()) {
    Ref<Window> top = stack.windows.back();
    stack.windows.pop_back();
    if (top) top->Close();
  }
  stack.isClosingAll = false;
}

void Windows::Update() {
  stack.Update();
  Widget::UpdateAll();
}
