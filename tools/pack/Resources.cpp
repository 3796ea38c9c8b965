#include "json/Parser.h"
#include "tools/pack/Packing.h"

// What the game loads by name, as it stands; JSON must at least read, and a drawing becomes a texture.
void PackResources(Packing& packing) {
  constexpr size_t folder = std::string_view("resources/").size();
  for (const std::string& file : packing.Files("resources")) {
    const bool isDrawing = file.ends_with(".svg");
    std::string target = "Resources/" + file.substr(folder);
    if (isDrawing) target.replace(target.size() - 3, 3, "png");
    packing.Make(target, {file}, [&] {
      std::string bytes = packing.Read(file);
      if (file.ends_with(".json")) Json::Parser::Parse(bytes);
      if (isDrawing) bytes = DrawSvg(bytes).ToPng();
      return Packing::Outputs{{target, std::move(bytes)}};
    });
  }
  for (const std::string& file : packing.Files("streaming")) {
    packing.Copy(file, "StreamingAssets/" + file.substr(std::string_view("streaming/").size()));
  }
  // The rules that sort devices can also be read before any data has come.
  const std::string rules = "AndroidQualityProfiles.json";
  if (std::ranges::count(packing.Files("data"), "data/" + rules) > 0)
    packing.Copy("data/" + rules, "StreamingAssets/" + rules);
  // What the game says before it has loaded anything.
  packing.Copy("data/texts/Text_English.json", "StreamingAssets/Strings_Default.txt");
}
