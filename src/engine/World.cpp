#include "engine/World.h"

#include <algorithm>
#include <utility>

#include "base/Contains.h"
#include "base/Log.h"
#include "base/Prefetch.h"

namespace {
// Components in the order in which they began to run. Removal leaves a null, so that lists can change during iteration.
struct CallList {
  std::vector<Component*> items;
  bool hasHoles = false;
};
enum ListKind { UpdateList, FixedUpdateList, LateUpdateList, ClassList };

struct State {
  Node root{"world"};
  CallList lists[3];
  std::vector<Ref<Component>> starting;
  std::vector<Ref<Node>> kept;
  std::vector<std::unique_ptr<Node>> deadNodes;
  std::vector<std::unique_ptr<Component>> deadComponents;
};
State& Now() {
  static State* state = new State;  // never freed: components in static objects may use it at exit
  return *state;
}
}  // namespace

Node& World::Root() {
  Node& root = Now().root;
  root.isDormant = false;
  root.isActiveInTree = true;
  return root;
}

Node* World::Create(std::string name, Node* parent) {
  Node* node = (parent ? parent : &Root())->AddChild(std::make_unique<Node>(std::move(name)));
  node->isDormant = node->parent->isDormant;
  node->UpdateActivity();
  return node;
}

void World::SpawnAll(const Node& top) {
  std::unique_ptr<Node> made = top.CopyLinked();
  std::vector<Ref<Node>> roots;
  for (auto& root : made->children) roots.emplace_back(Root().AddChild(std::move(root)));
  made->children.clear();
  for (auto& root : roots)
    if (root) root->Awaken();
}

const std::vector<std::unique_ptr<Node>>& World::Roots() { return Root().children; }

Node* World::Find(std::string_view path) {
  size_t slash = path.find('/');
  std::string_view name = path.substr(0, slash);
  Node* found = nullptr;
  Root().EachInTree([&](Node& n) { return !(found = n.parent && n.name == name ? &n : nullptr); }, false);
  return found && slash != path.npos ? found->Find(path.substr(slash + 1)) : found;
}

void World::Keep(Node& root) { Now().kept.emplace_back(&root); }

void World::DestroyScene() {
  std::vector<Ref<Node>> roots;
  for (auto& root : Roots()) roots.emplace_back(root.get());
  for (auto& root : roots)
    if (root && !Contains(Now().kept, root)) root->Destroy();
}

void World::SetRunning(Component& c, bool running) {
  if (c.isRunning == running) return;
  c.isRunning = running;
  const Component::ClassTraits& traits = c.description->traits;
  const bool listed[] = {traits.update, traits.fixedUpdate, traits.lateUpdate};
  for (int kind = UpdateList; kind <= LateUpdateList; kind++) {
    if (!listed[kind]) continue;
    CallList& list = Now().lists[kind];
    if (running) {
      c.places[kind] = static_cast<uint32_t>(list.items.size());
      list.items.push_back(&c);
    } else {
      list.items[c.places[kind]] = nullptr;
      list.hasHoles = true;
    }
  }
  auto& ofClass = traits.running;
  if (running) {
    c.places[ClassList] = static_cast<uint32_t>(ofClass.size());
    ofClass.push_back(&c);
  } else {
    ofClass[c.places[ClassList]] = ofClass.back();
    ofClass.back()->places[ClassList] = c.places[ClassList];
    ofClass.pop_back();
  }
  if (running && !c.isStarted) {
    c.isStarted = !traits.started;
    if (traits.started) Now().starting.emplace_back(&c);
  }
  Guarded(c.node->name, [&] { running ? c.Enabled() : c.Disabled(); });
}

void World::Start() {
  std::vector<Ref<Component>> starting;
  starting.swap(Now().starting);
  for (auto& c : starting) {
    if (!c || c->isStarted || !c->isRunning) continue;  // listed again when it runs again
    c->isStarted = true;
    Guarded(c->node->name, [&] { c->Started(); });
  }
}

// A component that has not started yet waits for the next frame's Start.
void World::Call(int kind, void (Component::*callback)()) {
  CallList& list = Now().lists[kind];
  if (list.hasHoles) {
    std::erase(list.items, nullptr);
    for (size_t i = 0; i < list.items.size(); i++) list.items[i]->places[kind] = static_cast<uint32_t>(i);
    list.hasHoles = false;
  }
  for (size_t i = 0, count = list.items.size(); i < count; i++) {
    Prefetch(list.items, i);
    Component* c = list.items[i];
    if (c && c->isStarted) Guarded(c->node->name, [&] { (c->*callback)(); });
  }
}

void World::FixedUpdate() { Call(FixedUpdateList, &Component::FixedUpdate); }
void World::Update() { Call(UpdateList, &Component::Update); }
void World::LateUpdate() { Call(LateUpdateList, &Component::LateUpdate); }

void World::FreeLater(std::unique_ptr<Node> node) { Now().deadNodes.push_back(std::move(node)); }
void World::FreeLater(std::unique_ptr<Component> component) { Now().deadComponents.push_back(std::move(component)); }

void World::FreeDestroyed() {
  // A destructor may destroy more: take the lists first.
  auto nodes = std::exchange(Now().deadNodes, {});
  auto components = std::exchange(Now().deadComponents, {});
}

void World::Reset() {
  Now().kept.clear();
  DestroyScene();
  while (!Now().deadNodes.empty() || !Now().deadComponents.empty()) FreeDestroyed();
}
