#pragma once
// Pictures that fly from one control of a window to another and are destroyed on landing. Places are on the screen.
#include "base/Task.h"
#include "framework/Widget.h"

// An egg on its way into a nest.
class UIWidgetEggFly : public Widget {
 public:
  Task<> StartAni(Vec2 from, Vec2 to, std::string icon);

 private:
  Bound<Image> m_imgItemIcon{this, "m_imgItemIcon"};
};

// A pet that hops into the mix.
class UIWidgetPetFly : public Widget {
 public:
  Task<> StartAni(Vec2 from, Vec2 to, std::string icon);

 private:
  Bound<Image> m_imgItemIcon{this, "m_imgItemIcon"};
};

// An affix on its way between pets.
class UIWidgetPetAffixFly : public Widget {
 public:
  void LoadAffixData(const std::string& affixName, const std::vector<float>& values);
  Task<> StartAni(Vec2 from, Vec2 to);

 private:
  Bound<Label> m_tmpAffixDesc{this, "m_tmpAffixDesc"};
};
