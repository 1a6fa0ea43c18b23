#include "ui/text/Markup.h"

#include <array>
#include <charconv>
#include <fstream>
#include <map>
#include <optional>

#include "base/Record.h"
#include "base/Utf8.h"
#include "engine/Content.h"

namespace {
enum class TagKind { Color, Size, Bold, Underline, Link, Style, Sprite, Break };
constexpr std::pair<std::string_view, TagKind> TagNames[] = {
    {"color", TagKind::Color}, {"size", TagKind::Size},   {"b", TagKind::Bold},   {"u", TagKind::Underline},
    {"link", TagKind::Link},   {"style", TagKind::Style}, {"br", TagKind::Break}, {"sprite name", TagKind::Sprite}};

struct Tag {
  TagKind kind;
  std::string_view value;
  bool isClosing = false;
};

// Replacements for colours in the game's texts where the letters around are light: the background is dark there, and
// the originals hard to read.
struct Twin {
  Color onPaper, onDusk;
};
constexpr Twin Twins[] = {
    {Color::FromRgb(0x08CC24), Color::FromRgb(0x69FF80)}, {Color::FromRgb(0x009115), Color::FromRgb(0x69FF80)},
    {Color::FromRgb(0xBA7E00), Color::FromRgb(0xFFC53D)}, {Color::FromRgb(0x999999), Color::FromRgb(0xBDB0CB)},
    {Color::FromRgb(0xA760F3), Color::FromRgb(0xC08BFF)}, {Color::FromRgb(0xFF0000), Color::FromRgb(0xFF8A80)},
    {Color::FromRgb(0x00FF00), Color::FromRgb(0x69FF80)}};

Color Readable(Color color, Color around) {
  if (around.r + around.g + around.b < 1.8f) return color;
  for (const Twin& twin : Twins)
    if (twin.onPaper == color) return twin.onDusk;
  return color;
}

// The text between < and >.
std::optional<Tag> ReadTag(std::string_view text) {
  bool isClosing = text.starts_with('/');
  if (isClosing) text.remove_prefix(1);
  if (text.ends_with('/')) text.remove_suffix(1);
  size_t equals = text.find('=');
  std::string_view name = Trimmed(text.substr(0, equals), " ");
  std::string_view value = equals == text.npos ? std::string_view{} : Trimmed(text.substr(equals + 1), " \"");
  for (auto [known, kind] : TagNames)
    if (known == name) return Tag{kind, value, isClosing};
  return {};
}

const std::string* StyleTags(std::string_view name) {
  static std::string folder;
  static std::map<std::string, std::string, std::less<>> styles;
  if (folder != Content::Folder()) {
    folder = Content::Folder();
    styles.clear();
    std::ifstream file(folder + "/text-styles.txt");
    for (std::string key, tags; file >> key && std::getline(file >> std::ws, tags);) styles[key] = tags;
  }
  auto found = styles.find(name);
  return found == styles.end() ? nullptr : &found->second;
}

class MarkupReader {
 public:
  MarkupReader(const TextStyle& style, MarkedText& out) : style(style), out(out) {
    now.size = style.size;
    now.weight = style.weight;
    now.color = style.color;
  }
  void Read(std::string_view text) {
    while (!text.empty()) {
      if (text[0] == '<' && style.isRich && TakeTag(text)) continue;
      const bool hasOwnColor = style.numbers.a > 0 && now.color == style.color;  // a coloured tag keeps its colour
      if (const size_t length = hasOwnColor ? NumberLength(text) : 0) {
        AddNumber(text.substr(0, length));
        text.remove_prefix(length);
      } else {
        Add(NextCharacter(text));
      }
    }
  }

 private:
  struct Open {
    TagKind kind;
    TextRun before;
  };

  // Of the number at the start of the text: 2.5% is one, the full stop after it is not.
  static size_t NumberLength(std::string_view text) {
    const auto isDigit = [&](size_t at) { return at < text.size() && text[at] >= '0' && text[at] <= '9'; };
    size_t end = 0;
    while (isDigit(end) || (end > 0 && text.substr(end).starts_with('.') && isDigit(end + 1))) end++;
    return end > 0 && text.substr(end).starts_with('%') ? end + 1 : end;
  }
  void AddNumber(std::string_view number) {
    now.color = style.numbers;
    isChanged = true;
    for (const char c : number) Add(static_cast<unsigned char>(c));
    now.color = style.color;
    isChanged = true;
  }

  // Reads the tag at the start of the text; false when it is none.
  bool TakeTag(std::string_view& text) {
    size_t end = text.find('>');
    std::optional<Tag> tag = end == text.npos ? std::nullopt : ReadTag(text.substr(1, end - 1));
    if (!tag || !Apply(*tag)) return false;
    text.remove_prefix(end + 1);
    return true;
  }

  bool Apply(const Tag& tag) {
    if (tag.isClosing)
      Close(tag.kind);
    else if (tag.kind == TagKind::Sprite)
      AddSprite(tag.value);
    else if (tag.kind == TagKind::Break)
      Add('\n');
    else
      return Begin(tag);
    return true;
  }

  // False when the value is invalid.
  bool Begin(const Tag& tag) {
    TextRun before = now;
    if (tag.kind == TagKind::Color) {
      std::optional<Color> color = ParseColor(tag.value);
      if (!color) return false;
      now.color = Readable(*color, style.color);
    }
    if (tag.kind == TagKind::Size) {
      float size = 0;
      if (std::from_chars(tag.value.data(), tag.value.data() + tag.value.size(), size).ec != std::errc{}) return false;
      now.size = std::clamp(size, 1.f, 500.f);
    }
    if (tag.kind == TagKind::Bold) now.weight = TextWeight::Black;
    if (tag.kind == TagKind::Underline) now.isUnderlined = true;
    if (tag.kind == TagKind::Style) ApplyStyle(tag.value);
    if (tag.kind == TagKind::Link) {
      now.link = int(out.links.size());
      out.links.emplace_back(tag.value);
    }
    open.push_back({tag.kind, before});
    isChanged = true;
    return true;
  }

  // The tags of a named style apply until the style is closed. Unknown styles are ignored.
  void ApplyStyle(std::string_view name) {
    const std::string* tags = StyleTags(name);
    if (!tags || isInStyle) return;  // a style that names itself would never end
    isInStyle = true;
    size_t depth = open.size();
    for (std::string_view rest = *tags; !rest.empty() && TakeTag(rest);) {
    }
    open.resize(depth);
    isInStyle = false;
  }

  // Undoes only what the last open tag of that kind changed: tags may close in any order.
  void Close(TagKind kind) {
    size_t i = open.size();
    while (i > 0 && open[i - 1].kind != kind) --i;
    if (i == 0) return;
    const TextRun& before = open[i - 1].before;
    if (kind == TagKind::Style) now = before;
    if (kind == TagKind::Color) now.color = before.color;
    if (kind == TagKind::Size) now.size = before.size;
    if (kind == TagKind::Bold) now.weight = before.weight;
    if (kind == TagKind::Underline) now.isUnderlined = before.isUnderlined;
    if (kind == TagKind::Link) now.link = before.link;
    open.erase(open.begin() + (i - 1));
    isChanged = true;
  }

  void Add(char32_t code) {
    if (code == '\t') code = ' ';
    bool isInvisible =
        (code < ' ' && code != '\n') || (code >= 0x200B && code <= 0x200F) || code == 0xFE0F || code == 0xFEFF;
    if (isInvisible) return;
    if (isChanged) out.runs.push_back(now);
    isChanged = false;
    out.characters.push_back({code, int(out.runs.size()) - 1});
  }

  void AddSprite(std::string_view name) {
    now.sprite = int(out.sprites.size());
    out.sprites.emplace_back(name);
    isChanged = true;
    Add(MarkedText::SpriteMark);
    now.sprite = -1;
    isChanged = true;
  }

  const TextStyle& style;
  MarkedText& out;
  TextRun now;
  bool isChanged = true;  // since the last run began
  bool isInStyle = false;
  std::vector<Open> open;
};
}  // namespace

void ReadMarkup(std::string_view markup, const TextStyle& style, MarkedText& out) {
  out.characters.clear();
  out.runs.clear();
  out.links.clear();
  out.sprites.clear();
  MarkupReader(style, out).Read(markup);
}

bool HasTextStyle(std::string_view name) { return StyleTags(name); }
