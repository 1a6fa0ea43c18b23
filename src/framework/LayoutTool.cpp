#include "framework/LayoutTool.h"

#include <fmt/format.h>

#include <algorithm>
#include <map>
#include <stdexcept>

#include "base/Contains.h"
#include "base/File.h"
#include "engine/Content.h"
#include "framework/Window.h"

namespace {
void Check(const Widget& widget, const std::string& layout, std::vector<std::string>& mistakes) {
  const Node* root = Content::Find(layout);
  if (!root) return;
  for (const BoundNode* field : widget.BoundNodes()) {
    const Node* node = root->Find(field->path);
    if (!node)
      mistakes.push_back(fmt::format("{}.tree: there is no node '{}'", layout, field->path));
    else if (!field->IsKind(*node))
      mistakes.push_back(fmt::format("{}.tree: '{}' has no {}", layout, field->path, field->KindName()));
  }
}

// The shared template that shows a control, where there is one. Every window calls the button that closes it
// `m_btnClose`: its template also gives it the key Escape.
std::string PartFor(const std::string& name, const std::vector<std::string>& components) {
  static const std::map<std::string, std::string> parts{{"Button", "Button"},         {"Toggle", "CheckBox"},
                                                        {"Slider", "SliderBar"},      {"ScrollBar", "ProgressBar"},
                                                        {"ScrollView", "ScrollList"}, {"Dropdown", "DropdownField"},
                                                        {"InputField", "TextField"}};
  auto found = components.empty() ? parts.end() : parts.find(components.front());
  if (found == parts.end()) return "";
  const std::string part = name == "m_btnClose" ? "CloseButton" : found->second;
  return Content::Has(part) ? part : "";
}

// A node of the layout to be written.
struct Sketch {
  std::string name;
  std::vector<std::string> components;
  std::vector<Sketch> children;

  Sketch& Child(std::string_view childName) {
    auto found = std::ranges::find(children, childName, &Sketch::name);
    return found != children.end() ? *found : children.emplace_back(Sketch{std::string(childName), {}, {}});
  }

  void Add(std::string_view path, const BoundNode& field) {
    Sketch* at = this;
    while (!path.empty()) at = &at->Child(NextPart(path, '/'));
    const std::string kind = field.KindName();
    if (!kind.empty() && !Contains(at->components, kind)) at->components.push_back(kind);
  }

  // Rows within columns within rows, so that everything can be seen.
  std::string Write(int depth = 0) const {
    std::string indent(static_cast<size_t>(depth) * 2, ' ');
    std::string part = PartFor(name, components);
    std::string text = indent + "- " + (name.find(' ') == name.npos ? name : WriteText(name));
    text += part.empty() ? "\n" : " : " + part + "\n";
    auto addLine = [&](const std::string& line) { text += indent + "  " + line + "\n"; };
    if (depth == 0) addLine("Box style=panel");  // texts are dark
    for (size_t i = !part.empty(); i < components.size(); i++)
      addLine(components[i] == "Label" ? "Label text=" + name : components[i]);
    const std::string direction = depth % 2 ? "Row" : "Column";
    if (!children.empty()) addLine(direction + "Layout spacing=16" + (depth == 0 ? " padding=48" : ""));
    for (const Sketch& child : children) text += child.Write(depth + 1);
    return text;
  }
};

std::unique_ptr<Widget> MakeByName(const std::string& name) {
  if (const auto* window = ClassOf<Window>::Find(name)) return std::unique_ptr<Widget>(window->make());
  if (const auto* widget = ClassOf<Widget>::Find(name)) return std::unique_ptr<Widget>(widget->make());
  throw std::invalid_argument("There is no window or widget class " + name);
}
}  // namespace

std::vector<std::string> CheckLayouts() {
  std::vector<std::string> mistakes;
  for (auto& [name, window] : ClassOf<Window>::All()) {
    std::string layout = window->traits.settings.LayoutOf(name);
    if (Content::Has(layout))
      Check(*std::unique_ptr<Window>(window->make()), layout, mistakes);
    else
      mistakes.push_back(fmt::format("{}.tree is missing: the layout of the window {}", layout, name));
  }
  for (auto& [name, widget] : ClassOf<Widget>::All())
    if (Content::Has(name)) Check(*std::unique_ptr<Widget>(widget->make()), name, mistakes);
  return mistakes;
}

std::string MakeLayout(const std::string& name) {
  std::string className = name.substr(name.find_last_of('/') + 1);
  std::unique_ptr<Widget> widget = MakeByName(className);
  if (Content::Has(className)) throw std::invalid_argument("There is a layout of that name already: " + className);
  Sketch root{className, {}, {}};
  for (const BoundNode* field : widget->BoundNodes()) root.Add(field->path, *field);
  std::string file = Content::Folder() + "/layouts/" + name + ".tree";
  File::Write(file, root.Write());
  return file;
}
