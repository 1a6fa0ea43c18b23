#pragma once
// An arch between two nodes, drawn by the Line on the same node. Its height swings a little. It stays where it was when
// one of its ends is gone.
#include "engine/Component.h"
#include "engine/animation/Curve.h"

class CurvedLine : public Component {
 public:
  Ref<Node> startPoint, endPoint;
  float curveHeight = 3;  // metres of the control point above the middle
  int resolution = 50;    // pieces
  Gradient colorGradient;
  RECORD(CurvedLine, startPoint, endPoint, curveHeight, resolution, colorGradient)

  // Each end is raised by its offset. The latest call wins.
  void StartCurvedLine(Node* from, Node* to, float startOffsetY = 0, float endOffsetY = 0);
  void EndCurvedLine();
  void UpdateFlowEffect();  // colours both ends: one goes through the gradient and back in 4 s, the other against it
  float CalculateCurveLength() const;

  void LateUpdate() override;

 private:
  float startOffset = 0, endOffset = 0;
};
