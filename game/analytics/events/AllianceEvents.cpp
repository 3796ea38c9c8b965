// Alliances: founding and joining them, and changes among their members.
#include "game/analytics/events/TrackedEvent.h"

namespace {

// All taps in the menus of alliances use the same counter, with different data.
TrackedEvent Tap(TrackingManager& tracking, const char* section, TrackedEvent::Members members = {}) {
  TrackedEvent event(tracking, {"alliance", "", "", "", 1});
  return event.With({{"menu_section", section}}).With(members).Send();
}

}  // namespace

void TrackingManager::TrackAllianceCreate() {
  Tap(*this, "create_alliance").Attribute(UAConstants::AdjustAllianceCreate);
}

void TrackingManager::TrackAllianceJoin() {
  Tap(*this, "alliance_join");
}

void TrackingManager::TrackAllianceJoinOrigin(Text originClick) {
  Tap(*this, "alliance_join", {{"menu_subsection", originClick}})
      .Attribute(UAConstants::AdjustAllianceJoinRequest);
}

void TrackingManager::TrackAllianceJoinSuccess() {
  TrackedEvent(*this, {"alliance_join_success"})
      .With({{"menu_section", "alliance_join"}})
      .Attribute(UAConstants::AdjustAllianceJoinSuccess);
}

void TrackingManager::TrackAllianceCancelJoin() {
  Tap(*this, "alliance_join", {{"button_tapped", "cancel"}});
}

void TrackingManager::TrackAllianceCancelJoinOrigin(Text originClick) {
  Tap(*this, "alliance_join", {{"menu_subsection", "alliance_cancel"}, {"button_tapped", originClick}});
}

void TrackingManager::TrackAllianceAcceptJoinRequest() {
  Tap(*this, "alliance_join", {{"button_tapped", "accepted"}});
}

void TrackingManager::TrackAllianceAcceptRequest() {
  Tap(*this, "member", {{"menu_subsection", "my_alliance_request"}, {"button_tapped", "accept"}});
}

void TrackingManager::TrackAllianceIgnoreRequest() {
  Tap(*this, "member", {{"menu_subsection", "my_alliance_request"}, {"button_tapped", "ignore"}});
}

void TrackingManager::TrackAddAllianceMember(Text allianceId, Text userIdAdded, int32_t memberCount) {
  TrackedEvent(*this, {"alliance_add", st1Alliance, allianceId, userIdAdded, memberCount}).Send();
}

void TrackingManager::TrackDeleteAllianceMember(Text allianceId, Text userIdDeleted, int32_t memberCount) {
  TrackedEvent(*this, {"alliance_remove", st1Alliance, allianceId, userIdDeleted, memberCount}).Send();
}

void TrackingManager::TrackDisbandAlliance(Text allianceId) {
  TrackedEvent(*this, {"alliance_disband", st1Alliance, allianceId, "", 1}).Send();
}
