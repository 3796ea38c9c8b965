#pragma once

#include <variant>

#include "json/Standard.h"

struct sqlite3;

// One SQLite file. Pass values as parameters only; never write them into a statement.
class Database {
 public:
  using Parameter = std::variant<int64_t, std::string_view>;
  using Row = std::vector<std::string>;

  explicit Database(const std::string& path);
  ~Database();
  Database(const Database&) = delete;
  Database& operator=(const Database&) = delete;

  // Whether the disk has damaged this file. It is not if it is only missing or locked.
  static bool IsDamaged(const std::string& path);

  std::vector<Row> Run(const char* statement, std::initializer_list<Parameter> parameters = {});
  // The first value of the first row, if there is a row.
  std::optional<std::string> One(const char* statement, std::initializer_list<Parameter> parameters = {});
  // The first value of each row.
  std::vector<std::string> FirstOfEach(const char* statement,
                                       std::initializer_list<Parameter> parameters = {});
  int64_t RowsChanged() const;  // since the file was opened

  // Undoes its changes when it ends, unless they were committed. After Commit they are on disk.
  class Transaction {
   public:
    explicit Transaction(Database& database) : _database(database) { _database.Run("BEGIN IMMEDIATE"); }
    ~Transaction();
    void Commit();

   private:
    Database& _database;
    bool _open = true;
  };

 private:
  sqlite3* _file = nullptr;
};
