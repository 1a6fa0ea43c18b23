#include "game/screens/common/UIParticle.h"

#include "game/battle/effects/EntityParticle.h"

REGISTER(Widget, UIParticle);

void UIParticle::OnCreate() {
  auto* rootParticle = GetNode().Get<ParticleSystem>();
  if (!rootParticle) return Log::Error("EntityParticle error:根节点需要有粒子控件 {}", GetNode().name);
  PutOnScreen(GetNode(), GetRect().ScreenRect().Center());
  rootParticle->stopped = [this] { Destroy(); };
  rootParticle->Play();
}
