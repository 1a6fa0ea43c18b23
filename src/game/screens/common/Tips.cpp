#include "game/screens/common/Tips.h"

#include "base/Format.h"
#include "framework/Localization.h"
#include "game/common/Res.h"
#include "game/player/ActivityData.h"
#include "game/player/AffixUtil.h"
#include "game/player/ResData.h"
#include "game/player/SkinData.h"
#include "game/screens/common/ItemCells.h"
#include "ui/Pointer.h"

void UITipPanelRoot::OnCreate() {
  UIWidgetAffixDetailTip::Create(*this);
  UIWidgetLinkTip::Create(*this);
  UIWidgetRewardsTip::Create(*this);
  UIWidgetResDetailTip::Create(*this);
}
Vec3 UITipPanelRoot::GetPos(RectTransform& rect) {
  const Vec2 pivot = rect.ToScreen({});
  return {pivot.x, pivot.y, 0};
}
REGISTER(Window, UITipPanelRoot);

// ---- Where a tip stands

void UIWidgetTipBase::OnUpdate() {
  if (Canvas::Size() != screen) return HideTip();  // its target has moved
  // Windows also close without a press: a stage's when the hero leaves it.
  if (explained && !(*explained && (*explained)->GetNode().IsActiveInTree())) return HideTip();
  bool isOfOpening = std::exchange(hasJustAppeared, false);  // the tap that opened it may still count as a press
  if (isOfOpening || !Pointer::IsPressedNow()) return;
  std::vector<Node*> under;
  Canvas::FindUnder(Pointer::Position(), under);
  if (std::ranges::none_of(under, [this](Node* node) { return node->IsAtOrBelow(GetNode()); })) HideTip();
}

void UIWidgetTipBase::AppearBeside(RectTransform& parent) {
  AppearAt(parent.ScreenRect());
  explained = &parent;
}

void UIWidgetTipBase::AppearAt(Rect around) {
  constexpr float ArrowLength = 45, Corner = 36, Edge = 24;  // Edge: free at the sides of the screen
  RectTransform &background = Background(), &arrow = Arrow();
  screen = Canvas::Size();
  bool isBelow = around.Center().y < screen.y / 2;
  float way = isBelow ? ArrowLength : -ArrowLength;
  GetRect().PlaceAt({around.Center().x, isBelow ? around.Bottom() : around.y});
  arrow.GetNode().SetScale({1, isBelow ? 1.f : -1.f, 1});
  arrow.SetAt({0, way});
  background.SetPivot({0.5f, isBelow ? 0.f : 1.f});
  background.SetAt({0, way});
  SetVisible(true);
  explained.reset();
  hasJustAppeared = true;

  Rect box = background.ScreenRect();
  float room = std::max(0.f, (box.w - arrow.Size().x) / 2 - Corner);
  float shift = std::max(0.f, Edge - box.x) - std::max(0.f, box.Right() + Edge - screen.x);
  background.SetAt({std::clamp(shift, -room, room), way});
}

// ---- Texts

void UIWidgetLinkTip::ShowNormalTip(const std::string& key, RectTransform& parent, float width) {
  ShowNormalTipText(Localization::GetString(key), parent, width);
}
void UIWidgetLinkTip::ShowNormalTipText(const std::string& text, RectTransform& parent, float width) {
  if (!instance) return;
  instance->Fill(text, width);
  instance->AppearBeside(parent);
}
void UIWidgetLinkTip::ShowInRectTrans(const std::string& linkKey, RectTransform& parent, float width) {
  ShowNormalTip("linkDesc:" + linkKey, parent, width);
}
void UIWidgetLinkTip::ShowInClickPos(const std::string& linkKey, Vec2 screen, float width) {
  constexpr float FingerSize = 30;
  if (!instance) return;
  instance->Fill(Localization::GetString("linkDesc:" + linkKey), width);
  instance->AppearAt(Rect{screen.x, screen.y, 0, 0}.Grown(FingerSize / 2));
}
void UIWidgetLinkTip::Fill(const std::string& text, float width) {
  constexpr float LeastHeight = 100;
  constexpr Vec2 Frame{60, 30};  // the margins of both sides together
  m_tmpLinkDesc->SetText(text);
  m_rectBg->SetSize({width, std::max(LeastHeight, m_tmpLinkDesc->SizeWithin({width - Frame.x, 0}).y + Frame.y)});
}
REGISTER(Widget, UIWidgetLinkTip);

void UIWidgetAffixDetailTip::Show(const std::string& affixName, int rank, Tire tire, RectTransform& parent) {
  if (!instance) return;
  instance->m_tmpAffixDesc->SetText(AffixUtil::GetAffixDescWithNameNotCalc(affixName, rank, tire, true));
  instance->AppearBeside(parent);
}
REGISTER(Widget, UIWidgetAffixDetailTip);

// ---- Rewards

void UIWidgetRewardsTip::Show(const std::vector<ItemReward>& itemRewards, RectTransform& parentUI) {
  if (!instance) return;
  instance->ShowRewards(itemRewards);
  instance->AppearBeside(parentUI);
}
void UIWidgetRewardsTip::HideTip() {
  for (Widget* cell : cells) cell->Destroy();
  cells.clear();
  SetVisible(false);
}
void UIWidgetRewardsTip::ShowRewards(const std::vector<ItemReward>& itemRewards) {
  HideTip();
  for (const ItemReward& reward : itemRewards) {
    const Config::ItemBaseInfo* item = Tables::TbItemBaseInfo.GetOrDefault(reward.itemId);
    ItemType type = item && item->ItemBaseType_Ref ? item->ItemBaseType_Ref->ItemType : ItemType::None;
    if (type == ItemType::Equip) {
      auto* cell = CreateWidgetUnder<UIWidgetEquipItemTip>(&*m_itemContent);
      cell->InitByData(reward.itemId);
      cells.push_back(cell);
    } else if (type == ItemType::Res) {
      const Config::ResMap* res = Tables::TbResMap.GetOrDefault(ResData::GetResType(reward.itemId));
      const std::string mode = res ? res->ConnectActivityMode : "";
      if (!mode.empty() && !Activities().IsActivityOpen(mode)) continue;  // it would be worth nothing
      auto* cell = CreateWidgetUnder<UIWidgetResItemTip>(&*m_itemContent);
      cell->LoadResItem(reward.itemId, reward.count);
      cells.push_back(cell);
    }
  }
}
REGISTER(Widget, UIWidgetRewardsTip);

// ---- One resource, skin, title or background

void UIWidgetResDetailTip::Show(int resItemId, RectTransform& parent) {
  if (!instance) return;
  instance->ShowResDetail(resItemId);
  instance->AppearBeside(parent);
}

namespace {
std::string HeldText(const Config::ItemBaseInfo& item, ItemType type) {
  if (type == ItemType::Res)
    return FormatText(Localization::GetString("UIWidgetResDetailTip:Total"), Resources().GetRes(item.Id));
  if (!IsLook(type)) return "";
  bool isUnlocked = Skins().IsUnlock(item.Id);
  return Localization::GetString(isUnlocked ? "UIWidgetResDetailTip:Unlocked" : "UIWidgetResDetailTip:Locked");
}
}  // namespace

void UIWidgetResDetailTip::ShowResDetail(int resItemId) {
  const Config::ItemBaseInfo& item = Tables::TbItemBaseInfo.Get(resItemId);
  const Config::ItemBaseTypeInfo& type = *item.ItemBaseType_Ref;
  ShowItem(*m_imgTireBg, *m_imgResIcon, item);
  m_tmpResName->SetText(Localization::GetString(type.ItemShowName));
  m_tmpAccess->SetText(Localization::GetString(type.ItemShowAccess));
  m_tmpDesc->SetText(Localization::GetString(type.ItemShowDesc));
  m_tmpTotal->SetText(HeldText(item, type.ItemType));
  m_tmpItemType->SetText(Localization::GetString("ItemType." + WriteText(type.ItemType)));
}
REGISTER(Widget, UIWidgetResDetailTip);

void UIWidgetResDetail::ChooseResItem(int resItemId) {
  static const Config::ItemBaseTypeInfo nothing;
  const Config::ItemBaseInfo* item = Tables::TbItemBaseInfo.GetOrDefault(resItemId);
  const Config::ItemBaseTypeInfo& type = item ? *item->ItemBaseType_Ref : nothing;
  Util::Res::LoadSprite(*m_imgResIcon, type.ItemIcon);
  m_tmpResName->SetText(Localization::GetString(type.ItemShowName));
  m_tmpDesc->SetText(Localization::GetString(type.ItemShowDesc));
  m_tmpAccess->SetText(Localization::GetString(type.ItemShowAccess));
}
REGISTER(Widget, UIWidgetResDetail);
