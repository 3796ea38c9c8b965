// Which screens the player opens, what the player sees and agrees to, and what happens on the device.
#include "engine/device/Device.h"
#include "game/analytics/AnalyticsManager.h"
#include "game/analytics/UserAcquisitionManager.h"
#include "game/analytics/events/TrackedEvent.h"
#include "game/common/OstrelApp.h"
#include "game/profile/Profile.h"
#include "game/tutorial/FTUESeenFlags.h"

namespace {

using Text = TrackingManager::Text;

void TrackConsent(TrackingManager& tracking, const char* action, Text country, Text consent1a = "",
                  Text consent1b = "") {
  TrackedEvent(tracking, {action, "gdpr", TrackingManager::st1General, "gdpr"})
      .Publish("gdpr",
               {{"country", country}, {"action", action}, {"consent1a", consent1a}, {"consent1b", consent1b}})
      .Send();
}

}  // namespace

// --- screens

void TrackingManager::TrackUINavigationEntered(Text navigationLocation, Text tabClicked) {
  if (!_app) return;
  const Profile& profile = _app->GetProfile();
  TrackedEvent(*this, {tabClicked, "Menu", "", navigationLocation})
      .Publish("menu", {{"profile_id", profile.GetID()},
                        {"menu_type", navigationLocation},
                        {"menu_subtype", tabClicked},
                        {"idfa", Device::Identifier()},
                        {"username", profile.ProfileData().Name}})
      .Send();
}

void TrackingManager::TrackReturnToSkyholm() {
  TrackedEvent(*this, {"return_to_skyholm"}).Send();
}

void TrackingManager::TrackSkyholmRoomUnlock(Text roomName) {
  TrackedEvent event(*this, {"skyholm_room_unlock", roomName});
  event.Send();
  if (roomName == "DailyDripRoom") event.Attribute(UAConstants::AdjustEssenceCollectorUnlock);
}

void TrackingManager::TrackInspectProfile(Text inspectName, Text id, Text previousMenuName, Text menuAction) {
  TrackedEvent(*this, {previousMenuName, "Menu", id, inspectName}).With({{"action", menuAction}}).Send();
}

// --- the tutorial

void TrackingManager::TrackFTUEStart() {
  if (_app) _app->GetUserAcquisitionManager()->TrackTutorialStart();
}

void TrackingManager::TrackFTUEComplete() {
  if (_app) _app->GetUserAcquisitionManager()->TrackTutorialComplete();
}

void TrackingManager::TrackSeenFlag(Text flag) {
  TrackedEvent event(*this, {"FTUE_step_complete", "FTUE", flag.empty() ? "Unknown" : flag});
  event.Publish("ftue", {{"ftue_step", event.words.st2}}).Send();
  if (flag == FTUESeenFlags::FTUEExtraUnlockZelbruntEnded)
    event.Attribute(UAConstants::AdjustFTUEUnlockGorlisund);
}

// --- consent

void TrackingManager::TrackGDPRToSSeen(Text country) {
  TrackConsent(*this, "gdpr_seen", country);
}

void TrackingManager::TrackGDPRToSAccepted(Text country) {
  TrackConsent(*this, "gdpr_accepted", country);
}

void TrackingManager::TrackGDPRConsentsSeen(Text country) {
  TrackConsent(*this, "gdpr_consent_seen", country);
}

void TrackingManager::TrackGDPRConsentsChanged(Text country, Text consent1aValue, Text consent1bValue) {
  TrackConsent(*this, "gdpr_consent_change", country, consent1aValue, consent1bValue);
}

// --- the device and its services

void TrackingManager::TrackSocialAuth() {
  TrackedEvent(*this, {nGoogle_play, st1General})
      .Publish("socialauth", {{"social_id", nGoogle_play}, {"social_type", ""}})
      .Send();
}

void TrackingManager::TrackSocialAuthDelay(int32_t seconds) {
  GlobalTrack("social_auth_time_delay", seconds, "");
}

void TrackingManager::TrackRateMe(Text buttonName, Text generalCategory, Text categorySpecifics,
                                  Text experiment) {
  TrackedEvent(*this, {"rate_me_prompted", buttonName, generalCategory, categorySpecifics})
      .With({{"EV-RateMe", experiment}})
      .Publish("expt", {{"experiment_name", "rate_me_prompted"}, {"experiment_value", experiment}})
      .Send();
}

void TrackingManager::TrackNativeShare(Text name) {
  TrackedEvent(*this, {"native_share", "Social", name}).Send();
}

void TrackingManager::TrackKTEvent(Text eventName, Text st1, Text st2, Text st3) {
  TrackedEvent event(*this, {eventName, st1, st2, st3});
  event.Send();
  if (st1 == "KTPLAY_WINDOW_OPENED") event.Attribute(UAConstants::AdjustKTPlayButtonClick);
}

void TrackingManager::TrackEventMessage(Text message, Text messageAction, Text type, int32_t expirationTime) {
  TrackedEvent(*this, {"event_message", message, messageAction, type, expirationTime}).Send();
}

void TrackingManager::TrackInsufficientDiskSpace(int64_t freeSpaceInMB) {
  TrackedEvent(*this, {"insufficient_disk_space", "start"})
      .With({{"available_disk_space", freeSpaceInMB}})
      .Send();
}

void TrackingManager::QualityDetected(Text description) {
  if (_app) _app->GetAnalyticsManager()->TrackEventCounter({"torvia", 0, "qualitydetection", description});
}
