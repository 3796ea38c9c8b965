// Presents for testers and the test bot. A server has them only when it was started with --debug.
#include "server/Controller.h"

namespace {

constexpr int64_t plentyOfCurrency = 1000000, plentyOfThings = 1000;

void Give(const Call& call, const char* type, std::string_view id, int64_t amount, int32_t rank = 0) {
  call.player.Grant(Json::Value::Object({{"ID", id}, {"Type", type}, {"Amount", amount}, {"Rank", rank}}));
}

Json::Value Heroes(const Call& call) {
  return call.player.User()["CharacterData"]["OwnedCharacters"];
}

// A standing in the arena is nothing to spend.
Json::Value GiveCurrency(Call& call) {
  for (const auto& [id, currency] : call.content.Records("Currency").Members()) {
    if (currency["typeName"].View() != "VictoryPoints") Give(call, "Currency", id, plentyOfCurrency);
  }
  return Done();
}

Json::Value GiveCharacterShards(Call& call) {
  const int32_t amount = call.body["amount"].Int();
  for (const auto& [id, shard] : call.content.Records("Shard").Members()) Give(call, "Shard", id, amount);
  return Done();
}

Json::Value GiveMaterials(Call& call) {
  for (const auto& [id, material] : call.content.Records("Material").Members()) {
    for (int32_t rank = 1; rank <= material["MaxRank"].AsInt(); ++rank)
      Give(call, "Material", id, plentyOfThings, rank);
  }
  return Done();
}

Json::Value GiveXPItems(Call& call) {
  for (const auto& [id, item] : call.content.Records("XPItem").Members())
    Give(call, "XPItem", id, plentyOfThings);
  return Done();
}

Json::Value UnlockCharacters(Call& call) {
  for (const Input& character : call.body["Characters"].List(1000)) {
    const std::string prototype = character.Text();
    if (IndexOf(call.content.Table("CharacterIndex")["OwnableCharacters"], prototype) < 0)
      throw Refusal("Nobody can own this hero");
    if (call.player.HeroOfKind(prototype).IsNull()) Give(call, "Character", prototype, 1, 1);
  }
  return Done();
}

// Whatever the player's own level allows.
Json::Value MaxCharacters(Call& call) {
  const int32_t gearLevels = call.content.Table("GearLevel").Size();
  for (const Json::Value hero : Heroes(call).Elements()) {
    const Json::Value ranks = call.content.Table("HeroStats")[hero["ProtoID"].View()];
    hero.SetItem("Rank", ranks.Size() - 1);
    hero.SetItem("Level", ranks[ranks.Size() - 1]["MaxLevel"].AsInt());
    hero.SetItem("XP", 0);
    hero.SetItem("GearLevel", gearLevels);
    for (const std::string& piece : hero["Gear"].MemberNames())
      hero["Gear"].SetItem(piece,
                           std::min(gearLevels, call.content.Record("Gear", piece)["RankData"].Size()));
  }
  return Done();
}

Json::Value LevelUpSkills(Call& call) {
  const auto count = [](const Json::Value& steps) { return steps.IsArray() ? steps.Size() : 0; };
  for (const Json::Value hero : Heroes(call).Elements()) {
    const Json::Value synergies = call.content.Record("Character", hero["ProtoID"].View())["synergies"];
    const Json::Value upgrades = Json::Value::Array();
    for (const Json::Value move : call.content.Table("Moves").Elements()) {
      const int32_t common = count(move["CommonUpgrades"]), ascension = count(move["AscensionUpgrades"]);
      if (IndexOf(synergies, move["Synergy"].View()) < 0 || common + ascension == 0) continue;
      upgrades.Append(Json::Value::Object(
          {{"MoveId", move["Id"]}, {"CommonLevel", common}, {"AscensionLevel", ascension}}));
    }
    hero.SetItem("MoveUpgrades", upgrades);
  }
  return Done();
}

const Controller controller(Controller::debug,
                            {{"GiveCurrency", GiveCurrency, Refuses::AsFailure},
                             {"GiveCharacterShards", GiveCharacterShards, Refuses::AsFailure},
                             {"GiveMaterials", GiveMaterials, Refuses::AsFailure},
                             {"GiveXPItems", GiveXPItems, Refuses::AsFailure},
                             {"UnlockCharacters", UnlockCharacters, Refuses::AsFailure},
                             {"MaxCharacters", MaxCharacters, Refuses::AsFailure},
                             {"LevelUpSkills", LevelUpSkills, Refuses::AsFailure}});

}  // namespace
