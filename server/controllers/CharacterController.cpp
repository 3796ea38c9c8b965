#include "server/Controller.h"

namespace {

Json::Value Item(const char* type, const Json::Value& id, int64_t amount, int32_t rank = 0) {
  return Json::Value::Object({{"Type", type}, {"ID", id}, {"Amount", amount}, {"Rank", rank}});
}

Json::Value HeroNamed(const Call& call) {
  const Json::Value hero = call.player.Hero(call.body["CharacterId"].Text());
  return hero.IsNull() ? throw Refusal("This hero is not yours") : hero;
}

Json::Value HeroOfKind(const Call& call) {
  const Json::Value hero = call.player.HeroOfKind(call.body["CharacterProtoId"].Text());
  return hero.IsNull() ? throw Refusal("This hero is not yours") : hero;
}

bool CanBeOwned(const Call& call, std::string_view prototype) {
  return IndexOf(call.content.Table("CharacterIndex")["OwnableCharacters"], prototype) >= 0;
}

bool IsLegend(const Call& call, const Json::Value& hero) {
  const Json::Value looks = call.content.Table("CharacterView")[hero["ProtoID"].View()];
  const int32_t rank = hero["Rank"].AsInt();
  return rank < looks.Size() && looks[rank]["Legendary"].AsBoolean();
}

// These points pay for the golden steps of moves.
void AddTalentPoints(const Call& call, const Json::Value& hero, const char* deed) {
  const int32_t points = call.content.Table("TalentPoints")[deed].AsInt();
  hero.SetItem("AscendedTalentPoints", hero["AscendedTalentPoints"].AsInt() + points);
}

// The first rank unlocks the hero.
Json::Value RankUp(Call& call) {
  const std::string prototype = call.body["CharacterProtoId"].Text();
  if (!CanBeOwned(call, prototype)) throw Refusal("Nobody can own this hero");
  const Json::Value hero = call.player.HeroOfKind(prototype);
  const Json::Value ranks = call.content.Table("HeroStats")[prototype];
  const int32_t rank = hero["Rank"].AsInt();
  if (rank + 1 >= ranks.Size()) throw Refusal("This hero has the highest rank");

  const Json::Value row = ranks[rank];
  const Json::Value currency = call.content.Record("Currency", row["RankUpCurrency"].View());
  call.Pay(Json::Value::Object({{currency["typeName"].View(), row["RankUpCost"].AsLong()}}));
  call.player.Take(Item("Shard", row["RankUpItem"], row["RankUpItemQty"].AsLong()));
  if (hero.IsNull()) {
    call.player.Grant(Item("Character", prototype, 1, 1));
  } else {
    hero.SetItem("Rank", rank + 1);
    hero.SetItem("Level", std::max(hero["Level"].AsInt(), ranks[rank + 1]["MinLevel"].AsInt()));
    if (IsLegend(call, hero)) AddTalentPoints(call, hero, "Legend");
  }
  call.player.Did({"HeroRankUp", Json::Value::Object({{"HeroID", prototype}})});
  return Done();
}

// --- looks. The legendary look is for legends, and for heroes whose owner has paid for it.

Json::Value ChangeSkin(Call& call) {
  const Json::Value hero = HeroOfKind(call);
  const std::string skin = call.body["SkinName"].Text(), id = hero["ID"].Text();
  if (skin != "" && skin != "HeroicSkin" && skin != "LegendarySkin") throw Refusal("There is no such look");
  if (skin == "LegendarySkin" && !IsLegend(call, hero) && !call.player.Hidden("Skins")[id].AsBoolean())
    throw Refusal("This look has not been activated");
  hero.SetItem("SkinName", skin);
  return Done();
}

Json::Value ActivateChangeSkin(Call& call) {
  const Json::Value hero = HeroOfKind(call);
  const std::string id = hero["ID"].Text();
  const Json::Value skins = call.player.Hidden("Skins"), config = call.content.Table("PrestigeConfig");
  if (skins[id].AsBoolean()) return Done();
  const Json::Value currency = call.content.Record("Currency", config["skinChangeCurrencyType"].View());
  call.player.Pay(
      Json::Value::Object({{currency["typeName"].View(), config["skinChangeCurrencyAmount"].AsLong()}}));
  skins.SetItem(id, true);
  hero.SetItem("SkinName", "LegendarySkin");  // any name tells the client that the choice is free
  return Done();
}

Json::Value Prestige(Call& call) {
  const Json::Value hero = HeroOfKind(call), config = call.content.Table("PrestigeConfig");
  if (!call.content.Table("RuntimeVars")["PRESTIGE_ACTIVE"].AsBoolean())
    throw Refusal("There is no prestige now");
  if (hero["Level"].AsInt() < config["minLevel"].AsInt() || hero["Rank"].AsInt() < config["minRank"].AsInt())
    throw Refusal("This hero is not ready for prestige");
  const int32_t count = hero["PrestigeCount"].AsInt();
  if (count >= config["prestigeCost"].Size()) throw Refusal("This hero has all the prestige there is");

  const Json::Value price = config["prestigeCost"][count];
  call.player.Pay(call.player.PriceOf(price["prestigeCostId"].View()));
  const Json::Value shard = call.content.Table("HeroStats")[hero["ProtoID"].View()][0]["RankUpItem"];
  call.player.Take(Item("Shard", shard, price["prestigeShardsAmount"].AsLong()));
  hero.SetItem("PrestigeCount", count + 1);
  AddTalentPoints(call, hero, "Prestige");
  return Json::Factory::Clone(call.player.User()["CharacterData"]);
}

// --- gear: first every piece, then the hero's gear as a whole

Json::Value LevelUpGear(Call& call) {
  enum Column { LevelReq, RankReq, UpgradeCost };
  const Json::Value hero = HeroNamed(call), levels = call.content.Table("GearLevel");
  const int32_t level = hero["GearLevel"].AsInt();
  if (level >= levels.Size()) throw Refusal("The gear has its highest level");
  const Json::Value next = levels[level];
  if (hero["Level"].AsInt() < next[LevelReq].AsInt() || hero["Rank"].AsInt() < next[RankReq].AsInt())
    throw Refusal("The hero is not ready for this gear");
  for (const auto& [piece, reached] : hero["Gear"].Members()) {
    if (reached.AsInt() != level + 1) throw Refusal("A piece of the gear is not ready");
  }
  call.Pay(Json::Value::Object({{"HeroPoints", next[UpgradeCost].AsLong()}}));
  hero.SetItem("GearLevel", level + 1);
  return Done();
}

Json::Value LevelUpGearPiece(Call& call) {
  const Json::Value hero = HeroNamed(call);
  const std::string piece = call.body["GearProtoId"].Text();
  if (!hero["Gear"].Has(piece)) throw Refusal("The hero has no such gear");
  const int32_t level = hero["Gear"][piece].AsInt();
  const Json::Value levels = call.content.Record("Gear", piece)["RankData"];
  if (level != hero["GearLevel"].AsInt() || level >= levels.Size())
    throw Refusal("The piece cannot be raised now");
  call.Pay(Json::Value::Object({{"HeroPoints", levels[level]["UpgradeCost"].AsLong()}}));
  for (const Json::Value material : levels[level]["Recipe"].Elements()) call.player.Take(material);
  hero["Gear"].SetItem(piece, level + 1);
  call.player.Did({"GearImproved", Json::Value::Object({{"HeroID", hero["ProtoID"]}})});
  return Done();
}

// --- moves

Json::Value UpgradeOf(const Call& call, const Json::Value& hero, const std::string& move, bool ascension,
                      int32_t level) {
  const Json::Value synergies = call.content.Record("Character", hero["ProtoID"].View())["synergies"];
  for (const Json::Value one : call.content.Table("Moves").Elements()) {
    if (one["Id"].View() != move) continue;
    if (IndexOf(synergies, one["Synergy"].View()) < 0) throw Refusal("This move is another hero's");
    const Json::Value steps = one[ascension ? "AscensionUpgrades" : "CommonUpgrades"];
    if (level <= steps.Size()) return steps[level - 1];
  }
  throw Refusal("The move has no such upgrade");
}

Json::Value UpgradeMove(Call& call) {
  const Json::Value hero = HeroNamed(call);
  const std::string move = call.body["MoveId"].Text();
  const bool ascension = call.body["IsAscensionUpgrade"].Flag();
  const int32_t level = call.body["UpgradeLevel"].Int(1, 1000);
  const Json::Value step = UpgradeOf(call, hero, move, ascension, level);
  if (hero["Level"].AsInt() < step["LevelReq"].AsInt() || hero["Rank"].AsInt() < step["RankReq"].AsInt() ||
      hero["GearLevel"].AsInt() < step["GearReq"].AsInt() ||
      hero["AscendedTalentPoints"].AsInt() < step["AscendedPointsCost"].AsInt())
    throw Refusal("The hero is not ready for this upgrade");

  Json::Value reached;
  for (const Json::Value one : hero["MoveUpgrades"].Elements()) {
    if (one["MoveId"].View() == move) reached = one;
  }
  if (reached.IsNull()) {
    reached = Json::Value::Object({{"MoveId", move}, {"CommonLevel", 0}, {"AscensionLevel", 0}});
    hero["MoveUpgrades"].Append(reached);
  }
  const char* track = ascension ? "AscensionLevel" : "CommonLevel";
  if (reached[track].AsInt() != level - 1) throw Refusal("Another upgrade comes first");

  const Json::Value price = Json::Value::Object();
  for (const Json::Value cost : step["CurrencyCosts"].Elements())
    price.SetItem(cost["Id"].View(), cost["Amount"]);
  call.Pay(price);
  for (const Json::Value cost : step["MaterialCosts"].Elements())
    call.player.Take(Item("Material", cost["Id"], cost["Amount"].AsLong()));
  hero.SetItem("AscendedTalentPoints",
               hero["AscendedTalentPoints"].AsInt() - step["AscendedPointsCost"].AsInt());
  reached.SetItem(track, level);
  call.player.Did({"MoveImproved", Json::Value::Object({{"HeroID", hero["ProtoID"]}})});
  return Done();
}

const Controller controller("CharacterController", {{"RankUp", RankUp},
                                                    {"ChangeSkin", ChangeSkin},
                                                    {"ActivateChangeSkin", ActivateChangeSkin},
                                                    {"Prestige", Prestige},
                                                    {"LevelUpGear", LevelUpGear},
                                                    {"LevelUpGearPiece", LevelUpGearPiece},
                                                    {"UpgradeMove", UpgradeMove}});

}  // namespace
