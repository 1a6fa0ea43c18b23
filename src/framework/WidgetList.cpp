#include "framework/WidgetList.h"

#include "base/Log.h"

Task<> WidgetListBase::Restart(Node* parent, size_t count, size_t perFrame, Make make, Fill fill) {
  ExpireRefs();
  std::erase_if(widgets, [](const Ref<Widget>& w) { return !w; });
  while (widgets.size() > count) {
    widgets.back()->Destroy();
    widgets.pop_back();
  }
  return Run(parent, count, perFrame, std::move(make), std::move(fill));
}

Task<> WidgetListBase::Run(Ref<Node> parent, size_t count, size_t perFrame, Make make, Fill fill) {
  co_await CancelWith(owner);
  Ref<WidgetListBase> thisRun = this;  // null once a newer run starts, even inside fill
  size_t made = 0;
  for (size_t i = 0; i < count; i++) {
    if (i == widgets.size()) {
      if (made++ == perFrame) {
        co_await NextFrame();
        made = 1;
      }
      Widget* widget = make(parent.Get());
      if (!widget) co_return;
      widgets.emplace_back(widget);
    }
    if (!thisRun) throw TaskCancelled{};
    if (widgets[i]) Guarded(owner->ClassName(), [&] { fill(*widgets[i], i); });
  }
}
