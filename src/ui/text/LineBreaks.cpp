#include "ui/text/LineBreaks.h"

#include <algorithm>
#include <array>
#include <bitset>

#include "base/Contains.h"

namespace {
constexpr size_t LongestName = 12;  // characters in quotes that stay together; longer ones are speech

class CharacterSet {
 public:
  explicit CharacterSet(std::u32string_view members) {
    for (char32_t c : members) bits.set(c);
  }
  bool Has(char32_t c) const { return c < bits.size() && bits.test(c); }

 private:
  std::bitset<0x10000> bits;
};
const CharacterSet NeverFirst(
    U" ,.!?:;%/)]}’”…‥·、。，．！？：；％／）］｝」』】》〉〕・゠〜～–—―ー々ゝゞヽヾ"
    U"ぁぃぅぇぉっゃゅょゎゕゖァィゥェォッャュョヮヵヶ°℃→");
const CharacterSet NeverLast(U"([{‘“（［｛「『【《〈〔$¥￥#＃+");
constexpr std::u32string_view Opening = U"“「『《【\"", Closing = U"”」』》】\"";

bool IsDigit(char32_t c) { return c >= '0' && c <= '9'; }
bool IsLetter(char32_t c) { return (c >= 'a' && c <= 'z') || (c >= 'A' && c <= 'Z'); }
// Written without spaces between words.
bool IsWide(char32_t c) { return c >= 0x2E80; }
bool IsHiragana(char32_t c) { return c >= 0x3040 && c < 0x30A0; }
bool IsKatakana(char32_t c) { return c >= 0x30A0 && c < 0x3100; }

class BreakFinder {
 public:
  BreakFinder(const MarkedText& text, std::vector<Break>& out) : text(text), out(out) {}

  void Find() {
    out.assign(text.characters.size(), Break::None);
    for (size_t i = 1; i < out.size(); ++i) {
      out[i] = ByCharacters(i);
      if (IsInLink(i) || IsUnit(i) || Code(i - 1) == MarkedText::SpriteMark) out[i] = std::min(out[i], Break::Weak);
      KeepName(i);
    }
  }

 private:
  char32_t Code(size_t i) const { return i < text.characters.size() ? text.characters[i].code : 0; }

  Break ByCharacters(size_t i) const {
    char32_t before = Code(i - 1), after = Code(i);
    if (NeverFirst.Has(after)) return Break::None;
    if (before == ' ') return i > 1 && IsJoint(Code(i - 2)) ? Break::Weak : Break::Good;
    if (IsJoint(before)) return Break::Weak;
    if (NeverLast.Has(before)) return Break::None;
    if (before == '-' && IsLetter(after) && i > 1 && IsLetter(Code(i - 2))) return Break::Good;
    if (!IsWide(before) && !IsWide(after)) return Break::None;
    if (IsKatakana(before) && IsKatakana(after)) return Break::Weak;  // a word, most often a foreign one
    // A Japanese phrase ends in hiragana, a part of a sentence in a mark.
    bool isMark = NeverFirst.Has(before) && !IsHiragana(before) && !IsKatakana(before);
    return isMark || (IsHiragana(before) && !IsHiragana(after)) ? Break::Good : Break::Fair;
  }
  // "2 / 3", "10 → 12"
  static bool IsJoint(char32_t c) { return c == '/' || c == U'→'; }

  bool IsInLink(size_t i) const {
    int link = text.runs[text.characters[i].run].link;
    return link >= 0 && link == text.runs[text.characters[i - 1].run].link;
  }

  // "3 s", "10 min", "6 秒", "3回": what follows a number directly or after one space.
  bool IsUnit(size_t i) const {
    size_t last = Code(i - 1) == ' ' && i > 1 ? i - 2 : i - 1;
    if (!IsDigit(Code(last))) return false;
    if (IsWide(Code(i))) return true;
    size_t end = i;
    while (IsLetter(Code(end)) && end - i < 4) ++end;
    std::u32string word;
    for (size_t k = i; k < end; ++k) word += Code(k);
    static constexpr std::array<std::u32string_view, 8> Units = {U"s", U"m", U"h", U"d", U"x", U"min", U"km", U"kg"};
    return Contains(Units, word);
  }

  void KeepName(size_t i) {
    size_t kind = Closing.find(Code(i));
    if (kind == Closing.npos) return;
    for (size_t start = i; start-- > 0 && i - start <= LongestName + 1;) {
      if (Code(start) != Opening[kind]) continue;
      for (size_t k = start + 1; k < i; ++k) out[k] = std::min(out[k], Break::Weak);
      return;
    }
  }

  const MarkedText& text;
  std::vector<Break>& out;
};
}  // namespace

void FindBreaks(const MarkedText& text, std::vector<Break>& out) { BreakFinder(text, out).Find(); }
