#include "ui/text/TextLayout.h"

#include <array>
#include <limits>

#include "ui/text/LineBreaks.h"
#include "ui/text/Markup.h"

namespace {
constexpr float SmallestScale = 0.85f, SmallestSize = 30;  // smaller text is unreadable on phones
// Of the letters' size: side, part below the baseline, and free room on both sides.
constexpr float SpriteSize = 1.2f, SpriteDepth = 0.24f, SpriteGap = 0.1f;
constexpr int Dots = 3;
constexpr size_t Lonely = 2;  // a last line of so few characters, punctuation included, is avoided
constexpr float FingerRoom = 12;
constexpr float Unlimited = std::numeric_limits<float>::infinity();

struct Line {
  size_t first = 0, end = 0;  // characters shown; spaces at the end are not
  float width = 0;
};

// Lays out one text at a time and keeps its buffers for the next one.
class Setter {
 public:
  TextLayout Set(std::string_view markup, const TextStyle& textStyle, Vec2 textBox, TextLanguage textLanguage) {
    style = &textStyle;
    language = textLanguage;
    box = {textBox.x > 0 ? textBox.x : Unlimited, textBox.y > 0 ? textBox.y : Unlimited};
    ReadMarkup(markup, textStyle, text);
    Measure();
    Fit();
    if (style->hasDots && !IsFitting()) CutWithDots();
    if (style->isWrapped && box.x < Unlimited) Balance();
    return Place();
  }

 private:
  const TextRun& Run(size_t i) const { return text.runs[text.characters[i].run]; }

  void Measure() {
    size_t count = text.characters.size();
    glyphs.resize(count);
    widths.resize(count);
    for (size_t i = 0; i < count; ++i) MeasureCharacter(i);
    if (style->isWrapped) FindBreaks(text, breaks);
  }

  void MeasureCharacter(size_t i) {
    char32_t code = text.characters[i].code;
    const TextRun& run = Run(i);
    glyphs[i] = code == MarkedText::SpriteMark ? FontGlyph{SpriteSize + 2 * SpriteGap}
                                               : Fonts::Find(code, run.weight, language);
    widths[i] = code == '\n' ? 0 : glyphs[i].advance * run.size;
  }

  // Fills each line as far as it goes. The limit is in units of unscaled letters.
  void BreakLines(float limit) {
    lines.clear();
    worstBreak = Break::Good;
    size_t count = text.characters.size();
    for (size_t next = 0; next < count;) {
      size_t end = LineEnd(next, limit);
      AddLine(next, end);
      next = end < count && text.characters[end].code == '\n' ? end + 1 : end;
    }
    if (count == 0 || text.characters.back().code == '\n') AddLine(count, count);
  }

  size_t LineEnd(size_t first, float limit) {
    size_t end = EndOfParagraph(first);
    if (!style->isWrapped || IsNumber()) return end;
    std::array<size_t, 4> latest{};  // place to end the line, by kind
    float width = 0;
    for (size_t i = first; i < end; ++i) {
      if (i > first) latest[int(std::min(breaks[i], wantedBreak))] = i;
      width += widths[i];
      if (width <= limit || i == first || text.characters[i].code == ' ') continue;
      int kind = int(Break::Good);
      while (kind > 0 && latest[kind] == 0) --kind;
      worstBreak = std::min(worstBreak, Break(kind));
      return kind > 0 ? latest[kind] : i;
    }
    return end;
  }

  size_t EndOfParagraph(size_t i) const {
    while (i < text.characters.size() && text.characters[i].code != '\n') ++i;
    return i;
  }

  void AddLine(size_t first, size_t end) {
    while (end > first && text.characters[end - 1].code == ' ') --end;
    float width = 0;
    for (size_t i = first; i < end; ++i) width += widths[i];
    lines.push_back({first, end, width});
  }

  // The largest letters of a line decide its height.
  float LetterSize(const Line& line) const {
    float largest = line.first < line.end ? 0 : style->size;
    for (size_t i = line.first; i < line.end; i = NextRun(i)) largest = std::max(largest, Run(i).size);
    return largest * scale;
  }
  size_t NextRun(size_t i) const {
    int run = text.characters[i].run;
    while (i < text.characters.size() && text.characters[i].run == run) ++i;
    return i;
  }

  float Height() const {
    float height = 0;
    for (const Line& line : lines) height += LetterSize(line) * style->lineHeight;
    return height;
  }

  bool IsFitting() const {
    float spare = style->size * scale * (style->lineHeight - 1);  // white above and below may reach beyond the box
    if (worstBreak == Break::None || (lines.size() > 1 && Height() - spare > box.y)) return false;
    return std::ranges::all_of(lines, [&](const Line& line) { return line.width * scale <= box.x + 0.5f; });
  }

  void Fit() {
    scale = 1;
    BreakLines(box.x);
    float smallest = std::min(style->size, std::max(style->size * SmallestScale, SmallestSize));
    // Whole sizes only, so that fewer letter pictures are needed.
    for (float size = style->size - 1; !IsFitting() && (size >= smallest || (IsNumber() && size >= 1)); --size) {
      scale = size / style->size;
      BreakLines(box.x / scale);
    }
  }
  // On two lines it would read as two numbers, and clipped it could lose a digit. "12/300" counts as one.
  bool IsNumber() const {
    auto isPart = [](const MarkedText::Character& c) { return c.code >= '/' && c.code <= '9'; };
    return std::ranges::all_of(text.characters, isPart);
  }

  // Keeps the longest beginning that fits with its dots.
  void CutWithDots() {
    const std::vector<MarkedText::Character> whole = text.characters;
    auto fits = [&](size_t length) {
      text.characters.assign(whole.begin(), whole.begin() + length);
      text.characters.insert(text.characters.end(), Dots, {'.', whole[length].run});
      Measure();
      BreakLines(box.x / scale);
      return IsFitting();
    };
    size_t length = 0, tooLong = whole.size();
    while (tooLong - length > 1) {
      size_t middle = (length + tooLong) / 2;
      (fits(middle) ? length : tooLong) = middle;
    }
    fits(length);
  }

  // Breaks lines between phrases if that needs no extra line. Centred text, and heavy text of two lines, takes the
  // narrowest width that keeps its number of lines. Avoids a last line of one or two characters.
  void Balance() {
    size_t count = lines.size();
    if (count < 2) return;
    float widest = box.x / scale;
    Break worst = worstBreak;
    wantedBreak = Break::Good;
    if (Keeps(widest, count, worst)) {
      worst = worstBreak;
    } else {
      wantedBreak = Break::Fair;
      BreakLines(widest);
    }
    if (style->align.x == 0.5f || (style->weight == TextWeight::Black && count == 2))
      Narrow(widest, count, worst);
    else if (IsLastLonely())
      Lengthen(widest, count, worst);
    wantedBreak = Break::Fair;
  }

  // Moves text from the line before to the last.
  void Lengthen(float widest, size_t count, Break worst) {
    for (int i = 1; i <= 3; ++i)
      if (Keeps(widest - i * style->size, count, worst) && !IsLastLonely()) return;
    BreakLines(widest);
  }

  bool Keeps(float limit, size_t count, Break worst) {
    BreakLines(limit);
    return lines.size() == count && worstBreak >= worst;
  }
  void Narrow(float widest, size_t count, Break worst) {
    for (float tooNarrow = 0; widest - tooNarrow > 4;) {
      float middle = (widest + tooNarrow) / 2;
      (Keeps(middle, count, worst) ? widest : tooNarrow) = middle;
    }
    BreakLines(widest);
  }
  bool IsLastLonely() const { return lines.back().end - lines.back().first <= Lonely; }

  TextLayout Place() {
    TextLayout out;
    out.scale = scale;
    out.lineCount = int(lines.size());
    out.letters.reserve(text.characters.size());
    for (const std::string& id : text.links) out.links.push_back({id, {}});
    for (const Line& line : lines) out.size.x = std::max(out.size.x, line.width * scale);
    out.size.y = Height();
    float width = box.x < Unlimited ? box.x : out.size.x;
    float y = box.y < Unlimited ? (box.y - out.size.y) * style->align.y : 0;
    for (const Line& line : lines) {
      float letter = LetterSize(line), height = letter * style->lineHeight;
      float baseline = y + (height - letter * (Fonts::Ascent + Fonts::Descent)) / 2 + letter * Fonts::Ascent;
      PlaceLine(line, {(width - line.width * scale) * style->align.x, baseline}, out);
      y += height;
    }
    return out;
  }

  void PlaceLine(const Line& line, Vec2 pen, TextLayout& out) {
    for (size_t i = line.first; i < line.end;) {
      const TextRun& run = Run(i);
      float left = pen.x, size = run.size * scale;
      for (size_t end = std::min(NextRun(i), line.end); i < end; ++i) {
        if (run.sprite < 0 && text.characters[i].code != ' ') out.letters.push_back({glyphs[i], pen, size, run.color});
        pen.x += widths[i] * scale;
      }
      Rect area{left, pen.y - size, pen.x - left, size * 1.2f};
      if (run.sprite >= 0) out.pictures.push_back({text.sprites[run.sprite], SpriteBox(left, pen.y, size)});
      if (run.isUnderlined) out.underlines.push_back({{left, pen.y + size * 0.12f, area.w, size * 0.06f}, run.color});
      if (run.link >= 0) AddArea(out.links[run.link], area);
    }
  }

  static Rect SpriteBox(float left, float baseline, float size) {
    float side = size * SpriteSize;
    return {left + size * SpriteGap, baseline + size * SpriteDepth - side, side, side};
  }

  static void AddArea(TextLink& link, Rect area) {
    bool continues = !link.areas.empty() && link.areas.back().y == area.y;
    if (continues)
      link.areas.back().w = area.Right() - link.areas.back().x;
    else
      link.areas.push_back(area);
  }

  const TextStyle* style = nullptr;
  TextLanguage language = TextLanguage::Chinese;
  Vec2 box;
  MarkedText text;
  std::vector<FontGlyph> glyphs;  // these three by character
  std::vector<float> widths;      // before scaling
  std::vector<Break> breaks;
  std::vector<Line> lines;
  Break wantedBreak = Break::Fair;  // better breaks count as this one
  Break worstBreak = Break::Good;   // among the lines
  float scale = 1;
};
}  // namespace

int TextLayout::LinkAt(Vec2 point) const {
  for (float room : {0.f, FingerRoom})
    for (size_t i = 0; i < links.size(); ++i)
      for (Rect area : links[i].areas)
        if (area.Grown(room).Contains(point)) return int(i);
  return -1;
}

TextLayout LayOutText(std::string_view markup, const TextStyle& style, Vec2 box, TextLanguage language) {
  static Setter setter;
  return setter.Set(markup, style, box, language);
}
