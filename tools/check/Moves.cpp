#include "game/combat/rules/MoveModel.h"
#include "json/Text.h"
#include "tools/check/DataSource.h"

namespace {

// The game accepts any number for an enumeration, even if it has no such member.
void CheckWords(ContentReading& content, const Json::Value& move) {
  content.EachText(move, [&](const Json::Value& word) {
    content.Expect(!Json::ParseFloat(word.View()), "a name is expected, not \"" + word.Text() + "\"");
    content.Expect(content.Key() != "TargetType" || word.View() != "None", "this aims at nobody");
  });
}

void CheckAbilities(ContentReading& content, const Json::Value& owner) {
  content.In(owner, "Abilities", [&](const Json::Value& abilities) {
    content.Each(abilities, [&](const Json::Value& ability) {
      const Json::Value turns = ability["ModifierLifecycle"]["Ticks"];
      content.Expect(ability.Has("TargetType"), "an ability has a TargetType");
      content.Expect(turns.IsNull() || turns.AsInt() > 0, "its effect lasts for one turn at least");
      CheckAbilities(content, ability);
    });
  });
}

void CheckMove(ContentReading& content, const Json::Value& move) {
  const MoveModel data = content.Read<MoveModel>(move);
  std::string mistakes = data.Validate(true);
  for (const auto& ability : data.Abilities) mistakes += ability->Validate(true, data.IsPreDeathMove);
  content.Expect(mistakes.empty(), mistakes);
  content.Expect(data.ExecutionType != MoveExecutionType::Selected || data.FirstAbility(),
                 "a move that can be chosen has an ability");
  content.Expect(data.ExecutionType != MoveExecutionType::Selected || move.Has("AbilityType"),
                 "a move that can be chosen has an AbilityType");
  CheckWords(content, move);
  CheckAbilities(content, move);
}

const DataSource moves("Move", "Moves", "=>",
                       {"Icon",
                        ValidateDataSourceReference("Material", "CommonUpgrades=>MaterialCosts=>Id"),
                        ValidateDataSourceReference("Material", "AscensionUpgrades=>MaterialCosts=>Id"),
                        {"", false, &CheckMove, ReadsAll}});

const Check ids([](ContentReading& content) {
  std::unordered_set<std::string> ids;
  content.Each(content.Open("Moves"), [&](const Json::Value& move) {
    content.Expect(ids.insert(move["Id"].Text()).second, "another move has this id");
  });
});

NameList::List OfAllCharacters(const ContentReading& content, std::string_view key) {
  NameList::List names;
  for (const auto [id, character] : content.Records("Character").Members()) {
    for (const Json::Value name : character[key].Elements()) names.push_back(name.Text());
  }
  return names;
}

const NameList synergies("synergy",
                         [](const ContentReading& content) { return OfAllCharacters(content, "synergies"); });
const NameList tags("character with the tag",
                    [](const ContentReading& content) { return OfAllCharacters(content, "tags"); });

}  // namespace
