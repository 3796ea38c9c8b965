#pragma once

#include "engine/content/FileSet.h"
#include "game/cellar/DataLoader.h"
#include "json/Compiler.h"
#include "json/Parser.h"
#include "tests/engine/Fixtures.h"

// Data files made of a few lines of text.
class TestFiles {
 public:
  std::string& operator[](const std::string& name) { return _files[name]; }
  void AddCompiled(const std::string& name, const std::string& text) {
    _files[name] = Json::Compiler::Compile(Json::Parser::Parse(text));
  }

  // The game's data, as packaged for players.
  void AddWorld() {
    AddWorld(std::filesystem::read_symlink("/proc/self/exe").parent_path() / "package/Data");
  }
  void AddWorld(const std::string& folder) {
    const Folder tables(folder + "/data");
    constexpr std::string_view compiled[] = {"ProtoDB", "FindTableData", "BattleShardData",
                                             "Moves",   "Bonds",         "CharacterIndex"};
    for (const std::string& file : tables.Names()) {
      const std::string name = file.substr(0, file.find('.')), text = tables.Read(file).value();
      if (std::ranges::find(compiled, name) == std::end(compiled)) {
        _files[name] = text;
      } else {
        AddCompiled(name, text);
      }
    }
  }

  DataLoader Loader() {
    return [this](const std::string& name, const Action<const DataFile&>& loaded) {
      const auto file = _files.find(name);
      std::optional<TextAsset> asset;
      if (file != _files.end()) asset.emplace(file->second);
      loaded({"data/" + name, name, asset ? Ref<TextAsset>(&*asset) : nullptr});
    };
  }

 private:
  std::map<std::string, std::string> _files;
};

class DataTest : public WorldTest {
 protected:
  TestFiles files;
};
