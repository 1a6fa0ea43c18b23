#include "game/common/GameEvents.h"
#include "tests/game/battle/BattleFixture.h"

namespace {
struct Bullet : GameLogicEntity {
  std::string heard;
  void InitLogicTag() override { logicTag.AddMainTag(MainEntityTypeTag::Bullet); }
  void AddGlobalAffix(int sender, const std::string& name, const std::vector<float>& values) override {
    heard += "+" + std::to_string(sender) + name + (values.empty() ? "" : "!") + " ";
  }
  void RemoveGlobalAffix(int sender, const std::string& name) override {
    heard += "-" + std::to_string(sender) + name + " ";
  }
};

struct GlobalAffixTest : BattleFixture {
  EntityQuery bullets = EntityQuery().WithMainType(MainEntityTypeTag::Bullet);
  EntityQuery actors = EntityQuery().WithMainType(MainEntityTypeTag::Actor);
  void Give(const EntityQuery& to, const char* name, int sender) {
    AddAffixByEntityQuery.Send(to, name, sender, {1.f});
  }
  void TakeBack(const EntityQuery& from, const char* name, int sender) {
    RemoveAffixByEntityQuery.Send(from, name, sender);
  }
};
}  // namespace

TEST_F(GlobalAffixTest, EachSenderGivesMatchingEntitiesOneAffix) {
  auto& bullet = Show<Bullet>("Thing");
  Give(actors, "Fast", 1);
  Give(bullets, "Fast", 1);
  Give(bullets, "Fast", 1);
  Give(bullets, "Hot", 2);
  Give(bullets, "Faster", 1);
  TakeBack(actors, "Hot", 2);
  TakeBack(bullets, "Anything", 2);
  TakeBack(bullets, "Hot", 2);
  EXPECT_EQ(bullet.heard, "+1Fast! +2Hot! -1Fast +1Faster! -2Hot ");

  bullet.SetVisible(false);
  Give(bullets, "Unseen", 3);
  bullet.heard.clear();
  EntityModule::HideEntity(bullet);
  EXPECT_EQ(bullet.heard, "-1Faster ");
}

TEST_F(GlobalAffixTest, LaterEntitiesGetTheAffixOnceAndAgainWhenReused) {
  battle.giveGlobalAffixes = [&](GameLogicEntity& entity) { entity.OnAddAffixByEntityQuery(bullets, "Fast", 1, {}); };
  for (int life = 0; life < 2; life++) {
    auto& bullet = Show<Bullet>("Thing");
    bullet.heard.clear();
    RunSeconds(0.06);
    EXPECT_EQ(bullet.heard, "");
    RunSeconds(0.06);
    EXPECT_EQ(bullet.heard, "+1Fast ");
    Give(bullets, "Hot", 2);
    EXPECT_EQ(bullet.heard, "+1Fast +2Hot! ");
    EntityModule::HideEntity(bullet);
  }
}
