#include "tools/pack/Data.h"
#include "tools/pack/ThereAre.h"

// The steps by which heroes can improve their moves, and the additional steps for legends. A person's file
// lists them beside each move, by kind and amount:
//
//   "Learns": [{"harder": 10}, {"wounds": 25}, {"sooner": 10, "TargetType": "FriendlyAOE"}, ...],
//   "Legend": [{"stuns": 15}, ...]
//
// The rules say what each step costs. A kind changes what the move already does, or adds an ability, which
// works on the move's targets or on the hero. Members beside the amount replace those of the kind.
// MoveFigures.cpp writes the texts that explain the steps to players.
namespace {

struct Learning {
  const Json::Value& rules;
  Json::Value move;
  std::vector<Json::Value> own;  // abilities that nobody has to learn first

  std::string Id() const { return move["Id"].Text(); }
};

struct Track {
  const char *written, *list, *rule, *type;
};
constexpr Track tracks[] = {{"Learns", "CommonUpgrades", "common", "Common"},
                            {"Legend", "AscensionUpgrades", "ascension", "Ascension"}};

void FindAbilities(const Json::Value& owner, std::vector<Json::Value>& found) {
  for (const Json::Value ability : owner["Abilities"].Elements()) {
    found.push_back(ability);
    FindAbilities(ability, found);
  }
}

void Append(const Json::Value& owner, const char* list, const Json::Value& item) {
  if (!owner.Has(list)) owner.SetItem(list, Json::Value::Array());
  owner[list].Append(item);
}

void FillIn(const Json::Value& rule, int32_t amount) {
  for (const auto [key, value] : rule.Members()) {
    if (value.IsObject()) FillIn(value, amount);
    if (value.View() == "{n}") rule.SetItem(key, amount);
    if (value.View() == "{-n}") rule.SetItem(key, -amount);
  }
}

void TakeOver(const Json::Value& rule, const Json::Value& members) {
  for (const auto [key, value] : members.Members()) {
    if (value.IsObject() && rule.Has(key)) {
      TakeOver(rule[key], value);
    } else {
      rule.SetItem(key, value);
    }
  }
}

// The stat that determines how hard the move hits, or how much it heals.
void UseStatOf(const Json::Value& ability, const Json::Value& rule, const char* key) {
  if (!rule.Has(key) && !ability["StatModifier"].IsNull()) rule.SetItem(key, ability["StatModifier"]);
}

void Change(const Learning& learning, std::string_view type, const Json::Value& modifier) {
  if (type.empty()) return Append(learning.move, "Modifiers", modifier);
  for (const Json::Value& ability : learning.own) {
    if (ability["Type"].View() != type) continue;
    const Json::Value own = Json::Factory::Clone(modifier);
    if (own["Type"].View() == "StatModifier") UseStatOf(ability, own, "Stat");
    Append(ability, "Modifiers", own);
  }
}

void Add(const Learning& learning, const Json::Value& ability) {
  const Json::Value first = learning.own.front();
  if (ability["Type"].View() == "DamageCombatAbility") UseStatOf(first, ability, "StatModifier");
  const bool isOnTarget = ability["TargetType"].View() == "ParentAbilityHit";
  if (!isOnTarget) ability.SetItem("AlwaysHit", ability["Type"].View() != "DamageCombatAbility");
  Append(isOnTarget ? first : learning.move, "Abilities", ability);
}

void Learn(const Learning& learning, const Json::Value& written, const Json::Value& reached) {
  const Json::Value step = Json::Factory::Clone(written);
  const std::string name = step.MemberNames().at(0);
  const Json::Value kind = learning.rules["kinds"][name];
  if (kind.IsNull())
    throw std::runtime_error(learning.Id() + " learns \"" + name + "\", which is no kind of step" +
                             ThereAre(learning.rules["kinds"].MemberNames()));
  const Json::Value rule = Json::Factory::Clone(kind[kind.Has("adds") ? "adds" : "by"]);
  FillIn(rule, step.Remove(name).AsInt());
  TakeOver(rule, step);
  Append(rule, "Requirements", reached);
  if (rule.Has("Modifier")) Append(rule["Modifier"], "Requirements", reached);  // the AI checks these
  kind.Has("adds") ? Add(learning, rule) : Change(learning, kind["changes"].View(), rule);
}

void AddTrack(const Learning& learning, const Track& track) {
  const Json::Value written = learning.move.Remove(track.written), prices = learning.rules[track.rule];
  if (written.IsNull()) return;
  if (written.Size() != prices.Size())
    throw std::runtime_error(learning.Id() + " needs " + std::to_string(prices.Size()) + " steps under \"" +
                             track.written + "\"");
  for (int32_t level = 1; level <= prices.Size(); ++level) {
    Learn(learning, written[level - 1],
          Json::Value::Object({{"Type", "MoveUpgradeRequirement"},
                               {"TargetType", "TargetSelf"},
                               {"MoveId", learning.Id()},
                               {"UpgradeType", track.type},
                               {"UpgradeLevel", level}}));
    const std::string text = learning.Id() + "_" + track.rule + std::to_string(level);
    const Json::Value step = Json::Factory::Clone(prices[level - 1]);
    step.SetItem("MoveName", learning.Id() + "_name");
    step.SetItem("MoveDescription", text + "_text");
    step.SetItem("UpgradeDescription", text + "_news");
    Append(learning.move, track.list, step);
  }
}

}  // namespace

void AddUpgrades(const Json::Value& move, const Json::Value& rules) {
  Learning learning{rules, move, {}};
  FindAbilities(move, learning.own);
  if (learning.own.empty()) return;
  for (const Track& track : tracks) AddTrack(learning, track);
}
