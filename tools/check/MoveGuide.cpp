#include "tools/check/MoveGuide.h"

#include "game/combat/rules/MoveModel.h"
#include "json/DerivedTypes.h"

namespace {

// For fields whose names do not say enough.
struct Label {
  std::string_view record, field, text;
};
constexpr Label labels[] = {
    {"AffectedByAbilityTargetModifier", "ExecutionType", "affected during"},
    {"AppliedModifierTargetModifier", "ExecutionType", "affected during"},
    {"AppliedModifierTargetModifier", "TargetType", "affected target"},
    {"AppliedStatModifierTargetModifier", "ExecutionType", "affected during"},
    {"ReceivedTagTargetModifier", "ExecutionType", "affected during"},
    {"AffectedByAbilityRequirement", "ExecutionType", "affected during"},
    {"CopyModifierAbility", "ApplyTo", "apply copied modifiers to"},
    {"StealModifierAbility", "ApplyTo", "apply stolen modifiers to"},
    {"IgnoreShieldModifier", "Value", "whether shields are ignored in the end"},
    {"QueueMoveCombatAbility", "PhaseRequirement", "only during"},
};

// Collects the problem that a field reports for a wrong value: it says which values are allowed.
class Asking final : public Json::Reading {
 public:
  void Problem(const std::string& text) override {
    if (answer.empty()) answer = text;
  }
  void Names(std::string_view what, const std::string&) override {
    answer = std::string(what) + ", by its id";
  }
  std::string answer;
};

// Accepts the members of an enumeration by their numbers.
class Numbering final : public Json::Reading {
 public:
  void Problem(const std::string&) override {}
  std::optional<Json::ParseObjectFlag> Restores() const override { return Json::allFields; }
};

class Guide {
 public:
  template <class Record>
  void AddRecord() {
    Record record;
    const Json::TypeInfo& type = Json::TypeInfo::Of<Record>();
    _text += type.Name() + "\n";
    AddFields(type, &record, nullptr);
  }

  template <class Rule>
  void AddKinds() {
    const Json::TypeInfo& base = Json::TypeInfo::Of<Rule>();
    const std::vector<const Json::TypeInfo*> kinds = Json::DerivedTypes(base);
    for (const Json::TypeInfo* kind : kinds) {
      void* made = kind->Create();
      const std::unique_ptr<Rule> owner(static_cast<Rule*>(kind->Upcast(made, base)));
      if (kind == kinds.front()) {
        _text += "\n" + base.Name() + ", of whatever Type\n";
        AddFields(base, owner.get(), nullptr);
      }
      _text += base.Name() + " of the Type " + kind->Name() + "\n";
      AddFields(*kind, made, &base);
    }
  }

  std::string Text() const {
    std::string text = _text + "\n";
    for (const auto& [name, members] : _enumerations) text += name + ": " + members + "\n";
    return text;
  }

 private:
  // Fields that every kind has are listed only once.
  void AddFields(const Json::TypeInfo& type, void* object, const Json::TypeInfo* base) {
    for (const Json::Field& field : type.Fields()) {
      if (base && base->FindField(field.name)) continue;
      const auto label = std::ranges::find_if(
          labels, [&](const Label& each) { return each.record == type.Name() && each.field == field.name; });
      _text += "  " + std::string(field.name);
      if (label != std::end(labels)) _text += " (" + std::string(label->text) + ")";
      _text += ": " + WhatTakes(*field.kind, field.In(object), "?") + "\n";
    }
  }

  std::string WhatTakes(const Json::Kind& kind, void* field, const Json::Value& nonsense) {
    Asking asking;
    kind.read(field, nonsense, asking);
    const std::string answer = asking.answer.substr(0, asking.answer.find(" is expected"));
    if (answer == "a list")
      return "a list; each is " + WhatTakes(kind, field, Json::Value::Array({nonsense}));
    if (const std::string_view aName = "a name of "; answer.starts_with(aName)) {
      const std::string enumeration = answer.substr(aName.size());
      _enumerations.try_emplace(enumeration, MembersOf(kind, field));
      return enumeration;
    }
    if (const size_t rule = answer.find(" is no "); rule != answer.npos) {
      const bool isOnlyNamed = answer.starts_with("\"?\"");
      return (isOnlyNamed ? "the Type of a " : "a ") + answer.substr(rule + 7);
    }
    if (!answer.empty()) return answer;
    return kind.write(field, Json::allFields).IsString() ? "a text" : "an object";
  }

  static std::string MembersOf(const Json::Kind& kind, void* field) {
    std::string members;
    Numbering numbering;
    for (int32_t number = -1; number < 256; ++number) {
      kind.read(field, number, numbering);
      const std::string name = kind.write(field, Json::allFields).Text();
      if (!name.empty()) members += (members.empty() ? "" : ", ") + name;
    }
    return members;
  }

  std::string _text;
  std::map<std::string, std::string> _enumerations;
};

}  // namespace

std::string MoveGuide() {
  Guide guide;
  guide.AddRecord<MoveModel>();
  guide.AddRecord<MoveUpgrade>();
  guide.AddRecord<MoveUpgradeCost>();
  guide.AddKinds<CombatAbility>();
  guide.AddKinds<Modifier>();
  guide.AddKinds<Requirement>();
  guide.AddKinds<Lifecycle>();
  return guide.Text();
}
