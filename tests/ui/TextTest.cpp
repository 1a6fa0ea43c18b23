// Texts on the screen, with the game's own fonts, icons and styles.
#include <gtest/gtest.h>

#include <limits>

#include "base/Log.h"
#include "engine/Content.h"
#include "tests/Folders.h"
#include "ui/text/GlyphPages.h"
#include "ui/text/Markup.h"
#include "ui/text/RichText.h"

namespace {
constexpr Color Gain = Color::FromRgb(0x69FF80), White;

class TextTest : public testing::Test {
 protected:
  TextTest() {
    Content::Open(ContentFolder);
    style.color = White;
  }
  ~TextTest() override { Fonts::SetLanguage(TextLanguage::Chinese); }

  // The characters that are shown; a sprite gives its name in brackets.
  std::string Shown(std::string_view markup) {
    ReadMarkup(markup, style, text);
    std::string out;
    for (auto [code, run] : text.characters)
      out += code == MarkedText::SpriteMark ? "[" + text.sprites[text.runs[run].sprite] + "]"
             : code < 128                   ? std::string(1, char(code))
                                            : "?";
    return out;
  }
  const TextRun& LookOf(size_t character) { return text.runs[text.characters[character].run]; }

  TextLayout Lay(std::string_view markup, Vec2 box = {}, TextLanguage language = TextLanguage::Chinese) {
    return LayOutText(markup, style, box, language);
  }
  // How many letters stand on each line.
  std::vector<int> Lines(std::string_view markup, Vec2 box) {
    std::vector<int> lines;
    float y = -1;
    for (const PlacedLetter& letter : Lay(markup, box).letters) {
      if (letter.pen.y != y) lines.push_back(0);
      y = letter.pen.y;
      ++lines.back();
    }
    return lines;
  }

  TextStyle style;
  MarkedText text;
};

TEST_F(TextTest, TagsChangeTheLookAndCloseInAnyOrder) {
  EXPECT_EQ(Shown("a<color=#69FF80>b<b>c</color=>d</b><size=50>e</size>f"), "abcdef");
  EXPECT_EQ(LookOf(1).color, Gain);
  EXPECT_EQ(LookOf(2).color, Gain);
  EXPECT_EQ(LookOf(2).weight, TextWeight::Black);
  EXPECT_EQ(LookOf(3).color, White);
  EXPECT_EQ(LookOf(3).weight, TextWeight::Black);
  EXPECT_EQ(LookOf(4).size, 50);
  EXPECT_EQ(LookOf(5).size, style.size);
  EXPECT_EQ(LookOf(5).weight, TextWeight::Medium);
}

TEST_F(TextTest, UnknownTagsAreShownAsText) {
  for (std::string_view plain :
       {"3 < 5 > 2", "<foo>x</foo>", "<color=#12>x", "<color=nocolour>x", "<size=big>x", "<", "a<b"})
    EXPECT_EQ(Shown(plain), plain);
  EXPECT_EQ(Shown("</color></link>x<b>y<link=\"open\">z"), "xyz");
  style.isRich = false;
  EXPECT_EQ(Shown("<b>x</b>"), "<b>x</b>");
}

TEST_F(TextTest, MissingSpritesAndLettersAreNamed) {
  EXPECT_EQ(MissingInText("好<sprite name=\"Fire\"/>\n資 é"), "");
  EXPECT_EQ(MissingInText("a<sprite name=\"Fier\"/>"), "sprite 'Fier'");
  EXPECT_EQ(MissingInText("\u0E01"), "letter U+0E01 in the fonts");
}

TEST_F(TextTest, SpritesStandInTheLineWithOrWithoutSlash) {
  EXPECT_EQ(Shown("a<sprite name=\"Fire\"/>b<sprite name=Ice>"), "a[Fire]b[Ice]");
  TextLayout layout = Lay("a<sprite name=\"Fire\"/>b");
  ASSERT_EQ(layout.pictures.size(), 1u);
  EXPECT_GT(layout.pictures[0].box.x, layout.letters[0].pen.x);
  EXPECT_LE(layout.pictures[0].box.Right(), layout.letters[1].pen.x + 0.01f);
}

TEST_F(TextTest, StylesNestAndEndAsAWhole) {
  EXPECT_TRUE(HasTextStyle("Crit"));
  EXPECT_FALSE(HasTextStyle("None"));
  style.size = 20;
  EXPECT_EQ(Shown("<style=\"Crit\"><style=\"Fire\">1</style>2</style>3<style=\"None\">4</style>5"), "12345");
  EXPECT_GT(LookOf(0).size, style.size);
  EXPECT_FALSE(LookOf(0).color == White);
  EXPECT_GT(LookOf(1).size, style.size);
  EXPECT_EQ(LookOf(1).color, White);
  EXPECT_EQ(LookOf(2).size, style.size);
}

TEST_F(TextTest, DarkColoursAreLightenedOnDarkGround) {
  Shown("<color=#08CC24>a</color><color=red>b");
  EXPECT_EQ(LookOf(0).color, Gain);
  style.color = Color::FromRgb(0x35214A);
  Shown("<color=#08CC24>a</color><color=red>b");
  EXPECT_EQ(LookOf(0).color, Color::FromRgb(0x08CC24));
  EXPECT_EQ(LookOf(1).color, Color::FromRgb(0xFF0000));
}

TEST_F(TextTest, NumbersMayHaveAColourOfTheirOwn) {
  style.numbers = Gain;
  Shown("a2.5%.<color=#FF8A80>3");
  const Color expected[] = {White, Gain, Gain, Gain, Gain, White, Color::FromRgb(0xFF8A80)};
  for (size_t i = 0; i < std::size(expected); i++) EXPECT_EQ(LookOf(i).color, expected[i]) << i;
}

TEST_F(TextTest, LinesBreakWhereAReaderExpectsIt) {
  style.size = 30;  // wide characters take 30 units each
  struct Case {
    std::string_view text;
    float width;
    std::vector<int> lines;
  };
  const Case cases[] = {
      {"灯灭了。换把勺子？", 100, {2, 2, 3, 2}},              // no full stop at the start of a line
      {"あいうえっかきく", 130, {3, 4, 1}},                   // nor small kana
      {"プレゼントと交換できるよ。", 330, {6, 7}},            // breaks after a phrase, not inside a word
      {"小岛「听不见」们", 160, {2, 5, 1}},                   // a name in quotes stays whole
      {"每每每 6 秒放出来", 150, {3, 5}},                     // number and unit
      {"冲冲冲冲 2 → 3 层", 170, {4, 4}},                     // old and new value
      {"灯<link=\"a\">风之印记</link>叠加", 130, {1, 4, 2}},  // a link
      {"one\ntwo", 1000, {3, 3}},
  };
  for (const Case& c : cases) EXPECT_EQ(Lines(c.text, {c.width, 0}), c.lines) << c.text;
}

TEST_F(TextTest, CentredLabelsAndNamesAreBalancedBetweenPhrases) {
  style.size = 44;
  style.align = {0.5f, 0.5f};
  EXPECT_EQ(Lines("小岛听不见我们，看看网络？", {500, 200}), (std::vector{8, 5}));
  EXPECT_EQ(Lines("クッション大将", {230, 112}), (std::vector{5, 2}));
  EXPECT_EQ(Lines("one two six ten", {250, 200}), (std::vector{6, 6}));
  style.align = {};
  EXPECT_EQ(Lines("one two six ten", {250, 200}), (std::vector{9, 3}));
  style.weight = TextWeight::Black;
  EXPECT_EQ(Lines("one two six ten", {250, 200}), (std::vector{6, 6}));
}

TEST_F(TextTest, TooLongTextTakesALineThenShrinksButStaysReadable) {
  style.size = 40;
  Vec2 word = Lay("Materials").size;
  EXPECT_EQ(Lay("Materials", {word.x, 50}).scale, 1);
  TextLayout smaller = Lay("Materials", {word.x * 0.9f, 50});
  EXPECT_LT(smaller.scale, 1);
  EXPECT_LE(smaller.size.x, word.x * 0.9f + 0.5f);
  EXPECT_EQ(Lay("Materials Materials", {word.x, 100}).lineCount, 2);
  EXPECT_EQ(Lay("Materials Materials", {word.x, 100}).scale, 1);
  EXPECT_FLOAT_EQ(Lay("Materials", {word.x / 2, 50}).scale, 0.85f);
  for (bool isWrapped : {true, false}) {
    style.isWrapped = isWrapped;
    const TextLayout number = Lay("811/5200020", {90, 50});
    EXPECT_EQ(number.lineCount, 1);
    EXPECT_LE(number.size.x, 90.5f);
  }
  style.isWrapped = true;
  style.size = 32;
  EXPECT_FLOAT_EQ(Lay("Materials", {20, 50}).scale, 30 / 32.f);
  style.size = 20;
  EXPECT_EQ(Lay("Materials", {20, 50}).scale, 1);
}

TEST_F(TextTest, OnlyNamesEndInDots) {
  style.isWrapped = false;
  constexpr std::string_view Name = "Maximilian the Great of Tallow";
  EXPECT_GT(Lay(Name, {280, 72}).size.x, 280);
  style.hasDots = true;
  EXPECT_LE(Lay(Name, {280, 72}).size.x, 280.5f);
  EXPECT_EQ(Lay("Max", {280, 72}).letters.size(), 3u);
  EXPECT_EQ(Lay("", {280, 72}).letters.size(), 0u);
  EXPECT_EQ(Lay(Name, {5, 72}).letters.size(), 3u);  // the dots alone
}

TEST_F(TextTest, AlignsBothWays) {
  style.align = {1, 1};
  TextLayout layout = Lay("12", {400, 300});
  EXPECT_NEAR(layout.letters[1].pen.x + layout.letters[1].glyph.advance * style.size, 400, 0.01f);
  EXPECT_NEAR(layout.letters[0].pen.y, 300 - style.size * 0.184f,
              1);  // what is below a baseline, with half the leading
}

TEST_F(TextTest, LinksAreFoundUnderAFingerOnEveryLine) {
  style.size = 30;
  TextLayout layout = Lay("灯灯<link=\"wind\">风之印记</link>灯<link=ice>冰</link>", {100, 0});
  ASSERT_EQ(layout.links.size(), 2u);
  EXPECT_EQ(layout.links[0].id, "wind");
  EXPECT_EQ(layout.links[0].areas.size(), 2u);
  for (Rect area : layout.links[0].areas) EXPECT_EQ(layout.LinkAt(area.Center()), 0);
  EXPECT_EQ(layout.LinkAt(layout.links[1].areas[0].Center()), 1);
  EXPECT_EQ(layout.LinkAt({15, 15}), -1);
}

TEST_F(TextTest, EachLanguageHasItsGlyphsAndBorrowsMissingOnes) {
  FontGlyph chinese = Fonts::Find(U'骨', TextWeight::Black, TextLanguage::Chinese);
  FontGlyph japanese = Fonts::Find(U'骨', TextWeight::Black, TextLanguage::Japanese);
  EXPECT_NE(chinese.face, japanese.face);
  FontGlyph borrowed = Fonts::Find(U'妈', TextWeight::Black, TextLanguage::Japanese);
  EXPECT_EQ(borrowed.face, chinese.face);
  EXPECT_NE(borrowed.index, 0);
}

TEST_F(TextTest, NoTextCanFail) {
  int errors = Log::ErrorCount();
  constexpr std::string_view Parts[] = {"<b>",
                                        "<color=red>",
                                        "</color=>",
                                        "<link=\"",
                                        "\">",
                                        "<style=\"Crit\">",
                                        "</style>",
                                        "\xE7\x81",
                                        "\xFF",
                                        "「",
                                        "」",
                                        "\n",
                                        " ",
                                        "灯ー",
                                        "→",
                                        "5",
                                        "<size=-9>",
                                        "<size=1e9>",
                                        "<sprite name=\"none\"/>"};
  uint32_t seed = 7;
  for (int round = 0; round < 3000; ++round) {
    std::string markup;
    for (int i = 0; i < 12; ++i) markup += Parts[(seed = seed * 1664525 + 1013904223) / 256 % std::size(Parts)];
    style.align.x = round % 3 * 0.5f;
    style.hasDots = round % 5 == 0;
    style.isWrapped = round % 7 != 0;
    TextLayout layout = Lay(markup, {float(round % 4) * 60, float(round % 2) * 50});
    ASSERT_TRUE(std::isfinite(layout.size.x) && std::isfinite(layout.size.y)) << markup;
  }
  EXPECT_EQ(Log::ErrorCount(), errors);
}

TEST_F(TextTest, ALabelKeepsItsLettersUntilSomethingChanges) {
  RichText label;
  label.SetStyle(style);
  label.Set("灯<u>1</u><sprite name=\"Fire\"/>");
  const PlacedGlyph* first = label.Glyphs({200, 50}, 1).data();
  ASSERT_EQ(label.Glyphs({200, 50}, 1).size(), 4u);
  label.Set("灯<u>1</u><sprite name=\"Fire\"/>");
  EXPECT_EQ(label.Glyphs({200, 50}, 1).data(), first);

  Rect chinese = label.Glyphs({200, 50}, 1)[0].uv;
  Fonts::SetLanguage(TextLanguage::Japanese);
  EXPECT_FALSE(label.Glyphs({200, 50}, 1)[0].uv == chinese);
  label.Set("");
  EXPECT_TRUE(label.Glyphs({200, 50}, 1).empty());
}

TEST_F(TextTest, MeasuringDrawsNoLetter) {
  size_t pages = GlyphPages::Pages().size();
  float filled = pages ? GlyphPages::Pages().back().x : 0;
  style.size = 123;
  Lay("Never drawn 灯");
  EXPECT_EQ(GlyphPages::Pages().size(), pages);
  EXPECT_EQ(pages ? GlyphPages::Pages().back().x : 0, filled);
}

TEST_F(TextTest, GlyphPagesStartAnewWhenTooManyGather) {
  RichText label;
  label.Set("灯");
  int edition = GlyphPages::Edition();
  for (float size = 100; GlyphPages::Edition() == edition && size < 500; size += 0.5f) {
    for (char32_t c = U'一'; c < U'一' + 12; ++c)
      GlyphPages::Find(Fonts::Find(c, TextWeight::Black, TextLanguage::Chinese), size);
    GlyphPages::BeginFrame();
  }
  ASSERT_GT(GlyphPages::Edition(), edition);
  EXPECT_TRUE(GlyphPages::Pages().empty());
  const PlacedGlyph& glyph = label.Glyphs({100, 100}, 1)[0];
  const PixelPage& page = GlyphPages::Pages()[glyph.page];
  EXPECT_GT(page.changed.w, glyph.uv.w * PixelPage::Size);  // the renderer uploads a margin as well
  int x = int(glyph.uv.Center().x * PixelPage::Size), covered = 0;
  for (int y = 0; y < int(glyph.uv.h * PixelPage::Size); ++y)
    covered += page.pixels[(int(glyph.uv.y * PixelPage::Size) + y) * PixelPage::Size + x] > 128;
  EXPECT_GT(covered, 0);
}
}  // namespace
