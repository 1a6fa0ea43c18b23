#include "game/screens/store/Packages.h"

#include "base/Format.h"
#include "framework/Localization.h"
#include "game/common/GameEvents.h"
#include "game/player/PurchaseData.h"
#include "game/player/StageData.h"
#include "game/screens/common/ItemCells.h"

namespace {
void ShowRewards(Widget& owner, Node& content, const std::vector<Config::RewardBean>& rewards) {
  for (const Config::RewardBean& reward : rewards) {
    const ItemType type = reward.ItemId_Ref->ItemBaseType_Ref->ItemType;
    if (IsCounted(type))
      owner.CreateWidgetUnder<UIWidgetResItemTip>(&content)->LoadResItem(reward.ItemId, reward.Count);
    else if (type == ItemType::Equip)
      owner.CreateWidgetUnder<UIWidgetEquipItemTip>(&content)->InitByData(reward.ItemId);
  }
}

bool IsWon(const std::string& stage) { return Stages().IsWon(ReadStage(stage)); }
bool HasStarted(const Config::PackageBreakthough& row) { return IsWon(row.StageStart); }
bool HasStarted(const Config::PackageReformRes&) { return true; }  // re-rolls need no stage

constexpr int Unlimited = -1;
int PurchasesLeft(const auto& row) {
  return row.Limit == Unlimited ? 1 : row.Limit - Purchases().GetPurchasedCount(row.ProductId);
}
}  // namespace

// ---- Cards

void PackageCard::ShowName(const std::string& key) { m_tmpPackageName->SetText(Localization::GetString(key)); }
void PackageCard::Tint(Image& image, const std::string& colour) {
  if (const auto parsed = ParseColor(colour)) image.color = *parsed;
}
void PackageCard::Sell(const std::string& productId, const std::vector<Config::RewardBean>& rewards) {
  m_btnPurchase->SetProductId(productId);
  ShowRewards(*this, *m_itemContent, rewards);
}

template <class Row>
void LimitedPackage<Row>::Load(const Row& row) {
  Show(row, *m_tmpSuperValue);
  m_goLimit->SetActive(row.Limit != Unlimited);
  m_tmpLimit->SetText(FormatText(Localization::GetString("UIWidgetBreakPackItem:Limit"), PurchasesLeft(row)));
}

void UIWidgetPackageChapterItem::Load(const Config::PackageChapter& row) {
  _row = &row;
  Show(row, *m_tmpSuperValue);
  if (row.RewardEquipList.size() == 1)  // alone it gets a cell of its own
    ShowRewards(*this, *m_itemContent, row.RewardEquipList);
  else if (!row.RewardEquipList.empty())
    CreateWidgetUnder<UIWidgetPackEquipItemTip>(m_itemContent)->InitByData(row.RewardEquipList, row.RewardEquipRank);
}

bool UIWidgetPackageChapterItem::IsSold() const { return Purchases().IsPurchased(_row->ProductId); }

// ---- Groups

template <class Item, auto& Table>
void LimitedPackageGroup<Item, Table>::OnCreate() {
  OnIapPurchased.Add<&LimitedPackageGroup::RefreshData>(this);
  RefreshData();
}
template <class Item, auto& Table>
Task<> LimitedPackageGroup<Item, Table>::RefreshData() {
  co_await NextFrame();
  if (card) card->Destroy();
  const auto& rows = Table.DataList();
  const auto row =
      std::ranges::find_if(rows, [](const auto& one) { return PurchasesLeft(one) > 0 && HasStarted(one); });
  if (row == rows.end()) co_return SetVisible(false);
  card = CreateWidgetUnder<Item>(m_itemContent);
  card->Load(*row);
}

Task<> UIWidgetPackageChapterGroup::LoadChapterPacks() {
  co_await NextFrame();
  std::vector<const Config::PackageChapter*> offered;
  for (const Config::PackageChapter& row : Tables::TbPackageChapter.DataList())
    if (!Purchases().IsPurchased(row.ProductId) && IsWon(row.StageStart)) offered.push_back(&row);
  if (offered.empty()) co_return SetVisible(false);

  std::ranges::sort(offered, {}, &Config::PackageChapter::Id);
  for (const Config::PackageChapter* row : offered) {
    auto* item = CreateWidgetUnder<UIWidgetPackageChapterItem>(m_itemContent);
    item->Load(*row);
    _itemList.push_back(item);
  }
  OnIapPurchased.Add<&UIWidgetPackageChapterGroup::RefreshData>(this);
  co_await m_goPageScroll->InitializePages();
  m_goPageScroll->SetToPage(static_cast<int>(offered.size()) - 1);
}
Task<> UIWidgetPackageChapterGroup::RefreshData() {
  for (UIWidgetPackageChapterItem* item : _itemList) item->SetVisible(!item->IsSold());
  if (std::ranges::all_of(_itemList, &UIWidgetPackageChapterItem::IsSold)) co_return SetVisible(false);
  co_await m_goPageScroll->InitializePages();
  m_goPageScroll->SetToPage(std::min(m_goPageScroll->CurrentPage, m_goPageScroll->PageCount() - 1));
}

void UIWidgetPackageStarter::OnCreate() {
  const Config::PackageStarter& row = Tables::TbPackageStarter.Get(1);
  m_tmpSuperValue->SetText(row.SuperValue);
  m_btnPurchase->SetProductId(row.ProductId);
  ShowRewards(*this, *m_itemContent, row.RewardList);
  OnIapPurchased.Add<&UIWidgetPackageStarter::HideIfPurchased>(this);
  HideIfPurchased();
}
Task<> UIWidgetPackageStarter::HideIfPurchased() {
  co_await NextFrame();
  if (Purchases().IsPurchased(Tables::TbPackageStarter.Get(1).ProductId)) SetVisible(false);
}

REGISTER(Widget, UIWidgetBreakPackItem);
REGISTER(Widget, UIWidgetReformPackItem);
REGISTER(Widget, UIWidgetBreakPackageGroup);
REGISTER(Widget, UIWidgetReformPackageGroup);
REGISTER(Widget, UIWidgetPackageChapterItem);
REGISTER(Widget, UIWidgetPackageChapterGroup);
REGISTER(Widget, UIWidgetPackageStarter);
