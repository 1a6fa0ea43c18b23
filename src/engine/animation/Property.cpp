#include "engine/animation/Property.h"

#include <cstring>

namespace {
Component* FindComponent(const Node& node, std::string_view name) {
  for (auto& component : node.Components())
    if (component->Class().name == name) return component.get();
  return nullptr;
}

AnyValue Read(const Type& type, const void* value) {
  AnyValue out;
  if (type.kind == Type::Bool)
    out = *static_cast<const bool*>(value) ? 1.f : 0.f;
  else if (type.kind == Type::Int)
    out = static_cast<float>(*static_cast<const int*>(value));
  else
    std::memcpy(out.v, value, type.size);
  return out;
}

void Write(const Type& type, void* value, const AnyValue& from) {
  if (type.kind == Type::Bool)
    *static_cast<bool*>(value) = from.IsOn();
  else if (type.kind == Type::Int)
    *static_cast<int*>(value) = RoundHalfAway(from.v[0]);
  else
    std::memcpy(value, from.v, type.size);
}

bool CanMove(const Type& type) {
  return type.kind == Type::Bool || type.kind == Type::Floats || (type.kind == Type::Int && type.size == sizeof(int)) ||
         (type.kind == Type::Float && type.size == sizeof(float));
}
}  // namespace

Property::Property(Node& node, std::string_view component, std::string_view field) {
  if (!component.empty()) {
    if (Component* c = FindComponent(node, component)) *this = Property(*c, field);
    return;
  }
  owner = &node;
  kind = field == "at" ? At : field == "turn" ? Turn : field == "scale" ? Scale : field == "active" ? Active : None;
}

Property::Property(Component& component, std::string_view field) : owner(&component) {
  const Type* record = component.Class().type;
  const ::Field* found = record ? FindField(*record, field) : nullptr;
  if (field == "enabled") {
    kind = Enabled;
  } else if (found && CanMove(found->type())) {
    kind = Field;
    type = &found->type();
    value = found->In(&component);
  }
}

bool Property::IsSwitch() const { return kind == Active || kind == Enabled || (type && type->kind == Type::Bool); }

AnyValue Property::Get() const {
  switch (kind) {
    case At:
      return GetNode().Position();
    case Turn:
      return GetNode().Rotation().Euler();
    case Scale:
      return GetNode().Scale();
    case Active:
      return GetNode().IsActive() ? 1.f : 0.f;
    case Enabled:
      return GetComponent().IsEnabled() ? 1.f : 0.f;
    default:
      return Read(*type, value);
  }
}

void Property::Set(const AnyValue& to) {
  switch (kind) {
    case At:
      return GetNode().SetPosition(to.ToVec3());
    case Turn:
      return GetNode().SetRotation(Quat::FromEuler(to.ToVec3()));
    case Scale:
      return GetNode().SetScale(to.ToVec3());
    case Active:
      if (GetNode().IsActive() != to.IsOn()) GetNode().SetActive(to.IsOn());
      return;
    case Enabled:
      if (GetComponent().IsEnabled() != to.IsOn()) GetComponent().SetEnabled(to.IsOn());
      return;
    default:
      Write(*type, value, to);
      GetComponent().FieldChanged();
  }
}
