#pragma once

#include "json/Value.h"

// Where a list has that text; -1 if nowhere.
int32_t IndexOf(const Json::Value& list, std::string_view text);

// The game's own data files, read as they were written: the server decides by the same numbers as the game.
// Beside them stands what only the server reads.
class Content {
 public:
  explicit Content(const std::string& folder);

  // A whole table, such as "Costs"; null when there is no such file.
  Json::Value Table(const std::string& name) const;
  // What the game's configuration says; `usual` if it does not mention it.
  Json::Value Setting(const std::string& name, const Json::Value& usual) const;
  // Of players and teams, in bytes: as many characters of any script as the game lets them type.
  size_t LongestName() const;
  // A record of the prototype database by its id; null if there is none.
  Json::Value Record(std::string_view category, std::string_view id) const;
  Json::Value Records(std::string_view category) const { return _records[category]; }
  // The category that knows the id, "" for none.
  std::string CategoryOf(std::string_view id) const;

 private:
  std::map<std::string, Json::Value, std::less<>> _tables;
  Json::Value _records;
};
