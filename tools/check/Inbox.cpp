#include "game/data/config/InboxSettings.h"
#include "game/system/notifications/LocalNotificationConfig.h"
#include "game/system/notifications/OstrelLocalNotificationQueue.h"
#include "tools/check/DataSource.h"

namespace {

void CheckMessage(ContentReading& content, const Json::Value& message) {
  const Json::Value ids = message["localization"];
  for (const char* key : {"from", "subject", "header", "body", "buttonLabel"}) {
    if (ids.IsObject() ? ids[key].AsBoolean() : ids.AsBoolean()) content.NamesIn(message, key, "text");
  }
}

const DataSource sources[] = {
    {"Letter",
     "server/Letters.json",
     "*/message",
     {ValidateEnum(EnumTableOf(InboxMessageType()), "type"),
      ValidateNumber("priority", {0}),
      {"from", Nullable},
      {"subject", Nullable},
      {"header", Nullable},
      {"body", Nullable},
      {"buttonLabel", Nullable},
      {"localization", Nullable},
      ValidateDataSourceReference("place for the link", "uri", Nullable),
      ValidateRewards("rewards", Nullable),
      ValidateAssetManifestElement("image", Nullable),
      {"", false, &CheckMessage}}},
    {"LetterTime",
     "server/Letters.json",
     "*",
     {ValidateDataSourceReference("player level", "level"), ValidateNumber("days", {1}, Nullable),
      "message"}},
    {"Notifications", "LocalNotifs", "", {ValidateNumber("MaxTotalSimultaneousLocalNotifications", {1})}},
    {"Notification",
     "LocalNotifs",
     "LocalNotifs=>",
     {"ID",
      ValidateBoolean("Enabled"),
      ValidateDataSourceReference("occasion of a notification", "EventTrigger"),
      ValidateNumber("ScheduleOffset", anyNumber),
      ValidateNumber("RepeatInterval", {0}),
      ValidateNumber("MaximumSimultaneous", {1}),
      ValidateNumber("InitialPriority", {0}),
      ValidateNumber("RepeatPriority", {0}),
      "StartTime",
      "EndTime",
      "StartWindowLocalTime",
      "EndWindowLocalTime",
      {"notificationTag", Nullable},
      ValidateNumber("broadcastID", {0}),
      ValidateNumber("BadgeNumber", {0}),
      ValidateLocStringElement("Title"),
      {"ExperimentID", Nullable},
      ValidateLocStringElement("ExperimentBody=>"),
      ValidateDataSourceReference("notification channel", "channelId"),
      // Throws if a time cannot be read.
      {"", false, [](ContentReading&, const Json::Value& config) { LocalNotificationConfig{config}; }}}},
    {"NotificationGroup",
     "AndroidNotificationChannels",
     "notificationChannelGroups=>",
     {"groupId", ValidateLocStringElement("groupName")}},
    {"NotificationChannel",
     "AndroidNotificationChannels",
     "notificationChannels=>",
     {"id", ValidateLocStringElement("name"), "groupId", ValidateNumber("importance", {0, 5})}},
    {"InboxDisplayFormat",
     "InboxDisplayFormats",
     "*=>",
     {"field", ValidateDataSourceReference("word of the game", "template"), {"args", Nullable}}},
    {"MessageTemplate",
     "MessageTemplates",
     "*/fields/*",
     {ValidateStringArrayElement({"boolean", "int", "long", "float", "string", "array", "object"}, "type"),
      ValidateBoolean("required", Nullable)}},
    {"DailySpin",
     "server/DailySpin.json",
     "",
     {ValidateCost("cost"),
      ValidateRewards("rewards"),
      {"", false,
       [](ContentReading& content, const Json::Value& wheel) {
         content.Expect(wheel["rewards"].Size() == 12, "the wheel has 12 sectors, one for each reward");
       }}}},
};

const NameList channels("notification channel", [](const ContentReading& content) {
  NameList::List ids;
  for (const Json::Value channel :
       content.Table("AndroidNotificationChannels")["notificationChannels"].Elements())
    ids.push_back(channel["id"].Text());
  return ids;
});

// The end of each tournament is an occasion of its own.
const NameList occasions("occasion of a notification", [](const ContentReading& content) {
  using Queue = OstrelLocalNotificationQueue;
  NameList::List names{Queue::NotificationAppLaunch,           Queue::NotificationMissionsExpire,
                       Queue::NotificationMissionsCollectable, Queue::NotificationMissionsAvailable,
                       Queue::NotificationSpecialOfferExpire,  Queue::NotificationDailyDripFull};
  for (const std::string& schedule : content.All("EventSchedule"))
    names.push_back(Queue::NotificationPvpTournamentEndingSoon + ("_" + schedule));
  return names;
});

// All months of all years have the same days, so checking one is enough.
const Check loginRewards([](ContentReading& content) {
  const Json::Value years = content.Open("LoginRewards");
  if (years.IsEmpty()) return;
  content.In(years, years.MemberNames().front(), [&](const Json::Value& months) {
    content.Each(months[0],
                 [&](const Json::Value& day) { content.NamesIn(day, "Reward", day["Type"].View()); });
  });
});

}  // namespace
