#pragma once
// Texts in the player's language, by key ("UIQuickTips:ResNotEnough"). They are in content/texts/*.txt:
//
//   UIQuickTips:ResNotEnough
//     zh 还差一点点。
//     en Not quite enough yet.
//     ja もう少し足りないよ。
//
// "\n" begins a new line, "{0}" is filled in by the caller.
#include <string>
#include <vector>

#include "base/Record.h"
#include "framework/Event.h"

// The settings store these names: do not rename them.
ENUM(Language, Unspecified, ChineseSimplified = 8, ChineseTraditional = 9, English = 14, Japanese)

extern Event<Language> SystemLanguageChange;

namespace Localization {
Language CurrentLanguage();
void SetLanguage(Language language);

// The key itself when it has no text, so that callers may also pass a finished text.
std::string GetString(const std::string& key);
const std::string* Find(const std::string& key);  // null when there is no such key

// One text in all languages.
struct Row {
  std::string Key, Zh, En, Jp;
  const std::string& GetText() const;  // in the player's language
  RECORD(Row, Key, Zh, En, Jp)
};
std::vector<Row> Rows();  // by key

// Each mistake as "file:line: what is wrong".
std::vector<std::string> Check();
}  // namespace Localization
