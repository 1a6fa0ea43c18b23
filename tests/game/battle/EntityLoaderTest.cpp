#include "tests/game/battle/BattleFixture.h"

namespace {
struct EntityLoaderTest : BattleFixture {
  Pooled<EntityLoader> ours = EntityLoader::Create(), others = EntityLoader::Create();
  static EntityLogic* ShowWith(EntityLoader& loader) {
    EntityLogic* arrived = nullptr;
    loader.ShowEntity<EntityLogic>("Thing", "Default", [&](EntityLogic& entity) { arrived = &entity; });
    RunFrames(1);
    return arrived;
  }
};
}  // namespace

TEST_F(EntityLoaderTest, HidingAParentHidesChildrenOfItsLoaderAndDetachesOthers) {
  EntityLogic *parent = ShowWith(*ours), *child = ShowWith(*ours), *guest = ShowWith(*others);
  EntityModule::AttachEntity(*child, *parent);
  EntityModule::AttachEntity(*guest, *parent);
  ours->HideEntity(parent);
  EXPECT_FALSE(child->Available());
  EXPECT_TRUE(guest->Available());
  EXPECT_EQ(guest->ParentEntity(), nullptr);
  EXPECT_TRUE(ours->GetAllEntities().empty());
}

TEST_F(EntityLoaderTest, AnEndedLoaderHidesItsOwnEntitiesOnly) {
  EntityLogic *host = ShowWith(*others), *guest = ShowWith(*ours), *alone = ShowWith(*ours);
  EntityModule::AttachEntity(*guest, *host);
  bool arrived = false;
  ours->ShowEntity<EntityLogic>("Thing", "Default", [&](EntityLogic&) { arrived = true; });
  ours = nullptr;
  RunFrames(2);
  EXPECT_TRUE(host->Available());
  EXPECT_FALSE(guest->Available());
  EXPECT_FALSE(alone->Available());
  EXPECT_FALSE(arrived);
}

TEST_F(EntityLoaderTest, AnEntityHiddenInItsOwnCallbackIsForgotten) {
  int id = ours->ShowEntity<EntityLogic>("Thing", "Default", [&](EntityLogic& entity) { ours->HideEntity(&entity); });
  const int next = ours->ShowEntity<EntityLogic>("Thing", "Default");
  EXPECT_EQ(next, id + 1);
  RunFrames(1);
  EXPECT_FALSE(ours->HasEntity(id));
  EXPECT_TRUE(ours->HasEntity(next));
  ours->HideEntity(id);
  EXPECT_TRUE(ours->HasEntity(next));
}
