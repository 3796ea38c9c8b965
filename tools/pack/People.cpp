#include "tools/pack/Data.h"
#include "tools/pack/Figure.h"
#include "tools/pack/ThereAre.h"

// A person's file only says how they differ from others. The rest follows from the ranks.
//
//   {"class": "Striker", "groups": ["gatekeepers"], "fights": "Bold", "size": 2,
//    "stats": {"Strength": 115, "Speed": 112, ...},   // in percent of what is usual, or as a number
//    "sceneScale": 0.9,                               // their size in a scene, so that raised arms fit in
//    "gear": ["gear_blade", ...],
//    "moves": [...],                                  // those that the person owns, each with its "Staging"
//    "entrance": {...},                               // a boss's staging (Staging.h)
//    "arrival": {"act": "Move3", "says": "..."},      // how a hero enters after being won
//    "record": {...}}                                 // anything else of the character's record
namespace {

constexpr const char* damageTypes[][2] = {
    {"Controller", "DamageTypeA"}, {"Bruiser", "DamageTypeB"}, {"Striker", "DamageTypeC"}};

std::string DamageTypeOf(std::string_view combatantClass) {
  for (const auto& [name, damageType] : damageTypes) {
    if (combatantClass == name) return damageType;
  }
  throw std::runtime_error("there is no class \"" + std::string(combatantClass) + "\"" +
                           ThereAre(damageTypes, [](const auto& known) { return known[0]; }));
}

Json::Value Object(std::initializer_list<Json::Member> members = {}) {
  return Json::Value::Object(members);
}

std::string InSmallLetters(std::string text) {
  std::ranges::transform(text, text.begin(), [](uint8_t c) { return std::tolower(c); });
  return text;
}

void TakeOver(const Json::Value& into, const Json::Value& members) {
  for (const auto [key, value] : members.Members()) into.SetItem(key, value);
}

// A scene with a single line, in which nobody else appears.
std::string AddArrival(DataTables& tables, const std::string& id, const DataTables::File& file) {
  const Json::Value line = Object({{"who", id}, {"at", "middle"}});
  TakeOver(line, file.root["arrival"]);
  return AddCutscene(tables, "arrival_" + id, {file.name, Json::Value::Array({Json::Value::Array({line})})});
}

// The names of those with whom this hero has a bond.
Json::Value FriendsOf(const DataTables& tables, const std::string& id) {
  const Json::Value names = Json::Value::Array();
  for (const Json::Value bond : tables.Table("Bonds").Elements()) {
    const Json::Value pair = bond["Synergies"];
    for (const int32_t i : {0, 1}) {
      if (pair[i].View() == id) names.Append(pair[1 - i].Text() + "_name");
    }
  }
  return names;
}

Json::Value CharacterOf(const DataTables& tables, const std::string& id, const Json::Value& person,
                        bool isHero) {
  const Json::Value synergies = Json::Value::Array({id}), affiliations = Json::Value::Array();
  for (const Json::Value group : person["groups"].Elements()) {
    synergies.Append(group);
    affiliations.Append(tables.Records("Synergy")[group.View()]["Name"]);
  }
  const Json::Value character =
      Object({{"name", id + "_name"},
              {"subname", id + "_subname"},
              {"bioHeader", id + "_subname"},
              {"bioBody", id + "_bio"},
              {"powersSummary", id + "_powers"},
              {"class", person["class"]},
              {"damageType", DamageTypeOf(person["class"].View())},
              {"characterType", isHero ? "HERO" : "NPC"},
              {"synergies", synergies},
              {"affiliations", affiliations},
              {"relationships", FriendsOf(tables, id)},
              {"combatantProtoID", "combatant_" + InSmallLetters(person["class"].Text())},
              {"AIProfile", person["fights"]}});
  if (isHero) character.SetItem("shardProtoId", "shard_" + id);
  TakeOver(character, person["record"]);
  return character;
}

// A person's "size" goes from 1 to 3. For the game, 1 is small, 2 is large and 3 is medium.
int32_t SizeClassOf(int32_t size) {
  return size == 2 ? 3 : size == 3 ? 2 : size;
}

Json::Value LooksOf(const std::string& id, const Json::Value& person, int32_t ranks, bool isHero) {
  const Json::Value looks = Json::Value::Array();
  for (int32_t rank = 0; rank < ranks; ++rank) {
    const bool isLast = rank == ranks - 1;
    const std::string model = isHero ? ModelOf(id, isLast ? legendRank : std::min(rank, legendRank - 1)) : id;
    const std::string portrait = "portrait_" + (isLast ? model : id);
    const Json::Value look = Object({{"ModelPrefabAsset", model},
                                     {"Portrait", portrait},
                                     {"CharacterDropPortrait", portrait},
                                     {"CharacterSize", SizeClassOf(person["size"].AsInt())},
                                     {"ModelScale", 1.0f},
                                     {"CutsceneScale", person["sceneScale"].AsFloat()},
                                     {"Legendary", isLast},
                                     {"UseCinematicCameras", person.Has("entrance")}});
    looks.Append(look);
  }
  return looks;
}

// Attributes are in percent of the usual ones, and grow with level and rank. Everything else is constant.
Json::Value StatsOf(const std::string& id, const Json::Value& person, const Json::Value& ranks, bool isHero) {
  const std::pair<const char*, const char*> attributes[] = {
      {"Strength", "Str"}, {"Agility", "Agi"}, {"Stamina", "Sta"}, {"Intelligence", "Int"}};
  for (const auto [stat, value] : person["stats"].Members()) {
    const bool isAttribute =
        std::ranges::any_of(attributes, [stat](const auto& known) { return stat == known.first; });
    if (!isAttribute && !ranks["usual"].Has(stat)) {
      throw std::runtime_error("there is no stat \"" + std::string(stat) + "\"");
    }
  }

  const Json::Value rows = Json::Value::Array();
  for (const Json::Value rank : ranks["ranks"].Elements()) {
    const Json::Value row = Object({{"RankUpItem", isHero ? "shard_" + id : ""},
                                    {"RankUpItemQty", rank["shards"].AsInt()},
                                    {"RankUpCurrency", (rank.Has("currency") ? rank : ranks)["currency"]},
                                    {"RankUpCost", rank["price"].AsInt()},
                                    {"MinLevel", rank["levels"][0]},
                                    {"MaxLevel", rank["levels"][1]}});
    for (const auto& [stat, key] : attributes) {
      const Json::Value own = person["stats"][stat];
      const float part = (own.IsNull() ? 100 : own.AsFloat()) * rank["strength"].AsFloat() / 100;
      row.SetItem(std::string(key) + "Base", ranks["attribute"]["base"].AsFloat() * part);
      row.SetItem(std::string(key) + "Mod", ranks["attribute"]["perLevel"].AsFloat() * part);
    }
    for (const auto [key, usual] : ranks["usual"].Members()) {
      const Json::Value own = person["stats"][key];
      row.SetItem(key == "HpMod" ? "HpMod" : std::string(key) + "Base", own.IsNull() ? usual : own);
    }
    rows.Append(row);
  }
  return rows;
}

void Usually(const Json::Value& record, const char* key, const Json::Value& value) {
  if (!record.Has(key)) record.SetItem(key, value);
}

// The game finds the icon and name of a lasting effect in the details, but not its text. The id of the text
// is that of the name with "_text" at its end.
void Explain(const Json::Value& modifier, const Json::Value& details) {
  std::string kind;
  for (const char* key : {"Type", "Stat", "ImmunityType", "AbilityType"}) kind += modifier[key].Text();
  const float value = modifier["StatValue"].AsFloat() + modifier["AdjustmentValue"].AsFloat();
  if (value != 0) kind += value > 0 ? "Positive" : "Negative";
  if (details.Has(kind)) Usually(modifier, "Description", details[kind]["Description"].Text() + "_text");
}

// For the game, a missing chance means "never", and a missing scoring "nothing". Here they get the usual
// values: always, and in percent. "Turns" is for how many of their own turns characters keep a modifier.
void CompleteAbilities(const Json::Value& move, const Json::Value& details) {
  for (const Json::Value ability : move["Abilities"].Elements()) {
    Usually(ability, "HitChance", 100);
    Usually(ability, "ExecutionChance", 100);
    if (ability["TargetType"].View() == "ParentAbilityHit") Usually(ability, "AlwaysHit", true);
    if (ability.Has("StatValue")) Usually(ability, "ScoringType", "Percent");
    for (const Json::Value modifier : ability["Modifiers"].Elements()) {
      if (modifier.Has("StatValue") || modifier.Has("Value")) Usually(modifier, "ScoringType", "Percent");
    }
    if (const Json::Value modifier = ability["Modifier"]; !modifier.IsNull()) {
      Usually(modifier, "DisplayStatusEffectIcon", true);
      Explain(modifier, details);
      if (modifier.Has("StatValue")) Usually(modifier, "ScoringType", "Percent");
      if (ability.Has("Turns")) {
        ability.SetItem("ModifierLifecycle", Object({{"Type", "TickLifecycle"},
                                                     {"Ticks", ability.Remove("Turns")},
                                                     {"ExecutionType", "EndTurn"},
                                                     {"InstigatorType", "Self"}}));
      }
    }
    CompleteAbilities(ability, details);
  }
}

// Players choose a move, and its choreography has the same name. But if it waits for an event, it is a
// passive, which has no button and works even while its owner is stunned.
Json::Value MoveOf(const std::string& id, const Json::Value& written) {
  const std::string name = written["Id"].Text();
  const Json::Value move = Object({{"Id", name},
                                   {"Synergy", id},
                                   {"ExecutionType", "Selected"},
                                   {"InstigatorType", "Self"},
                                   {"Icon", "icon_" + name},
                                   {"Name", name + "_name"},
                                   {"Description", name + "_text"},
                                   {"ShowInAbilitySelectList", true}});
  TakeOver(move, written);
  move.Remove("Staging");
  if (move["ExecutionType"].View() == "Selected") {
    Usually(move, "ChoreographyId", name);
  } else {
    Usually(move, "AbilityType", "Other");
    Usually(move, "PassiveType", "Self");
    Usually(move, "DisplayStatusEffectIcon", true);
  }
  return move;
}

}  // namespace

void AddPerson(DataTables& tables, const std::string& id, const DataTables::File& file,
               const Json::Value& rules, bool isHero) {
  const Json::Value person = file.root, ranks = rules["ranks"];
  const Json::Value character = CharacterOf(tables, id, person, isHero);
  if (person.Has("arrival")) character.SetItem("characterRevealCutscene", AddArrival(tables, id, file));
  tables.AddRecord("Character", id, character, file.name);
  if (isHero) {
    // For bonds.
    tables.AddRecord("Synergy", id, Object({{"Name", id + "_name"}, {"Unique", true}}), file.name);
    tables.AddRecord("Shard", "shard_" + id,
                     Object({{"name", id + "_name"},
                             {"description", "shard_text"},
                             {"spriteName", "portrait_" + id},
                             {"ascendedSpriteName", "portrait_" + ModelOf(id, legendRank)}}),
                     file.name);
  }
  tables.Add("CharacterView", id, LooksOf(id, person, ranks["ranks"].Size(), isHero), file.name);
  tables.Add("HeroStats", id, StatsOf(id, person, ranks, isHero), file.name);
  if (!person["gear"].IsNull()) tables.Add("CharacterGear", id, person["gear"], file.name);
  for (const Json::Value written : person["moves"].Elements()) {
    const Json::Value move = MoveOf(id, written);
    if (isHero) AddUpgrades(move, rules["upgrades"]);
    CompleteAbilities(move, tables.Table("StatusEffectDetails"));
    AddMoveTexts(tables, move, id, rules["figures"], file.name);
    tables.Append("Moves", move, file.name);
  }
}

// Unless it says otherwise, such a move works on its bearer, once, when the bearer enters the battle. It
// cannot be removed or copied, and it stays when its bearer has fallen and is revived. The same is true for
// its modifiers, which have no icons of their own.
void AddPassives(DataTables& tables, const DataTables::File& file) {
  const Json::Value lasting = Object({{"CanNotBeRemoved", true}, {"CanBeCopied", false}});
  for (const Json::Value written : file.root.Elements()) {
    Usually(written, "ExecutionType", "Alive");
    Usually(written, "ShowInAbilitySelectList", false);
    const Json::Value move = MoveOf("", written);
    move.Remove("Synergy");
    TakeOver(move, lasting);
    Usually(move, "Lifecycle", Object({{"Type", "Lifecycle"}}));
    for (const Json::Value ability : move["Abilities"].Elements()) {
      Usually(ability, "Type", "ApplyModifierAbility");
      Usually(ability, "TargetType", "TargetSelf");
      Usually(ability, "AlwaysHit", true);
      const Json::Value modifier = ability["Modifier"];
      if (modifier.IsNull()) continue;
      Usually(ability, "ModifierLifecycle", Object({{"Type", "Lifecycle"}}));
      Usually(modifier, "Type", "StatModifier");
      Usually(modifier, "Tag", "None");
      Usually(modifier, "DisplayStatusEffectIcon", false);
      TakeOver(modifier, lasting);
    }
    CompleteAbilities(move, tables.Table("StatusEffectDetails"));
    tables.Append("Moves", move, file.name);
  }
}
