#include <regex>

#include "tools/pack/Data.h"

// Adds a line with numbers below the sentence about a move: the sentence says when something happens, the
// line says how much. It is made from the move's own abilities, for each step that a hero can learn, so it is
// always correct. A range ends with the most that conditions can add. The words and their order are in
// rules/figures.json.
//
//   One enemy: damage 90 to 130% of Strength, Guard −35% for 2 turns. Ashka: next turn 40% sooner.
//
// A legend's steps have a line of their own. Players never have to add its numbers to the others, because
// such a step always brings something that the move does not do yet.
namespace {

struct Level {
  int32_t common, ascension;
};

struct Amount {
  float sure = 0, most = 0;

  void Add(float value, bool isSure) {
    most += value;
    if (isSure) sure += value;
  }
  bool operator==(const Amount&) const = default;
};

struct Part {
  std::string target;
  std::string said;  // the words for it
  std::string what;  // the stat, effect or move that the words are about
  Amount amount, turns, luck;
  float chance = 100;
  bool isForAll = true;  // false if it excludes some of the targets

  bool IsLike(const Part& other) const {
    return target == other.target && said == other.said && what == other.what;
  }
  bool operator==(const Part&) const = default;
};

using Parts = std::vector<Part>;

std::string Filled(std::string text, std::string_view placeholder, const std::string& value) {
  const size_t place = text.find(placeholder);
  return place == text.npos ? text : text.replace(place, placeholder.size(), value);
}

template <class List>
auto* Find(List& parts, const Part& wanted) {
  const auto found = std::ranges::find_if(parts, [&](const Part& part) { return part.IsLike(wanted); });
  return found == parts.end() ? nullptr : &*found;
}

// --- what the abilities do

void MeasureStat(const Json::Value& effect, Part& part) {
  part.amount.Add(effect["StatValue"].AsFloat(), true);
  part.said = part.amount.most > 0 ? "more" : "less";
  part.what = effect["Stat"].Text();
}

class MoveReader {
 public:
  MoveReader(const Json::Value& move, const Json::Value& moves, const Json::Value& words, Level level)
      : _moves(moves),
        _words(words),
        _level(level),
        _moveChance(ChanceOf(move)),
        _isOutsideOfTurns(move["ExecutionType"].View() == "EndTurn" ||
                          move["ExecutionType"].View() == "BeginEncounter") {
    Read(move, {});
    _rest = move["Cooldown"].AsInt();
    ForEach(move, "MaxCooldownModifier",
            [&](const Json::Value& less, bool) { _rest -= less["AdjustmentValue"].AsInt(); });
  }

  // Sorted by target, and then in the order of the words.
  Parts InOrder() const {
    const std::vector<std::string> words = _words.MemberNames();
    Parts sorted = _parts;
    std::ranges::stable_sort(sorted, {}, [&](const Part& part) {
      return std::pair(std::ranges::find(_parts, part.target, &Part::target) - _parts.begin(),
                       std::ranges::find(words, part.said) - words.begin());
    });
    return sorted;
  }
  int32_t Rest() const { return _rest; }

 private:
  enum class Met { No, Perhaps, Yes };

  Met IsMet(const Json::Value& rule) const {
    Met met = Met::Yes;
    for (const Json::Value requirement : rule["Requirements"].Elements()) {
      const std::string_view type = requirement["Type"].View();
      if (type == "MoveUpgradeRequirement") {
        const bool isLegends = requirement["UpgradeType"].View() == "Ascension";
        if ((isLegends ? _level.ascension : _level.common) < requirement["UpgradeLevel"].AsInt())
          return Met::No;
      } else if (type != "RandomRollRequirement") {
        met = Met::Perhaps;
      }
    }
    return met;
  }

  // The roll goes from 0 to 99.
  static float ChanceOf(const Json::Value& rule) {
    float chance = rule.Has("ExecutionChance") ? rule["ExecutionChance"].AsFloat() : 100;
    for (const Json::Value requirement : rule["Requirements"].Elements()) {
      if (requirement["Type"].View() == "RandomRollRequirement")
        chance = requirement["RollChance"].AsFloat() + 1;
    }
    return chance;
  }

  // Calls back with each modifier of that kind, and whether it always applies.
  void ForEach(const Json::Value& owner, std::string_view kind,
               const std::function<void(const Json::Value&, bool)>& use) const {
    for (const Json::Value modifier : owner["Modifiers"].Elements()) {
      const Met met = IsMet(modifier);
      if (modifier["Type"].View().ends_with(kind) && met != Met::No) use(modifier, met == Met::Yes);
    }
  }

  void Read(const Json::Value& owner, const Part& parent) {
    for (const Json::Value ability : owner["Abilities"].Elements()) {
      const Met met = IsMet(ability);
      if (met == Met::No) continue;
      Part part{.target = ability["TargetType"].Text(), .chance = ChanceOf(ability) * _moveChance / 100};
      if (part.target == "ParentAbilityHit") {
        part.target = parent.target;
        part.isForAll = parent.isForAll;
      }
      ForEach(ability, "TargetModifier", [&](const Json::Value&, bool) { part.isForAll = false; });
      // If a condition adds something, the sentence says so.
      ForEach(ability, "ExecutionChanceModifier", [&](const Json::Value& more, bool isAlways) {
        if (isAlways) part.chance += more["Value"].AsFloat();
      });
      Measure(ability, met == Met::Yes && part.isForAll, part);
      if (!part.said.empty()) Add(part);
      Read(ability, part);
    }
  }

  void Measure(const Json::Value& ability, bool isSure, Part& part) const {
    const std::string type = ability["Type"].Text();
    if (type == "ApplyModifierAbility") return MeasureEffect(ability, part);
    if (type == "ApplyMoveCombatAbility") return MeasureLastingMove(ability["MoveId"].View(), part);
    if (type == "ModifyTurnMeterAbility") {
      part.said = ability["Operation"].View() == "Addition" ? "sooner" : "later";
      return MeasureAmount(ability, "Percentage", "TurnMeterValueModifier", "Value", isSure, part);
    }
    part.said = type;
    if (type.starts_with("Remove")) part.said += ability["ModifierTag"].Text();
    if (!_words.Has(part.said)) return part.said.clear();
    part.what = type == "AddShieldAbility" ? "HP" : ability["StatModifier"].Text();
    for (const char* key : {"AdjustmentValue", "AmountToRemove", "AmountToSteal"})
      part.amount.Add(ability[key].AsFloat(), true);
    if (type == "AdjustCooldownAbility")
      part.what = ability.Has("MoveId") ? ability["MoveId"].Text() + "_name" : ability["AbilityType"].Text();
    MeasureAmount(ability, "StatValue", "StatModifier", "StatValue", isSure, part);
  }

  void MeasureAmount(const Json::Value& ability, const char* key, const char* modifier,
                     const char* modifierKey, bool isSure, Part& part) const {
    const float value = ability[key].AsFloat();
    part.amount.Add(value, isSure);
    ForEach(ability, modifier, [&](const Json::Value& more, bool isAlways) {
      const float added = more[modifierKey].AsFloat();
      if (more["Stat"].View() == "CriticalChance") {
        part.luck.Add(added, isAlways);
      } else if (more["Stat"].View() == part.what) {
        const bool isFlat = more["ScoringType"].View() == "Flat";
        part.amount.Add(isFlat ? added : value * added / 100, isSure && isAlways);
      }
    });
  }

  void MeasureEffect(const Json::Value& ability, Part& part) const {
    const Json::Value effect = ability["Modifier"], turns = ability["ModifierLifecycle"]["Ticks"];
    part.turns.Add(turns.AsFloat(), true);
    // An effect on oneself gets an extra turn for the current one. Between turns, this makes it last longer.
    if (_isOutsideOfTurns && part.target == "TargetSelf" && !turns.IsNull()) part.turns.Add(1, true);
    ForEach(ability, "TickLifecycleModifier", [&](const Json::Value& more, bool isAlways) {
      part.turns.Add(more["AdjustmentValue"].AsFloat(), isAlways);
    });
    if (effect["Type"].View() == "StatModifier") {
      MeasureStat(effect, part);
    } else {
      part.said = "effect";
      part.what = Filled(effect["Description"].Text(), "_text", "");  // the id of its name
    }
  }

  void MeasureLastingMove(std::string_view id, Part& part) const {
    for (const Json::Value move : _moves.Elements()) {
      if (move["Id"].View() != id) continue;
      part.said = "each turn";
      part.what = move["Name"].Text();
      part.turns.Add(move["Lifecycle"]["Ticks"].AsFloat(), true);
      part.amount.Add(move["Abilities"][0]["StatValue"].AsFloat(), true);
    }
  }

  // Adds up blows at the same target. A lasting effect comes only once, even if two conditions cause it.
  void Add(const Part& part) {
    Part* like = Find(_parts, part);
    if (!like || like->chance != part.chance) {
      _parts.push_back(part);
    } else if (part.turns == Amount{}) {
      like->amount = {like->amount.sure + part.amount.sure, like->amount.most + part.amount.most};
      like->isForAll |= part.isForAll;
    }
  }

  const Json::Value _moves, _words;
  const Level _level;
  const float _moveChance;
  const bool _isOutsideOfTurns;
  int32_t _rest = 0;
  Parts _parts;
};

// What a step changes. If only the luck of a blow has changed, this names just the luck. If only the chance
// of an effect has changed, it names just the effect.
Parts Changes(const Parts& before, const Parts& now) {
  Parts changes;
  for (Part part : now) {
    if (const Part* old = Find(before, part)) {
      if (*old == part) continue;
      if (old->amount == part.amount && old->luck != part.luck) {
        part.said = "luck";
        part.amount = part.luck;
      }
      part.luck = {};
      if (old->turns == part.turns && old->chance != part.chance && !part.what.empty()) {
        part.said = "name";
        part.turns = {};
      }
    }
    changes.push_back(part);
  }
  return changes;
}

// --- the wording

std::string Capitalized(std::string text) {
  if (!text.empty()) text[0] = static_cast<char>(std::toupper(static_cast<uint8_t>(text[0])));
  return text;
}

std::string Number(const Amount& amount) {
  const std::string sure = std::to_string(std::lround(std::abs(amount.sure))),
                    most = std::to_string(std::lround(std::abs(amount.most)));
  return sure == most ? most : sure == "0" ? "up to " + most : sure + " to " + most;
}

class Phrases {
 public:
  Phrases(const Json::Value& words, const Json::Value& texts, std::string name)
      : _words(words), _texts(texts), _name(std::move(name)) {}

  std::string Word(const std::string& name, const char* placeholder, const std::string& value) const {
    return Filled(_words[name].Text(), placeholder, value);
  }

  // A target is only named if it is not the same as the last one.
  std::string Line(const Parts& parts, std::string last) const {
    std::string line;
    for (const Part& part : parts) {
      const std::string target = part.target == last ? "" : NameOf(last = part.target, parts) + ": ";
      line += line.empty() ? target : target.empty() ? ", " : ". " + Capitalized(target);
      line += Text(part);
    }
    return line;
  }

  std::string Rest(int32_t turns) const {
    return Capitalized(Filled(Word("rests", "{n}", std::to_string(turns)), "{s}", turns == 1 ? "" : "s"));
  }

  // The line is below the sentence, and less bright, except for its numbers.
  std::string Below(const std::string& sentence, const std::string& line) const {
    static const std::regex figure("(\\+|−)?\\d+(( to |\u00A0×\u00A0)\\d+)*%?");
    if (line.empty()) return sentence;
    return sentence +
           Word("line", "{line}", std::regex_replace(Capitalized(line), figure, Word("figure", "{n}", "$&")));
  }

 private:
  std::string NameOf(const std::string& target, const Parts& parts) const {
    const bool isForAll =
        std::ranges::any_of(parts, [&](const Part& part) { return part.target == target && part.isForAll; });
    const Json::Value all = _words["targets"][target], some = _words["some"][target];
    return Filled((isForAll || some.IsNull() ? all : some).Text(), "{name}", _name);
  }

  std::string Text(const Part& part) const {
    const Amount amount{part.isForAll ? part.amount.sure : part.amount.most, part.amount.most};
    const Json::Value stat = _words["stats"][part.what];
    const char* lasting = part.said == "each turn" ? "times" : part.turns.most == 1 ? "turn" : "turns";
    std::string text = Word(part.said, "{n}", Number(amount));
    text = Filled(text, "{what}", _texts[stat.IsNull() ? part.what : stat.View()].Text());
    text = Filled(text, "{turns}", part.turns.most > 0 ? Word(lasting, "{n}", Number(part.turns)) : "");
    text = Filled(text, "{s}", amount.most == 1 ? "" : "s");
    if (part.luck.most > 0) text += " (" + Word("luck", "{n}", Number(part.luck)) + ")";
    if (part.chance < 100) text += " (" + Word("chance", "{n}", Number({part.chance, part.chance})) + ")";
    return Filled(text, "+up to ", "up to +");
  }

  const Json::Value _words, _texts;
  const std::string _name;
};

// --- the texts

class MoveTexts {
 public:
  MoveTexts(DataTables& tables, const Json::Value& move, const std::string& person, const Json::Value& words,
            const std::string& file)
      : _tables(tables),
        _texts(tables.Table("Text_English")),
        _move(move),
        _words(words),
        _file(file),
        _phrases(words, _texts, _texts[person + "_name"].Text()),
        _bearer(person.empty() ? self : "") {}

  void Add() {
    ExplainEffects(_move);
    const Parts plain = At(0, 0).InOrder();
    if (!plain.empty()) _usual = plain.front().target;
    if (_texts.Has(_move["Description"].View())) Explain(_move["Description"], plain);

    const int32_t steps = _move["CommonUpgrades"].Size(), golden = _move["AscensionUpgrades"].Size();
    for (int32_t level = 1; level <= steps; ++level) {
      const Json::Value step = _move["CommonUpgrades"][level - 1];
      Explain(step["MoveDescription"], At(level, 0).InOrder());
      Tell(step["UpgradeDescription"], At(level - 1, 0), At(level, 0));
    }
    const Parts learned = At(steps, 0).InOrder();
    for (int32_t level = 1; level <= golden; ++level) {
      const Json::Value step = _move["AscensionUpgrades"][level - 1];
      AddLegend(step["MoveDescription"], learned, Changes(learned, At(steps, level).InOrder()));
      Tell(step["UpgradeDescription"], At(0, level - 1), At(0, level));
    }
  }

 private:
  static constexpr const char* self = "TargetSelf";

  MoveReader At(int32_t common, int32_t ascension) const {
    return MoveReader(_move, _tables.Table("Moves"), _words, {common, ascension});
  }
  void AddText(const Json::Value& id, const std::string& text) {
    _tables.Add("Text_English", id.View(), text, _file);
  }

  // Adds the amount to the text of a lasting effect on a stat.
  void ExplainEffects(const Json::Value& owner) {
    for (const Json::Value ability : owner["Abilities"].Elements()) {
      ExplainEffects(ability);
      const Json::Value effect = ability["Modifier"];
      const std::string kind = effect["Description"].Text();
      if (effect["Type"].View() != "StatModifier" || !_texts.Has(kind)) continue;
      Part part;
      MeasureStat(effect, part);
      const std::string id = Filled(kind, "_text", "_" + Number(part.amount) + "_text");
      if (!_texts.Has(id)) AddText(id, _phrases.Below(_texts[kind].Text(), _phrases.Line({part}, "")));
      effect.SetItem("Description", id);
    }
  }

  // A step without a sentence of its own uses the last one.
  void Explain(const Json::Value& id, const Parts& parts) {
    if (_texts.Has(id.View())) {
      _sentence = _texts[id.View()].Text();
    } else {
      AddText(id, _sentence);
    }
    _texts.SetItem(id.View(), _phrases.Below(_sentence, _phrases.Line(parts, _bearer)));
  }

  void Tell(const Json::Value& id, const MoveReader& before, const MoveReader& now) {
    AddText(id, before.Rest() == now.Rest()
                    ? Capitalized(_phrases.Line(Changes(before.InOrder(), now.InOrder()), _usual))
                    : _phrases.Rest(now.Rest()));
  }

  void AddLegend(const Json::Value& id, const Parts& learned, const Parts& more) {
    if (std::ranges::any_of(more, [&](const Part& part) { return Find(learned, part) != nullptr; }))
      throw std::runtime_error(_move["Id"].Text() + ": a legend's step adds to what the move does already");
    AddText(id, more.empty() ? "" : _phrases.Word("legend", "{line}", _phrases.Line(more, "")));
  }

  DataTables& _tables;
  const Json::Value _texts, _move, _words;
  const std::string _file;
  const Phrases _phrases;
  const std::string _bearer;  // whom a lasting move need not mention
  std::string _usual = self, _sentence;
};

}  // namespace

void AddMoveTexts(DataTables& tables, const Json::Value& move, const std::string& person,
                  const Json::Value& words, const std::string& file) {
  MoveTexts(tables, move, person, words, file).Add();
}
