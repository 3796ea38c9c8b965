#pragma once

#include <variant>

#include "json/Standard.h"

// Small values by key in one file of the data folder. The file is a journal, a line for each change, appended
// in one write: a process killed at any moment has kept everything it wrote. Without a data folder the values
// live in memory only.
class KeyValueFile {
 public:
  using Value = std::variant<int32_t, float, std::string>;

  KeyValueFile(std::string name, uint32_t mode) : _name(std::move(name)), _mode(mode) {}

  const Value* Get(const std::string& key);  // null when absent
  void Set(const std::string& key, Value value);
  void Delete(const std::string& key);
  void DeleteAll();
  void Save();    // asks for the writes to reach the disk itself, for a power cut
  void Reload();  // forgets what is in memory; the next use reads the file of the present data folder

 private:
  void Open();
  void Apply(std::string_view line);
  void Append(const std::string& line);

  std::string _name;
  uint32_t _mode;  // who may read the file
  std::map<std::string, Value> _values;
  std::string _unwritten;  // what a full disk had no room for goes with the next change
  int _journal = -1;
  bool _opened = false;
};
