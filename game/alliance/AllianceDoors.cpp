// The ways from the home screen to alliances, and the news about them.
#include <set>

#include "game/alliance/AllianceController.h"
#include "game/alliance/AllianceHub.h"
#include "game/alliance/AllianceMissionHub.h"
#include "game/alliance/AllianceScreens.h"
#include "game/alliance/NotInAllianceHub.h"
#include "game/common/OstrelApp.h"
#include "game/hub/SkyholmDoor.h"
#include "game/hub/SkyholmReturnPopup.h"
#include "game/hub/SkyholmState.h"
#include "game/profile/Profile.h"
#include "game/ui/framework/popups/HelpersPopups.h"

using namespace AllianceScreens;

namespace {

using Tab = BaseAllianceHUB::AllianceTabType;

void FindAnAlliance() {
  NotInAllianceHub::Show(Tab::Join);
}

void OpenAlliance(const URLHandler::Arguments&) {
  App().GetAllianceController().GetUserData(App().GetProfile().GetID(), [](const Json::Value& reply) {
    if (!reply["success"].AsBoolean()) return RequestFailed(reply["error"].Text());
    reply["result"]["InAlliance"].AsBoolean() ? AllianceHub::Show(Tab::Alliance) : FindAnAlliance();
  });
}

void OpenMissions(const URLHandler::Arguments&) {
  App().GetAllianceController().GetUserData(App().GetProfile().GetID(), [](const Json::Value& reply) {
    if (!reply["success"].AsBoolean()) return RequestFailed(reply["error"].Text());
    if (reply["result"]["InAlliance"].AsBoolean()) return AllianceMissionHub::Show(Tab::Missions);
    Helpers::QueueBasicPopup(T("tf_join_alliance_for_alliance_missions_title"),
                             T("tf_join_alliance_for_alliance_missions_desc"), T("tf_okay"), &FindAnAlliance);
  });
}

// Never opens the same pop-up twice at once, but repeats it until the player has confirmed it.
void Tell(const char* title, const std::string& text, void (AllianceController::*seen)()) {
  static std::set<std::string> shown;
  if (!shown.insert(title).second) return;
  const auto confirmed = [seen](PopupBehaviour& popup) {
    (App().GetAllianceController().*seen)();
    popup.Close();
  };
  Helpers::QueueConfirmPopup({.title = T(title),
                              .body = text,
                              .okButton = T("tf_okay"),
                              .onOk = confirmed,
                              .onClosed = [title] { shown.erase(title); },
                              .hasXButton = false,
                              .hasCancelButton = false,
                              .importance = PopupImportance::Normal,
                              .uiGroup = SkyholmState::PopupSequence});
}

bool TellNews() {
  const AllianceCacheProfile& alliance = App().GetAllianceController().GetAllianceCacheProfile();
  if (alliance.JustJoinedAlliance()) {
    Tell("tf_alliance_justjoined_title",
         T("tf_alliance_justjoined_description", {{"alliance", alliance.AllianceName()}}),
         &AllianceController::SetJustJoinedAllianceFlag);
  }
  if (alliance.JustRejectedByAlliance()) {
    Tell("tf_alliance_justdenied_title", T("tf_alliance_justdenied_description"),
         &AllianceController::SetJustRejectedbyAllianceFlag);
  }
  return alliance.JustJoinedAlliance() || alliance.JustRejectedByAlliance();
}

const SkyholmDoor allianceDoor("alliance", SkyholmDoor::ByButton, &OpenAlliance);
const SkyholmDoor missionsDoor("allianceMissions", SkyholmDoor::ByButton, &OpenMissions);
const SkyholmReturnPopup news(SkyholmReturnPopup::AllianceNews, &TellNews);

}  // namespace
