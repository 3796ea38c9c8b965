#pragma once

#include "game/bot/ISmokeToolState.h"

class SkyholmUIController;

// The hub, with its rooms and buttons. First closes everything that the hub shows to the player.
class SkyholmSmokeState final : public ISmokeToolState {
 public:
  using ISmokeToolState::ISmokeToolState;

  Status GoToCampaignMap() override;
  Status GoToHeroesScreen() override;
  Status GoToStore() override;
  Status GoToMissionsScreen() override;
  Status GoToHeroChallenges() override;
  Status GoToUpgradeEvents() override;
  Status GoToPvP() override;
  Status GoToChat() override;
  Status GoToChoreographyTool() override;

 private:
  static bool TestAndDismissSkyholmPrompts();
  static bool TestAndDismissDailyLoginBonus();
  static bool TestAndDismissRateMePopup();
  Status Press(void (*button)(SkyholmUIController&), const char* nextState);
  Status EnterRoom(const char* roomName, const char* nextState);
};
