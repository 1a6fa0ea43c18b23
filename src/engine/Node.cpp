#include "engine/Node.h"

#include <algorithm>
#include <charconv>
#include <utility>

#include "base/Log.h"
#include "engine/World.h"

template struct ClassOf<Component>;

Node::~Node() = default;

static constexpr bool WithInactive = true;  // for EachInTree

// ---- Tree

// The root of the world does not count.
Node* Node::Parent() const { return parent && parent->parent ? parent : nullptr; }

Node* Node::AddChild(std::unique_ptr<Node> child) {
  child->parent = this;
  child->Moved();
  children.push_back(std::move(child));
  NotifyChanged();
  return children.back().get();
}

// From the end: recent children leave most often.
static std::unique_ptr<Node> TakeOut(std::vector<std::unique_ptr<Node>>& children, const Node* child) {
  auto mine = std::find_if(children.rbegin(), children.rend(), [&](auto& c) { return c.get() == child; }).base() - 1;
  std::unique_ptr<Node> taken = std::move(*mine);
  children.erase(mine);
  return taken;
}

void Node::NotifyChanged() const {
  for (auto& c : components) c->NodeChanged();
}

void Node::SetParent(Node* newParent) {
  if (!newParent) newParent = &World::Root();
  if (isDestroyed || newParent == parent || newParent->IsAtOrBelow(*this)) return;
  Transform before = InWorld();
  std::unique_ptr<Node> self = TakeOut(parent->children, this);
  parent->NotifyChanged();
  newParent->AddChild(std::move(self));
  Vec3 outer = newParent->WorldScale();
  scale = {before.scale.x / outer.x, before.scale.y / outer.y, before.scale.z / outer.z};
  SetWorldPosition(before.position);
  SetWorldRotation(before.rotation);
  UpdateActivity();
}

size_t Node::SiblingIndex() const {
  if (!parent) return 0;
  return static_cast<size_t>(std::ranges::find(parent->children, this, &std::unique_ptr<Node>::get) -
                             parent->children.begin());
}

void Node::SetSiblingIndex(size_t index) {
  if (!parent) return;
  auto& all = parent->children;
  auto from = all.begin() + static_cast<ptrdiff_t>(SiblingIndex());
  auto to = all.begin() + static_cast<ptrdiff_t>(std::min(index, all.size() - 1));
  if (from < to)
    std::rotate(from, from + 1, to + 1);
  else
    std::rotate(to, from, from + 1);
  parent->NotifyChanged();
}

Node* Node::Find(std::string_view path) const {
  size_t slash = path.find('/'), place = 0;
  std::string_view step = path.substr(0, slash);
  auto below = [&](Node& child) { return slash == path.npos ? &child : child.Find(path.substr(slash + 1)); };
  for (auto& child : children)
    if (child->name == step)
      if (Node* found = below(*child)) return found;
  bool isPlace = !step.empty() && std::from_chars(step.begin(), step.end(), place).ptr == step.end();
  return isPlace && place > 0 && place <= children.size() ? below(*children[place - 1]) : nullptr;
}

bool Node::IsAtOrBelow(const Node& other) const {
  for (const Node* n = this; n; n = n->parent)
    if (n == &other) return true;
  return false;
}

std::string Node::Path() const { return Parent() ? Parent()->Path() + "/" + name : name; }

// ---- Activity

void Node::SetActive(bool active) {
  isActive = active;
  UpdateActivity();
}

// Callbacks may change the tree while this runs: the loops use indices, not iterators.
void Node::UpdateActivity() {
  bool active = !isDormant && !isDestroyed && isActive && (!parent || parent->isActiveInTree);
  if (active == isActiveInTree) return;
  isActiveInTree = active;
  for (size_t i = 0; i < components.size(); i++) World::SetRunning(*components[i], active && components[i]->isEnabled);
  for (size_t i = 0; i < children.size(); i++) children[i]->UpdateActivity();
}

void Node::Awaken() {
  auto wake = [](Node& n) {
    n.isDormant = false;
    return true;
  };
  auto create = [](Node& n) {
    for (size_t i = 0; i < n.components.size(); i++) n.Create(*n.components[i]);
    return true;
  };
  EachInTree(wake, WithInactive);
  EachInTree(create, WithInactive);
  UpdateActivity();
}

// Once in a component's life, also when another one's Created has added it in the middle of Awaken.
void Node::Create(Component& c) {
  if (!std::exchange(c.isCreated, true)) Guarded(name, [&] { c.Created(); });
}

void Node::Destroy() {
  if (isDestroyed || !parent) return;
  isActive = false;
  UpdateActivity();
  auto end = [](Node& n) {
    n.isDestroyed = true;
    n.ExpireRefsForGood();
    for (size_t i = 0; i < n.components.size(); i++) {
      Component& c = *n.components[i];
      c.ExpireRefsForGood();
      Guarded(n.name, [&] { c.Destroyed(); });
    }
    return true;
  };
  EachInTree(end, WithInactive);
  std::unique_ptr<Node> self = TakeOut(parent->children, this);
  parent->NotifyChanged();
  World::FreeLater(std::move(self));
}

// ---- Transform

void Node::Moved() {
  if (isMoved) return;  // then everything below is marked already
  isMoved = true;
  for (auto& child : children) child->Moved();
}

void Node::Refresh() const {
  isMoved = false;
  moveCount++;
  if (!parent) {
    world = {position, rotation, scale};
    return;
  }
  const Transform& outer = parent->InWorld();
  world = {outer.position + outer.rotation * (outer.scale * position), outer.rotation * rotation, outer.scale * scale};
}

void Node::SetWorldPosition(Vec3 p) { SetPosition(parent ? parent->ToLocal(p) : p); }
void Node::SetWorldRotation(Quat q) { SetRotation(parent ? parent->WorldRotation().Inverse() * q : q); }
Vec3 Node::ToWorld(Vec3 p) const { return InWorld().position + InWorld().rotation * (InWorld().scale * p); }
Vec3 Node::ToLocal(Vec3 p) const {
  Vec3 turned = InWorld().rotation.Inverse() * (p - InWorld().position), s = InWorld().scale;
  return {s.x ? turned.x / s.x : 0, s.y ? turned.y / s.y : 0, s.z ? turned.z / s.z : 0};
}

// ---- Components

Component* Node::Add(const ClassOf<Component>& description) {
  components.emplace_back(description.make());
  Component* c = components.back().get();
  static int lastInstanceId = 0;
  c->instanceId = ++lastInstanceId;
  c->node = this;
  c->description = &description;
  NotifyChanged();
  if (!isDormant) {
    Create(*c);
    World::SetRunning(*c, isActiveInTree && c->isEnabled);
  }
  return c;
}

void Node::Remove(Component& c) {
  World::SetRunning(c, false);
  c.ExpireRefsForGood();
  Guarded(name, [&] { c.Destroyed(); });
  auto mine = std::ranges::find(components, &c, &std::unique_ptr<Component>::get);
  World::FreeLater(std::move(*mine));
  components.erase(mine);
  NotifyChanged();
}

void Component::SetEnabled(bool enabled) {
  isEnabled = enabled;
  World::SetRunning(*this, enabled && node->IsActiveInTree());
}

// ---- Copies

Node* Node::Copy(Node* newParent) const {
  Node* living = (newParent ? newParent : &World::Root())->AddChild(CopyLinked());
  living->Awaken();
  return living;
}

std::unique_ptr<Node> Node::CopyLinked() const {
  std::unique_ptr<Node> made = CopyNodes();
  RelinkCopies();
  return made;
}

std::unique_ptr<Node> Node::CopyNodes() const {
  auto to = std::make_unique<Node>(name);
  to->tag = tag;
  to->layer = layer;
  to->position = position;
  to->rotation = rotation;
  to->scale = scale;
  to->isActive = isActive;
  for (auto& from : components) {
    Component* c = to->Add(*from->description);
    c->isEnabled = from->isEnabled;
    if (from->description->type)
      EachField(*from->description->type, [&](const Field& f) { f.type().copy(f.In(c), f.In(from.get())); });
  }
  for (auto& child : children) to->AddChild(child->CopyNodes());
  copy = to.get();
  return to;
}

namespace {
template <class F>
void EachLink(const Type& type, void* value, const F& f) {
  switch (type.kind) {
    case Type::Link:
      f(type, value);
      break;
    case Type::Record:
      EachField(type, [&](const Field& field) { EachLink(field.type(), field.In(value), f); });
      break;
    case Type::List:
    case Type::Optional:
      if (auto kind = type.element().kind; kind == Type::Link || kind == Type::Record || kind == Type::List)
        for (size_t i = 0; i < type.count(value); i++) EachLink(type.element(), type.at(value, i), f);
      break;
    default:
      break;
  }
}
}  // namespace

// Links that lead out of the copied tree stay as they are.
void Node::RelinkCopies() const {
  auto counterpart = [this](Referable* target) -> Referable* {
    if (auto* n = dynamic_cast<Node*>(target)) return n->IsAtOrBelow(*this) ? n->copy : n;
    auto* c = static_cast<Component*>(target);
    if (!c->node->IsAtOrBelow(*this)) return c;
    auto& siblings = c->node->components;
    auto index = std::ranges::find(siblings, c, &std::unique_ptr<Component>::get) - siblings.begin();
    return c->node->copy->components[static_cast<size_t>(index)].get();
  };
  auto relink = [&](Node& n) {
    for (auto& c : n.copy->components)
      if (c->description->type)
        EachLink(*c->description->type, c.get(), [&](const Type& type, void* link) {
          if (Referable* target = type.linked(link)) type.link(link, counterpart(target));
        });
    return true;
  };
  EachInTree(relink, WithInactive);
}
