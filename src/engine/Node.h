#pragma once
// A named place in a tree, of the world or of a window: a transform, children, and components that give it behaviour
// and looks. Nodes are made by instantiating content (Content.h), by World::Create, or by copying another node.
#include <memory>
#include <string>
#include <vector>

#include "engine/Component.h"

class World;

class Node : public Referable {
 public:
  explicit Node(std::string name) : name(std::move(name)) {}
  ~Node() override;

  std::string name;
  std::string tag;
  int layer = 0;  // a number of Layer.h: physics queries and cameras choose by it

  // ---- Tree
  Node* Parent() const;  // null for a root
  const std::vector<std::unique_ptr<Node>>& Children() const { return children; }
  void SetParent(Node* newParent);  // keeps the transform in the world
  size_t SiblingIndex() const;
  void SetSiblingIndex(size_t index);
  // "panel/close/m_btnClose"; null when it does not exist. A number can stand for a name: "list/3/icon" lies in the
  // third child.
  Node* Find(std::string_view path) const;
  bool IsAtOrBelow(const Node& other) const;
  std::string Path() const;  // from the root, for messages

  // ---- Activity
  bool IsActive() const { return isActive; }  // its own switch
  bool IsActiveInTree() const { return isActiveInTree; }
  void SetActive(bool active);
  // Gone at once for every callback, lookup and reference; the memory is freed when the frame ends, so that the node's
  // own methods can call this.
  void Destroy();

  // ---- Transform: local to the parent unless the name says World
  Vec3 Position() const { return position; }
  Quat Rotation() const { return rotation; }
  Vec3 Scale() const { return scale; }
  void SetPosition(Vec3 p) { position = p, Moved(); }
  void SetRotation(Quat q) { rotation = q, Moved(); }
  void SetScale(Vec3 s) { scale = s, Moved(); }
  void SetLocal(Vec3 p, Quat q) { position = p, rotation = q, Moved(); }
  Vec3 WorldPosition() const { return InWorld().position; }
  Quat WorldRotation() const { return InWorld().rotation; }
  Vec3 WorldScale() const { return InWorld().scale; }  // exact as long as turned nodes are scaled evenly
  void SetWorldPosition(Vec3 p);
  void SetWorldRotation(Quat q);
  void LookAt(Vec3 worldTarget) { SetWorldRotation(Quat::LookRotation(worldTarget - WorldPosition())); }
  Vec3 Forward() const { return WorldRotation().Forward(); }
  Vec3 ToWorld(Vec3 localPoint) const;
  Vec3 ToLocal(Vec3 worldPoint) const;
  Matrix WorldMatrix() const { return Matrix::Compose(InWorld().position, InWorld().rotation, InWorld().scale); }
  // Grows with every change of the world transform: followers of a node update only when this differs.
  uint32_t MoveCount() const { return InWorld(), moveCount; }

  // ---- Components
  template <class T>
  T* Get() const {  // the first of that class or a subclass, or null
    for (auto& c : components)
      if (T* found = dynamic_cast<T*>(c.get())) return found;
    return nullptr;
  }
  template <class T>
  T* GetInParents() const {  // starting with the node itself
    for (const Node* n = this; n; n = n->parent)
      if (T* found = n->Get<T>()) return found;
    return nullptr;
  }
  // The node itself, then depth first in the order of the children.
  template <class T>
  T* GetInChildren(bool withInactive = true) const {
    T* found = nullptr;
    EachInTree([&](Node& n) { return !(found = n.Get<T>()); }, withInactive);
    return found;
  }
  template <class T>
  std::vector<T*> GetAllInChildren(bool withInactive = true) const {
    std::vector<T*> all;
    EachInTree(
        [&](Node& n) {
          for (auto& c : n.components)
            if (T* found = dynamic_cast<T*>(c.get())) all.push_back(found);
          return true;
        },
        withInactive);
    return all;
  }
  template <class T>
  T* Add() {
    return static_cast<T*>(Add(ClassOf<Component>::Get<T>()));
  }
  Component* Add(const ClassOf<Component>& description);
  template <class T>
  T* GetOrAdd() {
    T* found = Get<T>();
    return found ? found : Add<T>();
  }
  void Remove(Component& component);
  const std::vector<std::unique_ptr<Component>>& Components() const { return components; }

  // A new node like this one and all below it, under `newParent` (null: a root of the world). References between the
  // copied nodes lead to the copies.
  Node* Copy(Node* newParent) const;

 private:
  friend class World;
  friend class TreeReader;
  struct Transform {
    Vec3 position;
    Quat rotation;
    Vec3 scale{1, 1, 1};
  };
  const Transform& InWorld() const {
    if (isMoved) Refresh();
    return world;
  }
  void Refresh() const;
  void Moved();
  // Calls f for this node and all below it until it returns false.
  template <class F>
  bool EachInTree(F&& f, bool withInactive) const {
    if (!withInactive && !isActiveInTree) return true;
    if (!f(const_cast<Node&>(*this))) return false;
    for (size_t i = 0; i < children.size(); i++)
      if (!children[i]->EachInTree(f, withInactive)) return false;
    return true;
  }
  Node* AddChild(std::unique_ptr<Node> child);
  std::unique_ptr<Node> CopyLinked() const;  // not yet alive
  std::unique_ptr<Node> CopyNodes() const;
  void RelinkCopies() const;
  void Awaken();
  void Create(Component& component);
  void NotifyChanged() const;
  void UpdateActivity();

  Vec3 position;
  Quat rotation;
  Vec3 scale{1, 1, 1};
  mutable Transform world;
  mutable uint32_t moveCount = 0;
  mutable bool isMoved = true;
  // Nodes of the content library are dormant: they get no callbacks but NodeChanged, only their copies do.
  bool isDormant = true;
  bool isActive = true, isActiveInTree = false, isDestroyed = false;
  Node* parent = nullptr;
  std::vector<std::unique_ptr<Node>> children;
  std::vector<std::unique_ptr<Component>> components;
  mutable Node* copy = nullptr;  // while copying: the counterpart
};
