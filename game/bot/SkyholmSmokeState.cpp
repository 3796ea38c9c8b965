#include "game/bot/SkyholmSmokeState.h"

#include "engine/objects/World.h"
#include "game/alliance/chat/ChatController.h"
#include "game/alliance/chat/ChatPopup.h"
#include "game/bot/SmokeTool.h"
#include "game/campaign/CampaignSkyholmRoom.h"
#include "game/common/App.h"
#include "game/common/OstrelApp.h"
#include "game/devtools/choreography/ChoreographyToolState.h"
#include "game/hub/SkyholmDoor.h"
#include "game/hub/SkyholmState.h"
#include "game/hub/screen/SkyholmUIController.h"
#include "game/inbox/gifts/LoginBonuses.h"
#include "game/system/rating/RateMeUIHub.h"
#include "game/ui/kit/icons/ItemRewardIconHub.h"

using Status = ISmokeToolState::TransitionStatus;

// Collects all rewards.
bool SkyholmSmokeState::TestAndDismissDailyLoginBonus() {
  const auto bonuses = World::FindFirst<LoginBonuses>();
  if (!bonuses) return false;
  for (const Ref<ItemRewardIconHub>& icon : World::FindAll<ItemRewardIconHub>()) icon->onClick();
  bonuses->OnBack();
  return true;
}

bool SkyholmSmokeState::TestAndDismissRateMePopup() {
  const auto question = World::FindFirst<RateMeUIHub>();
  if (question) question->Close();
  return question != nullptr;
}

// Closes one at a time.
bool SkyholmSmokeState::TestAndDismissSkyholmPrompts() {
  DismissLevelUpScreen();
  return TestAndDismissDailyLoginBonus() || SkipCutscene() == Status::InProgress ||
         TestAndDismissRateMePopup() || TestAndDismissPopup();
}

Status SkyholmSmokeState::GoToCampaignMap() {
  if (TestAndDismissSkyholmPrompts()) return Status::InProgress;
  if (const auto room = World::FindFirst<CampaignSkyholmRoom>()) room->OnClick();
  return ForceSmokeState("CampaignMapSmokeState");
}

Status SkyholmSmokeState::Press(void (*button)(SkyholmUIController&), const char* nextState) {
  if (TestAndDismissSkyholmPrompts()) return Status::InProgress;
  const auto screen = World::FindFirst<SkyholmUIController>();
  if (!screen) return Status::Failed;
  button(*screen);
  return ForceSmokeState(nextState);
}

Status SkyholmSmokeState::GoToHeroesScreen() {
  return Press([](SkyholmUIController& hub) { hub.OnHeroesClick(); }, "YearbookSmokeState");
}

Status SkyholmSmokeState::GoToStore() {
  return Press([](SkyholmUIController& hub) { hub.OnShopClick(); }, "StoreSmokeState");
}

Status SkyholmSmokeState::GoToMissionsScreen() {
  return Press([](SkyholmUIController&) { SkyholmDoor::Open("missions"); }, "MissionsSmokeState");
}

// Also enters rooms that the player has not opened yet.
Status SkyholmSmokeState::EnterRoom(const char* roomName, const char* nextState) {
  if (TestAndDismissSkyholmPrompts()) return Status::InProgress;
  const Ref<SkyholmState> hub = SkyholmState::Current();
  const Ref<SkyholmRoom> room = hub ? hub->GetRoom(roomName) : nullptr;
  if (!room) return Status::Failed;
  room->DoClick();
  return ForceSmokeState(nextState);
}

Status SkyholmSmokeState::GoToHeroChallenges() {
  return EnterRoom("CharacterEventsRoom", "HeroChallengeSmokeState");
}

Status SkyholmSmokeState::GoToUpgradeEvents() {
  return EnterRoom("LiveEventsRoom", "HeroChallengeSmokeState");
}

Status SkyholmSmokeState::GoToPvP() {
  return EnterRoom("MapTerminalRoom", "PvPSmokeState");
}

Status SkyholmSmokeState::GoToChat() {
  if (TestAndDismissSkyholmPrompts()) return Status::InProgress;
  ChatPopup::Show(ChatGroup::Global);
  return ForceSmokeState("ChatSmokeState");
}

Status SkyholmSmokeState::GoToChoreographyTool() {
  App().SwitchToState(ChoreographyToolState::StateKey);
  return ForceSmokeState("ChoreographyToolSmokeState");
}
