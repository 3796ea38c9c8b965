#pragma once

#include "game/battle/hud/FirstBattleHints.h"
#include "game/cellar/Listening.h"
#include "game/combat/view/TacticalPerformerSpawner.h"
#include "json/Enum.h"

class BattleModel;
class CombatAbilityUISelectorStateWrapper;
class CombatHudElement;
class CombatantInstance;
class MoveInstance;
class OstrelApp;

// One of the moves that the player may choose from.
struct AbilityElementData {
  std::shared_ptr<MoveInstance> move;
  int32_t cooldown = 0, maxCooldown = 0;
  bool enabled = false;
};

struct AbilitySelectUIEventData {
  std::vector<AbilityElementData> abilities;
  std::string combatantID;
};

// Whom the chosen move can reach; nobody without one. It holds while the event is being delivered.
struct ShowValidTargetEventData {
  std::vector<CombatantInstance*> ValidTargetsCombatantList;
  const CombatantInstance* attackerCombatant = nullptr;
  bool targetsDead = false;

  const CombatantInstance* Find(const std::string& combatantId) const;
};

// Stands between a battle and the player, for as long as the application lives. It hangs bars over whoever
// comes on the stage, opens the battle's screens, keeps the three switches, and leads through a turn:
//
//   "ShouldSelectAbility"  -> the moves, to the selector  -> "ShouldSelectTarget" with the chosen one
//   -> its targets, to the bars and marks  -> a tap on one  -> "DidSelectAbility", to the battle
//   -> "ValidSelectionEvent", and the marks go
class BattleUIController final : public Tracked {
 public:
  JSON_MEMBER_ENUM(BattleControl, Pause, FastForward, Auto);
  struct BattleControlEventData {
    BattleControl control;
    bool newState;
  };

  static constexpr EventName<BattleControlEventData> BattleControlToggleEventName{"BattleControlToggle"};
  // While it is true, performers get no bars.
  static constexpr EventName<bool> SuppressBattleUIEventName{"SuppressBattleUIEventName"};
  // With the id of a combatant, of either side.
  static constexpr EventName<std::string> EnemyClickEventName{"EnemyClickEventName"};
  static constexpr EventName<std::string> EnemyTapAndHoldEventName{"EnemyTapAndHoldEventName"};
  static constexpr EventName<ShowValidTargetEventData> ShowValidTargetEvent{"ShowValidTargetEventName"};
  static constexpr EventName<AbilitySelectUIEventData> OpenAbilitySelectUIEvent{"OpenAbilitySelectUIEvent"};

  void Setup(OstrelApp& app);
  void Teardown();

  const std::string& GetCurrentAbilityProtoId() const { return _abilityProtoId; }  // "" while none is chosen
  CombatantInstance* GetCombatantInstance(const std::string& combatantId) const;   // null if there is none
  CombatantInstance* GetActingCombatant() const { return GetCombatantInstance(_currentCombatantId); }
  // Of the present wave; "" beyond its last.
  std::string GetEnemyId(int32_t index) const;
  bool isEnemyDead(int32_t index) const;

  // What the screen offers a hero, and whom it lets a move reach.
  static std::vector<AbilityElementData> AbilitiesOf(CombatantInstance& combatant);
  static ShowValidTargetEventData TargetsOf(CombatantInstance& attacker, const std::string& moveId);

  // --- the switches (BattleUIControls.cpp)
  bool GetBattleControl(BattleControl control) const;
  void BattleControlToggle(BattleControl control);

 private:
  Ref<BattleModel> Model() const;
  EventManager& Events() const;
  void Listen();

  void OnCombatBegin();
  void CloseScreens();
  void OnBattleWillFinish();

  void OnPerformerSpawned(const TacticalPerformerSpawner::TacticalPerformerSpawnerData& performer);
  void OnPerformerDespawned(const TacticalPerformerSpawner::TacticalPerformerSpawnerData& performer);
  void DestroyAllBars();

  void OfferMoves(const std::shared_ptr<CombatantInstance>& asked);
  void OnEnemyClick(const std::string& enemyId);
  void OnEnemyTapAndHold(const std::string& combatantId);
  void ChooseMove(const std::string& moveId);  // "" for none
  void OfferTarget(const std::string& combatantId);

  void TakeUpControls();
  void StoreFastForward();
  void OnPauseToggle(bool on);
  void OnPausePopupClosed();
  void EndPause();
  void OnFastForwardToggle(bool on);
  void OnAutoToggle(bool on);
  void SetSpeed(float speed);
  bool& StateOf(BattleControl control) { return _battleControlStates.at(static_cast<size_t>(control)); }

  OstrelApp* _app = nullptr;  // between Setup and Teardown
  bool _isInBattle = false;
  bool _suppressBattleUI = false;
  std::vector<Ref<CombatHudElement>> _hudElements;
  std::shared_ptr<CombatAbilityUISelectorStateWrapper> _abilitySelectorUI;
  FirstBattleHints _hints;

  std::string _currentCombatantId, _abilityProtoId;
  std::array<bool, 3> _battleControlStates{};
  std::string _statusEffectPopup, _pausePopupID;
  Listening _heard;
};
