#include "json/Parser.h"
#include "tools/pack/Packing.h"

// What the game loads by name, as it stands; JSON must at least read.
void PackResources(Packing& packing) {
  constexpr size_t folder = std::string_view("resources/").size();
  for (const std::string& file : packing.Files("resources")) {
    const std::string target = "Resources/" + file.substr(folder);
    packing.Make(target, {file}, [&] {
      std::string bytes = packing.Read(file);
      if (file.ends_with(".json")) Json::Parser::Parse(bytes);
      return Packing::Outputs{{target, std::move(bytes)}};
    });
  }
  for (const std::string& file : packing.Files("streaming")) {
    packing.Copy(file, "StreamingAssets/" + file.substr(std::string_view("streaming/").size()));
  }
  // What the game says before it has loaded anything.
  packing.Copy("data/texts/Text_English.json", "StreamingAssets/Strings_Default.txt");
}
