#include "game/combat/sim/CombatantInstance.h"

#include "game/cellar/LoggingManager.h"
#include "game/combat/rules/DamageCombatAbility.h"
#include "game/combat/rules/MarkerAbilities.h"
#include "game/combat/rules/MoveData.h"
#include "game/combat/rules/StatModifier.h"
#include "game/combat/rules/StatusModifiers.h"
#include "game/combat/sim/BattleModel.h"
#include "game/combat/sim/CharacterStatusData.h"
#include "game/combat/sim/CombatUtils.h"
#include "game/combat/sim/TargetUtils.h"
#include "game/data/config/GlobalConfigManager.h"

namespace {

// Far more than any valid record needs.
constexpr size_t mostModifiers = 256;
constexpr size_t mostAppliedMoves = 64;
constexpr size_t mostQueuedMoves = 64;

bool AnswersDeath(const MoveInstance& move) {
  return move.MoveData()->IsPreDeathMove && move.CurrentCooldown() == 0;
}

bool StrikesBack(const MoveInstance& move) {
  return std::ranges::any_of(move.MoveData()->Abilities, [](const auto& ability) {
    return ability->TargetType == AbilityTargetType::EnemySingle ||
           ability->TargetType == AbilityTargetType::EnemyAttacker;
  });
}

}  // namespace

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
  // The characters of the tutorial's first battle follow their own script.
  SetController(ProtoId().ends_with("_ftue") ? CharacterControllerType::FTUEAICharacterController
                                             : controllerType);

  _moveList.reserve(character.MoveList().size());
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
  // A combatant that enters without health must count as dead, or its side could never lose.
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
  _subsequentMoveList->clear();
  _preDeathMoveList->clear();
}

void CombatantInstance::SetController(CharacterControllerType controllerType) {
  _characterController = CharacterControllerFactory::CreateController(controllerType);
}

// --- health and shields

int32_t CombatantInstance::GetMaxHPAsInt() const {
  if (_enableHPFix) return RoundToPoints(GetStat(HeroStat::HP, false));
  return RoundToPoints(_instanceData->HPMod() * GetStat(HeroStat::Stamina, true));
}

int32_t CombatantInstance::GetMaxHPWithGearAsInt() const {
  return RoundToPoints(_instanceData->GetStat(HeroStat::HP));
}

// At least 1, because only damage can kill, not a maximum that has shrunk to nothing.
int32_t CombatantInstance::MaxOverhealedHealth() const {
  return std::max(LimitPoints(GetMaxHPAsInt() * (int64_t{_overhealFactor} + 1)), 1);
}

int32_t CombatantInstance::CurrentHealth() const {
  return _currentHealth <= 1 ? _currentHealth : std::min(_currentHealth, MaxOverhealedHealth());
}

float CombatantInstance::HealthPercentage() const {
  const int32_t maxHealth = GetMaxHPAsInt();
  return maxHealth > 0 ? static_cast<float>(CurrentHealth()) / static_cast<float>(maxHealth) : 0;
}

bool CombatantInstance::IsDead() const {
  return _currentHealth < 1 || ShowsDeath();
}

bool CombatantInstance::IsAvailable() const {
  return !IsDead() && !_recalled;
}

bool CombatantInstance::CanNotBeTargetedByNormalCombatAbility() const {
  return _isDead || (IsDead() && !_isUsingPreDeath);
}

bool CombatantInstance::ReceiveDamage(int32_t damage, bool bypassShields) {
  const int64_t before = int64_t{_currentHealth} + _shields;
  if (_shields >= 1 && !bypassShields) {
    const int32_t absorbed = std::min(_shields, damage);
    _shields -= absorbed;
    damage -= absorbed;
  }
  _currentHealth = std::min(AddPoints(_currentHealth, -damage), MaxOverhealedHealth());
  _survivedDeathCheck = false;
  return int64_t{_currentHealth} + _shields < before;
}

int32_t CombatantInstance::AddShields(int32_t shielding) {
  const int32_t change = std::max(std::min(shielding, AddPoints(MaxShields(), -_shields)), -_shields);
  _shields += change;
  return change;
}

bool CombatantInstance::ReceiveHealing(int32_t heal, bool overHeal) {
  const int32_t cap = overHeal ? MaxOverhealedHealth() : GetMaxHPAsInt();
  if (heal != 0) _currentHealth = std::max(_currentHealth, 0);
  const int32_t before = _currentHealth;
  // A normal heal does not reduce a health that is above the normal maximum.
  if (before < cap || overHeal) _currentHealth = std::min(AddPoints(before, heal), cap);
  _isUsingPreDeath = false;
  return before < _currentHealth;
}

// The last move is over, so the next deadly blow counts again.
void CombatantInstance::SurviveDeath() {
  _currentHealth = 1;
  _isUsingPreDeath = false;
}

void CombatantInstance::ReceiveDeath() {
  _healthState = ::HealthState::Died;
  _isDead = true;
  _hasBeenDead = true;
}

AbilityHistory CombatantInstance::ApplyDeath(std::shared_ptr<const CombatAbility> ability) {
  ExecutionHistory death{.value = 1, .targetId = Id()};
  if (IsImmuneToEffect(BattleWords::ImmunityType::Death)) {
    SurviveDeath();
    death.executionResult = AbilityExecutionResultType::PositiveImmune;
  } else {
    ReceiveDeath();
  }
  AbilityHistory history{.abilityType = DeathCombatAbility::TypeID, .ability = std::move(ability)};
  history.executionList.push_back(std::move(death));
  return history;
}

void CombatantInstance::ReceiveRevive(int32_t heal) {
  RemoveTickOwnerLifecycles();
  _healthState = ::HealthState::Revived;
  _isUsingPreDeath = false;
  _isDead = false;
  _justRevived = true;
  _lastKnownMaxHP = GetMaxHPAsInt();
  _currentHealth = std::max(std::min(heal, _lastKnownMaxHP), 1);
  _currentSpeed = 0;
}

// Keeps permanent effects, and moves that last for as long as somebody else lives.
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
  if (_justRevived || (_survivedDeathCheck && health < 1)) return;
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
  if (IsImmuneToEffect(BattleWords::ImmunityType::Death)) {
    SurviveDeath();
    _survivedDeathCheck = true;
  } else {
    ReceiveDeath();
  }
  EventManager& events = _battleModel->Events();
  if (!events.IsHeard(BattleModel::CharacterDiedEvent)) return;
  events.TriggerEvent(BattleModel::CharacterDiedEvent, {Id(), Id(), CurrentHealth(), GetMaxHPAsInt()});
}

// --- last moves

bool CombatantInstance::ActivatePreDeathMoves(const MoveExecutionInfo& execInfo, int32_t depth) {
  const Borrowed<CombatantList> everybody;
  _battleModel->GetCurrentCombatants(*everybody);
  const LastMove applied = TakeUpAppliedPreDeathMove(execInfo, *everybody);
  const LastMove own = IsStunned() ? LastMove() : TakeUpOwnPreDeathMove(execInfo, *everybody);

  // If a move was queued, the queue will check whether the combatant dies.
  const bool ranAtOnce = applied.history || own.history;
  if (ranAtOnce && !own.isQueued && _currentHealth < 1) _battleModel->AddCombatantToDeathChecks(*this);
  for (const LastMove* last : {&applied, &own}) {
    if (last->history) _battleModel->QueuePreDeathMoveHistory(last->history, depth);
  }
  EventManager& events = _battleModel->Events();
  if (events.IsHeard(UsingPreDeathEvent)) events.TriggerEvent(UsingPreDeathEvent, {Id(), ranAtOnce});
  return applied.IsTakenUp() || own.IsTakenUp();
}

CombatantInstance::LastMove CombatantInstance::TakeUpAppliedPreDeathMove(const MoveExecutionInfo& blow,
                                                                         const CombatantList& everybody) {
  for (size_t i = 0; i < _appliedMoveList.size(); ++i) {
    const std::shared_ptr<MoveInstance> move = _appliedMoveList[i];
    if (!AnswersDeath(*move)) continue;
    _isUsingPreDeath = false;
    const LastMove last = TakeUp(move, blow, everybody, blow.actor);
    if (last.history) CombatUtils::AddCombatantSnapshotsToHistory(*last.history, everybody, false);
    if (last.IsTakenUp()) return last;
  }
  return {};
}

CombatantInstance::LastMove CombatantInstance::TakeUpOwnPreDeathMove(const MoveExecutionInfo& blow,
                                                                     const CombatantList& everybody) {
  for (size_t i = 0; i < _moveList.size(); ++i) {
    const std::shared_ptr<MoveInstance> move = _moveList[i];
    if (!AnswersDeath(*move)) continue;
    const Borrowed<CombatantList> targets;
    TargetUtils::GetTargetsByTargetType(*this, move->FirstAbilityTargetType(), everybody, *targets);
    CombatantInstance* first = targets->empty() ? nullptr : targets->front();
    AddOnce(*targets, this);
    const Borrowed<std::vector<int32_t>> healthsBefore;
    for (const CombatantInstance* target : *targets) healthsBefore->push_back(target->CurrentHealth());

    _isUsingPreDeath = true;
    const LastMove last = TakeUp(move, blow, everybody, StrikesBack(*move) ? blow.actor : first);
    if (last.history) RecordPreDeathMove(*last.history, *targets, *healthsBefore);
    if (last.IsTakenUp()) return last;
  }
  return {};
}

// Only abilities made for this run during the blow itself. Everything else waits for the end of the turn.
CombatantInstance::LastMove CombatantInstance::TakeUp(const std::shared_ptr<MoveInstance>& move,
                                                      const MoveExecutionInfo& blow,
                                                      const CombatantList& everybody,
                                                      CombatantInstance* priorityTarget) {
  if (move->FirstAbilityType() != "PreDeathCombatAbility") {
    return {.isQueued = Enqueue(*_preDeathMoveList,
                                {MoveExecutionType::PreDeath, move, blow.priorityTarget, false}, everybody)};
  }
  const std::shared_ptr<const MoveModel> data = move->MoveData();
  const Borrowed<MoveExecutionInfo> answer;
  answer->Setup(*this, &everybody, priorityTarget, nullptr, MoveExecutionType::Selected);
  LastMove last{.history = move->TryExecute(*answer)};
  if (!last.history) LoggingManager::LogWarning("Move " + data->Name + " cannot be executed");
  return last;
}

void CombatantInstance::RecordPreDeathMove(MoveHistory& history, const CombatantList& targets,
                                           const std::vector<int32_t>& healthsBefore) {
  for (const AbilityHistory& ability : history.abilityHistoryList) {
    if (ability.abilityType != DamageCombatAbility::TypeID) continue;
    for (const ExecutionHistory& execution : ability.executionList) {
      const bool hit = execution.executionResult == AbilityExecutionResultType::Hit ||
                       execution.executionResult == AbilityExecutionResultType::CriticalHit;
      if (hit && execution.value > 0) _battleModel->AddCombatantAsLastAttacker(*this);
    }
  }
  CombatUtils::AddCombatantSnapshotsToHistory(history, targets, false);
  // The view has not shown the blow yet. Until then, it gets the healths from before this move.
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
    sum += CombatUtils::GetCalculatedScore(modifier->ScoringType, GetValueOf(*modifier), baseValue);
  }
  return sum;
}

// A child may depend on the very stat that is being calculated ("more health while wounded"). For its check,
// the stat is calculated without any children.
float CombatantInstance::GetValueOf(const StatModifier& modifier) const {
  const uint32_t bit = 1u << (static_cast<uint32_t>(modifier.Stat) % 32);
  if (modifier.Modifiers.empty() || _statsBeingWeighed & bit) return modifier.StatValue;
  const Borrowed<MoveExecutionInfo> question;
  auto& self = const_cast<CombatantInstance&>(*this);
  question->Setup(self, nullptr, &self, nullptr, MoveExecutionType::None);
  _statsBeingWeighed |= bit;
  const float value = modifier.GetValue(*question);
  _statsBeingWeighed &= ~bit;
  return value;
}

// --- modifiers and applied moves

bool CombatantInstance::HasRoom(size_t count, size_t most, const char* what) const {
  if (count >= most) LoggingManager::LogWarning(ToString() + " has too many " + what + " to get another");
  return count < most;
}

std::shared_ptr<CharacterModifier> CombatantInstance::AddModifier(std::shared_ptr<const Modifier> modifier,
                                                                  std::shared_ptr<const Lifecycle> lifecycle,
                                                                  LifecycleInstance instance) {
  if (!HasRoom(_modifiers.size(), mostModifiers, "modifiers")) return nullptr;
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

void CombatantInstance::AddAppliedMove(std::shared_ptr<MoveInstance> move) {
  if (HasRoom(_appliedMoveList.size(), mostAppliedMoves, "applied moves"))
    _appliedMoveList.push_back(std::move(move));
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
  if (std::ranges::find(_appliedMoveList, move) != _appliedMoveList.end()) {
    move->AdjustLifecycleTicks(adjustment);
  }
}

// The maximum health has changed. A gain is added to the health. After a loss, or above the maximum, the
// health keeps its proportion. It also does so before the fight begins, because a bond must not heal wounds
// from the last battle. Nobody dies of this.
void CombatantInstance::CheckStamMod() {
  if (_currentHealth < 1) return;
  const int32_t maxHP = GetMaxHPAsInt();
  if (maxHP < _lastKnownMaxHP || _currentHealth > _lastKnownMaxHP || !_hasEntered) {
    const float share = static_cast<float>(_currentHealth) / static_cast<float>(std::max(_lastKnownMaxHP, 1));
    _currentHealth = std::max(RoundToPoints(share * static_cast<float>(maxHP)), 1);
  } else {
    _currentHealth = LimitPoints(int64_t{_currentHealth} + maxHP - _lastKnownMaxHP);
  }
  _lastKnownMaxHP = maxHP;
}

bool CombatantInstance::HasModifier(std::string_view modifierType) const {
  return std::ranges::any_of(_modifiers,
                             [&](const auto& entry) { return entry->Modifier->Type == modifierType; });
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

bool CombatantInstance::IsImmuneToEffect(BattleWords::ImmunityType immunity) const {
  return std::ranges::any_of(_modifiers, [immunity](const auto& entry) {
    const Modifier& modifier = *entry->Modifier;
    if (IsExactly<AwarenessModifier>(modifier)) return immunity == BattleWords::ImmunityType::Damage;
    return IsExactly<ImmunityModifier>(modifier) &&
           static_cast<const ImmunityModifier&>(modifier).ImmunityType == immunity;
  });
}

std::vector<StatusEffectSnapshot> CombatantInstance::GetStatusEffectList() const {
  const auto isAlive = [](const auto& effect) { return effect->IsAlive(); };
  std::vector<StatusEffectSnapshot> effects;
  effects.reserve(std::ranges::count_if(_appliedMoveList, isAlive) +
                  std::ranges::count_if(_modifiers, isAlive));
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
          .Health = GetSnapshotHealth(ignoreSnapshot),
          .MaxHealth = GetMaxHPAsInt(),
          .Shields = _shields,
          .MaxShields = MaxShields(),
          .Speed = _currentSpeed,
          .IsDead = _isDead || (IsDead() && _isUsingPreDeath),
          .HealthState = _healthState,
          .CurrentEffects = GetStatusEffectList()};
}

int32_t CombatantInstance::GetSnapshotHealth(bool ignoreSnapshot) const {
  return ignoreSnapshot || _snapshotHealthOverride == noOverride ? _currentHealth : _snapshotHealthOverride;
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
  results.push_back(ExpireStatusEffectAbility::GenerateExpireStatusEffectHistory(*this, event));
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

// Picks a random target for each move, even if the move does not run, so this always uses the battle's random
// numbers. A move without possible targets keeps the target of the one before.
void CombatantInstance::AimByChance(const MoveInstance& move, MoveExecutionInfo& execInfo) {
  if (!TargetUtils::IsChosen(move.FirstAbilityTargetType())) return;
  const Borrowed<CombatantList> targets;
  TargetUtils::FindTargetsOf(move, *this, *execInfo.targetList, *targets);
  if (!targets->empty()) execInfo.priorityTarget = CombatUtils::PickByBattleChance(*targets);
}

void CombatantInstance::TickMoves(MoveExecutionType event, const MoveEntries& moves,
                                  MoveExecutionInfo& execInfo, MoveHistoryList& moveResults,
                                  bool checkBuffDebuff) {
  if (moves.empty()) return;
  const Borrowed<MoveEntries> due;
  std::ranges::copy_if(moves, std::back_inserter(*due), [checkBuffDebuff](const auto& move) {
    return (move->MoveData()->StatusEffectTag != StatusEffectTagType::None) == checkBuffDebuff;
  });
  bool expired = false;
  for (size_t i = due->size(); i-- > 0;) {
    const std::shared_ptr<MoveInstance>& move = (*due)[i];
    if (std::ranges::find(moves, move) == moves.end()) continue;  // a move before it has removed it
    AimByChance(*move, execInfo);
    const std::shared_ptr<MoveHistory> history = move->TickUpdate(event, execInfo);
    expired |= !move->IsAlive();
    if (!history) continue;
    CombatUtils::AddCombatantSnapshotsToHistory(*history, *execInfo.targetList, false);
    moveResults.push_back(history);
  }
  if (!expired) return;
  moveResults.push_back(ExpireStatusEffectAbility::GenerateExpireStatusEffectHistory(*this, event));
  CombatUtils::AddCombatantSnapshotsToHistory(*moveResults.back(), *execInfo.targetList, true);
}

void CombatantInstance::CleanupExpiredModsAndMoves() {
  const auto isGone = [](const auto& entry) { return !entry->IsAlive(); };
  if (std::erase_if(_modifiers, isGone) > 0) CheckStamMod();
  for (MoveEntries* moves : {&_appliedMoveList, &_moveList}) std::erase_if(*moves, isGone);
}

// --- moves that wait for a later event

void CombatantInstance::QueueMoveExecution(MoveExecutionType event, std::shared_ptr<MoveInstance> move,
                                           const CombatantList& targetList, CombatantInstance* priorityTarget,
                                           bool ignoreMoveCooldown) {
  Enqueue(*_subsequentMoveList, {event, std::move(move), priorityTarget, ignoreMoveCooldown}, targetList);
}

bool CombatantInstance::Enqueue(MoveQueue& queue, QueuedMove queued, const CombatantList& targetList) {
  if (!HasRoom(queue.size(), mostQueuedMoves, "queued moves")) return false;
  *queued.targetList = targetList;
  queue.push_back(std::move(queued));
  return true;
}

void CombatantInstance::ExecuteQueuedMoves(MoveExecutionType event, MoveHistoryList& moveResults) {
  RunQueue(*_subsequentMoveList, event, moveResults);
}

CombatantInstance::PreDeathUse CombatantInstance::ExecutePreDeathQueuedMoves(MoveExecutionType event,
                                                                             MoveHistoryList& moveResults) {
  return RunQueue(*_preDeathMoveList, event, moveResults);
}

// A queued move sees only what happened before the queue began to run. If it queues another one for the same
// event, that runs in the same pass. The result is that of the last move.
CombatantInstance::PreDeathUse CombatantInstance::RunQueue(MoveQueue& queue, MoveExecutionType event,
                                                           MoveHistoryList& moveResults) {
  auto use = PreDeathUse::NotUsing;
  if (queue.empty()) return use;
  const auto known = std::ssize(moveResults);
  for (size_t i = 0; i < queue.size(); ++i) {
    if (queue[i].event != event) continue;
    const QueuedMove queued = std::move(queue[i]);  // its place stays, without a move, until the end
    use = PreDeathUse::Failed;
    if (!queued.move->MoveData()) continue;
    const Borrowed<MoveHistoryList> earlier;
    earlier->assign(moveResults.begin(), moveResults.begin() + known);
    const Borrowed<MoveExecutionInfo> execInfo;
    execInfo->Setup(*this, &*queued.targetList, queued.priorityTarget, &*earlier, event,
                    queued.ignoreCooldown);
    if (std::shared_ptr<MoveHistory> history = queued.move->TryExecute(*execInfo)) {
      CombatUtils::AddCombatantSnapshotsToHistory(*history, *queued.targetList, false);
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

// Last moves do not recharge in a battle. They are left out here, so the next battle has them ready again.
Json::OrderedMap<int32_t> CombatantInstance::GetMoveCooldowns() const {
  Json::OrderedMap<int32_t> cooldowns;
  for (const auto& move : _moveList) {
    if (!move->MoveData()->IsPreDeathMove) cooldowns[move->Id()] = move->CurrentCooldown();
  }
  return cooldowns;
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
  return _battleModel->Moves().LoadMove(moveId);
}

bool CombatantInstance::TryMakeDecision(CombatantList& potentialTargets,
                                        CharacterControllerDecision& decision) {
  ICharacterController& controller = GetEnraged() ? *_enrageController : *_characterController;
  return controller.TryMakeDecision(*this, potentialTargets, decision);
}

CombatantInstance* CombatantInstance::GetEnrageTarget(const CombatantList& potentialTargets) {
  const Borrowed<CombatantList> enemies;
  TargetUtils::FindEnemySingleTargets(*this, potentialTargets, *enemies);
  return CombatUtils::PickByBattleChance(*enemies);
}
