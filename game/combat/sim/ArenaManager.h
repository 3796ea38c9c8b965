#pragma once

#include "game/combat/sim/BattleInstance.h"
#include "game/combat/sim/BattleModel.h"
#include "game/combat/sim/CombatPlayMoveData.h"
#include "game/combat/sim/EncounterInstance.h"
#include "game/combat/sim/IBattleSim.h"

// The keys of all maps are ids of combatants.
struct SimArenaBeginData {
  Json::OrderedMap<std::shared_ptr<const CharacterInstance::CachedData>> CharacterList;
  Json::OrderedMap<int32_t> StartingHealths;
  Json::OrderedMap<std::vector<StatusEffectTimelineData>> StartingStatusEffects;  // of the defenders
};

struct SimArenaFinishData {
  bool IsConquered = false;  // the attackers won
};

// The simulation of one battle: wave after wave, turn after turn. It draws nothing and never runs ahead of
// the view: it only goes on when the view has shown everything that happened before.
class ArenaManager final : public Tracked, public IBattleSim {
 public:
  static constexpr EventName<SimArenaBeginData> SimArenaBeginEvent{"SimArenaBeginEvent"};
  static constexpr EventName<SimArenaFinishData> SimArenaFinishEvent{"SimArenaFinishEvent"};
  static constexpr EventName<Ref<BattleModel>> StartEncounterEvent{"StartEncounterEvent"};

  // Why the battle cannot be fought; "" if it can. The constructor throws this text.
  static std::string ObjectionTo(const BattleInstance& battle);

  // The lists contain ids of extra moves for everybody on that side.
  ArenaManager(BattleModel& battleModel, const BattleInstance& battleInstance,
               std::vector<std::string> attackerMoves = {}, std::vector<std::string> defenderMoves = {});

  void Update() override;
  void OnRecall() override;

  void OnAbilitySelected(const AbilitySelectionData& selection);
  void SetAutoController(bool automatic);

  EncounterInstance* Encounter() const { return _encounter.get(); }
  int32_t MaxEncounters() const { return static_cast<int32_t>(_battleInstance.Encounters.size()); }
  int32_t GetMaxDefenderCount() const;
  bool ArenaComplete() const;
  bool IsEncounterComplete() const { return !_battleModel.Attackers() || _encounter->EncounterComplete(); }
  bool IsRunning() const { return _arenaRunning; }

 private:
  void Listen(EventManager& events);
  void StartArena();
  void StartEncounter(int32_t index);
  BattleInstance::Characters DefendersOf(int32_t index) const;
  static void ApplyBattleMoves(const std::vector<std::string>& moveIds, const ArenaTeamInstance& team);
  void ApplyBonds(const BattleInstance::Characters& characters, const ArenaTeamInstance& team) const;
  void Enter(const ArenaTeamInstance& team);
  void ApplyFudgeFirstCharacterAbilityCooldownHack();
  void EndEncounter();
  void EndBattle();
  void CalculateBattleRewards();
  bool DecideWinner();
  bool IsToChoose(const CombatantInstance& combatant) const;
  void ConstructAndSendSimStartEvent();

  BattleModel& _battleModel;
  const BattleInstance& _battleInstance;
  std::vector<std::string> _attackerMoves;
  std::vector<std::string> _defenderMoves;
  std::unique_ptr<EncounterInstance> _encounter;  // the last one stays until the next begins
  bool _waitingForCombatTransitionToFinish = false;
  bool _encounterRunning = false;
  bool _arenaRunning = false;
  Listening _heard;
};
