#pragma once
// A small picture of a hero in its skin: the player's own, or that of a player in a ranking.
#include "framework/Widget.h"

enum class ItemType;

// Shows the worn skin, title or background; hides the image when there is none.
void ShowWorn(Image& image, ItemType kind);

class UIWidgetSkinShowItem : public Widget {
 public:
  void InitDataByCurrentSkin();       // a tap opens the wardrobe
  void InitDataByItemId(int itemId);  // of another player; the default one for 0 and for skins that the tables lack
  void InitDataByDefault();
  void CheckRedDot();  // something to wear is new

 private:
  void LoadSkinInfo(int itemId);
  void OnClickBgBtn();
  Bound<Button> m_btnBg{this, "m_btnBg", &UIWidgetSkinShowItem::OnClickBgBtn};
  Bound<Node> m_goTire1{this, "m_btnBg/rarity/m_goTire1"};
  Bound<Node> m_goTire2{this, "m_btnBg/rarity/m_goTire2"};
  Bound<Node> m_goTire3{this, "m_btnBg/rarity/m_goTire3"};
  Bound<Node> m_goTire4{this, "m_btnBg/rarity/m_goTire4"};
  Bound<Image> m_imgItemIcon{this, "m_btnBg/m_imgItemIcon"};
  Bound<Node> m_goRedDot{this, "m_btnBg/m_goRedDot"};
};
