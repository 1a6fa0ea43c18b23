#include <gmock/gmock.h>

#include "engine/Content.h"
#include "framework/NewerTexts.h"
#include "framework/SystemLanguage.h"
#include "tests/TestFolder.h"
#include "ui/text/Fonts.h"

namespace {
struct LocalizationTest : testing::Test {
  ~LocalizationTest() override { Localization::SetLanguage(Language::ChineseSimplified); }
  void Write(const std::string& text) {
    content.Write("texts/a.txt", text);
    Content::Open(content.path);
  }
  TestFolder content;
};
}  // namespace

TEST_F(LocalizationTest, EachLanguageHasItsColumn) {
  Write("# a comment\nUI:Ok\n  zh 好\n  en OK\\n{x}\n  ja\n");
  struct Case {
    Language language;
    const char* text;
  };
  for (Case c :
       {Case{Language::ChineseSimplified, "好"}, Case{Language::ChineseTraditional, "好"},
        Case{Language::English, "OK\n{x}"}, Case{Language::Unspecified, "OK\n{x}"}, Case{Language::Japanese, ""}}) {
    Localization::SetLanguage(c.language);
    EXPECT_EQ(Localization::GetString("UI:Ok"), c.text) << EnumName(c.language);
    EXPECT_EQ(Fonts::Language() == TextLanguage::Japanese, c.language == Language::Japanese);
  }
  EXPECT_EQ(Localization::GetString("no key"), "no key");
  EXPECT_EQ(Localization::Find("no key"), nullptr);
  EXPECT_THAT(Localization::Check(), testing::IsEmpty());
}

TEST_F(LocalizationTest, AChangeIsToldOnce) {
  std::vector<Language> told;
  Subscription s = SystemLanguageChange.Add([&](Language l) { told.push_back(l); });
  Localization::SetLanguage(Language::Japanese);
  Localization::SetLanguage(Language::Japanese);
  EXPECT_THAT(told, testing::ElementsAre(Language::Japanese));
}

TEST_F(LocalizationTest, AFetchedTextReplacesTheInstalledOneOfItsKey) {
  Write("UI:A\n  zh old\n");
  content.Write("fetched.txt", "UI:A\n  zh new\n");
  Localization::Replace({{"b", content.path + "/fetched.txt"}});
  EXPECT_EQ(Localization::GetString("UI:A"), "new");
  Localization::Replace({});
}

TEST_F(LocalizationTest, TheSystemLocaleGivesTheDefaultLanguage) {
  for (auto [locale, language] : {std::pair{"zh_CN.UTF-8", Language::ChineseSimplified},
                                  {"zh_TW.UTF-8", Language::ChineseSimplified},
                                  {"ja_JP.UTF-8", Language::English},
                                  {"C", Language::English}}) {
    for (const char* name : {"LANG", "LANGUAGE"}) setenv(name, locale, 1);
    EXPECT_EQ(SystemLanguage(), language) << locale;
  }
}

TEST_F(LocalizationTest, MistakesNameTheirLine) {
  Write("  zh lost\nUI:A\n  zh a\n  en a\n  ja a\nUI:A\n  fr a\nUI:B\n  zh b\n  en b\n");
  EXPECT_THAT(Localization::Check(),
              testing::ElementsAre(testing::StartsWith("texts/a.txt:1: "), testing::StartsWith("texts/a.txt:6: "),
                                   testing::StartsWith("texts/a.txt:7: "), "texts/a.txt:8: 'UI:B' has no text in ja"));
}

TEST_F(LocalizationTest, MissingValuesAndSpritesInATranslationAreMistakes) {
  Write(
      "UI:A\n  zh {0:F1}/{1}\n  en {1} of {0}\n  ja {0}\nUI:B\n  zh a\n  en <sprite name=\"None\"/>\n  ja a\n"
      "UI:C\n  zh {0}<br><linktag=\"Fire\"/>\n  en {0 <b>a</b>\n  ja {0}<colr=#FFFFFF>a</color>\n");
  EXPECT_THAT(Localization::Check(),
              testing::ElementsAre("texts/a.txt:1: 'UI:A' in ja: its placeholders, such as {0}, are not those of zh",
                                   "texts/a.txt:5: 'UI:B' in en: there is no sprite 'None'",
                                   "texts/a.txt:9: 'UI:C' in en: its placeholders, such as {0}, are not those of zh",
                                   "texts/a.txt:9: 'UI:C' in ja: there is no valid tag at '<colr'"));
}
