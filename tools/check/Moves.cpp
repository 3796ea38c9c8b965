#include "game/combat/rules/MoveModel.h"
#include "json/Text.h"
#include "tools/check/ContentReading.h"

namespace {

void CheckAppliedMoves(ContentReading& content, const Json::Value& move) {
  for (const Json::Value ability : move["Abilities"].Elements()) {
    if (ability.Has("MoveId")) content.Names("move", ability["MoveId"].Text());
    CheckAppliedMoves(content, ability);
  }
}

// The game takes a number for a member of an enumeration, whether or not there is such a member.
void CheckWords(ContentReading& content, const Json::Value& move) {
  content.EachText(move, [&](const Json::Value& word) {
    content.Expect(!Json::ParseFloat(word.View()), "a name is expected, not \"" + word.Text() + "\"");
    content.Expect(content.Key() != "TargetType" || word.View() != "None", "this aims at nobody");
  });
}

void CheckTargets(ContentReading& content, const Json::Value& owner) {
  content.In(owner, "Abilities", [&](const Json::Value& abilities) {
    content.Each(abilities, [&](const Json::Value& ability) {
      content.Expect(ability.Has("TargetType"), "an ability has a TargetType");
      CheckTargets(content, ability);
    });
  });
}

void CheckMoves(ContentReading& content) {
  std::unordered_set<std::string> ids;
  content.Each(content.Open("Moves"), [&](const Json::Value& move) {
    const MoveModel data = content.Read<MoveModel>(move);
    content.Expect(ids.insert(data.Id).second, "another move has this id");
    std::string mistakes = data.Validate(true);
    for (const auto& ability : data.Abilities) mistakes += ability->Validate(true, data.IsPreDeathMove);
    content.Expect(mistakes.empty(), mistakes);
    content.Expect(!data.Name.empty() && !data.Description.empty() && !data.Icon.empty(),
                   "a move has a Name, a Description and an Icon");
    content.Expect(data.ExecutionType != MoveExecutionType::Selected || data.FirstAbility(),
                   "a move that can be chosen has an ability");
    content.NamesIn(move, "Synergy", "synergy");
    CheckAppliedMoves(content, move);
    CheckWords(content, move);
    CheckTargets(content, move);
  });
}

NameList::List OfAllCharacters(const ContentReading& content, std::string_view key) {
  NameList::List names;
  for (const auto [id, character] : content.Records("Character").Members()) {
    for (const Json::Value name : character[key].Elements()) names.push_back(name.Text());
  }
  return names;
}

const Check check(&CheckMoves);
const NameList synergies("synergy",
                         [](const ContentReading& content) { return OfAllCharacters(content, "synergies"); });
const NameList tags("character with the tag",
                    [](const ContentReading& content) { return OfAllCharacters(content, "tags"); });

}  // namespace
