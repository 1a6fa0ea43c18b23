#include "ui/PageScrollRect.h"

#include "base/Time.h"

REGISTER(Component, PageScrollRect);

Task<> PageScrollRect::InitializePages() {
  if (view && view->content) LayPages();
  co_await NextFrame();
  if (!view || !view->content) {
    Log::Warning("Content or Viewport is not assigned!");
    co_return;
  }
  Vec2 whole = view->content->Size(), page = view->ViewSize();
  float pages = view->horizontal ? whole.x / page.x : whole.y / page.y;
  pageCount = CeilToInt(pages - 0.001f);  // sums of sizes are a little off
}

void PageScrollRect::LayPages() {
  std::vector<RectTransform*> pages = view->content->Children();
  std::erase_if(pages, [](const RectTransform* page) { return !page->GetNode().IsActive(); });
  const auto count = static_cast<float>(pages.size());
  const auto lay = [this](RectTransform& rect, float from, float to, Vec2 pivot) {
    rect.SetAnchor(view->horizontal ? Anchor{{from, 0}, {to, 1}, pivot} : Anchor{{0, from}, {1, to}, pivot});
  };
  if (!pages.empty()) lay(*view->content, 0, count, {});
  for (float i = 0; RectTransform * page : pages) {
    lay(*page, i / count, (i + 1) / count, {0.5f, 0.5f});
    i++;
  }
}

// Keeps the selected page in view when the window is resized.
void PageScrollRect::LateUpdate() {
  if (!view || !pageCount || isScrolling) return;
  const Vec2 size = view->ViewSize();
  if (std::exchange(shownIn, size) != size) SetPosition(PositionOf(CurrentPage));
}

// A single page lies at the start.
float PageScrollRect::PositionOf(int page) const {
  float share = pageCount > 1 ? static_cast<float>(page) / static_cast<float>(pageCount - 1) : 0;
  return view->horizontal ? share : 1 - share;
}

float PageScrollRect::Position() const {
  Vec2 position = view->NormalizedPosition();
  return view->horizontal ? position.x : position.y;
}

void PageScrollRect::SetPosition(float p) { view->SetNormalizedPosition(view->horizontal ? Vec2{p, 1} : Vec2{0, p}); }

void PageScrollRect::ScrollToPage(int page) {
  if (!MayGoTo(page)) return;
  CurrentPage = page;
  Scroll(PositionOf(page));
  OnPageChanged.Call();
}

void PageScrollRect::SetToPage(int page) {
  if (!MayGoTo(page)) return;
  CurrentPage = page;
  SetPosition(PositionOf(page));
  OnPageChanged.Call();
}

Task<> PageScrollRect::Scroll(float target) {
  co_await CancelWith(&scroll);
  isScrolling = true;
  float start = Position(), elapsed = 0;
  while (elapsed < scrollDuration) {
    elapsed += Time.delta;
    float t = Clamp01(elapsed / scrollDuration);
    SetPosition(Lerp(start, target, t * t * (3 - 2 * t)));
    co_await NextFrame();
  }
  SetPosition(target);
  isScrolling = false;
}

void PageScrollRect::DragBegan(const Touch& touch) {
  scroll.Cancel();
  isScrolling = false;
  const Vec2 way = touch.at - touch.start;
  const bool isUpright = std::fabs(way.y) > std::fabs(way.x);
  const Node* parent = GetNode().Parent();
  around = view && parent && isUpright == view->horizontal ? parent->GetInParents<ScrollView>() : nullptr;
  if (around) around->DragBegan(touch);
}
void PageScrollRect::Dragged(const Touch& touch) {
  if (around) around->Dragged(touch);
}

// To the nearest page; the lower one when two are equally near.
void PageScrollRect::DragEnded(const Touch& touch) {
  if (around) around->DragEnded(touch);
  if (!view || !pageCount) return;
  int nearest = 0;
  for (int page = 1; page < pageCount; page++)
    if (std::fabs(PositionOf(page) - Position()) < std::fabs(PositionOf(nearest) - Position())) nearest = page;
  ScrollToPage(nearest);
}
