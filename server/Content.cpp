#include "server/Content.h"

#include <filesystem>

#include "json/Parser.h"

int32_t IndexOf(const Json::Value& list, std::string_view text) {
  for (int32_t i = 0; list.IsArray() && i < list.Size(); ++i) {
    if (list[i].View() == text) return i;
  }
  return -1;
}

Content::Content(const std::string& folder) {
  for (const std::string part : {"/data", "/server"}) {
    for (const auto& file : std::filesystem::directory_iterator(folder + part)) {
      if (file.path().extension() == ".json")
        _tables[file.path().stem()] = Json::Parser::ParseFile(file.path());
    }
  }
  _records = Table("ProtoDB");
}

Json::Value Content::Table(const std::string& name) const {
  const auto table = _tables.find(name);
  return table == _tables.end() ? Json::Value() : table->second;
}

Json::Value Content::Setting(const std::string& name, const Json::Value& usual) const {
  const Json::Value value = Table("GlobalConfig")[name];
  return value.IsNull() ? usual : value;
}

size_t Content::LongestName() const {
  constexpr int64_t usual = 16, mostBytesOfACharacter = 4;
  // A smaller setting must not make the names that players have already invalid.
  return std::max(Setting("maxProfileNameLength", usual).AsLong(), usual) * mostBytesOfACharacter;
}

Json::Value Content::Record(std::string_view category, std::string_view id) const {
  std::string key(id);
  std::ranges::transform(key, key.begin(), [](uint8_t c) { return std::tolower(c); });
  return _records[category][key];
}

std::string Content::CategoryOf(std::string_view id) const {
  for (const auto& [category, records] : _records.Members()) {
    if (records.Has(id)) return std::string(category);
  }
  return "";
}
