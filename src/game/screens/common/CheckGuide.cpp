#include "game/screens/common/CheckGuide.h"

#include "game/common/ShowGuide.h"
#include "game/player/GameTutorialData.h"
#include "ui/RectTransform.h"

void CheckGuide(const std::string& bigStep, const std::string& smallStep, Node* control, float delay) {
  if (!control || !Tutorial().IsRunningTutorial(bigStep, smallStep)) return;
  auto [text, position] = GameTutorialData::GetTutorialTipText(bigStep, smallStep);
  ShowGuide(&RectTransform::Of(*control), position, {}, delay, text);
}
