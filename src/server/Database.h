#pragma once
// A wrapper for SQLite. Values are always bound as parameters, never put into the text.
#include <cstdint>
#include <memory>
#include <string>

struct sqlite3;
struct sqlite3_stmt;

class Database {
 public:
  class Rows {  // of a statement, read one by one
   public:
    Rows(sqlite3* database, const char* sql);
    ~Rows();
    Rows(const Rows&) = delete;
    bool Next();  // false: no more
    int64_t Int(int column) const;
    std::string Text(int column) const;

   private:
    friend class Database;
    void Bind(const std::string& value);
    void Bind(int64_t value);
    sqlite3* database;
    sqlite3_stmt* statement = nullptr;
    int bound = 0;
  };

  explicit Database(const std::string& path);  // throws std::runtime_error, like everything here

  // Each "?" of the statement takes the next value.
  template <class... V>
  std::unique_ptr<Rows> Ask(const char* sql, const V&... values) {
    auto rows = std::make_unique<Rows>(database.get(), sql);
    (rows->Bind(values), ...);
    return rows;
  }
  template <class... V>
  int Change(const char* sql, const V&... values) {  // how many rows changed
    Ask(sql, values...)->Next();
    return ChangedRows();
  }
  void Run(const char* statements);
  bool IsInTransaction() const;

 private:
  struct Close {
    void operator()(sqlite3* database) const;
  };
  int ChangedRows() const;
  std::unique_ptr<sqlite3, Close> database;
};
