#include "game/combat/sim/SpeedInstance.h"

#include "engine/device/Preferences.h"
#include "game/combat/sim/BattleModel.h"
#include "game/combat/sim/Borrowed.h"
#include "game/combat/sim/CombatUtils.h"

namespace {

struct MeterStep {
  CombatantInstance* character;
  float factor;  // the part of its speed that would fill its meter, at most 1
};

float GetFactorForSpeedFrame(const CombatantInstance& character) {
  const float speed = character.GetStat(HeroStat::Speed, true);
  const float beyond = character.CurrentSpeed() + speed - character.MaxSpeed();
  return beyond > 0 ? 1 - beyond / speed : 1;
}

}  // namespace

SpeedInstance::SpeedInstance(BattleModel& battle, const ArenaTeamInstance& defenders)
    : _battle(battle), _turn(battle) {
  const ArenaTeamInstance* const teams[] = {battle.Attackers(), &defenders};
  for (const ArenaTeamInstance* team : teams) {
    for (const auto& member : team->TeamMembers()) _characters.push_back(member.get());
  }
}

bool SpeedInstance::Update() {
  if (!_turn.Initialized()) {
    CombatantInstance* next = CalculateNextCombatantInList(_characters);
    if (!next) return FillMeters();
    ShowSpeeds();
    _turn.Start(*next, _characters);
  }
  _turn.Update();
  if (_turn.IsOver()) EndTurn();
  return false;
}

void SpeedInstance::EndTurn() {
  CombatantInstance* combatant = _turn.Combatant();
  if (_turn.History()) {
    const Borrowed<CombatantList> everybody;
    _battle.GetCurrentCombatants(*everybody);
    CombatUtils::AddCombatantSnapshotsToHistory(*_turn.History(), *everybody, false);
  }
  _battle.CallMoveUpdate(MoveExecutionType::PreDeath, combatant);
  _turn.End();
  _battle.CheckForDeathOrRevive();
  ShowSpeeds();
  _battle.ClearTurnMoveHistory();
}

CombatantInstance* SpeedInstance::CalculateNextCombatantInList(const CombatantList& characters) {
  CombatantInstance* next = nullptr;
  for (CombatantInstance* character : characters) {
    if (character->CurrentSpeed() < character->MaxSpeed() || !character->IsAvailable()) continue;
    if (!next || character->CurrentSpeed() > next->CurrentSpeed()) next = character;
  }
  return next;
}

// Takes one step. Meters grow until the first of them is full, but each by no more than its combatant's
// speed. Returns true if a meter has grown, and none is full yet.
bool SpeedInstance::FillMeters() {
  const Borrowed<std::vector<MeterStep>> steps;
  float factor = 1;
  for (CombatantInstance* character : _characters) {
    if (!character->IsAvailable()) continue;
    steps->push_back({character, GetFactorForSpeedFrame(*character)});
    factor = std::min(factor, steps->back().factor);
  }
  bool hasGrown = false;
  bool isFull = false;
  for (const auto& [character, own] : *steps) {
    const float before = character->CurrentSpeed();
    // Fill the first meter exactly. Rounding might keep it just below the threshold, and nobody would act.
    if (factor < 1 && own == factor) {
      character->SetSpeed(character->MaxSpeed());
    } else {
      character->IncrementSpeed(factor);
    }
    hasGrown |= character->CurrentSpeed() > before;
    isFull |= character->CurrentSpeed() >= character->MaxSpeed();
  }
  return hasGrown && !isFull;
}

void SpeedInstance::PassDecisionToController(std::string_view abilityID, std::string_view priorityTargetID) {
  _turn.PassDecisionToController(abilityID, priorityTargetID);
}

void SpeedInstance::ShowSpeeds() const {
  if (!_battle.Events().IsHeard(CharacterSpeedbarEvent)) return;
  for (const CombatantInstance* character : _characters) {
    _battle.Events().TriggerEvent(CharacterSpeedbarEvent,
                                  {character->Id(), GetSpeedOfCurrentMode(*character)});
  }
}

// The bars of slow combatants lag behind, so that the player can see who will act next. The divisor is at
// least 1, or the bar of a slowed combatant would always look empty or full.
float SpeedInstance::GetSpeedOfCurrentMode(const CombatantInstance& combatant) const {
  const float share = combatant.SpeedPercentage();
  if (Preferences::GetInt("ToggleSpeedBar") == 1) return share;
  const std::optional<float> adjusted = CalcAdjustedPercentages(combatant);
  return adjusted ? share - share * (1 - share) / std::max(*adjusted, 1.0f) : share;
}

// Empty if all combatants are equally fast.
std::optional<float> SpeedInstance::CalcAdjustedPercentages(const CombatantInstance& combatant) const {
  if (_characters.empty()) return std::nullopt;
  float lowest = _characters.front()->GetStat(HeroStat::Speed, true);
  float highest = lowest;
  float sum = 0;
  for (const CombatantInstance* character : _characters) {
    const float speed = character->CharInstCache()->SpeedBase();
    lowest = std::min(lowest, speed);
    highest = std::max(highest, speed);
    sum += speed;
  }
  if (highest == lowest) return std::nullopt;
  const float mean = sum / static_cast<float>(_characters.size());
  return 1 / (highest - lowest) * (combatant.GetStat(HeroStat::Speed, true) - mean) + 1;
}
