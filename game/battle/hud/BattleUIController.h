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

// The possible targets of the chosen move; empty if none is chosen. Valid only during the event's delivery.
struct ShowValidTargetEventData {
  std::vector<CombatantInstance*> ValidTargetsCombatantList;
  const CombatantInstance* attackerCombatant = nullptr;
  bool targetsDead = false;

  const CombatantInstance* Find(const std::string& combatantId) const;
};

// Connects a battle with the player's screens, and exists as long as the application. It puts the bars over
// the performers, opens the battle's screens, stores the three switches, and handles a turn of the player:
//
//   "ShouldSelectAbility" -> shows the moves -> the player chooses one: "ShouldSelectTarget"
//   -> marks its targets -> the player taps on one: "DidSelectAbility", to the battle
//   -> "ValidSelectionEvent" -> removes the marks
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
  // The value is the id of a combatant, from either side.
  static constexpr EventName<std::string> EnemyClickEventName{"EnemyClickEventName"};
  static constexpr EventName<std::string> EnemyTapAndHoldEventName{"EnemyTapAndHoldEventName"};
  static constexpr EventName<ShowValidTargetEventData> ShowValidTargetEvent{"ShowValidTargetEventName"};
  static constexpr EventName<AbilitySelectUIEventData> OpenAbilitySelectUIEvent{"OpenAbilitySelectUIEvent"};

  void Setup(OstrelApp& app);
  void Teardown();

  const std::string& GetCurrentAbilityProtoId() const { return _abilityProtoId; }  // "" while none is chosen
  CombatantInstance* GetCombatantInstance(const std::string& combatantId) const;   // null if there is none
  CombatantInstance* GetActingCombatant() const { return GetCombatantInstance(_currentCombatantId); }
  // An enemy of the current wave; "" if there are not that many.
  std::string GetEnemyId(int32_t index) const;
  bool isEnemyDead(int32_t index) const;

  // The moves that the screen offers for a hero, and the targets that it allows for a move.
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
  void RestoreSpeed();
  void OnPauseToggle(bool on);
  void OnPausePopupClosed();
  void EndPause();
  void OnFastForwardToggle(bool on);
  void OnAutoToggle(bool on);
  void SetSpeed(float speed);
  bool& StateOf(BattleControl control) { return _battleControlStates.at(static_cast<size_t>(control)); }

  OstrelApp* _app = nullptr;  // set between Setup and Teardown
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
