#pragma once
// A top-level screen with a layout of its own, at most one of each class. Its .cpp says REGISTER(Window, UIThing).
// Windows.h opens and closes them.
#include <any>
#include <functional>
#include <optional>

#include "framework/Widget.h"
#include "ui/Canvas.h"

// To change a default, a class declares `static constexpr WindowSettings Settings{.closeDelay = 0.3f};`
struct WindowSettings {
  CanvasLayer layer = CanvasLayer::UI;
  bool fullScreen = false;   // hides every window below it
  float closeDelay = 10;     // seconds of real time from Hide until the window is destroyed
  const char* layout = "";   // name of the layout; "" is the name of the class
  bool blocksInput = false;  // blocks all touches from the opening call until its layout exists
  bool stopsGame = false;    // from that call until it is hidden or closed
  std::string LayoutOf(const std::string& className) const { return *layout ? layout : className; }
};

// The arguments for opening a window: numbers, flags, enums, records; texts, read as std::string; functions without
// parameters, read as std::function<void()>; pointers to objects that may die meanwhile, read as Ref<T>.
class WindowArguments {
 public:
  WindowArguments() = default;
  template <class... A>
  static WindowArguments Of(A&&... values) {
    WindowArguments made;
    (made.values.push_back(Kept(std::forward<A>(values))), ...);
    return made;
  }
  // None when it is missing or of another type. Any integer can be read as any other, and as a float.
  template <class T>
  std::optional<T> Get(size_t i) const {
    if constexpr (std::is_floating_point_v<T>)
      if (const double* number = Find<double>(i)) return static_cast<T>(*number);
    if constexpr (std::is_arithmetic_v<T> && !std::is_same_v<T, bool>) {
      const int64_t* number = Find<int64_t>(i);
      return number ? std::optional(static_cast<T>(*number)) : std::nullopt;
    } else {
      const T* found = Find<T>(i);
      return found ? std::optional(*found) : std::nullopt;
    }
  }
  bool Has(size_t i) const { return i < values.size() && values[i].has_value(); }
  std::string TypeName(size_t i) const;  // for messages; "null" when it is missing

 private:
  template <class T>
  const T* Find(size_t i) const {
    return i < values.size() ? std::any_cast<T>(&values[i]) : nullptr;
  }
  template <class T>
  static std::any Kept(T&& value) {
    using V = std::decay_t<T>;
    if constexpr (std::is_same_v<V, std::nullptr_t>)
      return {};
    else if constexpr (std::is_convertible_v<V, std::string_view>)
      return std::string(std::string_view(value));
    else if constexpr (std::is_invocable_v<V&>)
      return KeptAction(std::forward<T>(value));
    else if constexpr (std::is_pointer_v<V>)
      return Ref<std::remove_pointer_t<V>>(value);
    else if constexpr (std::is_floating_point_v<V>)
      return static_cast<double>(value);
    else if constexpr (std::is_integral_v<V> && !std::is_same_v<V, bool>)
      return static_cast<int64_t>(value);
    else
      return std::forward<T>(value);
  }
  static std::any KeptAction(std::function<void()> action) { return action ? std::any(std::move(action)) : std::any(); }
  std::vector<std::any> values;
};

class Window : public Widget {
 public:
  static constexpr WindowSettings Settings{};
  struct ClassTraits {
    bool isUpdating = false;
    WindowSettings settings;
    template <class T>
    static ClassTraits Of() {
      return {IsUpdating<T>, T::Settings};
    }
  };

  bool FullScreen() const { return description->traits.settings.fullScreen; }
  bool IsHidden() const { return isHidden; }  // by Hide: closed soon unless it is reopened
  void Close() { Destroy(); }

 protected:
  // Those of the latest opening.
  const WindowArguments& Arguments() const { return arguments; }
  template <class T>
  std::optional<T> Argument(size_t i) const {
    return arguments.Get<T>(i);
  }
  // One of another type is a mistake of the caller: it is logged and counts as missing.
  template <class T>
  T Argument(size_t i, T fallback) const {
    std::optional<T> found = arguments.Get<T>(i);
    if (!found && arguments.Has(i)) LogWrongArgument(i);
    return found ? std::move(*found) : std::move(fallback);
  }
  // Without this argument a new window is not opened.
  template <class T>
  T RequiredArgument(size_t i) const {
    if (std::optional<T> found = arguments.Get<T>(i)) return std::move(*found);
    RefuseArgument(i, typeid(T));
  }

 private:
  void LogWrongArgument(size_t i) const;
  [[noreturn]] void RefuseArgument(size_t i, const std::type_info& expected) const;
  friend struct WindowStack;
  void Ended() override;
  const ClassOf<Window>* description = nullptr;
  WindowArguments arguments;
  double closeTime = 0;  // of a hidden window, in Time.real
  bool isHidden = false;
};

extern template struct ClassOf<Window>;
