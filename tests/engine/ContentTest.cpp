#include <gmock/gmock.h>

#include "engine/Component.h"
#include "engine/Content.h"
#include "tests/TestFolder.h"

using testing::ElementsAre;

TEST(Content, EachMistakeIsToldOnceAndWithItsLine) {
  struct Case {
    const char* tree;
    const char* mistake;
  };
  for (const Case& c : {
           // Lines below a failed one may be right, and so may references to them.
           Case{"- a : Nobody\n  Model\n  - b\n    - c\n- d\n  VirtualCamera follow=a/b\n",
                "a.tree:1: there is no template 'Nobody'"},
           Case{"- a\n  Modell figure=Toy\n  - b\n    Model figure=Toy\n", "a.tree:2: there is no component 'Modell'"},
           Case{"- a\n\n  Model figure=Toi\n  - b\n    Model figure=Toy\n", "a.tree:3: there is no figure 'Toi'"},
           // Lines below no node would be dropped silently.
           Case{"- a\nModel figure=Toy\n",
                "a.tree:2: wrong indentation: a line is indented by two spaces more than the node it belongs to"},
           Case{"- a\n  - b\n  \tModel figure=Toy\n",
                "a.tree:3: wrong indentation: a line is indented by two spaces more than the node it belongs to"},
           Case{"# a\n", "a.tree: the file has no node"},
           Case{"- a\n  Animator clips=Moves_None\n", "a.tree:2: there is no animation set 'Moves_None'"},
           Case{"- a\n  ParticleSystem shape=puf\n", "a.tree:2: there is no shape or figure 'puf'"},
           Case{"- a\n  Transition to=Idle when=Calm\n  - Idle\n    Clip next=Idel\n",
                "a.tree:4: there is no animation state 'Idel'"},
           Case{"- a\n  - Idle\n    Transition to=Wlak when=Move\n", "a.tree:3: there is no animation state 'Wlak'"},
           Case{"- a\n  - Idle\n    Track field=at\n    Track component=Model field=enabled\n    Track field=alphax\n",
                "a.tree:5: there is no field 'alphax' of a node to animate"},
       }) {
    TestFolder content;
    content.Write("figures.txt", "Toy.body 0,0,0: ball 0,0,0 1,1,1 FFFFFF\n");
    content.Write("a.tree", c.tree);
    Content::Open(content.path);
    EXPECT_THAT(Content::Check(), ElementsAre(c.mistake)) << c.tree;
  }
}

TEST(Content, AnInvalidColourIsReportedWithItsLine) {
  TestFolder content;
  for (const char* line : {"seaEdge 0F6A6", "seaEdge"}) {
    content.Write("palette.txt", std::string("sea 0F6A6C\n\n") + line + "\n");
    EXPECT_THAT([&] { Content::Open(content.path); },
                testing::ThrowsMessage<std::invalid_argument>(testing::HasSubstr("palette.txt:3: ")));
  }
}

TEST(Registry, ASecondClassOfOneNameIsAMistake) {
  struct OtherBoxCollider : Component {};
  EXPECT_THROW(ClassOf<Component>::Register<OtherBoxCollider>("BoxCollider"), std::logic_error);
}
