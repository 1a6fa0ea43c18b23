#include "engine/visual/CurvedLine.h"

#include "base/Time.h"
#include "engine/Node.h"
#include "engine/visual/Paint.h"

REGISTER(Component, CurvedLine);

void CurvedLine::StartCurvedLine(Node* from, Node* to, float startOffsetY, float endOffsetY) {
  startPoint = from;
  endPoint = to;
  startOffset = startOffsetY;
  endOffset = endOffsetY;
}

void CurvedLine::EndCurvedLine() {
  startPoint = endPoint = nullptr;
  if (auto* line = GetNode().Get<Line>()) line->points.clear();
}

void CurvedLine::UpdateFlowEffect() {
  Line* line = GetNode().Get<Line>();
  if (!line) return;
  const float part = static_cast<float>(1 - std::fabs(std::fmod(Time.game / 2, 2) - 1));
  line->color = colorGradient.At(part);
  line->endColor = colorGradient.At(1 - part);
}

float CurvedLine::CalculateCurveLength() const {
  const Line* line = GetNode().Get<Line>();
  float length = 0;
  for (size_t i = 1; line && i < line->points.size(); i++) length += Distance(line->points[i - 1], line->points[i]);
  return length;
}

void CurvedLine::LateUpdate() {
  Line* line = GetNode().Get<Line>();
  if (!line || !startPoint || !endPoint || resolution < 1) return;
  Vec3 from = startPoint->WorldPosition() + Vec3{0, startOffset, 0};
  Vec3 to = endPoint->WorldPosition() + Vec3{0, endOffset, 0};
  float breath = 1 + 0.2f * static_cast<float>(std::sin(0.3 * Time.game));
  Vec3 top = (from + to) / 2 + Vec3{0, curveHeight * breath, 0};
  line->points.resize(static_cast<size_t>(resolution) + 1);
  for (size_t i = 0; i < line->points.size(); i++) {
    float t = static_cast<float>(i) / static_cast<float>(resolution);
    line->points[i] = GetNode().ToLocal(Lerp(Lerp(from, top, t), Lerp(top, to, t), t));
  }
}
