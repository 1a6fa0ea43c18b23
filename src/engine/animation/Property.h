#pragma once
// A property that an animation changes: a node's place, turn, scale or activity, or a field of a component. Found once
// by name, then read and written without a lookup.
#include "engine/Node.h"
#include "engine/animation/Curve.h"

class Property {
 public:
  Property() = default;
  // With no component the node's own `at`, `turn`, `scale` or `active`; each component also has `enabled`. A property
  // that does not exist is never alive.
  Property(Node& node, std::string_view component, std::string_view field);
  Property(Component& component, std::string_view field);
  Property(Node& node, std::string_view field) : Property(node, {}, field) {}

  bool IsAlive() const { return kind != None && static_cast<bool>(owner); }
  Referable* Owner() const { return owner.Get(); }
  AnyValue Get() const;             // only while it is alive
  void Set(const AnyValue& value);  // only while it is alive
  bool IsSwitch() const;
  bool IsTurn() const { return kind == Turn; }
  bool operator==(const Property&) const = default;

 private:
  enum Kind { None, At, Turn, Scale, Active, Enabled, Field };
  Node& GetNode() const { return static_cast<Node&>(*owner); }
  Component& GetComponent() const { return static_cast<Component&>(*owner); }
  Ref<Referable> owner;
  Kind kind = None;
  const Type* type = nullptr;  // of a field
  void* value = nullptr;
};
