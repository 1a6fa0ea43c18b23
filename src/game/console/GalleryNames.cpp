// What enemies and towers are called, in code and in the game: docs/names.jpg is a picture of it.
#include "framework/Localization.h"
#include "framework/Windows.h"
#include "game/config/Actor.h"
#include "game/config/Card.h"
#include "ui/Graphics.h"
#include "ui/Label.h"
#include "ui/VirtualList.h"

namespace {
class GalleryNames : public Window {
 public:
  void OnCreate() override {
    for (const Config::CardDataDetail_Building& tower : Tables::TbCardDataDetailBuilding.DataList())
      if (tower.BuildingName.ends_with("_1"))
        things.push_back({tower.Id_Ref->CardIcon, tower.BuildingName, tower.Id_Ref->CardName});
    for (const Config::ActorBaseInfo& actor : Tables::TbActorBaseInfo.DataList())
      if (actor.CampType == CampType::Attacker)
        things.push_back({"Indicator_" + actor.ActorName, actor.ActorName, actor.ActorShowName});
    m_list->Show(static_cast<int>(things.size()), [this](Node& cell, int index) {
      const Thing& thing = things[static_cast<size_t>(index)];
      cell.Find("picture")->Get<Image>()->SetSprite(thing.picture);
      cell.Find("code")->Get<Label>()->SetText(thing.code);
      cell.Find("name")->Get<Label>()->SetText(Localization::GetString(thing.nameKey));
    });
  }

 private:
  struct Thing {
    std::string picture, code, nameKey;
  };
  std::vector<Thing> things;
  Bound<VirtualList> m_list{this, "list"};
};
REGISTER(Window, GalleryNames);
}  // namespace
