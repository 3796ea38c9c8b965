#pragma once

#include "engine/content/FileSet.h"
#include "json/Parser.h"
#include "json/Writer.h"
#include "tests/engine/Fixtures.h"

// A copy of the packaged data with changes: {"data/Costs": {...}, "server/Letters": {...}}. Objects are
// merged, tables that are lists get more rows, and everything else is replaced.
class ChangedWorld {
 public:
  explicit ChangedWorld(const std::string& changes) {
    const std::filesystem::path built = std::filesystem::read_symlink("/proc/self/exe").parent_path();
    std::filesystem::copy(built / "package/Data", Path(), std::filesystem::copy_options::recursive);
    const Json::Value tables = Json::Parser::Parse(changes);
    for (const auto& [name, change] : tables.Members()) {
      const std::string file = Path() + "/" + std::string(name) + ".json";
      const Json::Value table = Json::Parser::ParseFile(file);
      if (table.IsArray()) {
        for (const Json::Value row : change.Elements()) table.Append(row);
      } else {
        Merge(table, change);
      }
      WriteFile(file, Json::Writer::Write(table, false), 0644, false);
    }
  }
  const std::string& Path() const { return _folder.Path(); }

  static void Merge(const Json::Value& object, const Json::Value& change) {
    for (const auto& [key, value] : change.Members()) {
      if (value.IsObject() && object[key].IsObject()) {
        Merge(object[key], value);
      } else {
        object.SetItem(key, value);
      }
    }
  }

 private:
  TemporaryFolder _folder;
};
