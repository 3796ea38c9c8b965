#pragma once

#include "game/battle/hud/BattleUIController.h"

// What the selector of moves shows, kept for one battle whether or not its screen is there.
class CombatAbilityUISelectorStateWrapper final : public Tracked {
 public:
  static constexpr const char* UIKey = "abilitySelector";

  struct PersistentState {
    bool visible = false;  // the player is being asked
    AbilitySelectUIEventData abilityData;
    std::string activeAbilityId;
    std::weak_ptr<CombatantInstance> combatant;  // whose turn it is
  };

  // With its screen, which is entered with it.
  static std::shared_ptr<CombatAbilityUISelectorStateWrapper> Open(OstrelApp& app);
  explicit CombatAbilityUISelectorStateWrapper(EventManager& events);

  PersistentState State;
  Action<const IEvent&> onEvent;  // once the state has followed it

 private:
  void Follow(const IEvent& event);

  Listening _heard;
};
