#pragma once

#include <variant>

#include "json/Standard.h"

// Small values by key, in one file of the data folder. The file is a journal: each change appends a line in a
// single write, so nothing is lost when the process is killed. Without a data folder, the values are only
// kept in memory.
class KeyValueFile {
 public:
  using Value = std::variant<int32_t, float, std::string>;

  KeyValueFile(std::string name, uint32_t mode) : _name(std::move(name)), _mode(mode) {}

  const Value* Get(const std::string& key);  // null when absent
  void Set(const std::string& key, Value value);
  void Delete(const std::string& key);
  void DeleteAll();
  void Save();    // flushes the writes to disk, so that they survive a power cut
  void Reload();  // clears the memory; the next use reads the file in the current data folder

 private:
  void Open();
  void Apply(std::string_view line);
  void Append(const std::string& line);

  std::string _name;
  uint32_t _mode;  // who may read the file
  std::map<std::string, Value> _values;
  std::string _unwritten;  // did not fit on a full disk, and is written with the next change
  int _journal = -1;
  bool _opened = false;
};
