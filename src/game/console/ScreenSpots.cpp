#include "game/console/ScreenSpots.h"

#include <algorithm>

#include "engine/World.h"
#include "framework/Windows.h"
#include "ui/Pointer.h"

namespace {
// Buttons are known by words in their names.
using Words = std::initializer_list<const char*>;
constexpr Words Outward{"Close",  "close", "BreakOn", "BreakDownOn", "Mask",     "Return",
                        "Cancel", "Back",  "GiveUp",  "Purchase",    "StartWave"};

bool HasAny(std::string_view name, Words words) {
  return std::ranges::any_of(words, [&](const char* word) { return name.find(word) != name.npos; });
}

std::string PlaceOf(const Node& node) {
  return node.Parent() ? PlaceOf(*node.Parent()) + "/" + std::to_string(node.SiblingIndex()) : "";
}

// The outermost list that has to be moved before the node can be tapped; null when there is none, or it is covered.
ScrollView* ListHiding(const Node& node) {
  const Vec2 middle = RectTransform::Of(const_cast<Node&>(node)).ScreenRect().Center();
  ScrollView* hiding = nullptr;
  for (Node* at = node.Parent(); at; at = at->Parent())
    if (auto* view = at->Get<ScrollView>()) {
      const Vec2 room = view->Room();
      const Rect seen = view->GetRect().ScreenRect();
      const bool isBeside = view->horizontal && room.x > 0 && (middle.x < seen.x || middle.x > seen.Right());
      const bool isAbove = view->vertical && room.y > 0 && (middle.y < seen.y || middle.y > seen.Bottom());
      if (isBeside || isAbove) hiding = view;
    }
  if (!hiding) return nullptr;
  std::vector<Node*> under;
  Canvas::FindUnder(hiding->GetRect().ScreenRect().Center(), under);
  return !under.empty() && under.front()->IsAtOrBelow(hiding->GetNode()) ? hiding : nullptr;
}

void See(const Node& node, Look& seen) {
  if (!node.IsActiveInTree()) return;
  size_t look = 1;
  auto add = [&](const auto& value) { look = look * 31 + std::hash<std::decay_t<decltype(value)>>()(value); };
  for (const auto& part : node.Components()) {
    if (const auto* graphic = dynamic_cast<const Graphic*>(part.get())) {
      const Color color = graphic->color;
      add(color.r + 3 * color.g + 9 * color.b + 27 * color.a);
      if (const auto* label = dynamic_cast<const Label*>(graphic)) add(label->Text());
      if (const auto* image = dynamic_cast<const Image*>(graphic)) add(image->sprite);
    } else if (const auto* toggle = dynamic_cast<const Toggle*>(part.get())) {
      add(toggle->IsOn());
    } else if (auto* place = dynamic_cast<RectTransform*>(part.get())) {
      const Vec2 middle = place->ScreenRect().Center();
      add(ToInt(middle.x / 8));
      add(ToInt(middle.y / 8));
    }
  }
  seen[&node] = look;
  for (const auto& child : node.Children()) See(*child, seen);
}
}  // namespace

// ---- What can be tapped

std::vector<Window*> OpenWindows() {
  using enum CanvasLayer;
  std::vector<Window*> open;
  for (const CanvasLayer layer : {System, Tips, Top, UI, Bottom}) {
    const auto& nodes = Canvas::LayerNode(layer).Children();
    for (auto node = nodes.rbegin(); node != nodes.rend(); ++node) {
      const WindowClass* which = WindowClass::Find((*node)->name);
      if (which && Windows::IsOpen(*which) && (*node)->IsActiveInTree()) open.push_back(Windows::Find(*which));
    }
  }
  return open;
}
std::set<std::string> OpenNames() {
  std::set<std::string> names;
  for (const Window* window : OpenWindows()) names.insert(window->ClassName());
  return names;
}

std::vector<Spot> FindSpots() {
  std::vector<Spot> spots;
  for (const Window* window : OpenWindows()) {
    const size_t first = spots.size();
    std::set<std::string> paths;
    for (const Control* control : window->GetNode().GetAllInChildren<Control>(false)) {
      Node& node = control->GetNode();
      const std::string path = node.Path().substr(window->GetNode().Path().size() - window->ClassName().size());
      spots.push_back(
          {&node, window->ClassName(), path, path + PlaceOf(node).substr(PlaceOf(window->GetNode()).size())});
      paths.insert(path);
    }
    const size_t mode = std::hash<std::string>()(fmt::format("{}", fmt::join(paths, " ")));
    for (size_t i = first; i < spots.size(); i++) spots[i].mode = mode;
  }
  return spots;
}

bool LeadsOut(const Spot& spot) {
  return HasAny(std::string_view(spot.path).substr(spot.path.find_last_of('/') + 1), Outward);
}

bool IsInReach(Node& node) { return Pointer::CanTap(node) || ListHiding(node); }

Task<> ScrollTo(Ref<Node> node) {
  constexpr int Finger = 1, Frames = 12, Most = 20;
  constexpr float Rest = 0.8f;  // seconds after which the list has stopped
  for (int i = 0; i < Most && node && !Pointer::CanTap(*node); i++) {
    ScrollView* view = ListHiding(*node);
    if (!view) co_return;
    const Rect seen = view->GetRect().ScreenRect();
    const Vec2 from = seen.Center(), way = from - RectTransform::Of(*node).ScreenRect().Center();
    const Vec2 drag{view->horizontal ? std::clamp(way.x, -seen.w / 2, seen.w / 2) : 0,
                    view->vertical ? std::clamp(way.y, -seen.h / 2, seen.h / 2) : 0};
    Pointer::Down(Finger, from);
    for (int frame = 1; frame <= Frames; frame++) {
      Pointer::Move(Finger, from + drag * (static_cast<float>(frame) / Frames));
      co_await NextFrame();
    }
    Pointer::Up(Finger, from + drag);
    co_await DelayReal(Rest);
  }
}

// ---- What can be seen

Look SeeAll() {
  Look seen;
  for (const auto& root : World::Roots()) See(*root, seen);
  return seen;
}

std::set<const Node*> Differences(const Look& before, const Look& now) {
  std::set<const Node*> found;
  for (const auto& [node, look] : now)
    if (auto old = before.find(node); old == before.end() || old->second != look) found.insert(node);
  for (const auto& [node, look] : before)
    if (!now.contains(node)) found.insert(node);
  return found;
}
