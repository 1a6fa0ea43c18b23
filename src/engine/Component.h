#pragma once
// A piece of behaviour or appearance on a node of the world or of a window. A class overrides the callbacks it needs;
// those it leaves alone cost nothing. Its RECORD fields can be set by name in content files.
#include "base/Record.h"
#include "base/Registry.h"

class Node;
class Collider;

class Component : public Referable {
 public:
  struct ClassTraits;

  Node& GetNode() const { return *node; }
  bool IsEnabled() const { return isEnabled; }  // its own switch: the node may be inactive
  void SetEnabled(bool enabled);
  // Enabled on a node that is active with all its ancestors: only then the per-frame callbacks come.
  bool IsRunning() const { return isRunning; }
  int InstanceId() const { return instanceId; }  // unique in a run
  const ClassOf<Component>& Class() const { return *description; }

  // In the order of their calls. When a template is instantiated, Created is called after all its nodes exist and all
  // fields are set, on inactive nodes too. Started is called once, before the first update.
  virtual void Created() {}
  virtual void Enabled() {}
  virtual void Started() {}
  virtual void FixedUpdate() {}  // every Time.FixedStep of game time, before physics looks for triggers
  virtual void Update() {}
  virtual void LateUpdate() {}
  virtual void Disabled() {}
  virtual void Destroyed() {}

  // The node's children or components were added, removed or reordered.
  virtual void NodeChanged() {}

  virtual void TriggerEntered(Collider&) {}  // the other collider
  virtual void TriggerStayed(Collider&) {}
  virtual void TriggerExited(Collider&) {}

  // An Animator on this node has reached an event of its clip.
  virtual void AnimationEvent([[maybe_unused]] std::string_view name, [[maybe_unused]] std::string_view text) {}
  // A RECORD field was written from outside: by an animation or a tween.
  virtual void FieldChanged() {}

  // For the check of content: a thing that the fields name but that does not exist ("figure 'Towr'"), or "".
  virtual std::string Missing() const { return {}; }

 private:
  friend class Node;
  friend class World;
  Node* node = nullptr;
  const ClassOf<Component>* description = nullptr;
  int instanceId = 0;
  uint32_t places[4] = {};  // its indices in the lists of World
  bool isEnabled = true, isCreated = false, isRunning = false, isStarted = false;
};

// Which callbacks a class overrides, and its running components.
struct Component::ClassTraits {
  bool started = false, update = false, fixedUpdate = false, lateUpdate = false, triggers = false;
  mutable std::vector<Component*> running;  // of exactly this class, kept by World

  template <class T>
  static ClassTraits Of() {
    ClassTraits t;
    t.started = IsOverridden(&T::Started);
    t.update = IsOverridden(&T::Update);
    t.fixedUpdate = IsOverridden(&T::FixedUpdate);
    t.lateUpdate = IsOverridden(&T::LateUpdate);
    t.triggers = IsOverridden(&T::TriggerEntered) || IsOverridden(&T::TriggerStayed) || IsOverridden(&T::TriggerExited);
    return t;
  }

 private:
  // The type of &T::Update names the class that declares Update: Component when no subclass overrides it.
  template <class C, class... A>
  static constexpr bool IsOverridden(void (C::*)(A...)) {
    return !std::is_same_v<C, Component>;
  }
};

extern template struct ClassOf<Component>;
