#pragma once
// Makes a scroll view on the same node stop at whole pages, each as large as the view, even when that is resized. The
// pages are the active children of the content, side by side: call InitializePages after adding or hiding some. Pages
// may lie in a list that scrolls the other way: drags in its direction move that list.
#include "base/CallbackList.h"
#include "base/Task.h"
#include "ui/ScrollView.h"

class PageScrollRect : public CanvasPart {
 public:
  float scrollDuration = 0.3f;  // seconds of game time from page to page
  RECORD(PageScrollRect, scrollDuration)

  int CurrentPage = 0;
  CallbackList<> OnPageChanged{"OnPageChanged"};  // after every accepted change, also to the same page
  Task<> InitializePages();                       // waits a frame, so that the layout has its sizes
  int PageCount() const { return pageCount; }

  // All of these are ignored while the view scrolls by itself, and for pages that do not exist.
  void ScrollToNextPage() { ScrollToPage(CurrentPage + 1); }
  void ScrollToPreviousPage() { ScrollToPage(CurrentPage - 1); }
  void ScrollToPage(int page);
  void SetToPage(int page);  // at once

  void Created() override { view = GetNode().Get<ScrollView>(); }
  void Started() override { InitializePages(); }
  void LateUpdate() override;
  void DragBegan(const Touch&) override;
  void Dragged(const Touch& touch) override;
  void DragEnded(const Touch&) override;

 private:
  void LayPages();
  bool MayGoTo(int page) const { return view && !isScrolling && page >= 0 && page < pageCount; }
  float PositionOf(int page) const;
  float Position() const;
  void SetPosition(float position);
  Task<> Scroll(float target);

  Ref<ScrollView> view;
  Ref<ScrollView> around;  // the list that this drag moves; none: the pages
  Cancellation scroll;
  Vec2 shownIn;  // size of the view when it last stood at its page
  int pageCount = 0;
  bool isScrolling = false;
};
