#include "engine/TreeReader.h"

#include <fmt/format.h>

#include <algorithm>
#include <stdexcept>

#include "base/Contains.h"
#include "base/ContentLines.h"
#include "engine/Layer.h"

namespace {
struct NodeFields {
  Vec3 at, turn, scale{1, 1, 1};
  bool active = true;
  Layer layer = Layer::Default;
  std::string tag;
  RECORD(NodeFields, at, turn, scale, active, layer, tag)
};

template <class... A>
[[noreturn]] void Fail(fmt::format_string<A...> f, A&&... a) {
  throw std::invalid_argument(fmt::format(f, std::forward<A>(a)...));
}

std::string Word(std::string_view& line) {
  std::string_view word = NextWord(line);
  return word.starts_with('"') ? ReadText<std::string>(word) : std::string(word);
}

// Calls set(name, value) for each "name=value" of the line.
template <class F>
void EachField(std::string_view line, F&& set) {
  while (!line.empty()) {
    std::string_view field = NextPart(line, ' ');
    if (field.empty()) continue;
    std::string_view name = NextPart(field, '=');
    set(name, field);
  }
}
}  // namespace

std::unique_ptr<Node> TreeReader::Read(std::string_view text) {
  auto top = std::make_unique<Node>("");
  open = {{top.get(), {}}};
  // The components and children of a line that failed are skipped: they have no parent, and may well be right.
  constexpr size_t Nothing = std::string::npos;
  size_t failedIndent = Nothing;
  bool isWhole = true;
  for (const ContentLine& line : ContentLines(text)) {
    if (line.indent > failedIndent) continue;
    lineNumber = line.number;
    bool isRead = Attempt([&] { ReadLine(line); });
    failedIndent = isRead ? Nothing : line.indent;
    isWhole &= isRead;
  }
  const size_t told = mistakes.size();
  for (const Link& link : links) {
    lineNumber = link.line;
    Attempt([&] { Bind(link); });
  }
  if (!isWhole) mistakes.resize(told);  // missing targets may be in skipped lines
  return top;
}

bool TreeReader::Attempt(const std::function<void()>& step) {
  try {
    step();
    return true;
  } catch (const std::invalid_argument& e) {
    mistakes.push_back(fmt::format("{}:{}: {}", file, lineNumber, e.what()));
    return false;
  }
}

void TreeReader::ReadLine(const ContentLine& read) {
  const size_t level = read.indent / 2;
  std::string_view line = read.text;
  const bool isNode = line.starts_with("- "), isPlaced = level < open.size() && (isNode || level > 0);
  if (read.indent % 2 || !isPlaced || line.starts_with('\t'))
    Fail("wrong indentation: a line is indented by two spaces more than the node it belongs to");
  open.resize(level + 1);
  if (isNode)
    open.push_back({OpenNode(line.substr(2), *open.back().node), {}});
  else
    ReadComponent(line, open.back());
}

void TreeReader::SetField(Node& node, std::string_view name, std::string_view value) {
  const Field* field = FindField(TypeOf<NodeFields>(), name);
  if (!field) Fail("a node has no field '{}'", name);
  if (value.empty()) Fail("{} has no value", name);
  NodeFields read;
  ReadText(field->type(), field->In(&read), value);
  if (name == "at")
    node.SetPosition(read.at);
  else if (name == "turn")
    node.SetRotation(Quat::FromEuler(read.turn));
  else if (name == "scale")
    node.SetScale(read.scale);
  else if (name == "active")
    node.isActive = read.active;
  else if (name == "layer")
    node.layer = static_cast<int>(read.layer);
  else
    node.tag = read.tag;
}

Node* TreeReader::OpenNode(std::string_view line, Node& parent) {
  std::string name = Word(line);
  if (name.empty()) Fail("a node needs a name");
  auto known = std::ranges::find(parent.Children(), name, [](auto& child) -> std::string& { return child->name; });
  Node* node = known == parent.Children().end() ? nullptr : known->get();
  if (std::string_view rest = line; Word(rest) == ":") {
    std::string from = Word(rest);
    line = rest;
    const Node* source = findTemplate(from);
    if (!source) Fail("there is no template '{}'", from);
    node = parent.AddChild(source->CopyLinked());
    node->name = name;
  }
  if (!node) node = parent.AddChild(std::make_unique<Node>(name));
  EachField(line,
            [&](std::string_view field, std::string_view value) { Attempt([&] { SetField(*node, field, value); }); });
  return node;
}

void TreeReader::ReadComponent(std::string_view line, Level& level) {
  std::string className = Word(line);
  auto* description = ClassOf<Component>::Find(className);
  if (!description) Fail("there is no component '{}'", className);
  Component* component = nullptr;  // of the template, unless this file has named it already
  for (auto& c : level.node->Components())
    if (!component && &c->Class() == description && !Contains(level.named, c.get())) component = c.get();
  if (!component) component = level.node->Add(*description);
  level.named.push_back(component);
  components.push_back({lineNumber, component});
  EachField(line, [&](std::string_view name, std::string_view value) {
    Attempt([&] {
      const Field* field = description->type ? FindField(*description->type, name) : nullptr;
      if (name == "enabled")
        component->SetEnabled(ReadText<bool>(value));
      else if (!field)
        Fail("{} has no field '{}'", className, name);
      else if (value.empty())
        Fail("{} has no value; an empty text is \"\"", name);
      else
        ReadValue(field->type(), field->In(component), value, *level.node);
    });
  });
}

void TreeReader::ReadValue(const Type& type, void* value, std::string_view text, Node& from) {
  if (type.kind == Type::Link) {
    links.push_back({lineNumber, &from, &type, value, ReadText<std::string>(text)});
  } else if (type.kind == Type::List && type.element().kind == Type::Link) {
    text = Inside(text, '[', ']');
    std::vector<std::string_view> paths;
    while (!text.empty()) paths.push_back(NextPart(text, ','));
    type.clear(value);
    for (size_t i = 0; i < paths.size(); i++) type.at(value, i);  // all first: the list reallocates as it grows
    for (size_t i = 0; i < paths.size(); i++) ReadValue(type.element(), type.at(value, i), paths[i], from);
  } else {
    ReadText(type, value, text);
  }
}

// "." is the node itself; a path is looked for below it, then below each of its parents.
void TreeReader::Bind(const Link& link) {
  Node* target = link.path == "." ? link.from : nullptr;
  for (Node* n = link.from; n && !target; n = n->parent) target = n->Find(link.path);
  if (!target) Fail("there is no node '{}'", link.path);
  if (link.type->link(link.value, target)) return;
  for (auto& c : target->Components())
    if (link.type->link(link.value, c.get())) return;
  Fail("node '{}' has no component of the class that this field links to", link.path);
}
