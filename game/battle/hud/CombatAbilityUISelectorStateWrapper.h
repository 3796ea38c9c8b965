#pragma once

#include "game/battle/hud/BattleUIController.h"

// What the move selector shows. It is kept for the whole battle, whether or not the screen exists.
class CombatAbilityUISelectorStateWrapper final : public Tracked {
 public:
  static constexpr const char* UIKey = "abilitySelector";

  struct PersistentState {
    bool visible = false;  // the player is being asked
    AbilitySelectUIEventData abilityData;
    std::string activeAbilityId;
    std::weak_ptr<CombatantInstance> combatant;  // whose turn it is
  };

  // Also opens the screen, with the new object as its parameter.
  static std::shared_ptr<CombatAbilityUISelectorStateWrapper> Open(OstrelApp& app);
  explicit CombatAbilityUISelectorStateWrapper(EventManager& events);

  PersistentState State;
  Action<const IEvent&> onEvent;  // called after the state has been updated

 private:
  void Follow(const IEvent& event);

  Listening _heard;
};
