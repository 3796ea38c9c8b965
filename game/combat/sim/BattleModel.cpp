#include "game/combat/sim/BattleModel.h"

#include "engine/device/Preferences.h"
#include "game/cellar/OptionsManager.h"
#include "game/combat/rules/MarkerAbilities.h"
#include "game/combat/rules/MoveData.h"
#include "game/combat/rules/RestoringAbilities.h"
#include "game/combat/sim/BattleInstance.h"
#include "game/combat/sim/Borrowed.h"
#include "game/combat/sim/CombatUtils.h"
#include "game/data/config/GlobalConfigManager.h"
#include "game/data/tables/ProgressionDataManager.h"

// The working data for one event of the battle.
struct BattleModel::EventRun {
  CombatantList combatants;
  std::vector<size_t> order;
  std::vector<MoveExecutionInfo> contexts;  // one for each combatant, from its first pass to its last
  MoveHistoryList history;                  // what the view has not played yet
  MoveHistoryList results;

  void Clear() {
    combatants.clear();
    order.clear();
    for (MoveExecutionInfo& context : contexts) context.Clear();
    history.clear();
    results.clear();
  }
};

// Updates the effects on the screen: those that depended on a fallen combatant may have ended unseen.
static void ShowWhatTheFallenLeave(const BattleModel& battle) {
  if (!battle.Events().IsHeard(BattleWords::CombatStatusSetEvent)) return;
  const Borrowed<CombatantList> everybody;
  battle.GetCurrentCombatants(*everybody);
  if (std::ranges::none_of(*everybody, &CombatantInstance::IsFullyDead)) return;
  for (const CombatantInstance* each : *everybody) {
    battle.Events().TriggerEvent(BattleWords::CombatStatusSetEvent,
                                 {each->Id(), each->GetStatusEffectList()});
  }
}

BattleModel::BattleModel(const BattleServices& services)
    : _services(services),
      _random(RandomNumberGeneratorFactory::CreateRandomNumberGenerator(
          RandomNumberGeneratorType::MersenneTwister)) {
  if (_services.options) _services.options->SetBool(OptionsManager::AutoPlayKey, false);
  if (GlobalConfig().battleRandomSeed > 0) _random->SetSeed(GlobalConfig().battleRandomSeed);
  _heard.On(Events(), CombatantInstance::CharacterDeathCheckEvent, {this, &BattleModel::OnDeathChecksShown});
}

BattleModel::~BattleModel() = default;

const MoveData& BattleModel::Moves() const {
  return Design().progression.MoveData();
}

void BattleModel::OnStartBattle(const BattleInstance& battleInstance, bool autoPlay) {
  DismissTeams();
  _turns = 0;
  RecallTrigger = false;
  CachedTrackingAIState = autoPlay;
  _battleInstance = &battleInstance;
  _battleResults = std::make_shared<BattleResultData>();
  _attackers = std::make_unique<ArenaTeamInstance>(
      *this, battleInstance.AttackerSuperteam, battleInstance.AttackerCharacters,
      BattleWords::AttackerFactionID, battleInstance.AttackerController,
      battleInstance.AttackerCharacterStatusData);
}

ArenaTeamInstance& BattleModel::PushDefenders(
    const std::vector<std::shared_ptr<CharacterInstance>>& defenders) {
  return *_encounterDefenders.emplace_back(std::make_unique<ArenaTeamInstance>(
      *this, _battleInstance->DefenderSuperteamData, defenders, BattleWords::DefenderFactionID,
      _battleInstance->DefenderController, _battleInstance->DefenderCharacterStatusData));
}

// Keeps the results, and the state of the random numbers.
void BattleModel::OnFinishBattle() {
  if (!_battleInstance) return;
  _services.offerToTutorial(*_battleResults);
  _battleResults->BattleReplayData = "UNSUPPORTED";
  DismissTeams();
  if (_battleResults->Conquered)
    Events().TriggerEvent(OnBattleFinishedEventName, _battleResults->ScriptedBattleID);
}

void BattleModel::DismissTeams() {
  _moveHistories.clear();
  _popped = 0;
  _turnMoveHistory.clear();
  _preDeathMoves.clear();
  _combatantsToDeathCheck.clear();
  _lastAttackers.clear();
  LastInstigator = _lastToAct = nullptr;
  _attackers.reset();
  _encounterDefenders.clear();
  _battleInstance = nullptr;
}

// --- the player's settings

bool BattleModel::IsBattleHeadless() {
  return IsBatchRunning || Preferences::GetInt(HeadlessBattleTogglePrefsKey) != 0;
}

float BattleModel::GetPlayerPrefsAnimationSpeed() const {
  if (!_services.options) return 1;
  return _services.options->GetFloat(OptionsManager::AnimationSpeedKey,
                                     GlobalConfig().combatAnimationSpeedNormal);
}

bool BattleModel::GetPlayerPrefsAutoPlay() const {
  return _services.options && _services.options->GetBool(OptionsManager::AutoPlayKey, false);
}

// --- the events of a battle

void BattleModel::OnTurnBegins(CombatantInstance& combatant) {
  ++_turns;
  _lastToAct = &combatant;
  _lastAttackers.clear();
  ShowWhatTheFallenLeave(*this);
}

void BattleModel::CallMoveUpdate(MoveExecutionType moveEvent, CombatantInstance* instigator) {
  LastInstigator = instigator;
  const Borrowed<EventRun> run;
  GetCurrentCombatants(run->combatants);
  GetMovesHistory(run->history);
  CalculateCombatantTickOrder(instigator, run->combatants, run->order);
  run->contexts.resize(std::max(run->contexts.size(), run->combatants.size()));
  for (size_t i = 0; i < run->combatants.size(); ++i) {
    CombatantInstance& combatant = *run->combatants[i];
    run->contexts[i].Setup(combatant, &run->combatants, &combatant, &run->history, moveEvent);
    run->contexts[i].instigator = instigator;
  }

  if (moveEvent == MoveExecutionType::PreDeath) {
    RunPreDeathMoves(*run);
    return CallMoveUpdate(MoveExecutionType::EndTurn, instigator);
  }
  RunPasses(*run, moveEvent);
  // When a turn begins, last moves wait for its end. After other events, there may be no later chance.
  if (moveEvent != MoveExecutionType::BeginTurn && moveEvent != MoveExecutionType::Selected)
    RunPreDeathMoves(*run);
  GenerateDeathChecks();
  for (const size_t i : run->order) run->combatants[i]->CleanupExpiredModsAndMoves();
}

// All combatants finish one pass before the next begins, so what the first pass changes affects the second.
void BattleModel::RunPasses(EventRun& run, MoveExecutionType moveEvent) {
  enum Pass { Modifiers, AppliedEffects, QueuedMoves, OwnMoves, AppliedMoves, MovesQueuedNow, Last };
  for (int pass = Modifiers; pass != Last; ++pass) {
    for (const size_t i : run.order) {
      CombatantInstance& combatant = *run.combatants[i];
      MoveExecutionInfo& context = run.contexts[i];
      if (!CanTickCombatant(combatant, moveEvent)) continue;
      switch (pass) {
        case Modifiers:
          combatant.TickCharacterModifiers(run.results, context, moveEvent, run.combatants);
          break;
        case AppliedEffects:
          combatant.TickCharacterApplyMoveAbilities(run.results, context, moveEvent, true);
          break;
        case OwnMoves:
          combatant.TickCharacterMoves(run.results, context, moveEvent);
          break;
        case AppliedMoves:
          combatant.TickCharacterApplyMoveAbilities(run.results, context, moveEvent, false);
          break;
        default:
          combatant.ExecuteQueuedMoves(moveEvent, run.results);
      }
      if (!run.results.empty()) QueueMoveHistory(run.results);
    }
  }
}

// Repeats this, since a last move may kill somebody who has a last move, too. If two combatants keep killing
// each other and saving themselves, they go on at the end of the next turn.
void BattleModel::RunPreDeathMoves(EventRun& run) {
  constexpr int mostPasses = 64;
  bool used = true;
  for (int pass = 0; used && pass < mostPasses; ++pass) {
    used = false;
    for (const size_t i : run.order) {
      CombatantInstance& combatant = *run.combatants[i];
      const auto use = combatant.ExecutePreDeathQueuedMoves(MoveExecutionType::PreDeath, run.results);
      if (use == CombatantInstance::PreDeathUse::NotUsing) continue;
      AddCombatantToDeathChecks(combatant);
      used |= use == CombatantInstance::PreDeathUse::Using;
      QueueMoveHistory(run.results);
    }
  }
}

// The user's team comes first, in order. But after an action of an enemy, the enemies come before it, from
// the last to the first.
void BattleModel::CalculateCombatantTickOrder(const CombatantInstance* instigator,
                                              const CombatantList& combatants, std::vector<size_t>& order) {
  const bool enemiesFirst = instigator && !instigator->IsUserTeam();
  for (size_t i = combatants.size(); enemiesFirst && i-- > 0;) {
    if (!combatants[i]->IsUserTeam()) order.push_back(i);
  }
  for (size_t i = 0; i < combatants.size(); ++i) {
    if (!enemiesFirst || combatants[i]->IsUserTeam()) order.push_back(i);
  }
}

bool BattleModel::CanTickCombatant(const CombatantInstance& combatant, MoveExecutionType moveEvent) {
  if (combatant.HasHealthLeft()) return true;
  return moveEvent == MoveExecutionType::Death ||
         (moveEvent == MoveExecutionType::PreDeath && combatant.IsUsingPredeath());
}

void BattleModel::CheckForDeathOrRevive() {
  const Borrowed<MoveHistoryList> histories;
  GetMovesHistory(*histories);
  for (const auto& history : *histories) {
    CheckForAbilityType(*history, DeathCombatAbility::TypeID, MoveExecutionType::Death);
    CheckForAbilityType(*history, DeathCheckAbility::TypeID, MoveExecutionType::Death);
  }
  histories->clear();
  GetMovesHistory(*histories);
  for (const auto& history : *histories) {
    CheckForAbilityType(*history, ReviveCombatAbility::TypeID, MoveExecutionType::Revive);
  }
}

void BattleModel::CheckForAbilityType(const MoveHistory& history, std::string_view abilityType,
                                      MoveExecutionType event) {
  for (const AbilityHistory& ability : history.abilityHistoryList) {
    if (ability.abilityType != abilityType) continue;
    for (const ExecutionHistory& execution : ability.executionList) {
      if (execution.executionResult != AbilityExecutionResultType::Hit) continue;
      CallMoveUpdate(event, FindCurrentCombatant(execution.targetId));
    }
  }
}

// Tells the view who did not survive their last move. The view answers when it has shown them fall.
void BattleModel::GenerateDeathChecks() {
  if (_combatantsToDeathCheck.empty()) return;
  for (const int32_t faction : {BattleWords::AttackerFactionID, BattleWords::DefenderFactionID}) {
    const Borrowed<CombatantList> fallen;
    std::ranges::copy_if(_combatantsToDeathCheck, std::back_inserter(*fallen),
                         [&](const CombatantInstance* each) {
                           return each->FactionID() == faction && !each->HasHealthLeft();
                         });
    if (fallen->empty()) continue;
    const std::shared_ptr<MoveHistory> check = DeathCheckAbility::GenerateDeathCheckAbilityHistory(
        *fallen, faction == BattleWords::AttackerFactionID ? "death_attacker" : "death_defender");
    CombatUtils::AddCombatantSnapshotsToHistory(*check, *fallen, false);
    for (CombatantSnapshot& snapshot : check->combatantSnapshots) snapshot.IsDead = true;
    _moveHistories.push_back(check);
  }
  _combatantsToDeathCheck.clear();
}

// --- the queue for the view

void BattleModel::QueueMoveHistory(std::shared_ptr<MoveHistory> moveHistory) {
  const Borrowed<MoveHistoryList> one;
  one->push_back(std::move(moveHistory));
  QueueMoveHistory(*one);
}

void BattleModel::QueueMoveHistory(MoveHistoryList& moveHistoryList) {
  for (auto& history : moveHistoryList) {
    _moveHistories.push_back(history);
    _turnMoveHistory.push_back(std::move(history));
  }
  moveHistoryList.clear();
  EnqueuePreDeathMoveHistory();
}

// Last moves that ran during a blow are shown after the move that dealt it.
void BattleModel::EnqueuePreDeathMoveHistory() {
  for (auto& [depth, history] : _preDeathMoves) _moveHistories.push_back(std::move(history));
  _preDeathMoves.clear();
  _preDeathDepth = 0;
}

std::shared_ptr<MoveHistory> BattleModel::PopMoveHistory() {
  _currentMoveHistory = nullptr;
  _told.clear();
  if (!_moveHistories.empty()) _currentMoveHistory = std::move(_moveHistories[_popped++]);
  if (_popped == _moveHistories.size()) {
    _moveHistories.clear();
    _popped = 0;
  }
  return _currentMoveHistory;
}

void BattleModel::GetMovesHistory(MoveHistoryList& movesHistory) const {
  movesHistory.insert(movesHistory.end(), _moveHistories.end() - MoveHistoryCount(), _moveHistories.end());
}

void BattleModel::QueuePreDeathMoveHistory(std::shared_ptr<MoveHistory> moveHistory, int32_t depth) {
  _preDeathMoves.emplace(depth, std::move(moveHistory));
}

// A combatant dies only once from the same blow.
void BattleModel::AddCombatantToDeathChecks(CombatantInstance& combatant) {
  AddOnce(_combatantsToDeathCheck, &combatant);
}

CombatantInstance* BattleModel::GetLastAttackingCombatant() const {
  return _lastAttackers.empty() ? nullptr : _lastAttackers.front();
}

// Removes and returns all up to the first one of the user's team, which is removed, too.
CombatantList BattleModel::GetLastAttackingEnemyCombatants() {
  const auto user = std::ranges::find_if(_lastAttackers, &CombatantInstance::IsUserTeam);
  CombatantList enemies(_lastAttackers.begin(), user);
  _lastAttackers.erase(_lastAttackers.begin(), user == _lastAttackers.end() ? user : std::next(user));
  return enemies;
}

// --- the combatants

CombatantInstance* BattleModel::GetCombatantInstance(std::string_view combatantId) const {
  CombatantInstance* found = _attackers ? _attackers->GetRPGCombatantByID(combatantId) : nullptr;
  for (const auto& defenders : _encounterDefenders) {
    if (found) break;
    found = defenders->GetRPGCombatantByID(combatantId);
  }
  return found;
}

// A defender may be in more than one wave.
CombatantInstance* BattleModel::FindCurrentCombatant(std::string_view combatantId) const {
  CombatantInstance* attacker = _attackers ? _attackers->GetRPGCombatantByID(combatantId) : nullptr;
  if (attacker || _encounterDefenders.empty()) return attacker;
  return _encounterDefenders.back()->GetRPGCombatantByID(combatantId);
}

void BattleModel::GetCurrentCombatants(CombatantList& combatants) const {
  for (const ArenaTeamInstance* team :
       {_attackers.get(), _encounterDefenders.empty() ? nullptr : _encounterDefenders.back().get()}) {
    if (!team) continue;
    for (const auto& member : team->TeamMembers()) combatants.push_back(member.get());
  }
}

void BattleModel::GetAllCurrentCombatants(CombatantList& combatants) const {
  combatants.clear();
  GetCurrentCombatants(combatants);
  if (CurrentEncounter >= std::ssize(_encounterDefenders)) {
    std::erase_if(combatants, std::not_fn(&CombatantInstance::IsUserTeam));
  }
}

AIProfileResultData BattleModel::GetAIProfileSelection(std::string_view name, AISet aiSet,
                                                       const AIProfileMask& mask) const {
  return Design().progression.AIProfileData().EvaluateAIProfile(name, aiSet, mask);
}

float BattleModel::GetAverageMaxHealth() const {
  float sum = 0;
  float count = 0;
  for (const auto* characters :
       {&_battleInstance->DefenderCharacterData, &_battleInstance->AttackerCharacters}) {
    for (const auto& character : *characters) {
      sum += character->GetStat(HeroStat::HP);
      ++count;
    }
  }
  return count > 0 ? sum / count : 0;
}

// --- what the view has shown

void BattleModel::OnDeathChecksShown(const std::vector<std::string>& ids) {
  for (const std::string& id : ids) {
    if (CombatantInstance* combatant = FindCurrentCombatant(id)) combatant->OnDeathCheckShown();
  }
}

void BattleModel::UpdateCombatantView(const std::string& sourceCombatantId,
                                      const std::string& targetCombatantId) {
  const std::shared_ptr<const MoveHistory> history = _currentMoveHistory;  // a listener may take the next one
  const CombatantSnapshot* snapshot = history ? history->FindSnapshot(targetCombatantId) : nullptr;
  if (!snapshot) return;
  const auto show = [&](EventName<ShownHealthData> event, int32_t value, int32_t maxValue) {
    if (!Events().IsHeard(event)) return;
    Events().TriggerEvent(event,
                          {targetCombatantId, sourceCombatantId, value, maxValue, history->executionType});
  };
  CombatantInstance* target = FindCurrentCombatant(targetCombatantId);

  show(UpdateShieldEvent, snapshot->Shields, snapshot->MaxShields);
  if (target) target->OnHealthShown(snapshot->Health);
  show(UpdateHealthEvent, snapshot->Health, snapshot->MaxHealth);
  if (Events().IsHeard(BattleWords::CombatStatusSetEvent)) {
    Events().TriggerEvent(BattleWords::CombatStatusSetEvent, {targetCombatantId, snapshot->CurrentEffects});
  }
  if (snapshot->HealthState == HealthState::Revived) {
    show(CharacterRevivedEvent, snapshot->Health, snapshot->MaxHealth);
    if (target) target->OnReviveShown();
  } else if (snapshot->HealthState == HealthState::Died) {
    show(CharacterDiedEvent, snapshot->Health, snapshot->MaxHealth);
  }
  // Sent only once, even if several of the move's choreographies reach the same target.
  if (Events().IsHeard(ShowTextEffects) && !std::ranges::count(_told, targetCombatantId)) {
    _told.push_back(targetCombatantId);
    Events().TriggerEvent(ShowTextEffects, {targetCombatantId, snapshot->AbilityExecutionResults});
  }
}

bool BattleModel::WasMissed(const std::string& combatantId) const {
  const CombatantSnapshot* snapshot =
      _currentMoveHistory ? _currentMoveHistory->FindSnapshot(combatantId) : nullptr;
  return snapshot && snapshot->WasMissed();
}

void BattleModel::ShowUnseen(const MoveHistory& history) {
  for (const AbilityHistory& ability : history.abilityHistoryList) {
    if (ability.abilityType != DeathCheckAbility::TypeID) continue;
    for (const ExecutionHistory& execution : ability.executionList) {
      if (CombatantInstance* fallen = FindCurrentCombatant(execution.targetId)) fallen->OnDeathCheckShown();
    }
  }
  for (const CombatantSnapshot& snapshot : history.combatantSnapshots) {
    UpdateCombatantView(history.actorId, snapshot.CombatantID);
  }
}

std::shared_ptr<MoveHistory> BattleModel::PlayMoveHistoryUnseen() {
  std::shared_ptr<MoveHistory> history = PopMoveHistory();
  if (history) ShowUnseen(*history);
  return history;
}
