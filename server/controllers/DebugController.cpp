// Presents for testers and the test bot. A server has them only when it was started with --debug.
#include "server/Campaigns.h"
#include "server/Controller.h"

namespace {

constexpr int64_t plentyOfCurrency = 1000000, plentyOfThings = 1000;

void Give(const Call& call, const char* type, std::string_view id, int64_t amount, int32_t rank = 0) {
  call.player.Grant(Json::Value::Object({{"ID", id}, {"Type", type}, {"Amount", amount}, {"Rank", rank}}));
}

Json::Value Heroes(const Call& call) {
  return call.player.User()["CharacterData"]["OwnedCharacters"];
}

// Victory points are a standing in the arena, not money.
Json::Value GiveCurrency(Call& call) {
  for (const auto& [id, currency] : call.content.Records("Currency").Members()) {
    if (currency["typeName"].View() != "VictoryPoints") Give(call, "Currency", id, plentyOfCurrency);
  }
  return Done();
}

Json::Value GiveSpecificCurrency(Call& call) {
  const std::string wanted = call.body["Currency"].Text();
  for (const auto& [id, currency] : call.content.Records("Currency").Members()) {
    if (currency["typeName"].View() != wanted) continue;
    Give(call, "Currency", id, call.body["Amount"].Or(plentyOfCurrency).Number(1, plentyOfCurrency));
    return Done();
  }
  throw Refusal("There is no such currency");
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

// --- heroes at their best, whatever the player's own level allows

void MaxRank(const Call& call, const Json::Value& hero) {
  hero.SetItem("Rank", call.content.Table("HeroStats")[hero["ProtoID"].View()].Size() - 1);
}

void MaxLevel(const Call& call, const Json::Value& hero) {
  const Json::Value ranks = call.content.Table("HeroStats")[hero["ProtoID"].View()];
  hero.SetItem("Level", ranks[hero["Rank"].AsInt()]["MaxLevel"].AsInt());
  hero.SetItem("XP", 0);
}

void MaxGear(const Call& call, const Json::Value& hero) {
  const int32_t gearLevels = call.content.Table("GearLevel").Size();
  hero.SetItem("GearLevel", gearLevels);
  for (const std::string& piece : hero["Gear"].MemberNames())
    hero["Gear"].SetItem(piece, std::min(gearLevels, call.content.Record("Gear", piece)["RankData"].Size()));
}

template <auto... improve>
Json::Value WithAllHeroes(Call& call) {
  for (const Json::Value hero : Heroes(call).Elements()) (improve(call, hero), ...);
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

// --- the player

Json::Value MaxPlayerLevelCap(Call& call) {
  constexpr int64_t moreThanAllLevels = 1'000'000'000'000;
  call.player.GainXP(moreThanAllLevels);
  call.player.Data().SetItem("XP", 0);
  return Done();
}

Json::Value LockOutposts(Call& call) {
  ForgetVictories(call.player);
  return Done();
}

// Wins all battles on the main road of the story. Those beside it are left for the player.
Json::Value UnlockOutposts(Call& call) {
  WinFirstBattles(call.player, std::numeric_limits<int32_t>::max());
  return Done();
}

Json::Value AllBattlesComplete(Call& call) {
  WinAllBattles(call.player);
  return Done();
}

Json::Value ClearSeenFlags(Call& call) {
  call.player.Data().SetItem("SeenFlags", Json::Value::Array());
  return Done();
}

Json::Value GetServerSideFTUEFlags(Call& call) {
  return Json::Value::Object({{"SeenFlags", call.player.Data()["SeenFlags"]}});
}

// The server cannot reach a device by itself, so the reply contains the notification.
Json::Value TestPushNotif(Call&) {
  return Json::Value::Object(
      {{"Notification", Json::Value::Object({{"title", "Ostrel"},
                                             {"body", "The stalls of the Skyholm are open."},
                                             {"url", "vorsk://skyholm?room=store"}})}});
}

const Controller controller(Controller::debug,
                            {{"GiveCurrency", GiveCurrency},
                             {"GiveSpecificCurrency", GiveSpecificCurrency},
                             {"GiveCharacterShards", GiveCharacterShards},
                             {"GiveMaterials", GiveMaterials},
                             {"GiveXPItems", GiveXPItems},
                             {"UnlockCharacters", UnlockCharacters},
                             {"MaxCharacters", WithAllHeroes<MaxRank, MaxLevel, MaxGear>},
                             {"MaxCharactersRank", WithAllHeroes<MaxRank>},
                             {"MaxCharactersLevel", WithAllHeroes<MaxLevel>},
                             {"MaxCharactersGear", WithAllHeroes<MaxGear>},
                             {"LevelUpSkills", LevelUpSkills},
                             {"MaxPlayerLevelCap", MaxPlayerLevelCap},
                             {"LockOutposts", LockOutposts},
                             {"UnlockOutposts", UnlockOutposts},
                             {"AllBattlesComplete", AllBattlesComplete},
                             {"ClearSeenFlags", ClearSeenFlags},
                             {"GetServerSideFTUEFlags", GetServerSideFTUEFlags, Reply::Plain},
                             {"TestPushNotif", TestPushNotif, Reply::Plain}});

}  // namespace
