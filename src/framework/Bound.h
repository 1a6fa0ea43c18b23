#pragma once
// Binds one node of a widget's layout to a field: its type, its path below the root and, for a control, the handler of
// its clicks or changes. Declaring the field is enough; it is set before OnCreate runs.
//
//   Bound<Node> m_goLock{this, "m_goLock"};
//   Bound<Toggle> m_toggleAuto{this, "bottom/m_toggleAuto", &UIThing::OnToggleAutoChange};  // takes the bool
//
// A handler may be a coroutine. One that must act a frame later begins with `co_await NextFrame();`.
#include "base/ClassName.h"
#include "ui/Button.h"
#include "ui/Dropdown.h"
#include "ui/Graphics.h"
#include "ui/InputField.h"
#include "ui/Label.h"
#include "ui/ScrollView.h"
#include "ui/Slider.h"
#include "ui/Toggle.h"

class Widget;

class BoundNode {
 public:
  BoundNode(Widget* widget, const char* path);
  BoundNode(const BoundNode&) = delete;
  virtual ~BoundNode() = default;

  const char* const path;
  virtual std::string KindName() const = 0;  // "" when any node will do
  virtual bool IsKind(const Node& node) const = 0;

 protected:
  friend class Widget;
  virtual bool Bind(Node* found) = 0;  // false when the node is missing or not of the kind
  [[noreturn]] void FailMissing() const;
};

template <class T>
class Bound : public BoundNode {
 public:
  using BoundNode::BoundNode;
  template <class W, class C, class R, class... A>
  Bound(W* widget, const char* path, R (C::*handler)(A...)) : BoundNode(widget, path) {
    listen = [widget, handler](T& control) {
      auto answer = [widget, handler](A... value) { (widget->*handler)(value...); };
      if constexpr (requires { control.onClick; })
        control.onClick.Add(widget, answer);
      else
        control.onChange.Add(widget, answer);
    };
  }

  T* Get() const { return target.Get(); }  // null when the layout lacks the node, or the node is gone
  operator T*() const { return Get(); }
  // Throws when there is none: only the handler that needs it ends, and the log names the path.
  T* operator->() const {
    T* found = Get();
    if (!found) FailMissing();
    return found;
  }
  T& operator*() const { return *operator->(); }

  std::string KindName() const override { return IsAnyNode ? "" : ClassName(typeid(T)); }
  bool IsKind(const Node& node) const override { return In(const_cast<Node&>(node)) != nullptr; }

 private:
  static constexpr bool IsAnyNode = std::is_same_v<T, Node>;
  static T* In(Node& node) {
    if constexpr (IsAnyNode)
      return &node;
    else
      return node.Get<T>();
  }
  bool Bind(Node* found) override {
    target = found ? In(*found) : nullptr;
    if (target && listen) listen(*target);
    return target.Get() != nullptr;
  }
  Ref<T> target;
  std::function<void(T&)> listen;
};
