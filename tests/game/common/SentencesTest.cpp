// Chinese sentences in the code need translations, or players of the other languages read Chinese.
#include <gmock/gmock.h>

#include <filesystem>
#include <set>

#include "base/File.h"
#include "engine/Content.h"
#include "game/common/LocalizationTable.h"
#include "tests/Folders.h"

namespace {
bool IsChinese(std::string_view text) {  // these bytes begin U+4000 to U+9FFF
  return std::ranges::any_of(text, [](char c) { return c >= '\xE4' && c <= '\xE9'; });
}

// The literals of a source file for players: those for the log, for errors and for developers are left out.
std::vector<std::string> SentencesOf(const std::string& source) {
  constexpr std::string_view Others[] = {"Log::", "throw ", "Guarded(", "fail(", "DebugConsole::", "invalid_argument("};
  std::vector<std::string> sentences;
  std::string statement, literal;
  auto finish = [&] {
    bool isOther = std::ranges::any_of(Others, [&](auto word) { return statement.find(word) != std::string::npos; });
    if (IsChinese(literal) && !isOther) sentences.push_back(literal);
    literal.clear();
  };
  for (size_t i = 0; i < source.size(); i++) {
    char c = source[i];
    if (source.compare(i, 2, "//") == 0) {
      i = source.find('\n', i);
      if (i == std::string::npos) break;
    } else if (c == '\'') {
      i += source[i + 1] == '\\' ? 3 : 2;
    } else if (c == '"') {  // pieces that follow each other are one literal
      for (i++; source[i] != '"'; i++) {
        bool isBreak = source.compare(i, 2, "\\n") == 0;
        i += source[i] == '\\';
        literal += isBreak ? '\n' : source[i];
      }
    } else if (!std::isspace(static_cast<unsigned char>(c))) {
      finish();
      statement += c;
      if (c == ';' || c == '{' || c == '}') statement.clear();
    } else if (!statement.empty()) {
      statement += ' ';
    }
  }
  return sentences;
}
}  // namespace

TEST(Sentences, EveryOneIsTranslated) {
  // Names of stages and gifts in the log, and why a request failed.
  const std::set<std::string> forDevelopers = {"第{0}章_第{1}关_{2}", "礼包{0}: 状态={1}, 可领取={2}, 已领取={3}",
                                               "服务已禁用", "JSON解析失败", "未知错误"};
  Content::Open(ContentFolder);
  int count = 0;
  for (const auto& file : std::filesystem::recursive_directory_iterator(SourceFolder + "/src/game")) {
    if (file.path().extension() != ".cpp" && file.path().extension() != ".h") continue;
    if (file.path().parent_path().filename() == "console") continue;  // pages for developers
    for (const std::string& sentence : SentencesOf(File::Read(file.path()))) {
      if (forDevelopers.contains(sentence)) continue;
      count++;
      EXPECT_TRUE(Localization::Find(sentence)) << file.path() << ": content/texts lacks\n" << sentence;
    }
  }
  EXPECT_GT(count, 50);
}

TEST(Sentences, LayoutsNameKeys) {
  for (const auto& file : std::filesystem::recursive_directory_iterator(ContentFolder + "/layouts")) {
    if (!file.is_regular_file() || file.path().parent_path().filename() == "gallery") continue;
    std::string tree = File::Read(file.path());
    for (size_t at = tree.find(" text="); at != std::string::npos; at = tree.find(" text=", at + 1))
      EXPECT_FALSE(IsChinese(tree.substr(at, tree.find('\n', at) - at))) << file.path() << ": use TextLanguageAdapter";
  }
}

TEST(Sentences, TheTableOfTextsHasTheSame) {
  Content::Open(ContentFolder);
  for (Language language : {Language::English, Language::Japanese, Language::ChineseSimplified}) {
    Localization::SetLanguage(language);
    EXPECT_EQ(Tables::TbLocalization.Get("Item:Hammer").GetText(), Localization::GetString("Item:Hammer"));
  }
  EXPECT_EQ(Tables::TbLocalization.GetOrDefault("no key"), nullptr);
}
