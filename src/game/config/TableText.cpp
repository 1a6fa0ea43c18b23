#include "game/config/TableText.h"

#include <fmt/format.h>

#include <algorithm>
#include <cctype>
#include <charconv>
#include <map>
#include <set>
#include <stdexcept>

#include "base/ContentLines.h"
#include "base/File.h"
#include "base/Utf8.h"
#include "game/config/Pass.h"
#include "game/config/Table.h"
#include "game/config/TableByteReader.h"

namespace {
constexpr std::string_view Ending = ".table";
bool IsConstants(std::string_view name) { return name.starts_with("constants."); }

// Whether a row is complete without this key. std::optional keys are never required.
bool MayBeLeftOut(const TableBase* table, std::string_view field) {
  const bool isPass = table == &Tables::TbBattlePassDetail || table == &Tables::TbBattlePassInfo;
  return isPass ? field == "ItemId" : field == "RewardVideoKey" || field == "PreGenBuilding";
}

[[noreturn]] void Refuse(const std::string& reason) { throw std::invalid_argument(reason); }

// Replaces formulas by their results. A result may be empty; a field that is written without any value is a mistake.
std::string FillFields(std::string_view line, const Expression& scope) {
  for (std::string_view rest = line; !rest.empty();)
    if (std::string_view word = NextWord(rest); word.ends_with('='))
      Refuse(fmt::format("{} has no value; an empty text is \"\"", word.substr(0, word.size() - 1)));
  return scope.Fill(line);
}

// Of 1..40 or [P 60, S 34].
std::vector<std::string> ValuesOf(std::string_view text, const Expression& scope) {
  text = Trimmed(text);
  std::vector<std::string> values;
  if (const size_t dots = text.find(".."); dots != text.npos && !text.starts_with('[')) {
    const auto bound = [&](std::string_view part) { return ReadText<int>(ToText(scope.Evaluate(part))); };
    for (int i = bound(text.substr(0, dots)), last = bound(text.substr(dots + 2)); i <= last; i++)
      values.push_back(std::to_string(i));
  } else {
    const std::string filled = scope.Fill(text);
    std::string_view list = Trimmed(Inside(filled, '[', ']'));
    while (!list.empty()) values.emplace_back(NextPart(list, ','));
  }
  return values;
}

// Entries of one list have equally many values; a missing comma makes one of two.
void CheckEntries(const std::vector<std::string>& entries) {
  const auto count = [](std::string_view entry) {
    int values = 0;
    while (!NextWord(entry).empty()) values++;
    return values;
  };
  const auto beginning = [](const std::string& entry) { return entry.substr(0, entry.find(' ', 12)); };
  for (size_t i = 1; i < entries.size(); i++)
    if (const int before = count(entries[i - 1]), now = count(entries[i]); before != now)
      Refuse(fmt::format("the entry '{}' has {} values, but '{}' has {}: is a comma or a value missing?",
                         beginning(entries[i - 1]), before, beginning(entries[i]), now));
}

Expression::Value NumberOrText(std::string_view word) {
  std::string text = ReadText<std::string>(word);
  double number = 0;
  const char* end = text.data() + text.size();
  const auto [read, error] = std::from_chars(text.data(), end, number);
  if (error == std::errc{} && read == end) return number;
  return text;
}
}  // namespace

TableBase* TableText::TableOfFile(const std::string& name) {
  std::string wanted;
  for (char c : name.substr(0, name.find('.')))
    wanted += static_cast<char>(std::tolower(static_cast<unsigned char>(c)));
  std::erase(wanted, '_');
  for (TableBase* table : TableBase::All()) {
    std::string known = table->File();  // the same words, behind those of its area
    std::erase(known, '_');
    if (known.ends_with(wanted)) return table;
  }
  return nullptr;
}

std::vector<std::string> TableText::ReadAll(const std::string& folder) {
  TableText text;
  for (TableBase* table : TableBase::All()) table->Unload();
  const std::vector<std::string> names = File::List(folder);
  for (const bool areConstants : {true, false}) {  // first, as all others use them
    for (const std::string& name : names)
      if (name.ends_with(Ending) && IsConstants(name) == areConstants) text.ReadFile(folder + "/" + name, name);
    if (!text.mistakes.empty()) return text.mistakes;  // what follows would only repeat them
  }
  for (TableBase* table : TableBase::All()) {
    try {
      table->UseAddedRows();
    } catch (const TableDataError& e) {
      text.mistakes.push_back(fmt::format("{}: {}", text.PlaceOfDouble(*table), e.what()));
    }
  }
  text.FindMissingRows();
  return text.mistakes;
}

// Where a key stands for the second time; the table's name when none does.
std::string TableText::PlaceOfDouble(TableBase& of) const {
  std::set<std::string> keys;
  for (const Place& place : places)
    if (place.table == &of && !keys.insert(of.KeyText(place.row)).second) return place.line;
  return of.File();
}

// "TbWeaponBaseInfo.others.table:16 (with $Towers of constants.table:102)": the mistake may be in either.
std::string TableText::Here() const { return fmt::format("{}:{}{}", file, lineNumber, usedList); }

// A rule repeats the mistake of its line for each row it makes: once is enough.
void TableText::Report(std::string mistake) {
  if (std::find(mistakes.begin(), mistakes.end(), mistake) == mistakes.end()) mistakes.push_back(std::move(mistake));
}

void TableText::ReadFile(const std::string& path, const std::string& name) {
  file = name;
  table = IsConstants(name) ? nullptr : TableOfFile(name);
  if (!table && !IsConstants(name)) return mistakes.push_back(name + ": there is no such table");
  lines = ContentLines(File::Read(path));
  size_t next = 0;
  while (next < lines.size()) ReadBlock(next, lines[next].indent, constants, "", nullptr);
}

// The lines from `next` on that are indented like the first one, with what belongs to them. They are rows, or, inside a
// row, more of its fields.
void TableText::ReadBlock(size_t& next, size_t indent, const Expression& outer, const std::string& shared,
                          std::string* row) {
  Expression scope = outer;
  const std::string outerList = usedList;
  while (next < lines.size() && lines[next].indent >= indent) {
    lineNumber = lines[next].number;
    size_t begun = next;
    try {
      if (lines[next].indent > indent) Refuse("this line is indented more than the first line of its block");
      if (lines[next].isOpen) Refuse("a bracket is not closed");
      ReadLine(next, scope, shared, row);
    } catch (const std::exception& e) {
      Report(fmt::format("{}: {}", Here(), e.what()));
      const bool isNeeded = lines[begun].text.starts_with("let ");  // perhaps by all lines after it
      next = begun + 1;
      while (next < lines.size() && lines[next].indent + isNeeded > indent) next++;
    }
    usedList = outerList;
  }
  if (!table) constants = scope;
}

// Reads what is indented below a line, if there is anything.
void TableText::ReadBelow(size_t& next, size_t indent, const Expression& scope, const std::string& shared,
                          std::string* row) {
  if (next < lines.size() && lines[next].indent > indent) ReadBlock(next, lines[next].indent, scope, shared, row);
}

void TableText::ReadLine(size_t& next, Expression& scope, const std::string& shared, std::string* row) {
  const size_t indent = lines[next].indent;
  const std::string_view text = lines[next++].text;
  std::string_view rest = text;
  const std::string_view first = NextWord(rest);
  if (first == "let") return Define(rest, scope);
  if (first == "each") return Repeat(rest, next, indent, scope, shared, row);
  if (first == "with") return ReadBelow(next, indent, scope, shared + " " + FillFields(rest, scope), row);
  if (row) {
    *row += " " + FillFields(text, scope);
    return;
  }
  std::string fields = shared + " " + FillFields(text, scope);
  const int begun = lineNumber;
  ReadBelow(next, indent, scope, "", &fields);
  lineNumber = begun;
  AddRow(fields);
}

// let gold = 4       let price(level) = 9 * 1.15^level       let towers = [Bow 1, Kettle 2]
void TableText::Define(std::string_view text, Expression& scope) {
  std::string_view name = NextPart(text, '=');
  size_t bracket = name.find('(');
  if (bracket == name.npos) {
    text = Trimmed(text);
    const bool isList = text.starts_with('[');
    if (isList) CheckEntries(ValuesOf(text, scope));
    if (isList && !table) sharedLists[fmt::format("${}", name)] = Here();
    scope.names[std::string(name)] = isList ? scope.Fill(text) : scope.Evaluate(text);
    return;
  }
  Expression::Function function{{}, std::string(text)};
  std::string_view parameters = Inside(name.substr(bracket), '(', ')');
  while (!parameters.empty()) function.parameters.emplace_back(NextPart(parameters, ','));
  scope.functions[std::string(name.substr(0, bracket))] = function;
}

// each L = 1..40       each code hp = [P 60, S 34]
void TableText::Repeat(std::string_view text, size_t& next, size_t indent, const Expression& scope,
                       const std::string& shared, std::string* row) {
  std::string_view names = NextPart(text, '=');
  std::vector<std::string> variables;
  while (!names.empty()) variables.emplace_back(NextWord(names));
  const bool isWhole = text.find('$') == text.npos;  // a list from elsewhere may have more values than this table needs
  const std::vector<std::string> values = ValuesOf(text, scope);
  const size_t body = next;
  if (auto shared = sharedLists.find(Trimmed(text)); shared != sharedLists.end())
    usedList = fmt::format(" (with {} of {})", shared->first, shared->second);
  for (const std::string& value : values) {
    Expression inside = scope;
    std::string_view words = value;
    for (const std::string& variable : variables) {
      const std::string_view word = NextWord(words);
      if (word.empty()) Refuse(fmt::format("'{}' has no value for {}", value, variable));
      inside.names[variable] = NumberOrText(word);
    }
    if (isWhole && !NextWord(words).empty())
      Refuse(fmt::format("'{}' has more values than names: is a comma missing?", value));
    next = body;
    ReadBelow(next, indent, inside, shared, row);
  }
  while (values.empty() && next < lines.size() && lines[next].indent > indent) next++;
}

void TableText::AddRow(const std::string& fields) {
  if (!table) Refuse("a line of constants must begin with let");
  places.push_back({table, table->Count(), Here()});
  SetFields(table->AddRow(), fields);
}

// Names may be left out for the first fields of a row. Later fields win, so that a row can differ from what is shared;
// Name+=value adds an entry to a list. These entries replace a list that Name=[...] has set.
void TableText::SetFields(void* row, std::string_view fields) {
  const Type& type = table->RecordType();
  std::map<const Field*, std::string> lists;
  auto set = [&](const Field& field, std::string_view value) {
    try {
      ReadText(field.type(), field.In(row), value);
    } catch (const std::invalid_argument& e) {
      Refuse(fmt::format("{}: {}", field.name, e.what()));
    }
  };
  for (size_t i = 0; !fields.empty();) {
    std::string_view whole = NextWord(fields), value = whole, name = NextPart(value, '=');
    if (whole.empty()) break;
    bool isNamed = name.size() < whole.size(), adds = isNamed && name.ends_with('+');
    if (adds) name.remove_suffix(1);
    const Field* field = isNamed ? FindField(type, name) : i < type.fields.size() ? &type.fields[i++] : nullptr;
    if (!field) Refuse(fmt::format("'{}' is not a field of this table", name));
    if (adds)
      lists[field] += std::string(value) + ",";
    else
      set(*field, isNamed ? value : whole);
  }
  for (const auto& [field, entries] : lists) set(*field, "[" + entries.substr(0, entries.size() - 1) + "]");
}

// Each missing row once, where it is named first.
void TableText::FindMissingRows() {
  std::map<std::string, std::vector<std::string>> linesWith;
  const auto note = [&](const std::string& mistake, const std::string& line) {
    std::vector<std::string>& lines = linesWith[mistake];
    if (lines.empty() || lines.back() != line) lines.push_back(line);
  };
  for (const Place& place : places)
    Reference::FindMissing(place.table->RecordType(), place.table->Row(place.row),
                           [&](const char* field, const std::string& key) {
                             if (key != "\"\"" && key != "0")
                               note(fmt::format("{}: there is no row {}", field, key), place.line);
                             else if (!MayBeLeftOut(place.table, field))
                               note(fmt::format("{} is left out", field), place.line);
                           });
  for (const auto& [mistake, lines] : linesWith) {
    const std::string count = lines.size() > 1 ? fmt::format(" (in {} lines)", lines.size()) : "";
    mistakes.push_back(fmt::format("{}: {}{}", lines.front(), mistake, count));
  }
}
