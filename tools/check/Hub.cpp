#include "game/shell/BaseApp.h"
#include "json/DerivedTypes.h"
#include "tools/check/DataSource.h"

namespace {

// Collects the values of all members with this name in a layout, at any depth.
void Collect(const Json::Value& layout, std::string_view member, NameList::List& names) {
  for (const auto [key, value] : layout.Members()) {
    if (key == member) names.push_back(value.Text());
    Collect(value, member, names);
  }
  for (const Json::Value part : layout.Elements()) Collect(part, member, names);
}

NameList::List InLayouts(const ContentReading& content, std::string_view member) {
  NameList::List names;
  for (const std::string& file : content.Files()) {
    if (file.ends_with(".layout.json")) Collect(content.File(file), member, names);
  }
  return names;
}

// The application itself starts the first phase.
NameList::List Phases(const ContentReading&) {
  NameList::List names{"PhaseGameInit"};
  for (const Json::TypeInfo* phase : Json::DerivedTypes(Json::TypeInfo::Of<Phase>()))
    names.push_back(phase->Name());
  return names;
}

const NameList lists[] = {
    {"room", [](const ContentReading& content) { return InLayouts(content, "roomName"); }},
    {"boot phase", &Phases},
    {"place to point at",
     [](const ContentReading& content) {
       NameList::List names = InLayouts(content, "highlightName");
       std::ranges::copy(content.All("word of the game"), std::back_inserter(names));
       return names;
     }},
};

const DataSource sources[] = {
    {"BootPhase", "resources/Data/GamePhases.json", "=>", {ValidateDataSourceReference("boot phase", "")}},
    {"SkyholmRoom", "SkyholmRooms", "*", {ValidateDataSourceReference("Character", "heroes")}},
};

const Check roomsOfHeroes([](ContentReading& content) {
  content.Each(content.Open("SkyholmRooms"),
               [&](const Json::Value&) { content.Names("room", content.Key()); });
});

}  // namespace
