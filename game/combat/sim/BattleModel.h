#pragma once

#include "game/cellar/Listening.h"
#include "game/cellar/RandomNumberGenerator.h"
#include "game/combat/sim/ArenaTeamInstance.h"
#include "game/combat/sim/BattleResultData.h"
#include "game/data/tables/AIProfileData.h"

class BattleInstance;
class BattleModel;
class CombatAITuningDataManager;
class OptionsManager;
class Profile;

// What a battle needs from the rest of the game.
struct BattleServices {
  DesignData design;
  const CombatAITuningDataManager& aiTuning;
  EventManager& events;
  // --- only for battles that are shown
  OptionsManager* options = nullptr;
  Action<BattleResultData&> offerToTutorial = {};  // the tutorial may change the result of its own battle
};

// What the view has just shown for a combatant: its health or its shields.
struct ShownHealthData {
  std::string CombatantID;
  std::string AttackerCombatantID;
  int32_t Value = 0;
  int32_t MaxValue = 0;
  MoveExecutionType ExecutionType = MoveExecutionType::None;
};

struct ShownTextEffectsData {
  std::string CombatantID;
  std::vector<CombatantExecutionResultSnapshot> TextEffectData;
};

// The state of the battle that is being fought. All events of the battle run here: everybody's modifiers and
// moves react to them, in a fixed order. The results are queued for the view. One model is used for all
// battles until the game ends; its random numbers are seeded once.
class BattleModel final : public Tracked {
 public:
  static constexpr EventName<ShownHealthData> UpdateHealthEvent{"UpdateHealthOfPerformer"};
  static constexpr EventName<ShownHealthData> UpdateShieldEvent{"UpdateShieldOfPerformer"};
  static constexpr EventName<ShownHealthData> CharacterDiedEvent{"CharacterDied"};
  static constexpr EventName<ShownHealthData> CharacterRevivedEvent{"CharacterRevived"};
  static constexpr EventName<ShownTextEffectsData> ShowTextEffects{"ShowTextEffects"};
  // Sent between the battle screen and the view.
  static constexpr EventName<float> CombatAnimationSpeedChangeEventName{"CombatAnimationSpeedChanged"};
  static constexpr EventName<float> CombatAnimationSpeedApplyModifierEventName{
      "CombatAnimationSpeedApplyModifier"};
  // A battle was won. The value is the id of its design.
  static constexpr EventName<std::string> OnBattleFinishedEventName{"OnBattleFinishedEvent"};

  static constexpr const char* HeadlessBattleTogglePrefsKey = "HeadlessBattleToggle";
  static inline bool IsBatchRunning = false;  // the battles of a batch are not shown, either
  static bool IsBattleHeadless();

  explicit BattleModel(const BattleServices& services);
  ~BattleModel() override;

  // The instance must outlive the battle.
  void OnStartBattle(const BattleInstance& battleInstance, bool autoPlay);
  ArenaTeamInstance& PushDefenders(const std::vector<std::shared_ptr<CharacterInstance>>& defenders);
  void OnFinishBattle();  // called after the server has accepted the result
  // The rewards that the tutorial's first battle displays. The player has them anyway.
  static std::vector<Reward> GenerateFTUERewards(Profile& profile);

  const BattleServices& Services() const { return _services; }
  const DesignData& Design() const { return _services.design; }
  const MoveData& Moves() const;
  const GlobalConfigManager& GlobalConfig() const { return _services.design.config; }
  EventManager& Events() const { return _services.events; }
  IRandomNumberGenerator& Random() const { return *_random; }
  void SetRandomNumberGenerator(std::unique_ptr<IRandomNumberGenerator> random) {
    _random = std::move(random);
  }

  const BattleInstance* CurrentBattleInstance() const { return _battleInstance; }
  ArenaTeamInstance* Attackers() const { return _attackers.get(); }
  const std::vector<std::unique_ptr<ArenaTeamInstance>>& EncounterDefenders() const {
    return _encounterDefenders;
  }
  const std::shared_ptr<BattleResultData>& BattleResults() const { return _battleResults; }

  int32_t CurrentEncounter = 0;
  bool Paused = false;  // while true, nobody decides anything
  bool RecallTrigger = false;
  bool CachedTrackingAIState = false;  // whether the heroes fight by themselves
  CombatantInstance* LastInstigator = nullptr;

  // --- the player's settings
  float AnimationSpeedModifier = 1;  // a choreography may slow things down for a while
  void ResetAnimationSpeedModifier() { AnimationSpeedModifier = 1; }
  float GetPlayerPrefsAnimationSpeed() const;
  float GetPlayerCalculatedAnimationSpeed() const {
    return GetPlayerPrefsAnimationSpeed() * AnimationSpeedModifier;
  }
  bool GetPlayerPrefsAutoPlay() const;

  // The simulation goes on when the view has played everything, or when a choreography lets it.
  bool InputDesired = true;
  bool ChoreographyForceInputDesired = false;
  bool AcceptingInput() const { return InputDesired || ChoreographyForceInputDesired; }

  // --- the events of a battle
  void OnTurnBegins(CombatantInstance& combatant);
  int32_t Turns() const { return _turns; }
  CombatantInstance* LastToAct() const { return _lastToAct; }  // whose turn it is, or was last
  void CallMoveUpdate(MoveExecutionType moveEvent, CombatantInstance* instigator);
  // Runs the events for everybody who died or was revived, according to the queue for the view.
  void CheckForDeathOrRevive();
  static void CalculateCombatantTickOrder(const CombatantInstance* instigator,
                                          const CombatantList& combatants, std::vector<size_t>& order);
  static bool CanTickCombatant(const CombatantInstance& combatant, MoveExecutionType moveEvent);

  // --- the queue for the view
  void QueueMoveHistory(std::shared_ptr<MoveHistory> moveHistory);
  void QueueMoveHistory(MoveHistoryList& moveHistoryList);  // leaves the list empty
  std::shared_ptr<MoveHistory> PopMoveHistory();            // null when there is none
  int32_t MoveHistoryCount() const { return static_cast<int32_t>(_moveHistories.size() - _popped); }
  bool IsMoveHistoryEmpty() const { return _moveHistories.empty(); }
  void GetMovesHistory(MoveHistoryList& movesHistory) const;
  const MoveHistoryList& GetTurnMoveHistory() const { return _turnMoveHistory; }
  void ClearTurnMoveHistory() { _turnMoveHistory.clear(); }

  // --- last moves of the dying. What they do is shown after the blow that triggered them.
  // `depth` puts them in order: a last move that reacts to another one is shown after that.
  int32_t GetPreDeathDepth() const { return _preDeathDepth; }
  void IncreasePreDeathQueueDepth() { ++_preDeathDepth; }
  void QueuePreDeathMoveHistory(std::shared_ptr<MoveHistory> moveHistory, int32_t depth);
  void AddCombatantToDeathChecks(CombatantInstance& combatant);
  void AddCombatantAsLastAttacker(CombatantInstance& combatant) { _lastAttackers.push_back(&combatant); }
  CombatantInstance* GetLastAttackingCombatant() const;
  CombatantList GetLastAttackingEnemyCombatants();

  // --- the combatants
  CombatantInstance* GetCombatantInstance(std::string_view combatantId) const;
  CombatantInstance* FindCurrentCombatant(std::string_view combatantId) const;  // not of earlier waves
  void GetCurrentCombatants(CombatantList& combatants) const;  // the attackers, then the newest defenders
  // Clears the list first. Between two waves, it contains no defenders.
  void GetAllCurrentCombatants(CombatantList& combatants) const;
  float GetAverageMaxHealth() const;
  AIProfileResultData GetAIProfileSelection(std::string_view name, AISet aiSet,
                                            const AIProfileMask& mask) const;

  // Called when the view has shown what the current history did to the target. Updates combatant and screen.
  void UpdateCombatantView(const std::string& sourceCombatantId, const std::string& targetCombatantId);
  bool WasMissed(const std::string& combatantId) const;  // by the current history's move
  // Does everything at once that a view does to the battle while it plays the current history.
  void ShowUnseen(const MoveHistory& history);
  std::shared_ptr<MoveHistory> PlayMoveHistoryUnseen();  // the same with the next one, if there is one

 private:
  struct EventRun;

  void OnDeathChecksShown(const std::vector<std::string>& ids);
  void DismissTeams();
  void EnqueuePreDeathMoveHistory();
  void RunPreDeathMoves(EventRun& run);
  void RunPasses(EventRun& run, MoveExecutionType moveEvent);
  void GenerateDeathChecks();
  void CheckForAbilityType(const MoveHistory& history, std::string_view abilityType, MoveExecutionType event);

  BattleServices _services;
  std::unique_ptr<IRandomNumberGenerator> _random;
  const BattleInstance* _battleInstance = nullptr;
  std::unique_ptr<ArenaTeamInstance> _attackers;
  std::vector<std::unique_ptr<ArenaTeamInstance>> _encounterDefenders;  // one team for each encounter so far
  std::shared_ptr<BattleResultData> _battleResults;

  int32_t _turns = 0;
  CombatantInstance* _lastToAct = nullptr;

  MoveHistoryList _moveHistories;  // emptied when the view has taken the last one
  size_t _popped = 0;              // how many of them the view has taken
  std::shared_ptr<MoveHistory> _currentMoveHistory;
  std::vector<std::string> _told;  // the combatants whose texts have been shown
  MoveHistoryList _turnMoveHistory;
  std::multimap<int32_t, std::shared_ptr<MoveHistory>> _preDeathMoves;  // by depth
  int32_t _preDeathDepth = 0;
  CombatantList _combatantsToDeathCheck;
  CombatantList _lastAttackers;
  Listening _heard;
};
