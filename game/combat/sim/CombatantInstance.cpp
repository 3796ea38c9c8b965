#include "game/combat/sim/CombatantInstance.h"

#include "game/app/LoggingManager.h"
#include "game/combat/rules/MarkerAbilities.h"
#include "game/combat/rules/MoveData.h"
#include "game/combat/rules/StatModifier.h"
#include "game/combat/rules/StatusModifiers.h"
#include "game/combat/sim/BattleModel.h"
#include "game/combat/sim/Borrowed.h"
#include "game/combat/sim/CharacterStatusData.h"
#include "game/combat/sim/CombatUtils.h"
#include "game/combat/sim/TargetUtils.h"
#include "game/data/config/GlobalConfigManager.h"
#include "game/data/tables/ProgressionDataManager.h"

CombatantInstance::CombatantInstance(BattleModel& battle, CharacterInstance& character, int32_t factionID,
                                     CharacterControllerType controllerType,
                                     SuperteamInstance::SuperteamMemberRole role, float speedThreshold,
                                     const CharacterStatusData* optionalStatusData)
    : _instanceData(character.GenerateCachedData()),
      _charProto(character.GetPrototype()),
      _battleModel(&battle),
      _factionID(factionID),
      _role(role),
      _enrageController(
          CharacterControllerFactory::CreateController(CharacterControllerType::EnrageCharacterController)),
      _overhealFactor(battle.GlobalConfig().maxOverhealFactor),
      _maxSpeed(speedThreshold),
      _enableHPFix(battle.GlobalConfig().enableHPFix) {
  // The figures of the tutorial's first battle play their own script.
  SetController(ProtoId().ends_with("_ftue") ? CharacterControllerType::FTUEAICharacterController
                                             : controllerType);

  for (const std::shared_ptr<const MoveModel>& move : character.MoveList()) {
    const int32_t cooldown =
        optionalStatusData ? optionalStatusData->GetAbilityCooldownOrDefault(move->Id, move->InitialCooldown)
                           : move->InitialCooldown;
    _moveList.push_back(
        std::make_shared<MoveInstance>(move, character.GetAIAbilityPrototypeForMove(*move), cooldown));
  }

  _currentHealth = _lastKnownMaxHP = GetMaxHPAsInt();
  if (optionalStatusData) {
    _currentHealth = optionalStatusData->Health();
    _shields = optionalStatusData->Shields();
    _hasBeenDead = optionalStatusData->HasBeenDead;
    SetSpeed(optionalStatusData->Speed);
  }
  // Whoever comes in dead must count as dead, or its side could never lose.
  if (_currentHealth < 1) ReceiveDeath();
}

CombatantInstance::~CombatantInstance() = default;

void CombatantInstance::Teardown() {
  _characterController.reset();
  _battleModel = nullptr;
  for (const auto& move : _moveList) move->Teardown();
  _moveList.clear();
  for (const auto& move : _appliedMoveList) move->Teardown();
  _appliedMoveList.clear();
  _modifiers.clear();
  _subsequentMoveList.clear();
  _preDeathMoveList.clear();
}

void CombatantInstance::SetController(CharacterControllerType controllerType) {
  _characterController = CharacterControllerFactory::CreateController(controllerType);
}

bool CombatantInstance::IsUserTeam() const {
  return _factionID == BattleManager::AttackerFactionID;
}

// --- health and shields

int32_t CombatantInstance::GetMaxHPAsInt() const {
  if (_enableHPFix) return RoundToInt(GetStat(HeroStat::HP, false));
  return RoundToInt(_instanceData->HPMod() * GetStat(HeroStat::Stamina, true));
}

int32_t CombatantInstance::GetMaxHPWithGearAsInt() const {
  return RoundToInt(_instanceData->GetStat(HeroStat::HP));
}

int32_t CombatantInstance::CurrentHealth() const {
  return _currentHealth < 1 ? _currentHealth
                            : std::min(_currentHealth, GetMaxHPAsInt() * (_overhealFactor + 1));
}

float CombatantInstance::HealthPercentage() const {
  const int32_t maxHealth = GetMaxHPAsInt();
  return maxHealth > 0 ? static_cast<float>(CurrentHealth()) / static_cast<float>(maxHealth) : 0;
}

bool CombatantInstance::IsDead() const {
  return CurrentHealth() < 1 || ShowsDeath();
}

bool CombatantInstance::IsAvailable() const {
  return !IsDead() && !_recalled;
}

bool CombatantInstance::CanNotBeTargetedByNormalCombatAbility() const {
  return _isDead || (IsDead() && !_isUsingPreDeath);
}

bool CombatantInstance::ReceiveDamage(int32_t damage, bool bypassShields) {
  const int32_t before = _currentHealth + _shields;
  if (_shields >= 1 && !bypassShields) {
    const int32_t absorbed = std::min(_shields, damage);
    _shields -= absorbed;
    damage -= absorbed;
  }
  _currentHealth = std::min(_currentHealth - damage, GetMaxHPAsInt() * (_overhealFactor + 1));
  return _currentHealth + _shields < before;
}

int32_t CombatantInstance::AddShields(int32_t shielding) {
  const int32_t change = std::max(std::min(shielding, MaxShields() - _shields), -_shields);
  _shields += change;
  return change;
}

bool CombatantInstance::ReceiveHealing(int32_t heal, bool overHeal) {
  const int32_t cap = GetMaxHPAsInt() * (overHeal ? _overhealFactor + 1 : 1);
  if (heal != 0) _currentHealth = std::max(_currentHealth, 0);
  const int32_t before = _currentHealth;
  // Who is above the normal maximum is not pulled down by a normal heal.
  if (before < cap || overHeal) _currentHealth = std::min(before + heal, cap);
  _isUsingPreDeath = false;
  return before < _currentHealth;
}

void CombatantInstance::ReceiveDeath() {
  _healthState = ::HealthState::Died;
  _isDead = true;
  _hasBeenDead = true;
}

void CombatantInstance::ReceiveRevive(int32_t heal) {
  RemoveTickOwnerLifecycles();
  _healthState = ::HealthState::Revived;
  _isUsingPreDeath = false;
  _isDead = false;
  _justRevived = true;
  _currentHealth = std::max(std::min(heal, GetMaxHPAsInt()), 1);
  _currentSpeed = 0;
}

// Only what lasts for good stays, and what an owner who lives on holds up with a move.
void CombatantInstance::RemoveTickOwnerLifecycles() {
  std::erase_if(_appliedMoveList, [this](const std::shared_ptr<MoveInstance>& move) {
    const std::string& lifecycle = move->MoveData()->LifeCycle->Type;
    if (lifecycle == "Lifecycle") return false;
    if (lifecycle == "OwnerLifecycle" && move->LifecycleInstance.owner != this) return false;
    move->Teardown();
    return true;
  });
  std::erase_if(_modifiers, [](const auto& modifier) { return modifier->Lifecycle->Type != "Lifecycle"; });
}

void CombatantInstance::OnHealthShown(int32_t health) {
  if (_justRevived) return;
  if (_currentHealth < 0 && ShowsDeath()) _snapshotHealthOverride = noOverride;
  _currentHealth = health;
}

void CombatantInstance::OnReviveShown() {
  if (_healthState == ::HealthState::Revived) _healthState = ::HealthState::Normal;
}

void CombatantInstance::OnDeathCheckShown() {
  if (_currentHealth > 0 || _isDead) {
    _justRevived = false;
    return;
  }
  if (IsImmuneToEffect(BattleManager::ImmunityType::Death)) {
    SurviveDeath();
  } else {
    ReceiveDeath();
  }
  _battleModel->Events().TriggerEvent(BattleModel::CharacterDiedEvent, {.CombatantID = Id(),
                                                                        .AttackerCombatantID = Id(),
                                                                        .Value = CurrentHealth(),
                                                                        .MaxValue = GetMaxHPAsInt()});
}

bool CombatantInstance::ActivatePreDeathMoves(const MoveExecutionInfo& execInfo, int32_t depth) {
  CombatantInstance& attacker = *execInfo.actor;
  MoveHistoryList executed;
  bool executedOwn = false;
  bool queued = false;

  const Borrowed<CombatantList> everybody;
  _battleModel->GetCurrentCombatants(*everybody);
  const auto answersDeath = [](const std::shared_ptr<MoveInstance>& move) {
    return move->MoveData()->IsPreDeathMove && move->CurrentCooldown() == 0;
  };
  // Only abilities made for it run inside the blow itself, everything else waits for the end of the turn.
  const auto queueOrExecute = [&](const std::shared_ptr<MoveInstance>& move,
                                  CombatantInstance* priorityTarget) {
    if (move->FirstAbilityType() != "PreDeathCombatAbility") {
      _preDeathMoveList.push_back(
          {MoveExecutionType::PreDeath, move, *everybody, execInfo.priorityTarget, false});
      queued = true;
      return std::shared_ptr<MoveHistory>();
    }
    const Borrowed<MoveExecutionInfo> answer;
    answer->Setup(*this, &*everybody, priorityTarget, nullptr, MoveExecutionType::Selected);
    std::shared_ptr<MoveHistory> history = move->TryExecute(*answer);
    if (!history) {
      LoggingManager::LogWarning("Move " + move->MoveData()->Name + " cannot be executed");
    } else {
      executed.push_back(history);
    }
    return history;
  };

  for (const auto& move : MoveEntries(_appliedMoveList)) {
    if (!answersDeath(move)) continue;
    _isUsingPreDeath = false;
    const std::shared_ptr<MoveHistory> history = queueOrExecute(move, &attacker);
    if (history) CombatUtils::AddCombatantSnapshotsToHistory(*history, *everybody, false);
    if (history || queued) break;
  }

  for (const auto& move : IsStunned() ? MoveEntries() : MoveEntries(_moveList)) {
    if (!answersDeath(move)) continue;
    const Borrowed<CombatantList> targets;
    TargetUtils::GetTargetsByTargetType(*this, move->FirstAbilityTargetType(), *everybody, *targets);
    const bool strikesBack = std::ranges::any_of(move->MoveData()->Abilities, [](const auto& ability) {
      return ability->TargetType == AbilityTargetType::EnemySingle ||
             ability->TargetType == AbilityTargetType::EnemyAttacker;
    });
    CombatantInstance* priorityTarget = strikesBack        ? &attacker
                                        : targets->empty() ? nullptr
                                                           : targets->front();
    if (std::ranges::find(*targets, this) == targets->end()) targets->push_back(this);

    _isUsingPreDeath = true;
    const Borrowed<std::vector<int32_t>> healthsBefore;
    for (const CombatantInstance* target : *targets) healthsBefore->push_back(target->CurrentHealth());
    const bool wasQueued = std::exchange(queued, false);
    const std::shared_ptr<MoveHistory> history = queueOrExecute(move, priorityTarget);
    const bool isDone = history || queued;
    queued |= wasQueued;
    if (history) {
      executedOwn = true;
      RecordPreDeathMove(*history, *targets, *healthsBefore);
    }
    if (isDone) break;
  }

  if (!executed.empty() && _currentHealth < 1 && (executedOwn || !queued)) {
    _battleModel->AddCombatantToDeathChecks(Id());
  }
  const bool ranAtOnce = !executed.empty();
  for (const auto& history : executed) _battleModel->QueuePreDeathMoveHistory(history, depth);
  _battleModel->Events().TriggerEvent(UsingPreDeathEvent, {Id(), ranAtOnce});
  return ranAtOnce || queued;
}

void CombatantInstance::RecordPreDeathMove(MoveHistory& history, const CombatantList& targets,
                                           const std::vector<int32_t>& healthsBefore) {
  for (const AbilityHistory& ability : history.abilityHistoryList) {
    if (ability.abilityType != "DamageCombatAbility") continue;
    for (const ExecutionHistory& execution : ability.executionList) {
      const bool hit = execution.executionResult == AbilityExecutionResultType::Hit ||
                       execution.executionResult == AbilityExecutionResultType::CriticalHit;
      if (hit && execution.value > 0) _battleModel->AddCombatantAsLastAttacker(*this);
    }
  }
  CombatUtils::AddCombatantSnapshotsToHistory(history, targets, false);
  // The view has not come to the blow yet. Until it has, it is shown the healths from before this move.
  for (size_t i = 0; i < targets.size(); ++i) {
    if (targets[i]->_factionID == _factionID) targets[i]->_snapshotHealthOverride = healthsBefore[i];
  }
}

// --- stats

float CombatantInstance::GetStat(HeroStat stat, bool useDeadModifiers) const {
  const float base = GetBaseStat(stat) + GetGearStat(stat);
  const float total = base + GetModifierStat(stat, base, useDeadModifiers);
  if (stat == HeroStat::Evasion) return total;
  if (stat == HeroStat::Speed) return std::max({total, 0.2f * base, 0.0f});
  return std::max(total, 0.0f);
}

float CombatantInstance::GetModifierStat(HeroStat stat) const {
  return GetModifierStat(stat, GetBaseStat(stat) + GetGearStat(stat), true);
}

float CombatantInstance::GetModifierStat(HeroStat stat, float baseValue, bool useDeadModifiers) const {
  float sum = 0;
  for (const auto& entry : _modifiers) {
    const StatModifier* modifier = entry->StatModifier;
    if (!modifier || modifier->Stat != stat || (!useDeadModifiers && !entry->IsAlive())) continue;
    float value = modifier->StatValue;
    if (!modifier->Modifiers.empty()) {
      const Borrowed<MoveExecutionInfo> question;
      auto& self = const_cast<CombatantInstance&>(*this);
      question->Setup(self, nullptr, &self, nullptr, MoveExecutionType::None);
      value = modifier->GetValue(*question);
    }
    sum += CombatUtils::GetCalculatedScore(modifier->ScoringType, value, baseValue);
  }
  return sum;
}

// --- modifiers and applied moves

const std::shared_ptr<CharacterModifier>& CombatantInstance::AddModifier(
    std::shared_ptr<const Modifier> modifier, std::shared_ptr<const Lifecycle> lifecycle,
    LifecycleInstance instance) {
  _modifiers.push_back(
      std::make_shared<CharacterModifier>(std::move(modifier), std::move(lifecycle), instance));
  CheckStamMod();
  return _modifiers.back();
}

void CombatantInstance::RemoveModifier(const std::shared_ptr<CharacterModifier>& modifier) {
  const auto found = std::ranges::find(_modifiers, modifier);
  if (found != _modifiers.end()) _modifiers.erase(found);
  CheckStamMod();
}

void CombatantInstance::RemoveMove(const std::shared_ptr<MoveInstance>& move) {
  const auto found = std::ranges::find(_appliedMoveList, move);
  if (found != _appliedMoveList.end()) _appliedMoveList.erase(found);
}

void CombatantInstance::AdjustModifierTickLifecycle(const std::shared_ptr<CharacterModifier>& modifier,
                                                    int32_t adjustment) {
  if (std::ranges::find(_modifiers, modifier) != _modifiers.end()) modifier->AdjustLifecycleTicks(adjustment);
}

void CombatantInstance::AdjustMoveTickLifecycle(const std::shared_ptr<MoveInstance>& move,
                                                int32_t adjustment) {
  if (std::ranges::find(_appliedMoveList, move) != _appliedMoveList.end())
    move->AdjustLifecycleTicks(adjustment);
}

// The maximum health has changed: a gain is added to the health, a loss, or what is above the maximum, keeps
// its proportion. Nobody dies of it.
void CombatantInstance::CheckStamMod() {
  if (_currentHealth < 1) return;
  const int32_t maxHP = GetMaxHPAsInt();
  if (maxHP < _lastKnownMaxHP || _currentHealth > _lastKnownMaxHP) {
    const float share = static_cast<float>(_currentHealth) / static_cast<float>(_lastKnownMaxHP);
    _currentHealth = std::max(RoundToInt(share * static_cast<float>(maxHP)), 1);
  } else {
    _currentHealth += maxHP - _lastKnownMaxHP;
  }
  _lastKnownMaxHP = maxHP;
}

bool CombatantInstance::HasTrueSight() const {
  return HasModifier<TrueSightModifier>();
}
bool CombatantInstance::IsStunned() const {
  return HasModifier<StunModifier>();
}
bool CombatantInstance::GetEnraged() const {
  return HasModifier<EnrageModifier>();
}
bool CombatantInstance::GetAbilityBlocked() const {
  return HasModifier<AbilityBlockModifier>();
}

bool CombatantInstance::IsImmuneToEffect(BattleManager::ImmunityType immunity) const {
  return std::ranges::any_of(_modifiers, [immunity](const auto& entry) {
    const Modifier& modifier = *entry->Modifier;
    if (IsExactly<AwarenessModifier>(modifier)) return immunity == BattleManager::ImmunityType::Damage;
    return IsExactly<ImmunityModifier>(modifier) &&
           static_cast<const ImmunityModifier&>(modifier).ImmunityType == immunity;
  });
}

std::vector<StatusEffectSnapshot> CombatantInstance::GetStatusEffectList() const {
  std::vector<StatusEffectSnapshot> effects;
  for (const auto& move : _appliedMoveList) {
    if (move->IsAlive()) effects.emplace_back(*move);
  }
  for (const auto& modifier : _modifiers) {
    if (modifier->IsAlive()) effects.emplace_back(*modifier);
  }
  return effects;
}

CombatantInstance::MoveEntries CombatantInstance::GetPassiveList(MoveExecutionInfo& execInfo) const {
  MoveEntries passives;
  for (const MoveEntries* moves : {&_moveList, &_appliedMoveList}) {
    std::ranges::copy_if(*moves, std::back_inserter(passives), [&](const auto& move) {
      return move->MoveData()->IsPassive() && move->MeetsRequirements(execInfo);
    });
  }
  return passives;
}

CombatantSnapshot CombatantInstance::TakeSnapshot(bool ignoreSnapshot) const {
  return {.CombatantID = Id(),
          .Health = ignoreSnapshot || _snapshotHealthOverride == noOverride ? _currentHealth
                                                                            : _snapshotHealthOverride,
          .MaxHealth = GetMaxHPAsInt(),
          .Shields = _shields,
          .MaxShields = MaxShields(),
          .Speed = _currentSpeed,
          .IsDead = _isDead || (IsDead() && _isUsingPreDeath),
          .HealthState = _healthState,
          .CurrentEffects = GetStatusEffectList()};
}

// --- reacting to the events of the battle

void CombatantInstance::TickCharacterModifiers(MoveHistoryList& results, MoveExecutionInfo& execInfo,
                                               MoveExecutionType event, const CombatantList& combatants) {
  bool expired = false;
  for (size_t i = _modifiers.size(); i-- > 0;) {
    _modifiers[i]->TickUpdate(event, execInfo);
    expired |= !_modifiers[i]->IsAlive();
  }
  if (!expired) return;
  CheckStamMod();
  results.push_back(ExpireStatusEffectAbility::GenerateExpireStatusEffectHistory(Id(), event));
  CombatUtils::AddCombatantSnapshotsToHistory(*results.back(), combatants, true);
}

void CombatantInstance::TickCharacterApplyMoveAbilities(MoveHistoryList& results, MoveExecutionInfo& execInfo,
                                                        MoveExecutionType event, bool checkBuffDebuff) {
  TickMoves(event, _appliedMoveList, execInfo, results, checkBuffDebuff);
}

void CombatantInstance::TickCharacterMoves(MoveHistoryList& results, MoveExecutionInfo& execInfo,
                                           MoveExecutionType event) {
  TickMoves(event, _moveList, execInfo, results, false);
}

// Each move gets a target of its own by chance, whether it runs or not: the battle's generator moves on all
// the same. A move that can aim at nobody keeps the target of the one before.
void CombatantInstance::TickMoves(MoveExecutionType event, const MoveEntries& moves,
                                  MoveExecutionInfo& execInfo, MoveHistoryList& moveResults,
                                  bool checkBuffDebuff) {
  const Borrowed<CombatantList> candidates;
  const Borrowed<CombatantList> targets;
  bool expired = false;
  for (size_t i = moves.size(); i-- > 0;) {
    if (i >= moves.size() || !moves[i]->MoveData()) continue;  // a move may take others off
    MoveInstance& move = *moves[i];
    if ((move.MoveData()->StatusEffectTag != StatusEffectTagType::None) != checkBuffDebuff) continue;

    candidates->clear();
    targets->clear();
    if (TargetUtils::IsChosen(move.FirstAbilityTargetType())) {
      TargetUtils::GetTargetsByTargetType(*this, move.FirstAbilityTargetType(), *execInfo.targetList,
                                          *candidates);
      TargetUtils::FilterAliveTargets(move, *candidates, *targets);
    }
    if (!targets->empty()) {
      execInfo.priorityTarget =
          (*targets)[_battleModel->Random().Range(0, static_cast<int32_t>(targets->size()))];
    }

    const std::shared_ptr<MoveHistory> history = move.TickUpdate(event, execInfo);
    expired |= !move.IsAlive();
    if (!history) continue;
    CombatUtils::AddCombatantSnapshotsToHistory(*history, *execInfo.targetList, false);
    moveResults.push_back(history);
  }
  if (!expired) return;
  moveResults.push_back(ExpireStatusEffectAbility::GenerateExpireStatusEffectHistory(Id(), event));
  CombatUtils::AddCombatantSnapshotsToHistory(*moveResults.back(), *execInfo.targetList, true);
}

void CombatantInstance::CleanupExpiredModsAndMoves() {
  const auto isGone = [](const auto& entry) { return !entry->IsAlive(); };
  std::erase_if(_modifiers, isGone);
  for (MoveEntries* moves : {&_appliedMoveList, &_moveList}) std::erase_if(*moves, isGone);
}

// --- moves that wait for a later event

void CombatantInstance::QueueMoveExecution(MoveExecutionType event, std::shared_ptr<MoveInstance> move,
                                           const CombatantList& targetList, CombatantInstance* priorityTarget,
                                           bool ignoreMoveCooldown) {
  _subsequentMoveList.push_back({event, std::move(move), targetList, priorityTarget, ignoreMoveCooldown});
}

void CombatantInstance::ExecuteQueuedMoves(MoveExecutionType event, MoveHistoryList& moveResults) {
  RunQueue(_subsequentMoveList, event, moveResults);
}

CombatantInstance::PreDeathUse CombatantInstance::ExecutePreDeathQueuedMoves(MoveExecutionType event,
                                                                             MoveHistoryList& moveResults) {
  return RunQueue(_preDeathMoveList, event, moveResults);
}

// A queued move knows what had happened before the queue began to run. One that queues another for the same
// event has it run in the same go. The last one tells how it went.
CombatantInstance::PreDeathUse CombatantInstance::RunQueue(std::vector<QueuedMove>& queue,
                                                           MoveExecutionType event,
                                                           MoveHistoryList& moveResults) {
  auto use = PreDeathUse::NotUsing;
  if (queue.empty()) return use;
  const MoveHistoryList before = moveResults;
  for (size_t i = 0; i < queue.size(); ++i) {
    if (!queue[i].move || queue[i].event != event) continue;
    const QueuedMove queued = std::exchange(queue[i], {});
    if (!queued.move->MoveData()) continue;
    MoveHistoryList earlier = before;
    const Borrowed<MoveExecutionInfo> execInfo;
    execInfo->Setup(*this, &queued.targetList, queued.priorityTarget, &earlier, event, queued.ignoreCooldown);
    use = PreDeathUse::Failed;
    if (std::shared_ptr<MoveHistory> history = queued.move->TryExecute(*execInfo)) {
      CombatUtils::AddCombatantSnapshotsToHistory(*history, queued.targetList, false);
      moveResults.push_back(std::move(history));
      use = PreDeathUse::Using;
    }
  }
  std::erase_if(queue, [](const QueuedMove& queued) { return !queued.move; });
  return use;
}

// --- choosing a move

std::shared_ptr<MoveInstance> CombatantInstance::GetMoveById(std::string_view id) const {
  const auto found = std::ranges::find_if(_moveList, [&](const auto& move) { return move->Id() == id; });
  return found == _moveList.end() ? nullptr : *found;
}

std::shared_ptr<MoveInstance> CombatantInstance::GetSelectableMoveByType(AbilityMoveType type) const {
  const auto found = std::ranges::find_if(_moveList, [&](const auto& move) { return move->Type() == type; });
  return found == _moveList.end() ? nullptr : *found;
}

void CombatantInstance::FindSelectableMoves(MoveEntries& foundMoves) const {
  std::ranges::copy_if(_moveList, std::back_inserter(foundMoves), [](const auto& move) {
    return move->Type() >= AbilityMoveType::Basic && move->Type() <= AbilityMoveType::Epic &&
           !move->MoveData()->IsPreDeathMove;
  });
}

void CombatantInstance::FindAvailableAIMoves(MoveEntries& foundMoves, const CombatantList& targets,
                                             MoveHistoryList& turnHistory) {
  if (targets.empty()) return;
  const bool blocked = GetAbilityBlocked();
  for (const auto& move : _moveList) {
    if (move->MoveData()->ExecutionType != MoveExecutionType::Selected || move->CurrentCooldown() != 0 ||
        move->MoveData()->IsPreDeathMove || (blocked && move->Type() != AbilityMoveType::Basic)) {
      continue;
    }
    const Borrowed<MoveExecutionInfo> question;
    question->Setup(*this, &targets, targets.front(), &turnHistory, MoveExecutionType::Selected);
    if (move->CanExecute(*question)) foundMoves.push_back(move);
  }
}

int32_t CombatantInstance::GetAvailableMoveCount(const CombatantList& targetList) {
  const Borrowed<MoveExecutionInfo> question;
  question->Setup(*this, &targetList, nullptr, nullptr, MoveExecutionType::None);
  return static_cast<int32_t>(std::ranges::count_if(_moveList, [&](const auto& move) {
    return move->MoveData()->ExecutionType == MoveExecutionType::Selected && move->CanExecute(*question);
  }));
}

bool CombatantInstance::CanAct(const CombatantList& targetList) {
  return !IsDead() && GetAvailableMoveCount(targetList) > 0 && !_recalled && !IsStunned();
}

std::shared_ptr<MoveInstance> CombatantInstance::LoadMoveFromCache(std::string_view moveId) const {
  return _battleModel->Design().progression.MoveData().LoadMove(moveId);
}

bool CombatantInstance::TryMakeDecision(CombatantList& potentialTargets,
                                        CharacterControllerDecision& decision) {
  ICharacterController& controller = GetEnraged() ? *_enrageController : *_characterController;
  return controller.TryMakeDecision(*this, potentialTargets, decision);
}

CombatantInstance* CombatantInstance::GetEnrageTarget(const CombatantList& potentialTargets) {
  const Borrowed<CombatantList> enemies;
  TargetUtils::FindEnemySingleTargets(*this, potentialTargets, *enemies);
  TargetUtils::FilterTargetsByAliveStatus(TargetStatusType::Alive, *enemies);
  if (enemies->empty()) return nullptr;
  return (*enemies)[_battleModel->Random().Range(0, static_cast<int32_t>(enemies->size()))];
}
