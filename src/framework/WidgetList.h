#pragma once
// Keeps one row or cell for each entry of a list. Surplus ones are destroyed; missing ones are created a few per frame,
// so a long list does not stall the game.
//
//   WidgetList<UIWidgetAffixItem> affixes{this};                        // a member of the owner
//   affixes.Adjust(m_itemContent, count, 5, [this](UIWidgetAffixItem& row, size_t i) { row.InitData(GetAffix(i)); });
#include "base/Task.h"
#include "framework/Widget.h"

class WidgetListBase : public Referable {
 protected:
  using Make = std::function<Widget*(Node* parent)>;
  using Fill = std::function<void(Widget& widget, size_t index)>;
  explicit WidgetListBase(Widget* owner) : owner(owner) {}
  // Cancels the previous run and tasks that await it.
  Task<> Restart(Node* parent, size_t count, size_t perFrame, Make make, Fill fill);
  std::vector<Ref<Widget>> widgets;
  Widget* const owner;

 private:
  Task<> Run(Ref<Node> parent, size_t count, size_t perFrame, Make make, Fill fill);
};

template <class T>
class WidgetList : public WidgetListBase {
 public:
  explicit WidgetList(Widget* owner) : WidgetListBase(owner) {}
  WidgetSource source;  // a template node is often only known in OnCreate

  // Calls fill for every widget, old and new, in order. Awaiting it waits for the last one.
  Task<> Adjust(Node* parent, size_t count, size_t perFrame, std::function<void(T&, size_t)> fill) {
    return Restart(
        parent, count, perFrame, [this](Node* under) { return owner->CreateWidgetUnder<T>(under, source); },
        [fill = std::move(fill)](Widget& widget, size_t i) { fill(static_cast<T&>(widget), i); });
  }
  size_t Count() const { return widgets.size(); }
  T* operator[](size_t i) const { return static_cast<T*>(widgets[i].Get()); }  // null once it is destroyed
};
