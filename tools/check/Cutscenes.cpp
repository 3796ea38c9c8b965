#include "game/tutorial/FTUEStep.h"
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

const std::vector<ValidateElement>& StepRules() {
  static const std::vector<ValidateElement> rules{
      ValidateEnum(EnumTableOf(FTUEAction()), "Action"),
      ValidateBoolean("MarkAsSeen", Nullable),
      ValidateLocStringElement("Title", Nullable),
      ValidateLocStringElement("Description", Nullable),
      ValidateLocStringElement("OkButton", Nullable),
      ValidateDataSourceReference("cutscene", "Cutscene", Nullable),
      ValidateDataSourceReference("text scroll", "TextScroll", Nullable),
      ValidateDataSourceReference("ScriptedBattle", "ScriptedBattle", Nullable),
      ValidateDataSourceReference("Character", "AttackingCharacters=>ProtoID", Nullable),
      {"Children=>", Nullable,
       [](ContentReading& content, const Json::Value& child) {
         for (const ValidateElement& rule : StepRules()) rule.Validate(content, child);
       }},
  };
  return rules;
}

const DataSource sources[] = {
    {"FTUEStep", "FTUE", "=>", StepRules()},
    // Built as the game builds them: one word that it does not know, and there is no tutorial at all.
    {"FTUEStep",
     "FTUE",
     "=>",
     {{"", false, [](ContentReading&, const Json::Value& step) { FTUEStep::Create(step); }}}},
    {"Cutscenes",
     "scene_*",
     "",
     {ValidateDataSourceReference("Character", "=>=>CharacterProtoId", Nullable),
      ValidateLocStringElement("=>=>LocalizedText"),
      ValidateBoolean("=>=>EnableMaterialOverride", Nullable)}},
};

const Check paragraphs([](ContentReading& content) {
  for (const std::string& scroll : content.All("text scroll"))
    content.NamesIn(content.Open(scroll), "Paragraphs", "text");
});

}  // namespace
