#pragma once
// Tooltips beside the tapped control: for a link in a text, an affix, a list of rewards, a resource. There is one of
// each kind, in a window that is open during the hub and battles; without it Show does nothing. They close on a press
// anywhere else, on a new screen size, and when their control disappears.
#include <optional>

#include "framework/Window.h"
#include "game/common/ItemReward.h"

// Their window, which ShowTips.h opens and closes.
class UITipPanelRoot : public Window {
 public:
  static constexpr WindowSettings Settings{.layer = CanvasLayer::Tips};
  void OnCreate() override;
  static Vec3 GetPos(RectTransform& rect);  // on the screen, of its pivot; z is 0
};

class UIWidgetTipBase : public Widget {
 public:
  void OnUpdate() override;
  virtual void HideTip() { SetVisible(false); }

 protected:
  void AppearBeside(RectTransform& parent);
  // Below the point in the upper half of the screen, else above it. The background stays on the screen; the arrow keeps
  // pointing at the point.
  void AppearAt(Rect around);
  virtual RectTransform& Background() = 0;
  virtual RectTransform& Arrow() = 0;

 private:
  std::optional<Ref<RectTransform>> explained;  // empty for text links
  bool hasJustAppeared = false;
  Vec2 screen;  // its size when the tip appeared
};

// Base of the tips below, which exist once each.
template <class T>
class SingleTip : public UIWidgetTipBase {
 public:
  static T* Create(Widget& rootUI) {
    return instance ? instance.Get() : rootUI.CreateWidgetUnder<T>(&rootUI.GetNode(), {}, false);
  }
  static void DestroyTip() {
    if (instance) instance->Destroy();
  }
  static void Hide() {
    if (instance) instance->HideTip();
  }
  void OnCreate() override { instance = static_cast<T*>(this); }

 protected:
  static inline Ref<T> instance;
};

class UIWidgetLinkTip : public SingleTip<UIWidgetLinkTip> {
 public:
  static constexpr float NormalWidth = 300;
  static void ShowNormalTip(const std::string& key, RectTransform& parent, float width = NormalWidth);
  static void ShowNormalTipText(const std::string& text, RectTransform& parent, float width = NormalWidth);
  static void ShowInRectTrans(const std::string& linkKey, RectTransform& parent, float width = NormalWidth);
  static void ShowInClickPos(const std::string& linkKey, Vec2 screen, float width = NormalWidth);

 private:
  void Fill(const std::string& text, float width);
  RectTransform& Background() override { return *m_rectBg; }
  RectTransform& Arrow() override { return *m_rectArrow; }
  Bound<RectTransform> m_rectBg{this, "m_rectBg"};
  Bound<Label> m_tmpLinkDesc{this, "m_rectBg/root/m_tmpLinkDesc"};
  Bound<RectTransform> m_rectArrow{this, "m_rectArrow"};
};

class UIWidgetAffixDetailTip : public SingleTip<UIWidgetAffixDetailTip> {
 public:
  static void Show(const std::string& affixName, int rank, Tire tire, RectTransform& parent);

 private:
  RectTransform& Background() override { return *m_rectBg; }
  RectTransform& Arrow() override { return *m_rectArrow; }
  Bound<RectTransform> m_rectBg{this, "bg/tipsbg"};
  Bound<Label> m_tmpAffixDesc{this, "bg/tipsbg/m_tmpAffixDesc"};
  Bound<RectTransform> m_rectArrow{this, "bg/m_rectArrow"};
};

class UIWidgetRewardsTip : public SingleTip<UIWidgetRewardsTip> {
 public:
  // Shows only equipment, without a count, and resources, except those of activities that are not open.
  static void Show(const std::vector<ItemReward>& itemRewards, RectTransform& parentUI);
  void HideTip() override;

 private:
  void ShowRewards(const std::vector<ItemReward>& itemRewards);
  RectTransform& Background() override { return *m_rectBg; }
  RectTransform& Arrow() override { return *m_rectArrow; }
  std::vector<Widget*> cells;
  Bound<RectTransform> m_rectBg{this, "TipsRoot/m_rectBg"};
  Bound<Node> m_itemContent{this, "TipsRoot/m_rectBg/root/ItemScrollView/Viewport/m_itemContent"};
  Bound<RectTransform> m_rectArrow{this, "TipsRoot/m_rectArrow"};
};

class UIWidgetResDetailTip : public SingleTip<UIWidgetResDetailTip> {
 public:
  static void Show(int resItemId, RectTransform& parent);

 private:
  void ShowResDetail(int resItemId);
  RectTransform& Background() override { return *m_rectBg; }
  RectTransform& Arrow() override { return *m_rectArrow; }
  Bound<RectTransform> m_rectBg{this, "TipsRoot/m_rectBg"};
  Bound<Image> m_imgTireBg{this, "TipsRoot/m_rectBg/root/iconLayer/m_imgTireBg"};
  Bound<Image> m_imgResIcon{this, "TipsRoot/m_rectBg/root/iconLayer/m_imgResIcon"};
  Bound<Label> m_tmpResName{this, "TipsRoot/m_rectBg/root/m_tmpResName"};
  Bound<Label> m_tmpItemType{this, "TipsRoot/m_rectBg/root/m_goItemTypeBg/m_tmpItemType"};
  Bound<Label> m_tmpTotal{this, "TipsRoot/m_rectBg/root/detailLayer/m_tmpTotal"};
  Bound<Label> m_tmpDesc{this, "TipsRoot/m_rectBg/root/detailLayer/m_tmpDesc"};
  Bound<Label> m_tmpAccess{this, "TipsRoot/m_rectBg/root/detailLayer/accessLayer/m_tmpAccess"};
  Bound<RectTransform> m_rectArrow{this, "TipsRoot/m_rectArrow"};
};

// The same explanation as part of a window. No window uses it.
class UIWidgetResDetail : public Widget {
 public:
  void ChooseResItem(int resItemId);  // 0 empties it

 private:
  Bound<Image> m_imgResIcon{this, "bg/iconLayer/m_imgResIcon"};
  Bound<Label> m_tmpDesc{this, "bg/detailLayer/m_tmpDesc"};
  Bound<Label> m_tmpAccess{this, "bg/detailLayer/accessLayer/m_tmpAccess"};
  Bound<Label> m_tmpResName{this, "bg/m_tmpResName"};
};
