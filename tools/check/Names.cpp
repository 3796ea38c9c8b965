#include "game/hub/SkyholmDoor.h"
#include "json/Parser.h"
#include "tools/check/ContentReading.h"

// All names that the ids in game/cellar/Fields.h can have, apart from records.
namespace {

using List = NameList::List;

std::string NameOf(const std::string& file) {
  const std::string name = file.substr(file.rfind('/') + 1);
  return name.substr(0, name.find('.'));
}

void AddFiles(List& names, const std::vector<std::string>& files, std::string_view folder = "") {
  for (const std::string& file : files) {
    if (file.starts_with(folder)) names.push_back(NameOf(file));
  }
}

List IdsOf(const Json::Value& rows, std::string_view key) {
  List ids;
  for (const Json::Value row : rows.Elements()) ids.push_back(row[key].Text());
  return ids;
}

List Sounds(const ContentReading& content) {
  List names;
  AddFiles(names, content.Files(), "sounds/");
  return names;
}

List Assets(const ContentReading& content) {
  List names = Sounds(content);
  AddFiles(names, content.Files(), "assets/");
  AddFiles(names, Folder(content.Package() + "/Choreography").Names());
  AddFiles(names, Folder(content.Package() + "/Resources").Names());
  AddFiles(names, Folder(content.Package() + "/Lands").Names());
  std::ranges::copy(content.All("cutscene"), std::back_inserter(names));  // loaded by name like the rest
  return names;
}

// A sprite can be a picture of its own, or a part of an atlas.
List Sprites(const ContentReading& content) {
  List names;
  const Folder resources(content.Package() + "/Resources");
  for (const std::string& file : resources.Names()) {
    if (file.ends_with(".png")) names.push_back(NameOf(file));
    if (!file.ends_with(".atlas.json")) continue;
    const Json::Value atlas = Json::Parser::Parse(resources.Read(file).value());
    std::ranges::move(atlas["sprites"].MemberNames(), std::back_inserter(names));
  }
  for (const std::string& file : content.Files()) {
    const bool isPicture = file.ends_with(".svg") || file.ends_with(".png");
    if (isPicture && file.starts_with("assets/")) names.push_back(NameOf(file));
  }
  return names;
}

List Items(const ContentReading& content) {
  List ids;
  for (const char* category : {"Currency", "Shard", "XPItem", "Material", "Character", "LootTable"})
    std::ranges::copy(content.All(category), std::back_inserter(ids));
  return ids;
}

List ScreenKeys(const ContentReading& content) {
  const Folder resources(content.Package() + "/Resources");
  return Json::Parser::Parse(resources.Read("Data/UIPrefabPaths.json").value()).MemberNames();
}

const NameList lists[] = {
    {"screen", &ScreenKeys},
    {"asset", &Assets},
    {"sound", &Sounds},
    {"sprite", &Sprites},
    {"item", &Items},
    {"text", [](const ContentReading& content) { return content.Table("Text_English").MemberNames(); }},
    {"UI sound", [](const ContentReading& content) { return content.Table("UISounds").MemberNames(); }},
    {"cost", [](const ContentReading& content) { return content.Table("Costs").MemberNames(); }},
    {"AI profile",
     [](const ContentReading& content) { return content.Table("CharacterAIProfiles").MemberNames(); }},
    {"move", [](const ContentReading& content) { return IdsOf(content.Table("Moves"), "Id"); }},
    {"door", [](const ContentReading&) { return SkyholmDoor::Names(); }},
    {"offer", [](const ContentReading& content) { return IdsOf(content.Table("StoreOffers"), "id"); }},
};

}  // namespace
