#include "game/config/Table.h"

#include <fmt/format.h>

#include "base/File.h"
#include "game/config/ConfigSystem.h"
#include "game/config/GlobalConfig.h"
#include "game/config/TableByteReader.h"

// ---- Reading

TableBase::TableBase(const char* file) : file(file) { All().push_back(this); }

std::vector<TableBase*>& TableBase::All() {
  static std::vector<TableBase*> all;
  return all;
}

// Tables whose references could not be looked up. Their rows stay, since other tables may point to them.
static std::unordered_map<const TableBase*, std::exception_ptr> failures;

// Stored before its references are looked up: tables may name each other and themselves.
void TableBase::ReadFile() {
  if (auto failure = failures.find(this); failure != failures.end()) std::rethrow_exception(failure->second);
  Clear();
  std::string bytes = ConfigSystem::TableBytes(file);
  TableByteReader reader({reinterpret_cast<const uint8_t*>(bytes.data()), bytes.size()});
  try {
    for (int left = reader.ReadInt(); left > 0; left--) reader.Read(RecordType(), AddRow());
    Index();
  } catch (const TableDataError& e) {
    Clear();
    throw TableDataError(fmt::format("{}: {}", file, e.what()).c_str());
  }
  isLoaded = true;
  try {
    for (size_t i = 0; i < Count(); i++) Reference::ResolveAll(RecordType(), Row(i));
  } catch (...) {
    isLoaded = false;
    failures[this] = std::current_exception();
    throw;
  }
}

void TableBase::UseAddedRows() {
  isLoaded = true;
  Index();
}

void TableBase::Unload() {
  Clear();
  isLoaded = false;
  failures.erase(this);
}

void TableDetail::FailDouble(const std::string& key) { throw TableDataError(("two rows have the key " + key).c_str()); }
void TableDetail::FailMissing(const char* file, const std::string& key) {
  throw KeyNotFound(fmt::format("{} has no row {}", file, key));
}

template <>
void OneTable<Config::GameConfig>::Index() {
  if (dataList.size() != 1) throw TableDataError("table mode=one, but size != 1");
}

// ---- References

namespace {
struct Entry {
  const Type& (*record)();
  const char* field;
  std::string (*resolve)(void* record);
};
std::vector<Entry>& References() {
  static std::vector<Entry> all;
  return all;
}

// The references of each record type, and whether anything below it has some: found once.
struct Plan {
  std::vector<const Entry*> own;
  std::vector<const Field*> inner;  // fields that hold records with references
};
const Plan& PlanOf(const Type& record) {
  static std::unordered_map<const Type*, Plan> plans;
  auto [known, isNew] = plans.try_emplace(&record);
  if (!isNew) return known->second;
  Plan plan;
  for (const Entry& entry : References())
    if (&entry.record() == &record) plan.own.push_back(&entry);
  for (const Field& field : record.fields) {
    const Type* type = &field.type();
    if (type->kind == Type::List || type->kind == Type::Optional) type = &type->element();
    if (type->kind != Type::Record) continue;
    const Plan& inside = PlanOf(*type);
    if (!inside.own.empty() || !inside.inner.empty()) plan.inner.push_back(&field);
  }
  return plans[&record] = plan;
}

template <class F>
void Resolve(const Type& record, void* value, const F& missing) {
  const Plan& plan = PlanOf(record);
  for (const Entry* entry : plan.own)
    if (std::string key = entry->resolve(value); !key.empty()) missing(entry->field, key);
  for (const Field* field : plan.inner) {
    const Type& type = field->type();
    if (type.kind == Type::Record) {
      Resolve(type, field->In(value), missing);
      continue;
    }
    for (size_t i = 0, count = type.count(field->In(value)); i < count; i++)
      Resolve(type.element(), type.at(field->In(value), i), missing);
  }
}
}  // namespace

Reference::Reference(const Type& (*record)(), const char* field, std::string (*resolve)(void* record)) {
  References().push_back({record, field, resolve});
}
void Reference::ResolveAll(const Type& record, void* value) {
  Resolve(record, value, [](const char*, const std::string&) {});
}
void Reference::FindMissing(const Type& record, void* value,
                            const std::function<void(const char*, const std::string&)>& missing) {
  Resolve(record, value, missing);
}
