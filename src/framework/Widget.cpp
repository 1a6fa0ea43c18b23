#include "framework/Widget.h"

#include <algorithm>
#include <set>

#include "base/Log.h"
#include "engine/Content.h"

template struct ClassOf<Widget>;

// Ties a widget to its root node: the widget ends when the node is destroyed and is freed with it.
class WidgetHost : public Component {
 public:
  std::unique_ptr<Widget> widget;  // none in a copy of the node
  void Destroyed() override {
    if (widget) widget->End();
  }
};

namespace {
std::vector<Ref<Widget>> updating;  // in order of creation

WidgetHost* HostOf(const Node& node, const std::string& className) {
  for (auto& component : node.Components())
    if (auto* host = dynamic_cast<WidgetHost*>(component.get()))
      if (host->widget && host->widget->ClassName() == className) return host;
  return nullptr;
}

// A bag with a thousand cells would log the same missing node a thousand times.
void LogOnce(const std::string& message) {
  static std::set<std::string> told;
  if (told.insert(message).second) Log::Error("{}", message);
}
}  // namespace

void Widget::UpdateAll() {
  std::erase_if(updating, [](const Ref<Widget>& w) { return !w; });
  for (size_t i = 0, count = updating.size(); i < count; i++) {
    Widget* widget = updating[i].Get();
    if (widget && widget->isPrepared && widget->node->IsActiveInTree())
      Guarded(widget->ClassName(), [&] { widget->OnUpdate(); });
  }
}

// ---- Life

void Widget::Attach(Node& root, const std::string& name, bool updates) {
  node = &root;
  className = &name;
  root.Add<WidgetHost>()->widget.reset(this);
  if (updates) updating.emplace_back(this);
}

bool Widget::Prepare(bool visible) {
  static constexpr void (Widget::* Steps[])() = {&Widget::ScriptGenerator, &Widget::BindMemberProperty,
                                                 &Widget::RegisterEvent, &Widget::OnCreate, &Widget::OnRefresh};
  if (visible) node->SetActive(true);
  try {
    for (auto step : Steps)
      if (!isDestroyed) (this->*step)();
  } catch (const std::exception& e) {
    Log::Error("{}: {}", ClassName(), e.what());
    End();
  }
  if (isDestroyed) return false;
  isPrepared = true;
  SetVisible(visible);
  return !isDestroyed;
}

void Widget::SetVisible(bool visible) {
  if (isDestroyed) return;
  node->SetActive(visible);
  if (visible == isVisible) return;
  isVisible = visible;
  Guarded(ClassName(), [&] { OnSetVisible(visible); });
}

void Widget::Destroy() {
  End();
  node->Destroy();
}

void Widget::End() {
  if (isDestroyed) return;
  isDestroyed = true;
  if (owner) std::erase(owner->widgets, this);
  while (!widgets.empty()) widgets.front()->Destroy();
  Guarded(ClassName(), [&] { OnDestroy(); });
  ExpireRefsForGood();
  Ended();
}

// ---- Nodes and widgets

void Widget::ScriptGenerator() {
  for (BoundNode* field : bound)
    if (!field->Bind(Find(field->path)))
      LogOnce(fmt::format("{}: the layout has no {} '{}'", ClassName(),
                          field->KindName().empty() ? "node" : field->KindName(), field->path));
}

Widget* Widget::Create(const ClassOf<Widget>& description, Node* on, bool visible) {
  if (description.name.empty()) throw std::logic_error("A widget class has no REGISTER line");
  if (isDestroyed) return nullptr;
  if (!on) {
    LogOnce(fmt::format("{}: cannot create its widget {}: the node is missing", ClassName(), description.name));
    return nullptr;
  }
  if (WidgetHost* before = HostOf(*on, description.name)) {
    before->widget->End();
    on->Remove(*before);
  }
  Widget* widget = description.make();
  widget->owner = this;
  widgets.push_back(widget);
  widget->Attach(*on, description.name, description.traits.isUpdating);
  return widget->Prepare(visible) ? widget : nullptr;
}

Widget* Widget::CreateUnder(const ClassOf<Widget>& description, Node* parent, const WidgetSource& source,
                            bool visible) {
  if (isDestroyed || !parent) return nullptr;
  const Node* from =
      source.isNode ? source.node.Get() : Content::Find(source.layout.empty() ? description.name : source.layout);
  if (!from) return nullptr;
  Node* copy = from->Copy(parent);
  Widget* widget = Create(description, copy, visible);
  if (!widget) copy->Destroy();
  return widget;
}
