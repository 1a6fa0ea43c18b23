#include "ui/Label.h"

#include "ui/Canvas.h"
#include "ui/Painter.h"

REGISTER(Component, Label);

namespace {
const Color OffText = Color::FromRgb(0x665873);  // on a disabled control
}

TextStyle Label::Style() const {
  TextStyle style;
  style.size = size;
  style.weight = heavy ? TextWeight::Black : TextWeight::Medium;
  style.color = color;
  style.numbers = numbers;
  style.outline = outline;
  style.outlineColor = outlineColor;
  style.align = align;
  style.lineHeight = lineHeight;
  style.isRich = rich;
  style.isWrapped = wrap;
  style.hasDots = dots;
  return style;
}

void Label::SetText(std::string_view t) {
  if (text == t) return;
  text = t;
  GetRect().MarkChanged();
}

const TextLayout& Label::LaidOut() {
  Rect rect = GetRect().LaidRect();
  drawn.Set(text);
  drawn.SetStyle(Style());
  return drawn.Layout({rect.w, rect.h});
}

// ---- Size

Vec2 Label::SizeWithin(Vec2 bounds) { return LayOutText(text, Style(), bounds, Fonts::Language()).size; }
float Label::WidthOf(std::string_view part) const { return LayOutText(part, Style(), {}, Fonts::Language()).size.x; }

Vec2 Label::Preferred(float width) {
  TextStyle style = Style();
  if (measuredText != text || !(measuredStyle == style) || measuredLanguage != Fonts::Language()) {
    measuredText = text;
    measuredStyle = style;
    measuredLanguage = Fonts::Language();
    for (Measured& m : measured) m = {};
  }
  for (const Measured& m : measured)
    if (m.width == width) return m.size;
  measured[1] = measured[0];
  measured[0] = {width, SizeWithin({width, 0})};
  return measured[0].size;
}

// ---- Links

int Label::LinkAt(Vec2 screen) {
  if (!rich || text.find("<link") == text.npos) return -1;
  Rect rect = GetRect().LaidRect();
  return LaidOut().LinkAt(GetRect().ToLocal(screen) - Vec2{rect.x, rect.y});
}

void Label::Clicked(const Touch& touch) {
  int link = LinkAt(touch.at);
  if (link < 0) return;
  const TextLink tapped = LaidOut().links[static_cast<size_t>(link)];
  Rect rect = GetRect().LaidRect(), area = tapped.areas.front();
  Vec2 from = GetRect().ToScreen({rect.x + area.x, rect.y + area.y});
  Vec2 to = GetRect().ToScreen({rect.x + area.Right(), rect.y + area.Bottom()});
  onLink.Call(tapped.id, {from.x, from.y, to.x - from.x, to.y - from.y}, touch.at);
}

bool Label::IsTouched(Vec2 local) { return Graphic::IsTouched(local) || LinkAt(GetRect().ToScreen(local)) >= 0; }

// ---- Painting

void Label::Paint(Painter& painter) {
  Rect rect = painter.rect.LaidRect();
  if (text.empty() || color.a <= 0 || !painter.Sees(rect, size)) return;
  TextStyle style = Style();
  if (painter.view.isOff) {
    style.color = OffText;
    style.outline = 0;
  }
  drawn.Set(text);
  drawn.SetStyle(style);
  painter.Write(drawn, rect);
}
