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
    ResolveRef();
  } catch (...) {
    isLoaded = false;
    failures[this] = std::current_exception();
    throw;
  }
}

void TableBase::ResolveRef() {
  for (size_t i = 0; i < Count(); i++) Reference::ResolveRef(RecordType(), Row(i));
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
void Reference::ResolveRef(const Type& record, void* value) {
  Resolve(record, value, [](const char*, const std::string&) {});
}
void Reference::FindMissing(const Type& record, void* value,
                            const std::function<void(const char*, const std::string&)>& missing) {
  Resolve(record, value, missing);
}

// ---- Debug text

namespace {
std::string ListText(const Type& list, const void* value) {
  std::string text;
  for (size_t i = 0, count = list.count(value); i < count; i++)
    text += (i ? "," : "") + ToString(list.element(), list.at(const_cast<void*>(value), i));
  return text;
}
}  // namespace

std::string ToString(const Type& type, const void* value) {
  std::string text;
  switch (type.kind) {
    case Type::Record:
      EachField(type, [&](const Field& field) {
        text += std::string(field.name) + ":" + ToString(field.type(), field.In(value)) + ",";
      });
      return "{ " + text + "}";
    case Type::Floats:
      for (size_t i = 0; i < type.size / sizeof(float); i++)
        text += fmt::format("{}:{},", "xyzw"[i], static_cast<const float*>(value)[i]);
      return "{ " + text + "}";
    case Type::List:
      return "[" + ListText(type, value) + "]";
    case Type::Optional:
      return ListText(type, value);
    case Type::Map:
      EachEntry(type, value, [&](const void* key, const void* entry) {
        text += ToString(type.key(), key) + ":" + ToString(type.element(), entry) + ",";
      });
      return "{" + text + "}";
    case Type::Bool:
      return *static_cast<const bool*>(value) ? "True" : "False";
    case Type::Text:
      return *static_cast<const std::string*>(value);
    default:
      return WriteText(type, value);
  }
}
