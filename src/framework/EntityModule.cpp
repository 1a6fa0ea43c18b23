#include "framework/EntityModule.h"

#include <algorithm>
#include <map>
#include <set>
#include <utility>

#include "base/Prefetch.h"
#include "base/Time.h"
#include "engine/Content.h"
#include "framework/Procedure.h"

Event<EntityLogic&> ShowEntitySuccess{"ShowEntitySuccess"};
Event<int> ShowEntityFail{"ShowEntityFail"};

namespace {
struct Idle {
  EntityLogic* entity;
  const std::string* assetName;
  EntityLogic* (*logicOf)(Node&);
  double since;  // real time
};
}  // namespace

struct EntityGroup {
  EntityGroupSettings settings;
  double nextRelease = 0;  // real time
  std::vector<Idle> idle;  // oldest first
};

// Names are interned and compared by address.
struct EntityModule::ShowRequest {
  int id = 0;  // 0 once it has been taken or cancelled
  const std::string* assetName = nullptr;
  EntityGroup* group = nullptr;
  LogicOf logicOf = nullptr;
  Ref<Referable> owner;
  bool hasOwner = false;
  Pooled<Recyclable> userData;
};

struct EntityModule::State {
  std::map<std::string, EntityGroup, std::less<>> groups{{"Default", {}}};
  std::set<std::string, std::less<>> assetNames;
  std::vector<ShowRequest> requests;
  std::vector<EntityLogic*> shown;   // in order of arrival; hidden ones become null until the next update
  std::vector<EntityLogic*> hidden;  // in this frame; destroyed ones become null
  bool isShuttingDown = false;
};

EntityModule::State& EntityModule::Now() {
  static auto* state = new State;  // entities may still be destroyed while the program ends
  return *state;
}

// ---- Groups

void EntityModule::AddGroup(std::string_view name, EntityGroupSettings settings) {
  Now().groups.try_emplace(std::string(name), EntityGroup{settings, Time.real + settings.releaseInterval, {}});
}

static void FreeOldest(EntityGroup& group, size_t count) {
  auto end = group.idle.begin() + static_cast<ptrdiff_t>(count);
  std::vector<Idle> old(group.idle.begin(), end);
  group.idle.erase(group.idle.begin(), end);
  for (const Idle& idle : old) idle.entity->GetNode().Destroy();
}

static void FreeExpired(EntityGroup& group) {
  if (Time.real < group.nextRelease) return;
  group.nextRelease = Time.real + group.settings.releaseInterval;
  auto isExpired = [&](const Idle& idle) { return idle.since + group.settings.expireTime <= Time.real; };
  FreeOldest(group, static_cast<size_t>(std::ranges::count_if(group.idle, isExpired)));
}

void EntityModule::ReleaseIdle() {
  for (auto& [name, group] : Now().groups) FreeOldest(group, group.idle.size());
}

// ---- Show

void EntityModule::Request(EntityShow show, LogicOf logicOf) {
  auto group = Now().groups.find(show.groupName);
  if (group == Now().groups.end()) Log::Error("There is no entity group '{}'", show.groupName);
  if (group == Now().groups.end() || Procedures.IsLeaving() || IsShuttingDown()) return ShowEntityFail.Send(show.id);
  auto name = Now().assetNames.find(show.assetName);
  if (name == Now().assetNames.end()) name = Now().assetNames.emplace(show.assetName).first;
  Now().requests.push_back(
      {show.id, &*name, &group->second, logicOf, show.owner, show.owner != nullptr, std::move(show.userData)});
}

void EntityModule::CancelShow(int id) {
  auto& requests = Now().requests;
  auto found = std::ranges::find(requests, id, &ShowRequest::id);
  if (found != requests.end()) ShowRequest cancelled = std::exchange(*found, {});
}

void EntityModule::HideAllLoadingEntities() {
  for (size_t i = 0; i < Now().requests.size(); i++)
    if (int id = std::exchange(Now().requests[i], {}).id) ShowEntityFail.Send(id);
}

void EntityModule::Deliver(ShowRequest request) {
  if (!request.id || (request.hasOwner && !request.owner)) return;
  EntityLogic* entity = Take(request);
  if (!entity) entity = Spawn(request);
  if (!entity) return ShowEntityFail.Send(request.id);
  try {
    Begin(*entity, request);
  } catch (const std::exception& e) {
    Log::Error("{}: {}", *request.assetName, e.what());
    HideEntity(*entity);
    return ShowEntityFail.Send(request.id);
  }
  ShowEntitySuccess.Send(*entity);
}

EntityLogic* EntityModule::Take(const ShowRequest& request) {
  auto& idle = request.group->idle;
  for (size_t i = idle.size(); i-- > 0;) {
    if (idle[i].assetName != request.assetName || idle[i].logicOf != request.logicOf) continue;
    EntityLogic* entity = idle[i].entity;
    idle.erase(idle.begin() + static_cast<ptrdiff_t>(i));
    return entity;
  }
  return nullptr;
}

EntityLogic* EntityModule::Spawn(const ShowRequest& request) {
  Node* node = Content::Spawn(*request.assetName);
  if (!node) return nullptr;
  EntityLogic* entity = request.logicOf(*node);
  entity->assetName = request.assetName;
  entity->group = request.group;
  entity->logicOf = request.logicOf;
  return entity;
}

void EntityModule::Begin(EntityLogic& entity, ShowRequest& request) {
  entity.id = request.id;
  entity.userData = std::move(request.userData);
  entity.isAvailable = true;
  Now().shown.push_back(&entity);
  if (!entity.isInitialised) entity.OnInit(entity.userData.get());
  entity.isInitialised = true;
  entity.SetVisible(true);
  entity.OnShow(entity.userData.get());
}

void EntityLogic::SetVisible(bool visible) {
  if (!isAvailable) return;
  isVisible = visible;
  InternalSetVisible(visible);
}

void EntityLogic::InternalSetVisible(bool visible) { GetNode().SetActive(visible); }

// ---- Hide

// Any hook may hide this entity or others, or attach more to it: so the state is checked again after each.
void EntityModule::HideEntity(EntityLogic& entity) {
  while (entity.isAvailable && !entity.childEntities.empty()) HideEntity(*entity.childEntities.front());
  DetachEntity(entity);
  if (!entity.isAvailable) return;
  entity.isAvailable = entity.isVisible = false;
  *std::find(Now().shown.rbegin(), Now().shown.rend(), &entity) = nullptr;  // searches the newest first
  Now().hidden.push_back(&entity);
  Guarded(*entity.assetName, [&] { entity.InternalSetVisible(false); });
  Guarded(*entity.assetName, [&] { entity.OnHide(IsShuttingDown()); });
  entity.ExpireRefs();
}

void EntityModule::HideAllLoadedEntities() {
  for (size_t i = 0; i < Now().shown.size(); i++)
    if (EntityLogic* entity = Now().shown[i]) HideEntity(*entity);
}

void EntityModule::Recycle() {
  auto& hidden = Now().hidden;
  for (size_t i = 0; i < hidden.size(); i++) {  // a hook may hide more
    if (!hidden[i]) continue;
    Guarded(*hidden[i]->assetName, [&] { hidden[i]->OnRecycle(); });
    if (EntityLogic* entity = hidden[i]) Keep(*entity);
  }
  hidden.clear();
}

void EntityModule::Keep(EntityLogic& entity) {
  entity.ExpireRefs();  // references taken after the hide
  entity.userData = nullptr;
  entity.GetNode().SetParent(nullptr);
  EntityGroup& group = *entity.group;
  group.idle.push_back({&entity, entity.assetName, entity.logicOf, Time.real});
  if (group.idle.size() > group.settings.capacity) FreeOldest(group, 1);
}

// The node was destroyed: as an idle object that is no longer kept, with its scene, or by mistake.
void EntityLogic::Destroyed() {
  if (group) EntityModule::Forget(*this);
}

void EntityModule::Forget(EntityLogic& entity) {
  HideEntity(entity);
  std::ranges::replace(Now().hidden, &entity, nullptr);
  std::erase_if(entity.group->idle, [&](const Idle& idle) { return idle.entity == &entity; });
}

// ---- Attach

void EntityModule::AttachEntity(EntityLogic& child, EntityLogic& parent, Node* at, Referable* userData) {
  if (!child.isAvailable || !parent.isAvailable || parent.GetNode().IsAtOrBelow(child.GetNode())) return;
  DetachEntity(child);
  if (!at) at = &parent.GetNode();
  child.parentEntity = &parent;
  parent.childEntities.push_back(&child);
  child.GetNode().SetParent(at);
  Guarded(parent.AssetName(), [&] { parent.OnAttached(child, *at, userData); });
  Guarded(child.AssetName(), [&] { child.OnAttachTo(parent, *at, userData); });
}

void EntityModule::DetachEntity(EntityLogic& child) {
  EntityLogic* parent = std::exchange(child.parentEntity, nullptr);
  if (!parent) return;
  std::erase(parent->childEntities, &child);
  child.GetNode().SetParent(nullptr);
  Guarded(parent->AssetName(), [&] { parent->OnDetached(child); });
  Guarded(child.AssetName(), [&] { child.OnDetachFrom(*parent); });
}

// ---- Frame

void EntityModule::Update() {
  auto& requests = Now().requests;
  size_t count = requests.size();  // requests made meanwhile wait for the next update
  for (size_t i = 0; i < count; i++) Deliver(std::exchange(requests[i], {}));
  requests.erase(requests.begin(), requests.begin() + static_cast<ptrdiff_t>(count));

  auto& shown = Now().shown;
  std::erase(shown, nullptr);
  for (size_t i = 0; i < shown.size(); i++) {
    Prefetch(shown, i);
    if (EntityLogic* entity = shown[i])
      Guarded(*entity->assetName, [&] { entity->OnUpdate(Time.delta, Time.realDelta); });
  }

  for (auto& [name, group] : Now().groups) FreeExpired(group);
}

bool EntityModule::IsShuttingDown() { return Now().isShuttingDown; }

void EntityModule::Reset() {
  Now().isShuttingDown = true;
  HideAllLoadingEntities();
  HideAllLoadedEntities();
  Recycle();
  ReleaseIdle();
  Now() = {};
}
