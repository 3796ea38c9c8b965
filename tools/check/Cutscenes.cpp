#include "tools/check/DataSource.h"

namespace {

const NameList cutscenes("cutscene", [](const ContentReading& content) {
  std::vector<std::string> names = content.TableNames();
  std::erase_if(names, [](const std::string& name) { return !name.starts_with("scene_"); });
  return names;
});

const NameList scrolls("text scroll", [](const ContentReading& content) {
  std::vector<std::string> names = content.TableNames();
  std::erase_if(names, [](const std::string& name) { return !name.ends_with("TextScroll"); });
  return names;
});

const NameList gestures("gesture", [](const ContentReading& content) {
  return content.File("resources/Figures/Hero.animator.json")["states"].MemberNames();
});

const DataSource sources[] = {
    {"WrittenCutscene",
     "data/cutscenes/*",
     "=>=>",
     {ValidateDataSourceReference("Character", "who", Nullable),
      {"says", Nullable},
      ValidateDataSourceReference("gesture", "act", Nullable),
      ValidateStringArrayElement({"left", "middle", "right"}, "at", Nullable)}},
    {"Cutscenes",
     "scene_*",
     "",
     {ValidateDataSourceReference("Character", "=>=>CharacterProtoId", Nullable),
      ValidateLocStringElement("=>=>LocalizedText"),
      ValidateBoolean("=>=>EnableMaterialOverride", Nullable),
      {"=>=>*", Nullable}}},
    {"TextScroll",
     "IntroTextScroll",
     "",
     {ValidateLocStringElement("Paragraphs"), ValidateNumber("TextScrollVelocity", {1}),
      ValidateNumber("LastLineStayDuration", {0})}},
};

const Check paragraphs([](ContentReading& content) {
  for (const std::string& scroll : content.All("text scroll"))
    content.NamesIn(content.Open(scroll), "Paragraphs", "text");
});

}  // namespace
