#include "game/combat/sim/ArenaManager.h"

#include "game/cellar/LoggingManager.h"
#include "game/combat/sim/Borrowed.h"
#include "game/profile/BondManager.h"
#include "game/profile/CharacterManager.h"

namespace {

bool CanDefend(const BattleInstance& battle, const EncounterCharacterSlotMapping& slot) {
  const auto found =
      std::ranges::find(battle.DefenderCharacterData, slot.CharacterID, &CharacterInstance::ID);
  return found != battle.DefenderCharacterData.end() && ArenaTeamInstance::ObjectionTo(**found).empty() &&
         std::ranges::count(battle.AttackerCharacters, slot.CharacterID, &CharacterInstance::ID) == 0;
}

}  // namespace

// A wave without defenders would be won without a fight.
std::string ArenaManager::ObjectionTo(const BattleInstance& battle) {
  if (battle.Encounters.empty()) return "Battle \"" + battle.ID + "\" has no encounters";
  for (const EncounterLayoutData& wave : battle.Encounters) {
    if (std::ranges::none_of(wave.Defenders, [&](const auto& slot) { return CanDefend(battle, slot); }))
      return "Battle \"" + battle.ID + "\" has an encounter in which nobody can stand";
  }
  return "";
}

ArenaManager::ArenaManager(BattleModel& battleModel, const BattleInstance& battleInstance,
                           std::vector<std::string> attackerMoves, std::vector<std::string> defenderMoves)
    : _battleModel(battleModel),
      _battleInstance(battleInstance),
      _attackerMoves(std::move(attackerMoves)),
      _defenderMoves(std::move(defenderMoves)) {
  if (const std::string objection = ObjectionTo(battleInstance); !objection.empty())
    throw std::invalid_argument(objection);
  _battleModel.CurrentEncounter = 0;
  Listen(_battleModel.Events());
}

void ArenaManager::Listen(EventManager& events) {
  const auto goOn = [this] { _waitingForCombatTransitionToFinish = false; };
  const auto resign = [this] {
    if (_encounter) _encounter->Defenders().ForceResign();
  };
  const auto askPlayer = [this, &events](const BattleWords::Combatant& asking) {
    if (IsToChoose(*asking)) events.TriggerEvent(BattleWords::ShouldSelectAbilityEvent, asking);
  };
  _heard.On(events, BattleWords::CombatBeginEvent, {this, &ArenaManager::StartArena});
  _heard.On(events, BattleWords::CombatFinishedTransitionEvent, {this, goOn});
  _heard.On(events, BattleWords::ResignDefendersEvent, {this, resign});
  _heard.On(events, BattleWords::RequestSelectAbilityEvent, {this, askPlayer});
  _heard.On(events, BattleWords::DidSelectAbilityAndEnemyEvent, {this, &ArenaManager::OnAbilitySelected});
  _heard.On(events, BattleWords::ChangeAutoModeEvent, {this, &ArenaManager::SetAutoController});
}

void ArenaManager::Update() {
  if (!_arenaRunning || !_battleModel.Attackers() || _waitingForCombatTransitionToFinish ||
      !_battleModel.AcceptingInput() || !_battleModel.IsMoveHistoryEmpty()) {
    return;
  }
  if (ArenaComplete()) {
    if (_encounterRunning) EndEncounter();
    return EndBattle();
  }
  if (!_encounterRunning) StartEncounter(_battleModel.CurrentEncounter);
  if (IsEncounterComplete()) return EndEncounter();
  while (!_waitingForCombatTransitionToFinish && _encounter->Update()) {
  }
}

bool ArenaManager::ArenaComplete() const {
  return _battleModel.CurrentEncounter >= MaxEncounters() || _battleModel.Attackers()->HasResigned();
}

void ArenaManager::StartArena() {
  _arenaRunning = true;
  _battleModel.CurrentEncounter = 0;
  StartEncounter(0);
  ApplyFudgeFirstCharacterAbilityCooldownHack();
  ConstructAndSendSimStartEvent();
}

void ArenaManager::StartEncounter(int32_t index) {
  _battleModel.Events().TriggerEvent(StartEncounterEvent, Ref<BattleModel>(&_battleModel));
  _waitingForCombatTransitionToFinish = true;
  _encounterRunning = true;

  ArenaTeamInstance& defenders = _battleModel.PushDefenders(DefendersOf(index));
  _encounter = std::make_unique<EncounterInstance>(_battleModel, defenders);
  _encounter->ConstructAndSendBeginEncounter(_battleInstance.Encounters.at(index), index, MaxEncounters());

  ApplyBattleMoves(_defenderMoves, defenders);
  ApplyBonds(_battleInstance.DefenderCharacterData, defenders);
  if (index == 0) {
    ApplyBattleMoves(_attackerMoves, *_battleModel.Attackers());
    ApplyBonds(_battleInstance.AttackerCharacters, *_battleModel.Attackers());
    _battleModel.CallMoveUpdate(MoveExecutionType::BeginBattle, nullptr);
    Enter(*_battleModel.Attackers());
  }
  Enter(defenders);
  _battleModel.CallMoveUpdate(MoveExecutionType::BeginEncounter, nullptr);
}

// Permanent effects of one member may be for the whole team, so apply them all before anybody has entered.
void ArenaManager::Enter(const ArenaTeamInstance& team) {
  for (const auto& combatant : team.TeamMembers())
    _battleModel.CallMoveUpdate(MoveExecutionType::Alive, combatant.get());
  for (const auto& combatant : team.TeamMembers()) combatant->OnEntered();
}

BattleInstance::Characters ArenaManager::DefendersOf(int32_t index) const {
  BattleInstance::Characters characters;
  for (const EncounterCharacterSlotMapping& slot : _battleInstance.Encounters.at(index).Defenders) {
    const auto found =
        std::ranges::find(_battleInstance.DefenderCharacterData, slot.CharacterID, &CharacterInstance::ID);
    if (found != _battleInstance.DefenderCharacterData.end()) {
      characters.push_back(*found);
    } else {
      LoggingManager::LogError("Battle " + _battleInstance.ID + ": encounter " + std::to_string(index) +
                               " names a defender that the battle does not have: " + slot.CharacterID);
    }
  }
  return characters;
}

void ArenaManager::ApplyBattleMoves(const std::vector<std::string>& moveIds, const ArenaTeamInstance& team) {
  for (const auto& combatant : team.TeamMembers()) {
    for (const std::string& id : moveIds) {
      if (std::shared_ptr<MoveInstance> move = combatant->LoadMoveFromCache(id)) {
        combatant->AddAppliedMove(std::move(move));
      } else {
        LoggingManager::LogError("There is no move \"" + id + "\" for the battle to begin with");
      }
    }
  }
}

// Only between characters that are in the team.
void ArenaManager::ApplyBonds(const BattleInstance::Characters& characters,
                              const ArenaTeamInstance& team) const {
  BattleInstance::Characters members;
  for (const auto& combatant : team.TeamMembers())
    members.push_back(CharacterManager::GetCharacterById(combatant->Id(), characters));
  const BondManager bonds(_battleModel.Design());
  for (size_t i = 0; i < members.size(); ++i) {
    for (const auto& move : bonds.GetBondMovesForCharacterInSuperteam(members[i], members))
      team.TeamMembers()[i]->AddAppliedMove(std::make_shared<MoveInstance>(move));
  }
}

// If a combatant acts before any meter has moved, its cooldowns would count down one turn too early.
void ArenaManager::ApplyFudgeFirstCharacterAbilityCooldownHack() {
  const Borrowed<CombatantList> combatants;
  _battleModel.GetCurrentCombatants(*combatants);
  const CombatantInstance* first = SpeedInstance::CalculateNextCombatantInList(*combatants);
  if (!first) return;
  for (const auto& move : first->MoveList()) {
    if (move->MoveData()->Cooldown > 0 && move->CurrentCooldown() > 0) move->AdjustCooldown(1);
  }
}

void ArenaManager::EndEncounter() {
  _encounterRunning = false;
  _battleModel.CallMoveUpdate(MoveExecutionType::EndEncounter, nullptr);
  ++_battleModel.CurrentEncounter;
}

void ArenaManager::EndBattle() {
  _arenaRunning = false;
  _battleModel.CallMoveUpdate(MoveExecutionType::EndBattle, nullptr);
  _waitingForCombatTransitionToFinish = true;
  CalculateBattleRewards();
  _battleModel.Events().TriggerEvent(SimArenaFinishEvent, {_battleModel.BattleResults()->Conquered});
}

// The results contain only the defenders of the last wave.
void ArenaManager::CalculateBattleRewards() {
  BattleResultData& results = *_battleModel.BattleResults();
  results.NumberOfDeath = 0;
  results.NoBlowHurtsDefenders = false;
  for (const auto& attacker : _battleModel.Attackers()->TeamMembers()) {
    results.AttackerCharacterStatus[attacker->Id()] = CharacterStatusData::CreateFromCombatant(*attacker);
    if (attacker->HasBeenDead()) ++results.NumberOfDeath;
  }
  for (const auto& defender : _encounter->Defenders().TeamMembers()) {
    results.DefenderCharacterStatus[defender->Id()] = CharacterStatusData::CreateFromCombatant(*defender);
    results.NoBlowHurtsDefenders |=
        defender->HasHealthLeft() && defender->IsImmuneToEffect(BattleWords::ImmunityType::Damage);
  }
  results.Conquered = DecideWinner();
}

// True if the attackers have won.
bool ArenaManager::DecideWinner() {
  // Going home before the last wave is no victory.
  if (std::ssize(_battleModel.EncounterDefenders()) < MaxEncounters()) return false;
  const auto lives = [](const auto& combatant) { return combatant->HasHealthLeft(); };
  if (std::ranges::any_of(_encounter->Defenders().TeamMembers(), lives)) return false;
  if (std::ranges::any_of(_battleModel.Attackers()->TeamMembers(), lives)) return true;

  // Both sides have fallen, so the one that struck the last blow wins.
  const CombatantInstance* last = _battleModel.GetLastAttackingCombatant();
  if (!last) return false;
  if (last->IsUserTeam()) return true;
  for (const CombatantInstance* enemy : _battleModel.GetLastAttackingEnemyCombatants()) {
    _battleModel.BattleResults()->DefenderCharacterStatus[enemy->Id()].SetHealth(1);
  }
  return false;
}

// The player may have switched to auto-play, or called the heroes home, before this question came.
bool ArenaManager::IsToChoose(const CombatantInstance& combatant) const {
  return !_battleModel.RecallTrigger && _encounter &&
         _encounter->Meter().CurrentTurnInstance().Combatant() == &combatant &&
         combatant.Controller()->Type() == CharacterControllerType::PlayerCharacterController;
}

void ArenaManager::OnAbilitySelected(const AbilitySelectionData& selection) {
  _battleModel.Events().TriggerEvent(BattleWords::ClearSelectedTargetEvent);
  if (_encounter) _encounter->PassDecisionToController(selection.abilityProtoID, selection.priorityTargetID);
  LoggingManager::Log("RPGBattleManager: Ability selection made: " + selection.characterID + " " +
                      selection.abilityProtoID);
}

void ArenaManager::SetAutoController(bool automatic) {
  _battleModel.CachedTrackingAIState = automatic;
  if (_battleModel.Attackers()) {
    _battleModel.Attackers()->SetController(automatic ? CharacterControllerType::PlayerAICharacterController
                                                      : CharacterControllerType::PlayerCharacterController);
  }
  Update();
}

void ArenaManager::OnRecall() {
  if (_battleModel.Attackers()) _battleModel.Attackers()->ForceResign();
  _battleModel.RecallTrigger = true;
  SetAutoController(false);
  Update();
}

int32_t ArenaManager::GetMaxDefenderCount() const {
  size_t most = 0;
  for (const EncounterLayoutData& layout : _battleInstance.Encounters) {
    most = std::max(most, layout.Defenders.size());
  }
  return static_cast<int32_t>(most);
}

void ArenaManager::ConstructAndSendSimStartEvent() {
  if (!_battleModel.Events().IsHeard(SimArenaBeginEvent)) return;
  SimArenaBeginData begin;
  for (const ArenaTeamInstance* team : {_battleModel.Attackers(), &_encounter->Defenders()}) {
    for (const auto& member : team->TeamMembers()) {
      begin.CharacterList[member->Id()] = member->CharInstCache();
      begin.StartingHealths[member->Id()] = member->CurrentHealth();
    }
  }
  for (const std::string& id : _encounter->Defenders().GetCharacterIDList())
    begin.StartingStatusEffects[id] = {};
  _battleModel.Events().TriggerEvent(SimArenaBeginEvent, std::move(begin));
}
