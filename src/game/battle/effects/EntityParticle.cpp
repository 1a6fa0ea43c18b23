#include "game/battle/effects/EntityParticle.h"

#include "engine/Layer.h"
#include "game/battle/effects/ParticleRadiusChange.h"
#include "game/battle/entity/Neighbours.h"

namespace {
constexpr char EntityGroupName[] = "FX_GROUP";

struct EntityParticleInfo : Recyclable {
  Vec3 position, direction;
  float size = 1, duration = 0;
  bool isAttached = false, isUIParticle = false;
  Ref<EntityLogic> attachTarget;
  void Clear() override { attachTarget = nullptr; }
};

using ParticleLoader = GroupLoader<EntityGroupName>;
EntityLoader& Particles() { return ParticleLoader::Entities(); }

void SetLayer(Node& node, Layer layer) {
  node.layer = static_cast<int>(layer);
  for (const auto& child : node.Children()) SetLayer(*child, layer);
}

const bool showsEffects = ShowEffectOnce.Set([](const std::string& name, Vec3 position, EntityLogic* attachTo) {
  EntityParticleOnce::CreateParticle(name, position, {}, 1, attachTo);
});
}  // namespace

void PutOnScreen(Node& effect, Vec2 at) {
  SetLayer(effect, Layer::ui);
  effect.SetWorldPosition({at.x, -at.y, 0});
}

template <class T>
int EntityParticle::Create(Place place) {
  auto info = RecyclePool::Take<EntityParticleInfo>();
  info->position = place.position;
  info->direction = place.direction;
  info->size = place.size;
  info->duration = place.duration;
  info->attachTarget = place.attachTarget;
  info->isAttached = place.attachTarget != nullptr;
  info->isUIParticle = place.isUIParticle;
  return Particles().ShowEntity<T>(place.assetName, EntityGroupName, std::move(place.onShowSuccess), std::move(info));
}

void EntityParticle::OnInit(Recyclable* userData) {
  EntityLogic::OnInit(userData);
  rootParticle = GetNode().Get<ParticleSystem>();
  if (!rootParticle) return Log::Error("EntityParticle error:根节点需要有粒子控件 {}", AssetName());
  rootParticle->stopped = [this] { Particles().HideEntity(this); };
}

void EntityParticle::OnShow(Recyclable* userData) {
  EntityLogic::OnShow(userData);
  const auto* request = dynamic_cast<EntityParticleInfo*>(userData);
  if (!request) return Log::Error("EntityParticle error:particleInfo 为空 {}", AssetName());
  const EntityParticleInfo& info = *request;
  if (info.isAttached && !info.attachTarget) return Particles().HideEntity(this);  // the target was hidden first
  if (info.isUIParticle) {
    PutOnScreen(GetNode(), {info.position.x, info.position.y});
  } else {
    SetLayer(GetNode(), Layer::Default);  // it may have served a window before
    GetNode().SetWorldPosition(info.position);
  }
  GetNode().SetWorldRotation(Quat::LookRotation(info.direction));
  SetSize(info.size);
  if (info.attachTarget) EntityModule::AttachEntity(*this, *info.attachTarget);
  if (rootParticle) rootParticle->Play();
}

REGISTER(Component, EntityParticleOnce);
REGISTER(Component, EntityParticleLoop);

int EntityParticleOnce::CreateParticle(std::string_view assetName, Vec3 position, Vec3 direction, float size,
                                       EntityLogic* attachTarget) {
  return Create<EntityParticleOnce>({assetName, position, direction, size, 0, attachTarget});
}
int EntityParticleOnce::CreateUIParticle(std::string_view assetName, Vec2 position, Vec3 direction, float size) {
  return Create<EntityParticleOnce>({assetName, {position.x, position.y, 0}, direction, size, 0, nullptr, true});
}

int EntityParticleLoop::CreateParticle(std::string_view assetName, Vec3 position, Vec3 direction, float size,
                                       float duration, EntityLoader::Shown onShowSuccess) {
  return Create<EntityParticleLoop>({.assetName = assetName,
                                     .position = position,
                                     .direction = direction,
                                     .size = size,
                                     .duration = duration,
                                     .onShowSuccess = std::move(onShowSuccess)});
}
int EntityParticleLoop::CreateParticleAndAttach(std::string_view assetName, Vec3 direction, float size,
                                                EntityLogic& attachTarget, float duration) {
  Vec3 position = attachTarget.GetNode().WorldPosition();
  return Create<EntityParticleLoop>({assetName, position, direction, size, duration, &attachTarget});
}

void EntityParticleOnce::OnShow(Recyclable* userData) {
  if (rootParticle) rootParticle->loop = false;  // else a loop that is shown once would stay for ever
  EntityParticle::OnShow(userData);
}

void EntityParticleLoop::HideParticle(int serialId) {
  if (serialId && ParticleLoader::IsValid()) Particles().HideEntity(serialId);
}
void EntityParticleLoop::StopParticle() {
  if (rootParticle && rootParticle->IsPlaying()) rootParticle->Stop();
}

void EntityParticleLoop::PlayParticle() {
  if (rootParticle) rootParticle->Play();
}

void EntityParticleLoop::OnShow(Recyclable* userData) {
  if (rootParticle) rootParticle->loop = true;
  const auto* request = dynamic_cast<EntityParticleInfo*>(userData);
  left = request ? request->duration : 0;
  EntityParticle::OnShow(userData);
  if (ParentEntity()) GetNode().SetPosition({});  // the parent has moved since the call
}
void EntityParticleLoop::SetSize(float size) {
  for (auto* layer : GetNode().GetAllInChildren<ParticleRadiusChange>()) layer->ChangeSize(size);
}
void EntityParticleLoop::OnUpdate(float elapsed, float) {
  if (left <= 0) return;
  left -= elapsed;
  if (left <= 0) StopParticle();
}
