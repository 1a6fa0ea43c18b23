#pragma once
// A part of a screen with a class of its own. Widgets contain widgets; the outermost one is a Window.
//
// A class names the nodes of its layout that it uses, each in one line, and overrides the operations it needs:
//
//   class UIWidgetResItem : public Widget {
//    public:
//     void OnCreate() override;
//
//    private:
//     void OnClickBuyBtn();
//     Bound<Label> m_tmpCount{this, "bg/m_tmpCount"};
//     Bound<Button> m_btnBuy{this, "m_btnBuy", &UIWidgetResItem::OnClickBuyBtn};
//   };
//
// and its .cpp says REGISTER(Widget, UIWidgetResItem).
//
// A widget is destroyed with its root node or its owner. It then gets no more calls, its tasks end, and it is freed
// when the frame ends, so any of its methods may close its own window.
#include <string>
#include <vector>

#include "framework/Bound.h"

// Where the nodes of a new widget are copied from: the layout named after its class, another layout, or a template.
struct WidgetSource {
  WidgetSource() = default;
  WidgetSource(const char* layout) : layout(layout) {}
  WidgetSource(std::string layout) : layout(std::move(layout)) {}
  WidgetSource(const Node* node) : node(node), isNode(true) {}
  std::string layout;
  Ref<const Node> node;
  bool isNode = false;
};

class Widget : public Referable {
 public:
  struct ClassTraits {
    bool isUpdating = false;  // has an OnUpdate of its own; the others cost nothing per frame
    template <class T>
    static ClassTraits Of() {
      return {IsUpdating<T>};
    }
  };

  Node& GetNode() const { return *node; }
  RectTransform& GetRect() const { return RectTransform::Of(*node); }
  const std::string& ClassName() const { return *className; }
  template <class T>
  T* FindOwner() const {  // the nearest owner of that class, or null
    for (Widget* w = owner; w; w = w->owner)
      if (T* found = dynamic_cast<T*>(w)) return found;
    return nullptr;
  }
  const std::vector<Widget*>& Widgets() const { return widgets; }
  const std::vector<BoundNode*>& BoundNodes() const { return bound; }  // in the order of their declaration

  bool IsPrepare() const { return isPrepared; }  // its creation calls have run
  bool IsVisible() const { return isPrepared && !isDestroyed && node->IsActive(); }
  bool IsDestroyed() const { return isDestroyed; }
  void SetVisible(bool visible);
  void Destroy();  // its widgets first, then its node

  // Below the root node; null when the path leads nowhere or the node has no such component.
  Node* Find(std::string_view path) const { return node->Find(path); }
  template <class T>
  T* Find(std::string_view path) const {
    const Node* found = Find(path);
    return found ? found->Get<T>() : nullptr;
  }

  // Creates a widget owned by this one. Null, with an error in the log, when a node or layout is missing or the
  // creation fails. Replaces a widget of the same class on that node.
  template <class T>
  T* CreateWidget(Node* on, bool visible = true) {
    return static_cast<T*>(Create(ClassOf<Widget>::Get<T>(), on, visible));
  }
  template <class T>
  T* CreateWidget(std::string_view path, bool visible = true) {
    return CreateWidget<T>(Find(path), visible);
  }
  // The widget of that class on a reused node, such as a cell of a VirtualList; created if missing.
  template <class T>
  T* WidgetOn(Node& cell) {
    for (Widget* w : widgets)
      if (T* found = &w->GetNode() == &cell ? dynamic_cast<T*>(w) : nullptr) return found;
    return CreateWidget<T>(&cell);
  }
  // On a new copy of the source's nodes below `parent`. Null without an error if `parent` or the template is null.
  template <class T>
  T* CreateWidgetUnder(Node* parent, const WidgetSource& source = {}, bool visible = true) {
    return static_cast<T*>(CreateUnder(ClassOf<Widget>::Get<T>(), parent, source, visible));
  }

  // To be overridden. On creation the first five run in this order; OnRefresh runs again at each later opening.
  virtual void ScriptGenerator();  // fills the bound fields
  virtual void BindMemberProperty() {}
  virtual void RegisterEvent() {}
  virtual void OnCreate() {}
  virtual void OnRefresh() {}
  virtual void OnUpdate() {}  // every frame while it can be seen, also while the game is paused
  virtual void OnDestroy() {}
  virtual void OnSortDepth() {}  // a window has come to the top of its layer
  virtual void OnSetVisible(bool) {}

  static void UpdateAll();  // OnUpdate of everything that can be seen; called once a frame

 protected:
  template <class T>
  static constexpr bool IsUpdating = !std::is_same_v<decltype(&T::OnUpdate), void (Widget::*)()>;

 private:
  friend class BoundNode;
  friend class WidgetHost;
  friend struct WindowStack;
  virtual void Ended() {}
  Widget* Create(const ClassOf<Widget>& description, Node* on, bool visible);
  Widget* CreateUnder(const ClassOf<Widget>& description, Node* parent, const WidgetSource& source, bool visible);
  void Attach(Node& root, const std::string& name, bool updates);
  bool Prepare(bool visible);  // the creation calls; false when they failed or ended the widget
  void End();                  // as Destroy, but keeps its node

  Node* node = nullptr;
  Widget* owner = nullptr;
  const std::string* className = nullptr;
  std::vector<Widget*> widgets;
  std::vector<BoundNode*> bound;
  bool isPrepared = false, isVisible = false, isDestroyed = false;
};

extern template struct ClassOf<Widget>;
