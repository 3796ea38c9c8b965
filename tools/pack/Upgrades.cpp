#include "tools/pack/Data.h"

// What heroes can learn of their moves. The rules say what a step asks for, and how much more a move does
// with each: what strikes strikes harder, what heals heals more, and whoever does neither wins health back or
// is shielded. Steps that a person's file writes itself come first.
namespace {

enum class Track { Common, Ascension };

struct Learning {
  const Json::Value& rules;
  const Json::Value& texts;
  Json::Value move;
  std::string id, hero, usualKind;

  Json::Value Reached(Track track, int32_t level) const {
    return Json::Value::Array(
        {Json::Value::Object({{"Type", "MoveUpgradeRequirement"},
                              {"TargetType", "TargetSelf"},
                              {"MoveId", id},
                              {"UpgradeType", track == Track::Common ? "Common" : "Ascension"},
                              {"UpgradeLevel", level}})});
  }
};

void ForEachAbility(const Json::Value& owner, const std::string& type,
                    const std::function<void(const Json::Value&)>& use) {
  for (const Json::Value ability : owner["Abilities"].Elements()) {
    if (ability["Type"].View() == type) use(ability);
    ForEachAbility(ability, type, use);
  }
}

bool Has(const Json::Value& move, const char* type) {
  bool found = false;
  ForEachAbility(move, type, [&found](const Json::Value&) { found = true; });
  return found;
}

void Append(const Json::Value& owner, const char* list, const Json::Value& item) {
  if (!owner.Has(list)) owner.SetItem(list, Json::Value::Array());
  owner[list].Append(item);
}

// As the rules name it.
std::string UsualKindOf(const Json::Value& move) {
  if (Has(move, "DamageCombatAbility")) return "harder";
  if (Has(move, "HealCombatAbility")) return "kinder";
  const std::string when = move["ExecutionType"].Text();
  return when == "Alive" || when == "BeginEncounter" ? "shield" : "mends";
}

std::string KindOf(const Learning& learning, Track track, int32_t step) {
  const bool isChosen = learning.move["ExecutionType"].View() == "Selected";
  if (track == Track::Ascension && step == 2 && isChosen && learning.move["Cooldown"].AsInt() > 2)
    return "rest";
  if (track == Track::Common && step == 3 && isChosen)
    return learning.usualKind == "harder" ? "sharper" : "sooner";
  return learning.usualKind;
}

void Improve(const Learning& learning, const std::string& kind, int32_t amount, const Json::Value& reached) {
  const char* type = kind == "kinder" ? "HealCombatAbility" : "DamageCombatAbility";
  const bool isSharper = kind == "sharper";
  if (kind == "harder" || kind == "kinder" || isSharper) {
    return ForEachAbility(learning.move, type, [&](const Json::Value& ability) {
      Append(ability, "Modifiers",
             Json::Value::Object({{"Type", "StatModifier"},
                                  {"Stat", isSharper ? "CriticalChance" : ability["StatModifier"]},
                                  {"StatValue", amount},
                                  {"ScoringType", isSharper ? "Flat" : "Percent"},
                                  {"Requirements", reached}}));
    });
  }
  if (kind == "rest") {
    return Append(learning.move, "Modifiers",
                  Json::Value::Object({{"Type", "MaxCooldownModifier"},
                                       {"AdjustmentValue", 1},
                                       {"AdjustmentAction", "Subtraction"},
                                       {"AbilityType", learning.move["AbilityType"]},
                                       {"Requirements", reached}}));
  }
  const Json::Value ability =
      Json::Value::Object({{"TargetType", "TargetSelf"}, {"AlwaysHit", true}, {"Requirements", reached}});
  if (kind == "sooner") {
    ability.SetItem("Type", "ModifyTurnMeterAbility");
    ability.SetItem("Operation", "Addition");
    ability.SetItem("Percentage", amount);
  } else {
    ability.SetItem("Type", kind == "mends" ? "HealCombatAbility" : "AddShieldAbility");
    if (kind == "mends") ability.SetItem("StatModifier", "HP");
    ability.SetItem("StatValue", amount);
  }
  Append(learning.move, "Abilities", ability);
}

std::string Filled(std::string text, const std::string& placeholder, const std::string& value) {
  const size_t place = text.find(placeholder);
  return place == text.npos ? text : text.replace(place, placeholder.size(), value);
}

// What all steps so far do together, a sentence for each kind.
std::string Sum(const Learning& learning, const Json::OrderedMap<int32_t>& amounts, const char* said) {
  std::string text;
  for (const auto& [kind, amount] : amounts) {
    const std::string sentence = learning.rules["kinds"][kind][said].Text();
    text += (text.empty() ? "" : " ") +
            Filled(Filled(sentence, "{n}", std::to_string(amount)), "{name}", learning.hero);
  }
  return text;
}

void AddTrack(DataTables& tables, const Learning& learning, Track track, const std::string& file) {
  const char* list = track == Track::Common ? "CommonUpgrades" : "AscensionUpgrades";
  const char* rule = track == Track::Common ? "common" : "ascension";
  const char* said = track == Track::Common ? "text" : "legend";
  const Json::Value written = learning.move[list];
  std::string base = track == Track::Common ? learning.texts[learning.id + "_text"].Text() : "";
  if (written.Size() > 0) base = learning.texts[written[written.Size() - 1]["MoveDescription"].View()].Text();

  Json::OrderedMap<int32_t> amounts;
  for (int32_t level = written.Size() + 1; level <= learning.rules[rule].Size(); ++level) {
    const std::string kind = KindOf(learning, track, level);
    const int32_t amount = learning.rules["kinds"][kind][rule].AsInt();
    Improve(learning, kind, amount, learning.Reached(track, level));
    amounts[kind] += amount;

    Json::OrderedMap<int32_t> one;
    one[kind] = amount;
    const std::string text = learning.id + "_" + rule + std::to_string(level);
    tables.Add("Text_English", text + "_text",
               (base.empty() ? "" : base + " ") + Sum(learning, amounts, said), file);
    tables.Add("Text_English", text + "_news", Sum(learning, one, said), file);
    const Json::Value step = Json::Factory::Clone(learning.rules[rule][level - 1]);
    step.SetItem("MoveName", learning.id + "_name");
    step.SetItem("MoveDescription", text + "_text");
    step.SetItem("UpgradeDescription", text + "_news");
    Append(learning.move, list, step);
  }
}

}  // namespace

void AddUpgrades(DataTables& tables, const Json::Value& move, const std::string& hero,
                 const Json::Value& rules, const std::string& file) {
  const Json::Value texts = tables.Table("Text_English");
  const Learning learning{
      rules, texts, move, move["Id"].Text(), texts[hero + "_name"].Text(), UsualKindOf(move)};
  AddTrack(tables, learning, Track::Common, file);
  AddTrack(tables, learning, Track::Ascension, file);
}
