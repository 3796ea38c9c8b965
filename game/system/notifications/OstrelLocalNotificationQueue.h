#pragma once

#include "engine/base/Action.h"
#include "json/Value.h"

struct LocalNotificationConfig;

// The notifications that are still to come. Features say what will happen and when. The data define what the
// player is told about it. The device gets the most important notifications.
class OstrelLocalNotificationQueue final : public Tracked {
 public:
  static constexpr const char* CachedNotifStack = "CachedLocalNotificationStack";  // a preference
  static constexpr const char* NotificationAppLaunch = "app_launch";
  static constexpr const char* NotificationMissionsExpire = "missions_expire";
  static constexpr const char* NotificationMissionsCollectable = "missions_collectable";
  static constexpr const char* NotificationMissionsAvailable = "missions_available";
  static constexpr const char* NotificationSpecialOfferExpire = "special_offer_expire";
  static constexpr const char* NotificationDailyDripFull = "daily_drip_full";
  static constexpr const char* NotificationPvpTournamentEndingSoon = "pvp_tournament_ending_soon";

  void Setup();
  void Teardown() { _notifs.clear(); }

  // The event happens in `timeOffset` seconds. Replaces notifications from earlier calls for the same event.
  void AddLocalNotifsForEventTrigger(const std::string& eventTrigger, int64_t timeOffset);
  void RemoveLocalLocalNotifsForEventTrigger(const std::string& eventTrigger);

 private:
  struct LocalNotificationInstance {
    std::string ID;  // of the kind of notification
    std::string Body;
    int32_t Priority = 0;
    int64_t ExecutionTime = 0;  // in the device's time, as the game's clock may be days ahead
    int64_t RaisedTime = 0;
  };
  // How many notifications of one call are not added yet. Some wait until the server has chosen their text.
  using Batch = std::shared_ptr<int32_t>;

  void Restore();
  void Remove(std::string_view id);
  void AddCandidates(const LocalNotificationConfig& config, int64_t timeOffset, const Batch& batch);
  void AddCandidate(const LocalNotificationConfig& config, int32_t number, int64_t time, const Batch& batch);
  void OnHandled(const Batch& batch);
  void ForgetWhatIsOver();
  void OnNotificationsChanged();
  void Cache() const;
  void Schedule(const LocalNotificationInstance& notification) const;

  std::vector<LocalNotificationInstance> _notifs;
};
