#pragma once

#include "game/cellar/BattleWords.h"
#include "game/cellar/Points.h"
#include "game/combat/rules/CharacterModifier.h"
#include "game/combat/rules/MoveInstance.h"
#include "game/combat/sim/Borrowed.h"
#include "game/combat/sim/ICharacterController.h"
#include "game/profile/CharacterInstance.h"
#include "game/profile/SuperteamInstance.h"

class BattleModel;
class CharacterStatusData;

// One character in a battle: its health, shields, turn meter, moves, and the effects that it has received.
class CombatantInstance final : public std::enable_shared_from_this<CombatantInstance> {
 public:
  // The view has reached a death check. The combatants with these ids may die now.
  static constexpr EventName<std::vector<std::string>> CharacterDeathCheckEvent{"CharacterDeathCheckEvent"};
  // Whether a last move of the combatant with this id ran at once.
  static constexpr EventName<std::pair<std::string, bool>> UsingPreDeathEvent{"UsingPreDeathEvent"};

  enum class PreDeathUse { NotUsing, Using, Failed };

  // Starts with full health, or with the status from an earlier battle.
  CombatantInstance(BattleModel& battle, CharacterInstance& character, int32_t factionID,
                    CharacterControllerType controllerType, SuperteamInstance::SuperteamMemberRole role,
                    float speedThreshold, const CharacterStatusData* optionalStatusData = nullptr);
  ~CombatantInstance();
  void Teardown();
  void SetController(CharacterControllerType controllerType);
  void SetController(std::unique_ptr<ICharacterController> controller) {
    _characterController = std::move(controller);
  }

  // --- who it is
  const std::string& Id() const { return _instanceData->Id(); }
  const std::string& ProtoId() const { return _instanceData->ProtoId(); }
  const std::string& Name() const { return _charProto->name; }
  const std::string& SubName() const { return _charProto->subname; }
  BattleWords::DamageType DamageType() const { return _charProto->damageType; }
  const std::vector<std::string>& Synergies() const { return _charProto->Synergies; }
  const std::vector<std::string>& Tags() const { return _charProto->Tags; }
  Vec3 GetHealthBarOffset() const {
    return {_charProto->HealthBarOffsetX, _charProto->HealthBarOffsetY, _charProto->HealthBarOffsetZ};
  }
  int32_t Rank() const { return _instanceData->Rank(); }
  int32_t PrestigeCount() const { return _instanceData->PrestigeCount(); }
  const std::vector<CharacterInstance::MoveUpgradeInfo>& MoveUpgrades() const {
    return _instanceData->MoveUpgrades();
  }
  int32_t GetGearLevel(std::string_view gearProtoId) const {
    return _instanceData->GetPieceOfGearLevel(gearProtoId);
  }
  const std::string& GetAIProfileID() const { return _instanceData->GetAIProfileId(); }
  const std::shared_ptr<const CharacterInstance::CachedData>& CharInstCache() const { return _instanceData; }
  int32_t FactionID() const { return _factionID; }
  bool IsUserTeam() const { return _factionID == BattleWords::AttackerFactionID; }
  SuperteamInstance::SuperteamMemberRole Role() const { return _role; }
  BattleModel& Battle() const { return *_battleModel; }
  ICharacterController* Controller() const { return _characterController.get(); }
  std::string ToString() const { return "[" + Id() + ": " + ProtoId() + "]"; }

  // --- health and shields
  int32_t CurrentHealth() const;
  bool HasHealthLeft() const { return _currentHealth > 0; }
  int32_t GetMaxHPAsInt() const;          // with the battle's modifiers
  int32_t GetMaxHPWithGearAsInt() const;  // the hero's own, including gear
  int32_t MaxHealth() const { return GetMaxHPAsInt(); }
  int32_t MaxShields() const { return GetMaxHPWithGearAsInt(); }
  int32_t Shields() const { return _shields; }
  float HealthPercentage() const;  // above 1 when overhealed

  void OnEntered() { _hasEntered = true; }  // called after all starting effects have been applied

  // Called when the view has shown something. The health that the player has seen is the one that counts.
  void OnHealthShown(int32_t health);
  void OnReviveShown();
  void OnDeathCheckShown();

  bool IsDead() const;                          // no health left
  bool IsFullyDead() const { return _isDead; }  // and its death has been applied
  bool HasBeenDead() const { return _hasBeenDead; }
  bool IsUsingPredeath() const { return _isUsingPreDeath; }
  bool IsRecalled() const { return _recalled; }
  void Recall() { _recalled = true; }
  bool IsAvailable() const;  // can act, and its meter runs
  bool CanNotBeTargetedByNormalCombatAbility() const;

  // Shields absorb it first, unless they are bypassed. Health may fall below 0. True if anything was lost.
  bool ReceiveDamage(int32_t damage, bool bypassShields);
  int32_t AddShields(int32_t shielding);  // returns what was really added
  bool ReceiveHealing(int32_t heal, bool overHeal);
  void SurviveDeath();
  void ReceiveDeath();
  // The ability kills the combatant, unless it is immune to death. The history says which.
  AbilityHistory ApplyDeath(std::shared_ptr<const CombatAbility> ability);
  bool Revivable() const { return !IsImmuneToEffect(BattleWords::ImmunityType::Healing); }
  void ReceiveRevive(int32_t heal);
  // Runs or queues the moves that react to a deadly blow. Returns false if there are none, and it dies.
  bool ActivatePreDeathMoves(const MoveExecutionInfo& execInfo, int32_t depth);

  // --- the turn meter
  float CurrentSpeed() const { return _currentSpeed; }
  float MaxSpeed() const { return _maxSpeed; }
  float SpeedPercentage() const { return Clamp01(_currentSpeed / _maxSpeed); }
  void IncrementSpeed(float factor) { MoveMeterTo(_currentSpeed + GetStat(HeroStat::Speed, true) * factor); }
  void DecrementSpeed(float amount) { MoveMeterTo(_currentSpeed - amount); }  // can fall below 0
  void SetSpeed(float speed) { MoveMeterTo(std::max(speed, 0.0f)); }

  // --- stats. With `useDeadModifiers`, modifiers that have run out count until they are cleaned up.
  float GetStat(HeroStat stat, bool useDeadModifiers) const;
  int32_t GetStatAsInt(HeroStat stat) const { return RoundToPoints(GetStat(stat, true)); }
  float GetBaseStat(HeroStat stat) const { return Exists(stat) ? _instanceData->GetBaseStat(stat) : 0; }
  float GetGearStat(HeroStat stat) const { return Exists(stat) ? _instanceData->GetGearStat(stat) : 0; }
  float GetModifierStat(HeroStat stat) const;
  float GetModifierStat(HeroStat stat, float baseValue, bool useDeadModifiers) const;

  // --- modifiers and applied moves
  using ModifierEntries = std::vector<std::shared_ptr<CharacterModifier>>;
  using MoveEntries = std::vector<std::shared_ptr<MoveInstance>>;
  const ModifierEntries& ModifierList() const { return _modifiers; }
  const MoveEntries& AppliedMoveList() const { return _appliedMoveList; }
  const MoveEntries& MoveList() const { return _moveList; }

  // Returns null if the combatant already has too many modifiers, which stops effects that grow endlessly.
  std::shared_ptr<CharacterModifier> AddModifier(std::shared_ptr<const Modifier> modifier,
                                                 std::shared_ptr<const Lifecycle> lifecycle,
                                                 LifecycleInstance instance);
  void RemoveModifier(const std::shared_ptr<CharacterModifier>& modifier);
  void AddAppliedMove(std::shared_ptr<MoveInstance> move);
  void RemoveMove(const std::shared_ptr<MoveInstance>& move);
  void AdjustModifierTickLifecycle(const std::shared_ptr<CharacterModifier>& modifier, int32_t adjustment);
  void AdjustMoveTickLifecycle(const std::shared_ptr<MoveInstance>& move, int32_t adjustment);

  template <class Kind>
  std::shared_ptr<CharacterModifier> GetModifierType() const {
    for (const auto& modifier : _modifiers) {
      if (IsExactly<Kind>(*modifier->Modifier)) return modifier;
    }
    return nullptr;
  }
  template <class Kind>
  bool HasModifier() const {
    return std::ranges::any_of(_modifiers,
                               [](const auto& entry) { return IsExactly<Kind>(*entry->Modifier); });
  }
  bool HasModifier(std::string_view modifierType) const;
  bool HasTrueSight() const;
  bool IsStunned() const;
  bool GetEnraged() const;
  bool GetAbilityBlocked() const;
  bool IsImmuneToEffect(BattleWords::ImmunityType immunity) const;
  std::vector<StatusEffectSnapshot> GetStatusEffectList() const;  // applied moves, then modifiers
  MoveEntries GetPassiveList(MoveExecutionInfo& execInfo) const;

  // --- what the battle model calls in every event
  void TickCharacterModifiers(MoveHistoryList& results, MoveExecutionInfo& execInfo, MoveExecutionType event,
                              const CombatantList& combatants);
  void TickCharacterApplyMoveAbilities(MoveHistoryList& results, MoveExecutionInfo& execInfo,
                                       MoveExecutionType event, bool checkBuffDebuff);
  void TickCharacterMoves(MoveHistoryList& results, MoveExecutionInfo& execInfo, MoveExecutionType event);
  void CleanupExpiredModsAndMoves();

  // --- moves that wait for a later event
  void QueueMoveExecution(MoveExecutionType event, std::shared_ptr<MoveInstance> move,
                          const CombatantList& targetList, CombatantInstance* priorityTarget,
                          bool ignoreMoveCooldown);
  void ExecuteQueuedMoves(MoveExecutionType event, MoveHistoryList& moveResults);
  PreDeathUse ExecutePreDeathQueuedMoves(MoveExecutionType event, MoveHistoryList& moveResults);

  // --- choosing a move
  std::shared_ptr<MoveInstance> GetMoveById(std::string_view id) const;
  std::shared_ptr<MoveInstance> GetSelectableMoveByType(AbilityMoveType type) const;
  Json::OrderedMap<int32_t> GetMoveCooldowns() const;
  void FindSelectableMoves(MoveEntries& foundMoves) const;
  void FindAvailableAIMoves(MoveEntries& foundMoves, const CombatantList& targets,
                            MoveHistoryList& turnHistory);
  int32_t GetAvailableMoveCount(const CombatantList& targetList);
  bool CanAct(const CombatantList& targetList);
  std::shared_ptr<MoveInstance> LoadMoveFromCache(std::string_view moveId) const;  // null for an unknown id
  bool TryMakeDecision(CombatantList& potentialTargets, CharacterControllerDecision& decision);
  CombatantInstance* GetEnrageTarget(const CombatantList& potentialTargets);

  CombatantSnapshot TakeSnapshot(bool ignoreSnapshot) const;
  int32_t GetSnapshotHealth(bool ignoreSnapshot) const;

  // --- used only by tests so far
  struct StatSource {
    std::string source;
    float value;
  };
  void CollectStats(HeroStat stat, std::vector<StatSource>& sources) const {
    sources.push_back({ToString(), GetBaseStat(stat)});
  }
  ICharacterController& EnrageController() const { return *_enrageController; }
  ::HealthState CurrentHealthState() const { return _healthState; }
  void ClearSpeed() { _currentSpeed = 0; }
  bool HasSelectableMoveByType(AbilityMoveType type) const {
    return GetSelectableMoveByType(type) != nullptr;
  }

 private:
  struct QueuedMove {
    MoveExecutionType event;
    std::shared_ptr<MoveInstance> move;
    CombatantInstance* priorityTarget;
    bool ignoreCooldown;
    Borrowed<CombatantList> targetList;
  };
  using MoveQueue = std::vector<QueuedMove>;

  // The result of the search for a move that reacts to a deadly blow.
  struct LastMove {
    std::shared_ptr<MoveHistory> history;  // set if the move ran at once
    bool isQueued = false;

    bool IsTakenUp() const { return history || isQueued; }
  };

  static constexpr int32_t noOverride = std::numeric_limits<int32_t>::min();

  bool ShowsDeath() const { return _snapshotHealthOverride != noOverride && _snapshotHealthOverride < 1; }
  static bool Exists(HeroStat stat) { return stat >= HeroStat::None && stat <= HeroStat::Any; }
  int32_t MaxOverhealedHealth() const;
  void MoveMeterTo(float speed) { _currentSpeed = std::isfinite(speed) ? speed : _maxSpeed; }
  float GetValueOf(const StatModifier& modifier) const;
  bool HasRoom(size_t count, size_t most, const char* what) const;
  void CheckStamMod();
  void RemoveTickOwnerLifecycles();
  LastMove TakeUpAppliedPreDeathMove(const MoveExecutionInfo& blow, const CombatantList& everybody);
  LastMove TakeUpOwnPreDeathMove(const MoveExecutionInfo& blow, const CombatantList& everybody);
  LastMove TakeUp(const std::shared_ptr<MoveInstance>& move, const MoveExecutionInfo& blow,
                  const CombatantList& everybody, CombatantInstance* priorityTarget);
  void RecordPreDeathMove(MoveHistory& history, const CombatantList& targets,
                          const std::vector<int32_t>& healthsBefore);
  bool Enqueue(MoveQueue& queue, QueuedMove queued, const CombatantList& targetList);
  PreDeathUse RunQueue(MoveQueue& queue, MoveExecutionType event, MoveHistoryList& moveResults);
  void AimByChance(const MoveInstance& move, MoveExecutionInfo& execInfo);
  void TickMoves(MoveExecutionType event, const MoveEntries& moves, MoveExecutionInfo& execInfo,
                 MoveHistoryList& moveResults, bool checkBuffDebuff);

  std::shared_ptr<const CharacterInstance::CachedData> _instanceData;
  std::shared_ptr<const CharacterPrototype> _charProto;
  BattleModel* _battleModel;  // null after Teardown
  int32_t _factionID;
  SuperteamInstance::SuperteamMemberRole _role;
  std::unique_ptr<ICharacterController> _characterController;
  std::unique_ptr<ICharacterController> _enrageController;

  MoveEntries _moveList;
  MoveEntries _appliedMoveList;
  ModifierEntries _modifiers;
  Borrowed<MoveQueue> _subsequentMoveList;
  Borrowed<MoveQueue> _preDeathMoveList;
  mutable uint32_t _statsBeingWeighed = 0;  // one bit for each stat

  ::HealthState _healthState = ::HealthState::Normal;
  int32_t _currentHealth = 0;
  int32_t _lastKnownMaxHP = 0;
  int32_t _overhealFactor = 0;  // how many times the maximum may be added on top
  int32_t _shields = 0;
  float _currentSpeed = 0;
  float _maxSpeed = 0;
  bool _enableHPFix = false;
  bool _hasEntered = false;
  bool _isUsingPreDeath = false;
  bool _isDead = false;
  bool _hasBeenDead = false;
  bool _justRevived = false;         // the view has not shown this yet
  bool _survivedDeathCheck = false;  // the histories that are not shown yet do not contain this
  bool _recalled = false;
  // Snapshots use this instead of the health, if a last move has changed that before the blow was shown.
  int32_t _snapshotHealthOverride = noOverride;
};
