#include "server/Database.h"

#include <sqlite3.h>

#include <stdexcept>

namespace {
constexpr int BusyLimit = 5000;  // milliseconds that another process may hold the file

void Check(sqlite3* database, int result) {
  if (result != SQLITE_OK && result != SQLITE_ROW && result != SQLITE_DONE)
    throw std::runtime_error(std::string(sqlite3_db_filename(database, "main")) + ": " + sqlite3_errmsg(database));
}
}  // namespace

Database::Database(const std::string& path) {
  sqlite3* opened = nullptr;
  const int result = sqlite3_open(path.c_str(), &opened);
  database.reset(opened);
  if (result != SQLITE_OK) throw std::runtime_error(path + ": " + sqlite3_errmsg(opened));
  sqlite3_busy_timeout(opened, BusyLimit);
  Run("PRAGMA journal_mode = WAL; PRAGMA foreign_keys = ON;");
}
void Database::Close::operator()(sqlite3* database) const { sqlite3_close(database); }

void Database::Run(const char* statements) {
  Check(database.get(), sqlite3_exec(database.get(), statements, nullptr, nullptr, nullptr));
}
bool Database::IsInTransaction() const { return !sqlite3_get_autocommit(database.get()); }
int Database::ChangedRows() const { return sqlite3_changes(database.get()); }

Database::Rows::Rows(sqlite3* database, const char* sql) : database(database) {
  Check(database, sqlite3_prepare_v2(database, sql, -1, &statement, nullptr));
}
Database::Rows::~Rows() { sqlite3_finalize(statement); }

void Database::Rows::Bind(const std::string& value) {
  Check(database,
        sqlite3_bind_text(statement, ++bound, value.data(), static_cast<int>(value.size()), SQLITE_TRANSIENT));
}
void Database::Rows::Bind(int64_t value) { Check(database, sqlite3_bind_int64(statement, ++bound, value)); }

bool Database::Rows::Next() {
  const int result = sqlite3_step(statement);
  Check(database, result);
  return result == SQLITE_ROW;
}
int64_t Database::Rows::Int(int column) const { return sqlite3_column_int64(statement, column); }
std::string Database::Rows::Text(int column) const {
  const auto* text = reinterpret_cast<const char*>(sqlite3_column_text(statement, column));
  return text ? std::string(text, sqlite3_column_bytes(statement, column)) : "";
}
