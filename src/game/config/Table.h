#pragma once
// The tables of the design data. A table reads its file on first access, then keeps its rows:
//
//   const Config::ItemBaseInfo& item = Tables::TbItemBaseInfo.Get(id);        // throws KeyNotFound
//   const Config::StageData* stage = Tables::TbStageData.Get(1, 2, StageType::Normal);  // null when missing
//   item.ItemBaseType_Ref->ItemIcon                                            // the row that a key names, or null
//
// The tables themselves stand in the headers of their area, beside their records. In these:
// - texts for players are localisation keys, icons names of sprites, colours #RRGGBB, stages as ReadStage reads them
// - times are seconds and dates Unix seconds, distances metres, chances 0 to 1
// - `X_Ref` is the row that X names
// - values of enums are stored in table files and saves, and their names are keys of sprites, texts and saved maps:
//   neither may change
#include <functional>
#include <stdexcept>
#include <string>
#include <tuple>
#include <unordered_map>
#include <vector>

#include "base/OrderedMap.h"
#include "base/Record.h"

// A field that the format of the content has, but no rule of the game needs: code cannot read it. Whole records of
// that kind stand in UnreadRecords.h.
template <class T>
class Unread {
  T value{};
};
template <class T>
struct RecordDetail::Make<Unread<T>> : Make<T> {};

struct KeyNotFound : std::out_of_range {
  using std::out_of_range::out_of_range;
};

class TableByteReader;

// The common base of all tables.
class TableBase {
 public:
  explicit TableBase(const char* file);
  TableBase(const TableBase&) = delete;
  virtual ~TableBase() = default;

  const char* File() const { return file; }
  virtual const Type& RecordType() const = 0;
  virtual size_t Count() = 0;  // like Row and KeyText, does not call Load
  virtual void* Row(size_t index) = 0;
  virtual void* AddRow() = 0;                     // an empty one at the end, to be filled by a reader
  virtual std::string KeyText(size_t index) = 0;  // "1, 2, Normal"
  void Unload();
  // Takes the rows that AddRow made instead of reading a file. Throws TableDataError when a key comes twice.
  void UseAddedRows();
  void ResolveRef();  // looks up the references of all rows

  static std::vector<TableBase*>& All();
  // Reads the file once; lookups and DataList call it. A file that cannot be read throws now and every time.
  void Load() {
    if (!isLoaded) ReadFile();
  }

 protected:
  virtual void Clear() = 0;
  virtual void Index() = 0;  // throws TableDataError when a key comes twice
  virtual void ReadFile();

 private:
  const char* file;
  bool isLoaded = false;
};

template <class R>
class TableOf : public TableBase {
 public:
  using TableBase::TableBase;
  const std::vector<R>& DataList() {  // in the order of the file
    Load();
    return dataList;
  }
  const Type& RecordType() const override { return TypeOf<R>(); }
  size_t Count() override { return dataList.size(); }
  void* Row(size_t index) override { return &dataList[index]; }
  void* AddRow() override { return &dataList.emplace_back(); }
  // Replaces all rows. Unload the tables that refer to the old ones: they would point to freed memory.
  void Set(std::vector<R> rows) {
    this->Unload();
    dataList = std::move(rows);
    this->UseAddedRows();
    this->ResolveRef();
  }

 protected:
  std::vector<R> dataList;
};

namespace TableDetail {
template <class M>
struct MemberOf;
template <class R, class K>
struct MemberOf<K R::*> {
  using Record = R;
  using Key = K;
};
template <auto Member>
using RecordOf = typename MemberOf<decltype(Member)>::Record;
template <auto Member>
using KeyOf = typename MemberOf<decltype(Member)>::Key;

struct Hash {
  template <class K>
  size_t operator()(const K& key) const {
    return std::hash<K>{}(key);
  }
  template <class... K>
  size_t operator()(const std::tuple<K...>& keys) const {
    size_t hash = 0;
    std::apply([&](const K&... key) { ((hash = hash * 31 + std::hash<K>{}(key)), ...); }, keys);
    return hash;
  }
};
[[noreturn]] void FailDouble(const std::string& key);
[[noreturn]] void FailMissing(const char* file, const std::string& key);
}  // namespace TableDetail

// Rows by one key.
template <auto KeyField>
class MapTable : public TableOf<TableDetail::RecordOf<KeyField>> {
 public:
  using R = TableDetail::RecordOf<KeyField>;
  using K = TableDetail::KeyOf<KeyField>;
  using TableOf<R>::TableOf;

  const R& Get(const K& key) {
    const R* found = GetOrDefault(key);
    if (!found) TableDetail::FailMissing(this->File(), WriteText(key));
    return *found;
  }
  const R* GetOrDefault(const K& key) {
    this->Load();
    return index.Get(key);
  }
  const OrderedMap<K, const R*>& DataMap() {  // in the order of the file
    this->Load();
    return index;
  }
  const R& operator[](const K& key) { return Get(key); }
  std::string KeyText(size_t i) override { return WriteText(this->dataList[i].*KeyField); }

 protected:
  void Clear() override { this->dataList.clear(), index.clear(); }
  void Index() override {
    for (const R& row : this->dataList)
      if (std::exchange(index[row.*KeyField], &row)) TableDetail::FailDouble(WriteText(row.*KeyField));
  }

 private:
  OrderedMap<K, const R*> index;
};

// Rows by two or three keys together.
template <auto... KeyFields>
class MultiKeyTable : public TableOf<std::common_type_t<TableDetail::RecordOf<KeyFields>...>> {
 public:
  using R = std::common_type_t<TableDetail::RecordOf<KeyFields>...>;
  using TableOf<R>::TableOf;

  const R* Get(const TableDetail::KeyOf<KeyFields>&... keys) {
    this->Load();
    auto found = index.find(std::tuple(keys...));
    return found == index.end() ? nullptr : found->second;
  }
  std::string KeyText(size_t i) override { return KeyText(this->dataList[i]); }

 protected:
  void Clear() override { this->dataList.clear(), index.clear(); }
  void Index() override {
    index.reserve(this->dataList.size());
    for (const R& row : this->dataList)
      if (!index.emplace(std::tuple(row.*KeyFields...), &row).second) TableDetail::FailDouble(KeyText(row));
  }

 private:
  static std::string KeyText(const R& row) {
    std::string text;
    ((text += (text.empty() ? "" : ", ") + WriteText(row.*KeyFields)), ...);
    return text;
  }
  std::unordered_map<std::tuple<TableDetail::KeyOf<KeyFields>...>, const R*, TableDetail::Hash> index;
};

// The settings of the whole game: one row. Tables::TbGameConfig->RebornTime.
template <class R>
class OneTable : public TableOf<R> {
 public:
  using TableOf<R>::TableOf;
  const R& Data() { return this->DataList().front(); }
  const R* operator->() { return &Data(); }
  std::string KeyText(size_t) override { return "the one row"; }

 protected:
  void Clear() override { this->dataList.clear(); }
  void Index() override;
};

// ---- References: REFERENCE(RewardBean, ItemId, TbItemBaseInfo) fills `ItemId_Ref` beside `ItemId` with the row it
// names. A list of keys gives a list of the same length, with null where a key names no row.
class Reference {
 public:
  // `resolve` fills the reference and returns the first key that names no row, or "".
  Reference(const Type& (*record)(), const char* field, std::string (*resolve)(void* record));
  static void ResolveRef(const Type& record, void* value);
  // Calls missing(field, key) for each key in the record, or in records inside it, that names no row.
  static void FindMissing(const Type& record, void* value,
                          const std::function<void(const char*, const std::string&)>& missing);

  template <class K, class R, class T>
  static std::string Fill(const K& key, const R*& ref, T& table) {
    ref = table.GetOrDefault(key);
    return ref ? std::string() : WriteText(key);
  }
  template <class K, class R, class T>
  static std::string Fill(const std::optional<K>& key, const R*& ref, T& table) {
    return key ? Fill(*key, ref, table) : std::string();
  }
  template <class K, class R, class T>
  static std::string Fill(const std::vector<K>& keys, std::vector<const R*>& refs, T& table) {
    std::string missing;
    refs.clear();
    for (const K& key : keys) {
      std::string text = Fill(key, refs.emplace_back(), table);
      if (missing.empty()) missing = text;
    }
    return missing;
  }
};
#define REFERENCE(R, Key, Table)                                                \
  static const Reference reference##R##Key(&TypeOf<R>, #Key, [](void* record) { \
    auto& row = *static_cast<R*>(record);                                       \
    return Reference::Fill(row.Key, row.Key##_Ref, Tables::Table);              \
  });

// A row as debug text, without its references: { Id:7,IsEnable:True,Prices:[1,2],}
std::string ToString(const Type& type, const void* value);
template <class R>
std::string ToString(const R& row) {
  return ToString(TypeOf<R>(), &row);
}
