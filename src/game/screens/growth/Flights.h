#pragma once
// Pictures that fly over a window from one control to another, and are gone when they land. Places are on the screen.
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

// What one pet hands over to another.
class UIWidgetPetAffixFly : public Widget {
 public:
  void LoadAffixData(const std::string& affixName, const std::vector<float>& values);
  Task<> StartAni(Vec2 from, Vec2 to);

 private:
  Bound<Label> m_tmpAffixDesc{this, "m_tmpAffixDesc"};
};
