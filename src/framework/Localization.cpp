#include "framework/Localization.h"

#include <fmt/format.h>

#include <algorithm>
#include <array>
#include <set>
#include <sstream>
#include <unordered_map>

#include "base/File.h"
#include "engine/Content.h"
#include "framework/NewerTexts.h"
#include "ui/text/Fonts.h"
#include "ui/text/RichText.h"

Event<Language> SystemLanguageChange{"SystemLanguageChange"};

namespace {
constexpr std::array<std::string_view, 3> Columns{"zh", "en", "ja"};

struct Text {
  std::array<std::string, 3> columns;
  std::array<bool, 3> isGiven{};
  std::string place;  // "file:line"
};
struct Library {
  std::string folder;  // the content that it was read from
  std::unordered_map<std::string, Text> texts;
  std::vector<std::string> mistakes;
};
Library library;
std::map<std::string, std::string> newerFiles;  // paths by name
Language current = Language::ChineseSimplified;

// A Chinese sentence in the code is its own key.
bool IsSentence(std::string_view key) {
  return std::ranges::any_of(key, [](char c) { return static_cast<unsigned char>(c) >= 0x80; });
}

std::string WithLineBreaks(std::string_view written) {
  std::string text;
  for (size_t i = 0; i < written.size(); i++) {
    bool isBreak = written.substr(i, 2) == "\\n";
    text += isBreak ? '\n' : written[i];
    i += isBreak;
  }
  return text;
}

void ReadFile(const std::string& path, const std::string& name) {
  std::istringstream in(File::Read(path));
  Text* text = nullptr;
  int number = 0;
  for (std::string line; std::getline(in, line);) {
    std::string place = fmt::format("texts/{}:{}", name, ++number);
    if (line.empty() || line[0] == '#') continue;
    if (line[0] != ' ') {
      auto [entry, isNew] = library.texts.try_emplace(WithLineBreaks(line));
      if (!isNew) library.mistakes.push_back(fmt::format("{}: the key '{}' is defined a second time", place, line));
      text = &entry->second;
      text->place = place;
      if (IsSentence(line)) {
        text->columns[0] = entry->first;
        text->isGiven[0] = true;
      }
      continue;
    }
    std::string_view rest = std::string_view(line).substr(std::min(line.find_first_not_of(' '), line.size()));
    auto column = std::ranges::find(Columns, rest.substr(0, 2));
    if (!text || column == Columns.end()) {
      library.mistakes.push_back(place + ": an indented line must begin with zh, en or ja, and follow a key");
      continue;
    }
    auto i = static_cast<size_t>(column - Columns.begin());
    text->columns[i] = WithLineBreaks(rest.size() > 3 ? rest.substr(3) : "");
    text->isGiven[i] = true;
  }
}

const Library& Texts() {
  if (library.folder == Content::Folder()) return library;
  library = {Content::Folder(), {}, {}};
  std::string folder = library.folder + "/texts";
  for (const std::string& name : File::List(folder))
    if (!newerFiles.contains(name.substr(0, name.rfind('.')))) ReadFile(folder + "/" + name, name);
  for (const auto& [name, path] : newerFiles) ReadFile(path, name);  // last: for a key in both, the newer text wins
  return library;
}

// The numbers of the placeholders: 0 and 1 for "{1:D2} of {0}".
std::set<char> PlacesIn(std::string_view text) {
  std::set<char> places;
  for (size_t i = 0; i + 1 < text.size(); i++)
    if (text[i] == '{' && text[i + 1] >= '0' && text[i + 1] <= '9') {
      size_t end = text.find_first_of("{}", i + 1);
      if (end != text.npos && text[end] == '}') places.insert(text[i + 1]);
    }
  return places;
}

void CheckText(const std::string& key, const Text& text, std::vector<std::string>& mistakes) {
  for (size_t i = 0; i < Columns.size(); i++) {
    auto fail = [&](const std::string& what) { mistakes.push_back(fmt::format("{}: '{}' {}", text.place, key, what)); };
    const std::string language(Columns[i]);
    if (!text.isGiven[i]) {
      fail("has no text in " + language);
      continue;
    }
    if (std::string missing = MissingInText(text.columns[i]); !missing.empty())
      fail("in " + language + ": there is no " + missing);
    if (text.isGiven[0] && PlacesIn(text.columns[i]) != PlacesIn(text.columns[0]))
      fail("in " + language + ": its placeholders, such as {0}, are not those of zh");
  }
}

size_t CurrentColumn() {
  if (current == Language::ChineseSimplified || current == Language::ChineseTraditional) return 0;
  return current == Language::Japanese ? 2 : 1;
}
}  // namespace

Language Localization::CurrentLanguage() { return current; }

void Localization::SetLanguage(Language language) {
  if (language == current) return;
  current = language;
  Fonts::SetLanguage(language == Language::Japanese ? TextLanguage::Japanese : TextLanguage::Chinese);
  SystemLanguageChange.Send(language);
}

const std::string* Localization::Find(const std::string& key) {
  auto& texts = Texts().texts;
  auto found = texts.find(key);
  return found == texts.end() ? nullptr : &found->second.columns[CurrentColumn()];
}

std::string Localization::GetString(const std::string& key) {
  const std::string* text = Find(key);
  return text ? *text : key;
}

const std::string& Localization::Row::GetText() const { return *std::array{&Zh, &En, &Jp}[CurrentColumn()]; }

std::vector<Localization::Row> Localization::Rows() {
  std::vector<Row> rows;
  for (const auto& [key, text] : Texts().texts)
    rows.push_back({key, text.columns[0], text.columns[1], text.columns[2]});
  std::ranges::sort(rows, {}, &Row::Key);
  return rows;
}

void Localization::Replace(std::map<std::string, std::string> files) {
  if (files == newerFiles) return;
  newerFiles = std::move(files);
  library.folder.clear();
}

std::vector<std::string> Localization::Check() {
  std::vector<std::string> mistakes = Texts().mistakes;
  for (auto& [key, text] : Texts().texts) CheckText(key, text, mistakes);
  std::ranges::sort(mistakes);
  return mistakes;
}
