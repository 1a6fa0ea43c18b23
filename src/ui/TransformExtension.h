#pragma once
// Changes one part of a place, a size or a colour and leaves the others as they are.
#include "ui/Graphics.h"
#include "ui/Layouts.h"

namespace TransformExtension {
constexpr Vec3 WithX(Vec3 v, float x) { return {x, v.y, v.z}; }
constexpr Vec3 WithY(Vec3 v, float y) { return {v.x, y, v.z}; }
constexpr Vec3 WithZ(Vec3 v, float z) { return {v.x, v.y, z}; }

inline void SetLocalPositionX(Node& node, float x) { node.SetPosition(WithX(node.Position(), x)); }
inline void SetLocalPositionY(Node& node, float y) { node.SetPosition(WithY(node.Position(), y)); }
inline void SetLocalPositionZ(Node& node, float z) { node.SetPosition(WithZ(node.Position(), z)); }
inline void SetPositionX(Node& node, float x) { node.SetWorldPosition(WithX(node.WorldPosition(), x)); }
inline void SetPositionY(Node& node, float y) { node.SetWorldPosition(WithY(node.WorldPosition(), y)); }
inline void SetPositionZ(Node& node, float z) { node.SetWorldPosition(WithZ(node.WorldPosition(), z)); }
inline void SetLocalScaleX(Node& node, float x) { node.SetScale(WithX(node.Scale(), x)); }
inline void SetLocalScaleY(Node& node, float y) { node.SetScale(WithY(node.Scale(), y)); }
inline void SetLocalScaleZ(Node& node, float z) { node.SetScale(WithZ(node.Scale(), z)); }
}  // namespace TransformExtension

namespace RectTransformExtension {
inline void SetAnchoredPositionX(RectTransform& rect, float x) { rect.SetAt({x, rect.At().y}); }
inline void SetAnchoredPositionY(RectTransform& rect, float y) { rect.SetAt({rect.At().x, y}); }
// The canvas ignores depth: z matters only for world objects below the node.
inline void SetAnchoredPosition3DZ(RectTransform& rect, float z) {
  TransformExtension::SetLocalPositionZ(rect.GetNode(), z);
}
inline void SetColorAlpha(Graphic& graphic, float alpha) { graphic.color.a = alpha; }

inline void SetSizeOf(LayoutElement& element, Vec2 LayoutElement::* kind, Vec2 size) {
  element.*kind = size;
  element.GetRect().MarkChanged();
}
inline void SetFlexibleSize(LayoutElement& element, Vec2 size) { SetSizeOf(element, &LayoutElement::flexible, size); }
inline void SetMinSize(LayoutElement& element, Vec2 size) { SetSizeOf(element, &LayoutElement::least, size); }
inline void SetPreferredSize(LayoutElement& element, Vec2 size) { SetSizeOf(element, &LayoutElement::preferred, size); }
}  // namespace RectTransformExtension
