#include "tools/simulate/RecordCheck.h"

#include "game/combat/rules/MoveData.h"
#include "game/combat/sim/AIAbilityPrototype.h"
#include "game/combat/sim/EncounterLayoutData.h"
#include "game/data/records/GearPrototype.h"
#include "game/data/records/ProtoDBManager.h"
#include "game/data/records/ScriptedBattlePrototype.h"
#include "game/data/tables/AIProfileData.h"
#include "game/data/tables/ProgressionDataManager.h"
#include "game/profile/CharacterInstance.h"

namespace {

// A CharacterStatusData in its written form.
struct Status {
  int32_t health = 0, maxHealth = 0, shields = 0;
  float speed = 0;
  bool hasBeenDead = false;
  Json::OrderedMap<int32_t> abilityCooldowns;

  static void Describe(Type<Status>& type) {
    JSON_FIELDS(Status, health, maxHealth, shields, speed, hasBeenDead, abilityCooldowns);
  }
};

// A member that is null or an empty text counts as missing, and is no mistake.
Json::Value WithoutBlanks(const Json::Value& value) {
  if (!value.IsObject() && !value.IsArray()) return value;
  const Json::Value kept = value.IsObject() ? Json::Value::Object() : Json::Value::Array();
  for (const Json::Value element : value.Elements()) kept.Append(WithoutBlanks(element));
  for (const auto [key, member] : value.Members()) {
    const bool isBlank = member.IsNull() || (member.IsString() && member.View().empty());
    if (!isBlank) kept.SetItem(key, WithoutBlanks(member));
  }
  return kept;
}

// Texts do not matter in a battle, so the move's own Validate is not called.
std::string ComplaintsAbout(const MoveModel& move) {
  std::string text = move.LifeCycle->Validate();
  for (const auto& requirement : move.Requirements) text += requirement->Validate(true);
  for (const auto& modifier : move.Modifiers) text += modifier->Validate(true);
  for (const auto& ability : move.Abilities) text += ability->Validate(true, move.IsPreDeathMove);
  std::ranges::replace(text, '\n', ' ');
  return text;
}

}  // namespace

void RecordCheck::CheckBattle(const Json::Value& record) {
  const Ids attackers = CheckCharacters(record, "AttackerCharacters", {});
  const Ids defenders = CheckCharacters(record, "DefenderCharacterData", attackers);
  CheckSide(record, "Attacker", attackers);
  CheckSide(record, "Defender", defenders);
  Enter("ScriptedBattle");
  const std::string scripted = record["ScriptedBattle"].Text();
  if (!scripted.empty() && !_design.protoDB.GetPrototype<ScriptedBattlePrototype>(scripted))
    Fail("there is no battle \"" + scripted + "\"");
  Leave();
  Enter("Encounters");
  CheckEncounters(record["Encounters"], defenders);
  Leave();
}

std::string RecordCheck::CheckMoves(const Json::Value& records) {
  std::string complaints;
  ForEach(records, [&](const Json::Value& record) {
    const auto move = Read<MoveModel>(record);
    if (move.Id.empty()) Fail("the move has no id");
    const std::string text = ComplaintsAbout(move);
    if (!text.empty()) complaints += AtPlace(text) + "\n";
  });
  return complaints;
}

void RecordCheck::CheckHeroStats(const Json::Value& table) {
  Read<HeroStatsData::Shape>(table);
}

RecordCheck::Ids RecordCheck::CheckCharacters(const Json::Value& record, const std::string& key,
                                              const Ids& taken) {
  Ids ids;
  Enter(key);
  ForEach(record[key], [&](const Json::Value& written) {
    const CharacterInstance character(_design, written);
    CharacterInstance again = character;
    Json::FieldOf<CharacterInstance>::Read(again, WithoutBlanks(written), *this);
    CheckCharacter(character, written["AIProfileOverride"].Text());
    for (const char* kind : {"AIBasicAbilityOverride", "AIHeavyAbilityOverride", "AISuperAbilityOverride"}) {
      const std::string aim = written[kind].Text();
      if (!aim.empty() && !_design.protoDB.GetPrototype<AIAbilityPrototype>(aim))
        Fail("there is no AIAbility \"" + aim + "\"");
    }
    if (taken.contains(character.ID()) || !ids.insert(character.ID()).second) {
      Fail("the id \"" + character.ID() + "\" is taken");
    }
  });
  Leave();
  return ids;
}

void RecordCheck::CheckCharacter(const CharacterInstance& character, const std::string& aiProfile) const {
  if (!character.GetPrototype()) Fail("there is no character \"" + character.ProtoID() + "\"");
  if (character.MaxHP() < 1) Fail("the character has no stats at its rank");
  if (const int32_t highest = character.GetMaxLevel(INT32_MAX);
      character.Level() < 0 || character.Level() > highest)
    Fail("at its rank the character's level goes up to " + std::to_string(highest));
  for (const std::string& piece : character.Gear()) {
    const auto gear = _design.protoDB.GetPrototype<GearPrototype>(piece);
    if (!gear) Fail("there is no gear \"" + piece + "\"");
    if (character.GetPieceOfGearLevel(piece) > std::ssize(gear->RankData))
      Fail(piece + " cannot reach that level");
  }
  for (const CharacterInstance::MoveUpgradeInfo& learned : character.MoveUpgrades()) {
    const auto move = _design.progression.MoveData().GetMoveById(learned.MoveId);
    if (!move) Fail("there is no move \"" + learned.MoveId + "\"");
    if (learned.CommonLevel > std::ssize(move->CommonUpgrades) ||
        learned.AscensionLevel > std::ssize(move->AscensionUpgrades))
      Fail("so much cannot be learned of " + learned.MoveId);
  }
  if (!aiProfile.empty() && !_design.progression.AIProfileData().GetAIProfileEntryListByName(aiProfile))
    Fail("there is no AI profile \"" + aiProfile + "\"");
}

// Checks a side's team, and the state in which its members enter the battle.
void RecordCheck::CheckSide(const Json::Value& record, const std::string& side, const Ids& members) {
  const auto expectMember = [&](const std::string& id) {
    if (!members.contains(id)) Fail("nobody on this side has the id \"" + id + "\"");
  };
  Enter(side + "Superteam");
  for (const Json::Value hero : record[side + "Superteam"]["Heroes"].Elements()) {
    if (!hero.IsEmpty()) expectMember(hero.Text());
  }
  Leave();

  Enter(side + "CharacterStatus");
  const Json::Value statuses = record[side + "CharacterStatus"];
  if (!statuses.IsNull() && !statuses.IsObject()) Fail("an object is expected");
  for (const auto [id, written] : statuses.Members()) {
    expectMember(std::string(id));
    Enter(id);
    const auto status = Read<Status>(written);
    for (const auto& [move, turns] : status.abilityCooldowns) Names("move", move);
    if (written["health"].IsNull()) Fail("without a \"health\" it comes in dead");
    Leave();
  }
  Leave();
}

void RecordCheck::CheckEncounters(const Json::Value& encounters, const Ids& defenders) {
  ForEach(encounters, [&](const Json::Value& record) {
    const auto layout = Read<EncounterLayoutData>(record);
    if (layout.Defenders.empty()) Fail("nobody defends");
    Ids standing;
    for (const EncounterCharacterSlotMapping& slot : layout.Defenders) {
      if (!defenders.contains(slot.CharacterID)) Fail("there is no defender \"" + slot.CharacterID + "\"");
      if (!standing.insert(slot.CharacterID).second) Fail("\"" + slot.CharacterID + "\" stands there twice");
    }
  });
}

template <class T>
T RecordCheck::Read(const Json::Value& record) {
  T data{};
  Json::FieldOf<T>::Read(data, WithoutBlanks(record), *this);
  return data;
}

void RecordCheck::ForEach(const Json::Value& list, const std::function<void(const Json::Value&)>& check) {
  if (!list.IsArray() || list.Size() == 0) Fail("there are none");
  for (int32_t i = 0; i < list.Size(); ++i) {
    Enter(std::to_string(i));
    check(list[i]);
    Leave();
  }
}

// Records may have members that are only for the server or for tools.
void RecordCheck::Problem(const std::string& text) {
  if (text.find(" has no field ") == text.npos) Fail(text);
}

void RecordCheck::Names(std::string_view what, const std::string& name) {
  if (what == "move" && !_design.progression.MoveData().GetMoveById(name))
    Fail("there is no move \"" + name + "\"");
}

std::string RecordCheck::AtPlace(const std::string& text) const {
  std::string message = _file + ": ";
  for (const std::string& part : _place) message += part + (&part == &_place.back() ? ": " : "/");
  return message + text;
}
