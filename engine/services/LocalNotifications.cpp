#include "engine/services/LocalNotifications.h"

#include "engine/base/Clock.h"
#include "engine/base/Log.h"
#include "engine/content/FileSet.h"
#include "engine/device/Device.h"
#include "json/Parser.h"
#include "json/Writer.h"

namespace {

using Notification = LocalNotifications::Notification;

constexpr size_t most = 64;

std::vector<Notification> pending;
Json::Value groups = Json::Value::Object(), channels = Json::Value::Object();
bool isRead = false;

std::string Path() {
  return Device::DataFolder().empty() ? "" : Device::DataFolder() + "/Notifications.json";
}

// In the device's own time zone.
std::string LocalTime(int64_t time) {
  const time_t seconds = time;
  tm date{};
  localtime_r(&seconds, &date);
  char text[32];
  return {text, std::strftime(text, sizeof text, "%Y-%m-%d %H:%M:%S", &date)};
}

void Read() {
  if (std::exchange(isRead, true)) return;
  const std::optional<std::string> file = Path().empty() ? std::nullopt : ReadFile(Path());
  if (!file) return;
  try {
    for (const Json::Value& record : Json::Parser::Parse(*file).Elements()) {
      pending.push_back({record["id"].Text(), record["title"].Text(), record["body"].Text(),
                         record["tag"].Text(), record["channel"].Text(), record["broadcast"].AsInt(),
                         record["due"].AsLong()});
    }
  } catch (const std::exception& exception) {
    Log::Warning(std::string("The notifications do not read: ") + exception.what());
  }
}

void Write() {
  if (Path().empty()) return;
  const Json::Value records = Json::Value::Array();
  for (const Notification& notification : pending) {
    records.Append(Json::Value::Object({{"id", notification.id},
                                        {"title", notification.title},
                                        {"body", notification.body},
                                        {"tag", notification.tag},
                                        {"channel", notification.channel},
                                        {"broadcast", notification.broadcast},
                                        {"due", notification.due},
                                        {"localTime", LocalTime(notification.due)}}));
  }
  WriteFile(Path(), Json::Writer::Write(records), 0644, false);  // many come in one frame
}

void ForgetShown() {
  Read();
  std::erase_if(pending, [now = Clock::UtcSeconds()](const Notification& each) { return each.due < now; });
}

}  // namespace

void LocalNotifications::Schedule(Notification notification) {
  ForgetShown();
  std::erase_if(pending, [&](const Notification& each) {
    return each.id == notification.id && each.due == notification.due;
  });
  pending.insert(std::ranges::upper_bound(pending, notification.due, {}, &Notification::due),
                 std::move(notification));
  if (pending.size() > most) pending.resize(most);
  Write();
}

void LocalNotifications::Cancel(std::string_view id) {
  ForgetShown();
  std::erase_if(pending, [id](const Notification& each) { return each.id == id; });
  Write();
}

const std::vector<Notification>& LocalNotifications::Pending() {
  ForgetShown();
  return pending;
}

void LocalNotifications::CreateGroup(const std::string& id, const std::string& name) {
  groups.SetItem(id, name);
}

void LocalNotifications::CreateChannel(const Json::Value& channel) {
  channels.SetItem(channel["id"].View(), channel);
}

void LocalNotifications::Reload() {
  pending.clear();
  isRead = false;
}
