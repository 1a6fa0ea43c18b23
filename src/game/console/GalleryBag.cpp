// A full window with a long list, to be copied for a new one. Its layout is GalleryBag.tree.
#include <fmt/format.h>

#include "engine/Content.h"
#include "engine/Node.h"
#include "framework/Windows.h"
#include "ui/Button.h"
#include "ui/Graphics.h"
#include "ui/Label.h"
#include "ui/VirtualList.h"

namespace {
struct Thing {
  int tier;
  const char *icon, *rank, *name;
  int level;
  const char* state = "";  // the cell's node that shows it; "" for none
};
constexpr Thing Things[] = {{6, "rod-bow", "IV", "Tide Fork", 30},
                            {5, "longwick", "IV", "Stardust Wand", 22, "new"},
                            {4, "hairpin-bow", "III", "Evening Bow", 18, "equipped"},
                            {4, "butterknife", "III", "Lanternlight Greataxe", 12},
                            {4, "two-spoons", "III", "Homing Crescent", 8, "locked"},
                            {3, "butterslab", "III", "Needle", 15},
                            {3, "hammer", "II", "Tent Hammer", 6, "new"},
                            {3, "spanner", "II", "Sugar Pick", 1},
                            {2, "butterknife", "II", "Bread Knife", 3},
                            {2, "moonslice", "II", "Bed Saw", 1},
                            {2, "crossed-knives", "I", "Miner's Pair", 1, "locked"},
                            {2, "butterknife", "I", "Kindling Axe", 1},
                            {1, "butterslab", "I", "Letter Opener", 1},
                            {1, "hammer", "I", "Nutcracker", 1},
                            {1, "two-spoons", "I", "Bent Stick", 1},
                            {1, "spanner", "I", "Ice Pick", 1}};
constexpr int ThingCount = 1000;
const Thing& ThingAt(int index) { return Things[static_cast<size_t>(index) % std::size(Things)]; }

void ShowThing(Node& cell, const Thing& thing) {
  cell.Find("ground")->Get<Image>()->SetSprite(fmt::format("itemBg_Tire{}", thing.tier));
  cell.Find("icon")->Get<Image>()->SetSprite(thing.icon);
}

class GalleryBag : public Window {
 public:
  void OnCreate() override {
    portrait = Content::Spawn("HeroPortrait");
    m_list->Show(ThingCount, [this](Node& cell, int index) { FillCell(cell, index); });
    Choose(3);
  }
  void OnDestroy() override {
    if (portrait) portrait->Destroy();
  }

 private:
  void FillCell(Node& cell, int index) {
    const Thing& thing = ThingAt(index);
    ShowThing(cell, thing);
    cell.Find("rank")->Get<Label>()->SetText(thing.rank);
    cell.Find("count")->Get<Label>()->SetText(thing.level > 1 ? fmt::format("+{}", thing.level) : "");
    for (const char* state : {"new", "equipped", "locked"})
      cell.Find(state)->SetActive(thing.state == std::string(state));
    cell.Find("chosen")->SetActive(index == chosen);
    auto& onClick = cell.Get<Button>()->onClick;
    onClick.Clear();  // the cell has shown others before
    onClick.Add(this, [this, index] { Choose(index); });
  }
  void Choose(int index) {
    chosen = index;
    m_list->Refresh();
    const Thing& thing = ThingAt(index);
    ShowThing(*m_goItem, thing);
    m_tmpName->SetText(thing.name);
    m_tmpLevel->SetText(fmt::format("{}  +{} /30", thing.rank, thing.level));
  }
  void OnClickCloseBtn() { Close(); }

  int chosen = 0;
  Ref<Node> portrait;
  Bound<Button> m_btnClose{this, "title/area/close", &GalleryBag::OnClickCloseBtn};
  Bound<VirtualList> m_list{this, "area/panels/bag/well/list"};
  Bound<Node> m_goItem{this, "area/panels/details/item"};
  Bound<Label> m_tmpName{this, "area/panels/details/name"};
  Bound<Label> m_tmpLevel{this, "area/panels/details/level"};
};
REGISTER(Window, GalleryBag);
}  // namespace
