#include <gtest/gtest.h>

#include <filesystem>
#include <fstream>
#include <map>
#include <stdexcept>

#include "base/Task.h"
#include "engine/Content.h"
#include "engine/World.h"
#include "framework/EntityModule.h"
#include "framework/FrameLoop.h"
#include "framework/Procedure.h"

namespace {
std::string calls;

struct ShowInfo : Recyclable {
  std::string text;
  void Clear() override { text.clear(); }
};

Pooled<ShowInfo> Info(const char* text) {
  auto info = RecyclePool::Take<ShowInfo>();
  info->text = text;
  return info;
}

// Records its hook calls, and does what its show info says.
struct Walker : EntityLogic {
  void OnInit(Recyclable*) override { Say("init"); }
  void OnRecycle() override { Say("recycle"); }
  void OnShow(Recyclable* data) override {
    Say("show");
    auto* info = dynamic_cast<ShowInfo*>(data);
    if (!info) return;
    if (info->text == "hide") EntityModule::HideEntity(*this);
    if (info->text == "throw") throw std::runtime_error("no data");
    if (info->text == "wait") Wait();
  }
  void OnHide(bool isShutdown) override { Say(isShutdown ? "shutdown" : "hide"); }
  void OnAttached(EntityLogic& child, Node&, Referable*) override { Say("attached" + std::to_string(child.Id())); }
  void OnAttachTo(EntityLogic&, Node& at, Referable*) override { Say("to " + at.name); }
  void OnDetached(EntityLogic&) override { Say("detached"); }
  void OnDetachFrom(EntityLogic&) override { Say("from"); }
  Task<> Wait() {
    co_await Delay(0.1);
    Say("waited");
  }
  void Say(const std::string& what) { calls += std::to_string(Id()) + what + " "; }
};
struct Ghost : Walker {};
REGISTER(Component, Ghost);

// Like the game's EntityLoader: shows entities for one owner, and hides them with it.
struct Loader : Recyclable {
  std::map<int, std::function<void(EntityLogic&)>> waiting;
  std::map<int, Ref<EntityLogic>> shown;

  static Pooled<Loader> Create() {
    auto loader = RecyclePool::Take<Loader>();
    ShowEntitySuccess.Add<&Loader::OnShowEntitySuccess>(loader.get());
    ShowEntityFail.Add<&Loader::OnShowEntityFail>(loader.get());
    return loader;
  }
  template <class T>
  int ShowEntity(std::string_view name, std::function<void(EntityLogic&)> onShown = nullptr,
                 Pooled<Recyclable> data = nullptr) {
    static int lastId = 0;
    waiting[++lastId] = std::move(onShown);
    EntityModule::ShowEntity<T>({.id = lastId, .assetName = name, .owner = this, .userData = std::move(data)});
    return lastId;
  }
  void OnShowEntitySuccess(EntityLogic& entity) {
    auto request = waiting.extract(entity.Id());
    if (!request) return;
    shown[entity.Id()] = &entity;
    if (request.mapped()) request.mapped()(entity);
  }
  void OnShowEntityFail(int id) { waiting.erase(id); }
  void HideEntity(int id) {
    if (waiting.erase(id)) EntityModule::CancelShow(id);
    auto known = shown.extract(id);
    if (!known || !known.mapped()) return;
    EntityLogic& entity = *known.mapped();
    auto children = entity.ChildEntities();
    for (EntityLogic* child : children)
      shown.contains(child->Id()) ? HideEntity(child->Id()) : EntityModule::DetachEntity(*child);
    EntityModule::HideEntity(entity);
  }
  void Clear() override {
    while (!shown.empty()) HideEntity(shown.begin()->first);
    waiting.clear();
  }
};

struct EntityModuleTest : testing::Test {
  std::filesystem::path folder = std::filesystem::temp_directory_path() / ("entities" + std::to_string(getpid()));
  Pooled<Loader> loader = Loader::Create();

  EntityModuleTest() {
    std::filesystem::create_directory(folder);
    std::ofstream(folder / "Ghost.tree") << "- Ghost\n  Ghost\n  - hand at=(1,0,0)\n";
    std::ofstream(folder / "Stone.tree") << "- Stone\n";
    Content::Open(folder);
    calls.clear();
  }
  ~EntityModuleTest() override {
    loader = nullptr;
    FrameLoop::Reset();
    std::filesystem::remove_all(folder);
  }
  static std::string Frame(double seconds = 0.02) {
    calls.clear();
    FrameLoop::Run(seconds);
    FrameLoop::End();
    return calls;
  }
  // Shows an entity and returns it, null if it fails.
  Walker* Show(const char* name = "Ghost", Pooled<Recyclable> data = nullptr) {
    Walker* arrived = nullptr;
    loader->ShowEntity<Walker>(name, [&](EntityLogic& e) { arrived = static_cast<Walker*>(&e); }, std::move(data));
    Frame();
    return arrived;
  }
  static std::string Id(const EntityLogic* e) { return std::to_string(e->Id()); }
};
}  // namespace

TEST_F(EntityModuleTest, ShowsArriveInTheNextUpdateInOrderOfRequest) {
  std::string arrived;
  auto tell = [&](EntityLogic& e) { arrived += e.AssetName() + (dynamic_cast<Ghost*>(&e) ? "! " : " "); };
  loader->ShowEntity<Walker>("Ghost", [&](EntityLogic& e) {
    tell(e);
    loader->ShowEntity<Walker>("Ghost", tell);  // requested by an arrival: one frame later
  });
  loader->ShowEntity<Walker>("Stone", tell);  // has no logic of its own
  loader->ShowEntity<Walker>("Nothing", tell);
  EXPECT_EQ(arrived, "");
  Frame();
  EXPECT_EQ(arrived, "Ghost! Stone ");
  Frame();
  EXPECT_EQ(arrived, "Ghost! Stone Ghost! ");
  EXPECT_TRUE(loader->waiting.empty());
}

TEST_F(EntityModuleTest, AReusedEntityInvalidatesOldReferencesAndTasks) {
  Walker* ghost = Show("Ghost", Info("wait"));
  std::string first = Id(ghost);
  Ref<Walker> old = ghost;
  EXPECT_EQ(calls, first + "init " + first + "show ");
  calls.clear();
  EntityModule::HideEntity(*ghost);
  EntityModule::HideEntity(*ghost);
  EXPECT_EQ(calls, first + "hide ");
  EXPECT_FALSE(ghost->Visible() || old);
  Ref<Walker> late = ghost;  // taken after the hide
  EXPECT_EQ(Frame(), first + "recycle ");

  EXPECT_EQ(Show(), ghost);
  EXPECT_EQ(calls, Id(ghost) + "show ");
  EXPECT_FALSE(old || late);
  EXPECT_EQ(Frame(0.2), "");  // the first life's task has ended with it
}

TEST_F(EntityModuleTest, AnEntityMayHideItselfWhileItIsShown) {
  Walker* ghost = Show("Ghost", Info("hide"));
  ASSERT_TRUE(ghost);  // reported all the same: the caller waits for it
  EXPECT_FALSE(ghost->Available());
  EXPECT_EQ(calls, Id(ghost) + "init " + Id(ghost) + "show " + Id(ghost) + "hide " + Id(ghost) + "recycle ");
}

TEST_F(EntityModuleTest, AShowThatFailsLeavesNothingStanding) {
  EXPECT_EQ(Show("Ghost", Info("throw")), nullptr);
  EXPECT_TRUE(loader->waiting.empty() && loader->shown.empty());
  EXPECT_EQ(World::Find("Ghost"), nullptr);
}

TEST_F(EntityModuleTest, CancelledAndOwnerlessShowsDoNotArrive) {
  struct Leaver : Procedure {
    Loader* loader = nullptr;
    void OnLeave(ProcedureMachine&, bool) override { loader->ShowEntity<Walker>("Ghost"); }
  };
  struct Next : Procedure {};
  Procedures.Restart<Leaver, Next>();
  static_cast<Leaver*>(Procedures.Current())->loader = loader.get();
  Procedures.Change<Next>();
  EXPECT_TRUE(loader->waiting.empty());

  loader->ShowEntity<Walker>("Ghost");
  EntityModule::HideAllLoadingEntities();
  EXPECT_TRUE(loader->waiting.empty());

  loader->HideEntity(loader->ShowEntity<Walker>("Ghost"));
  loader->ShowEntity<Walker>("Ghost");
  loader = Loader::Create();  // the old one is gone, or serves another owner
  EXPECT_EQ(Frame(), "");
}

TEST_F(EntityModuleTest, HidingAParentHidesItsOwnChildrenFirstAndDetachesOthers) {
  auto other = Loader::Create();
  Walker *hero = Show(), *sword = Show(), *flame = nullptr;
  other->ShowEntity<Walker>("Stone", [&](EntityLogic& e) { flame = static_cast<Walker*>(&e); });
  Frame();
  hero->GetNode().SetPosition({5, 0, 0});
  calls.clear();
  EntityModule::AttachEntity(*sword, *hero, hero->GetNode().Find("hand"));
  EntityModule::AttachEntity(*flame, *hero);
  EXPECT_EQ(calls, Id(hero) + "attached" + Id(sword) + " " + Id(sword) + "to hand " + Id(hero) + "attached" +
                       Id(flame) + " " + Id(flame) + "to Ghost ");
  EXPECT_EQ(sword->GetNode().WorldPosition().x, 0);  // kept its place

  calls.clear();
  loader->HideEntity(hero->Id());
  EXPECT_EQ(calls, Id(hero) + "detached " + Id(sword) + "from " + Id(sword) + "hide " + Id(hero) + "detached " +
                       Id(flame) + "from " + Id(hero) + "hide ");
  EXPECT_TRUE(flame->Visible() && flame->GetNode().IsActiveInTree());
  EntityModule::AttachEntity(*flame, *hero);  // too late
  EXPECT_EQ(flame->ParentEntity(), nullptr);
}

TEST_F(EntityModuleTest, AnEntityThatDiesWithItsSceneIsForgotten) {
  Walker* shown = Show();
  EntityModule::AttachEntity(*Show(), *shown);
  EntityModule::HideEntity(*Show());
  Frame();
  EntityModule::HideEntity(*Show());  // hidden in this very frame
  World::DestroyScene();
  EXPECT_EQ(World::Find("Ghost"), nullptr);
  EXPECT_EQ(World::Roots().size(), 1u);  // the attached one was hidden first, and waits for the next show
  Frame();
  EXPECT_TRUE(Show()->Visible());
}

TEST_F(EntityModuleTest, IdleObjectsAreFreedByAgeAndNumber) {
  EntityModule::AddGroup("Loot", {.releaseInterval = 60, .capacity = 2, .expireTime = 30});
  EntityModule::AddGroup("Loot", {.capacity = 100});  // stays as it was
  for (int id = -4; id < 0; id++)
    EntityModule::ShowEntity<Walker>({.id = id, .assetName = "Ghost", .groupName = "Loot"});
  Frame();
  EXPECT_EQ(World::Roots().size(), 4u);
  EntityModule::HideAllLoadedEntities();
  Frame();
  EXPECT_EQ(World::Roots().size(), 2u);
  Frame(40);
  EXPECT_EQ(World::Roots().size(), 2u);
  Frame(40);
  EXPECT_EQ(World::Roots().size(), 0u);
}

TEST_F(EntityModuleTest, ResetTellsTheEntitiesThatTheGameEnds) {
  Walker* ghost = Show();
  std::string id = Id(ghost);
  calls.clear();
  FrameLoop::Reset();
  EXPECT_EQ(calls, id + "shutdown " + id + "recycle ");
  EXPECT_FALSE(EntityModule::IsShuttingDown());
}
