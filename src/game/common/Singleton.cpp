#include "game/common/Singleton.h"

#include <algorithm>

#include "base/Task.h"
#include "engine/World.h"
#include "engine/visual/Camera.h"
#include "framework/FrameLoop.h"

namespace {
struct State {
  std::vector<std::unique_ptr<ISingleton>> singletons;  // in the order of their making
  std::vector<Ref<Node>> keptNodes;
  FrameHook::Listener atEnd;
};
State& Now() {
  static State state;
  return state;
}
// Releases all of them when the game ends.
void JoinEnd() {
  if (Now().singletons.empty() && Now().keptNodes.empty())
    Now().atEnd = FrameHook::Add(FrameHook::Release, [] { SingletonSystem::Release(); });
}

Task<> KeepUntilFrameEnds([[maybe_unused]] std::unique_ptr<ISingleton> singleton) { co_await FrameEnd(); }
}  // namespace

void SingletonSystem::Retain(std::unique_ptr<ISingleton> singleton) {
  JoinEnd();
  Now().singletons.push_back(std::move(singleton));
}

void SingletonSystem::Release(ISingleton& singleton) {
  auto& all = Now().singletons;
  auto found = std::ranges::find(all, &singleton, &std::unique_ptr<ISingleton>::get);
  if (found == all.end()) return;
  singleton.ExpireRefsForGood();
  KeepUntilFrameEnds(std::move(*found));
  all.erase(found);
}

Node* SingletonSystem::GetKeptObject(std::string_view name) {
  for (const Ref<Node>& node : Now().keptNodes)
    if (node && node->name == name) return node.Get();
  return nullptr;
}

void SingletonSystem::Retain(Node& root) {
  if (ContainsKey(root.name)) return;
  JoinEnd();
  std::erase_if(Now().keptNodes, [](const Ref<Node>& node) { return !node; });
  Now().keptNodes.emplace_back(&root);
  World::Keep(root);
}

void SingletonSystem::Release(Node& root) {
  if (GetKeptObject(root.name) == &root) root.Destroy();
}

Node& SingletonSystem::GetOrKeep(const std::string& name) {
  if (Node* kept = GetKeptObject(name)) return *kept;
  auto isAdopted = [&](const std::unique_ptr<Node>& root) { return root->name == name && root->IsActiveInTree(); };
  auto found = std::ranges::find_if(World::Roots(), isAdopted);
  Node* node = found == World::Roots().end() ? World::Create(name) : found->get();
  Retain(*node);
  return *node;
}

ISingleton* SingletonSystem::GetSingleton(std::string_view name) {
  for (const auto& kept : Now().singletons) {
    ISingleton& singleton = *kept;
    if (ClassName(typeid(singleton)) == name) return &singleton;
  }
  return nullptr;
}

void SingletonSystem::Release() {
  for (const Ref<Node>& node : std::exchange(Now().keptNodes, {}))
    if (node) node->Destroy();
  auto& singletons = Now().singletons;
  while (!singletons.empty()) singletons.back()->Release();
}

void SingletonSystem::Restart() {
  if (Camera* camera = Camera::Main()) camera->GetNode().SetActive(false);
  FrameLoop::Restart();
}
