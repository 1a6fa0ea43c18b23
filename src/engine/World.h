#pragma once
// All living nodes: the current scene, kept nodes and the windows. It calls the components each frame and frees
// destroyed nodes at the frame's end.
#include <string_view>

#include "engine/Node.h"

class World {
 public:
  static Node* Create(std::string name, Node* parent = nullptr);
  // A living copy of a dormant node from content; see Content.h.
  static Node* Spawn(const Node& source, Node* parent = nullptr) { return source.Copy(parent); }

  // Living copies of all children of the dormant node, as roots. Links between them lead to the copies.
  static void SpawnAll(const Node& top);

  // Scenes replace one another: root nodes are destroyed with their scene unless they are kept.
  static void Keep(Node& root);
  static void DestroyScene();

  static const std::vector<std::unique_ptr<Node>>& Roots();
  // The first active node of that name, depth first, or a node below it: "UIBag/close".
  static Node* Find(std::string_view path);
  template <class T>
  static std::vector<T*> FindAll() {  // active ones, depth first in the order of the content
    std::vector<T*> all;
    for (auto& root : Roots())
      for (T* found : root->GetAllInChildren<T>(false)) all.push_back(found);
    return all;
  }
  // The running components of exactly this class. Nothing visible may depend on their order. Costs nothing.
  template <class T>
  static const std::vector<Component*>& Running() {
    return ClassOf<Component>::Get<T>().traits.running;
  }

  // The parts of a frame that belong to components, called by the frame loop.
  static void Start();
  static void FixedUpdate();
  static void Update();
  static void LateUpdate();
  static void FreeDestroyed();

  static void Reset();  // destroys everything, kept nodes too

 private:
  friend class Node;
  friend class Component;
  static Node& Root();
  static void Call(int list, void (Component::*callback)());
  static void SetRunning(Component& component, bool running);
  static void FreeLater(std::unique_ptr<Node> node);
  static void FreeLater(std::unique_ptr<Component> component);
};
