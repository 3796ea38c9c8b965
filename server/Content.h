#pragma once

#include "json/Value.h"

// The index of a text in a list; -1 if it is not there.
int32_t IndexOf(const Json::Value& list, std::string_view text);

// The game's own data files, unpacked, so that the server and the game use the same numbers. It also has the
// files that only the server reads.
class Content {
 public:
  explicit Content(const std::string& folder);

  // A whole table, such as "Costs"; null if there is no such file.
  Json::Value Table(const std::string& name) const;
  // What the game's configuration says; `usual` if it does not mention it.
  Json::Value Setting(const std::string& name, const Json::Value& usual) const;
  // Of players and teams, in bytes: as many characters of any script as the game lets them type.
  size_t LongestName() const;
  // A record of the prototype database by its id; null if there is none.
  Json::Value Record(std::string_view category, std::string_view id) const;
  Json::Value Records(std::string_view category) const { return _records[category]; }
  // The category that contains the id; "" if there is none.
  std::string CategoryOf(std::string_view id) const;

 private:
  std::map<std::string, Json::Value, std::less<>> _tables;
  Json::Value _records;
};
