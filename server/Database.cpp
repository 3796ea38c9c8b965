#include "server/Database.h"

#include <sqlite3.h>

#include <filesystem>

#include "server/Text.h"

namespace {

// SQLite's own function only knows English letters.
void Lower(sqlite3_context* call, int, sqlite3_value** values) {
  const auto* text = reinterpret_cast<const char*>(sqlite3_value_text(values[0]));
  const std::string lower = Folded({text ? text : "", static_cast<size_t>(sqlite3_value_bytes(values[0]))});
  sqlite3_result_text(call, lower.data(), static_cast<int>(lower.size()), SQLITE_TRANSIENT);
}

}  // namespace

Database::Database(const std::string& path) {
  if (sqlite3_open(path.c_str(), &_file) != SQLITE_OK) {
    const std::string problem = sqlite3_errmsg(_file);
    sqlite3_close(_file);
    throw std::runtime_error(path + ": " + problem);
  }
  sqlite3_busy_timeout(_file, 5000);
  // Keeps all data in one file between changes. Otherwise a killed server would leave a log, which SQLite
  // would apply to any file that takes this one's place, such as a backup, and damage it.
  Run("PRAGMA journal_mode = TRUNCATE");
  Run("PRAGMA synchronous = FULL");
  Run("PRAGMA foreign_keys = ON");
  sqlite3_create_function(_file, "lower", 1, SQLITE_UTF8 | SQLITE_DETERMINISTIC, nullptr, &Lower, nullptr,
                          nullptr);
}

bool Database::IsDamaged(const std::string& path) {
  try {
    if (std::filesystem::is_empty(path)) return true;  // SQLite would take it for a new one
    return Database(path).One("PRAGMA quick_check") != "ok";
  } catch (const std::exception& exception) {  // perhaps only because it is locked
    const std::string_view problem = exception.what();
    return problem.ends_with("malformed") || problem.ends_with("not a database");
  }
}

Database::~Database() {
  sqlite3_close(_file);
}

std::vector<Database::Row> Database::Run(const char* statement, std::initializer_list<Parameter> parameters) {
  sqlite3_stmt* prepared = nullptr;
  if (sqlite3_prepare_v2(_file, statement, -1, &prepared, nullptr) != SQLITE_OK)
    throw std::runtime_error(sqlite3_errmsg(_file));
  const std::unique_ptr<sqlite3_stmt, int (*)(sqlite3_stmt*)> owner(prepared, &sqlite3_finalize);

  int place = 0;
  for (const Parameter& parameter : parameters) {
    ++place;
    if (const auto* text = std::get_if<std::string_view>(&parameter))
      sqlite3_bind_text64(prepared, place, text->data(), text->size(), SQLITE_STATIC, SQLITE_UTF8);
    else
      sqlite3_bind_int64(prepared, place, std::get<int64_t>(parameter));
  }

  std::vector<Row> rows;
  int outcome = 0;
  while ((outcome = sqlite3_step(prepared)) == SQLITE_ROW) {
    Row& row = rows.emplace_back();
    for (int i = 0; i < sqlite3_column_count(prepared); ++i) {
      const auto* text = reinterpret_cast<const char*>(sqlite3_column_text(prepared, i));
      row.emplace_back(text ? text : "", static_cast<size_t>(sqlite3_column_bytes(prepared, i)));
    }
  }
  if (outcome != SQLITE_DONE) throw std::runtime_error(sqlite3_errmsg(_file));
  return rows;
}

std::optional<std::string> Database::One(const char* statement, std::initializer_list<Parameter> parameters) {
  std::vector<Row> rows = Run(statement, parameters);
  return rows.empty() ? std::nullopt : std::optional(std::move(rows[0].at(0)));
}

std::vector<std::string> Database::FirstOfEach(const char* statement,
                                               std::initializer_list<Parameter> parameters) {
  std::vector<std::string> texts;
  for (Row& row : Run(statement, parameters)) texts.push_back(std::move(row.at(0)));
  return texts;
}

int64_t Database::RowsChanged() const {
  return sqlite3_total_changes64(_file);
}

void Database::Transaction::Commit() {
  _database.Run("COMMIT");
  _open = false;
}

Database::Transaction::~Transaction() {
  if (!_open) return;
  try {
    _database.Run("ROLLBACK");
  } catch (const std::exception&) {  // if the disk is full, SQLite has already rolled back
  }
}
