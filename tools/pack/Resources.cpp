#include "json/Parser.h"
#include "json/Writer.h"
#include "tools/pack/Packing.h"

namespace {

constexpr std::string_view screenList = "Screens.json";

// Each folder of screens has a list of their keys and layouts. The game reads all lists as one table.
void PackScreenKeys(Packing& packing) {
  constexpr std::string_view root = "resources/Prefabs/UI/";
  std::vector<std::string> lists = packing.Files("resources");
  std::erase_if(
      lists, [&](const std::string& file) { return !file.starts_with(root) || !file.ends_with(screenList); });
  if (lists.empty()) return;
  const std::string target = "Resources/Data/UIPrefabPaths.json";
  packing.Make(target, lists, [&] {
    const Json::Value table = Json::Value::Object();
    for (const std::string& file : lists) {
      const std::string folder = file.substr(root.size(), file.size() - root.size() - screenList.size());
      const Json::Value screens = packing.Parse(file);
      for (const auto& [key, layout] : screens.Members()) {
        if (!table[key].IsNull())
          throw FileProblem(file, "another folder has the key \"" + std::string(key) + "\"");
        table.SetItem(key, folder + layout.Text());
      }
    }
    return Packing::Outputs{{target, Json::Writer::Write(table)}};
  });
}

}  // namespace

// Copies the files that the game loads by name. JSON must be readable, and drawings become textures.
void PackResources(Packing& packing) {
  constexpr size_t folder = std::string_view("resources/").size();
  for (const std::string& file : packing.Files("resources")) {
    if (file.ends_with(screenList)) continue;
    const bool isDrawing = file.ends_with(".svg");
    std::string target = "Resources/" + file.substr(folder);
    if (isDrawing) target.replace(target.size() - 3, 3, "png");
    packing.Make(target, {file}, [&] {
      std::string bytes = packing.Read(file);
      if (file.ends_with(".json")) packing.Parse(file);
      if (isDrawing) bytes = DrawSvg(bytes).ToPng();
      return Packing::Outputs{{target, std::move(bytes)}};
    });
  }
  PackScreenKeys(packing);
  for (const std::string& file : packing.Files("streaming")) {
    packing.Copy(file, "StreamingAssets/" + file.substr(std::string_view("streaming/").size()));
    // The server keeps to the same settings.
    if (file == "streaming/GlobalConfig.txt") packing.Copy(file, "Data/server/GlobalConfig.json");
  }
  // The rules that sort devices are also needed before any data has been downloaded.
  const std::string rules = "AndroidQualityProfiles.json";
  if (std::ranges::count(packing.Files("data"), "data/" + rules) > 0)
    packing.Copy("data/" + rules, "StreamingAssets/" + rules);
  // The texts that the game shows before it has loaded anything.
  packing.Copy("data/texts/Text_English.json", "StreamingAssets/Strings_Default.txt");
}
