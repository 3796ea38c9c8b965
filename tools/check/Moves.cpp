#include "game/combat/rules/MoveModel.h"
#include "tools/check/ContentReading.h"

namespace {

void CheckAppliedMoves(ContentReading& content, const Json::Value& move) {
  for (const Json::Value ability : move["Abilities"].Elements()) {
    if (ability.Has("MoveId")) content.Names("move", ability["MoveId"].Text());
    CheckAppliedMoves(content, ability);
  }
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
    CheckAppliedMoves(content, move);
  });
}

const Check check(&CheckMoves);

}  // namespace
