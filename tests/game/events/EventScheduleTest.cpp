#include "game/campaign/CampaignManager.h"
#include "game/cellar/OptionsManager.h"
#include "game/cellar/ServerTime.h"
#include "game/data/config/GlobalConfigManager.h"
#include "game/data/records/ProtoDBManager.h"
#include "game/events/EventSeenTracking.h"
#include "tests/game/app/BootFixture.h"
#include "tests/game/data/Fixtures.h"

namespace {

constexpr int64_t hour = 3600, day = 24 * hour;
// From here on, the lantern fair is open every day from 16:00 to midnight.
constexpr int64_t firstDay = 1767225600;
using Names = std::vector<std::string>;

class EventScheduleTest : public ServedBootTest, public IEventListener {
 protected:
  void SetUp() override {
    Boot();
    App().GetGlobalConfig().eventSettings.eventLimitPerSchedule = 3;
    schedule.Setup(App());
  }
  bool HandleEvent(const IEvent& event) override {
    const auto* about = std::any_cast<EventScheduleManager::Schedule>(&event.GetData());
    if (!about || (*about)->ID() == "schedule_lanternfair") heard.push_back(event.GetName());
    return false;
  }
  Names HeardAt(int64_t time) {
    ServerTime::Now = time;
    schedule.OnUpdate();
    App().GetEventManager().Update(&App());
    return std::exchange(heard, {});
  }
  EventScheduleManager::Events Fairs(int64_t now) {
    ServerTime::Now = now;
    EventScheduleManager::Events events = schedule.GetCachedSortedScheduledEvents(
        "fairs", now, CampaignType::LiveEvent, CampaignSubType::CharacterEvent);
    std::erase_if(events, [](const auto& event) { return event.OwningScheduleId != "schedule_lanternfair"; });
    return events;
  }

  EventScheduleManager schedule;
  Names heard;
};

TEST_F(EventScheduleTest, AnnouncesEachChangeOnce) {
  EventManager& bus = App().GetEventManager();
  bus.Update(&App());
  for (const char* name :
       {"LiveEventBecameVisible", "LiveEventScheduleActivated", "LiveEventOpened", "LiveEventClosed"}) {
    bus.AddListener(this, name);
  }
  const std::pair<int64_t, Names> steps[] = {{-3 * day, {}},
                                             {-day, {"LiveEventBecameVisible"}},
                                             {hour, {"LiveEventScheduleActivated"}},
                                             {16 * hour - 1, {}},
                                             {16 * hour, {"LiveEventOpened"}},
                                             {day + 17 * hour, {}},  // closed and opened again in between
                                             {2 * day, {"LiveEventClosed"}}};
  for (const auto& [time, expected] : steps) EXPECT_EQ(HeardAt(firstDay + time), expected) << time;
}

TEST_F(EventScheduleTest, AnnouncesTheEndOfAnEventThatNeverComesBack) {
  TestFiles records;
  records.AddCompiled("ProtoDB", R"({
    "EventTimingSequence": {"once": {"Sequence": [{"Duration": 100, "State": true}]}},
    "Campaign": {"fair": {"Type": "LiveEvent", "Visible": true, "Maps": [{"MapID": "map"}]}},
    "EventSchedule": {"schedule_lanternfair": {"Active": true, "TimeWindowStart": 1000, "TimeWindowSize": 100,
                                               "SequenceID": "once", "CampaignId": "fair", "MapId": "map"}}})");
  App().GetProtoDB().Load(records.Loader(), "ProtoDB", nullptr);
  for (const char* name : {"LiveEventClosed", "LiveEventScheduleDeactivated"})
    App().GetEventManager().AddListener(this, name);
  for (const int64_t time : {1098, 1099}) EXPECT_EQ(HeardAt(time), Names()) << time;
  EXPECT_EQ(HeardAt(1100), Names({"LiveEventClosed", "LiveEventScheduleDeactivated"}));
}

TEST_F(EventScheduleTest, ListsWhatIsOpenFirstAndDropsItWhenItEnds) {
  const int64_t today = firstDay + 10 * day;
  const EventScheduleManager::Events evening = Fairs(today + day - 10);
  ASSERT_EQ(evening.size(), 3u);
  for (size_t i = 0; i < 3; ++i)
    EXPECT_EQ(evening[i].StartTime, today + static_cast<int64_t>(i) * day + 16 * hour);
  EXPECT_EQ(evening[0].GetTimeRemainingForCurrentState(ServerTime::Now), 10);
  EXPECT_EQ(Fairs(today + day).at(0).GetTimeRemainingForCurrentState(ServerTime::Now), 16 * hour);

  const CampaignPrototype& fair = *evening[0].Campaign;
  EXPECT_FALSE(schedule.IsCampaignWithBattleIDActive(fair, today + hour, "battle_lanternfair_1"));
  EXPECT_TRUE(schedule.IsCampaignWithBattleIDActive(fair, today + 17 * hour, "battle_lanternfair_1"));
  EXPECT_EQ(schedule.GetLeastLogicalTimeRemaining(fair, "proto_map_lanternfair", today + hour), 15 * hour);
  EXPECT_EQ(schedule.GetLeastLogicalTimeRemaining(fair, "proto_map_lanternfair", today + 17 * hour),
            7 * hour);

  App().GetGlobalConfig().eventSettings.eventLimitPerSchedule = 0;
  EXPECT_TRUE(Fairs(today + 2 * day).empty());
}

TEST_F(EventScheduleTest, WhatWasSeenIsForgottenOnceItIsOver) {
  OptionsManager& options = App().GetOptionsManager();
  const int64_t now = firstDay + 17 * hour;
  const EventScheduleManager::Events fairs = Fairs(now);
  const auto stored = [&] { return options.GetStringSlow("SeenEventsCharacterEvent", ""); };
  options.SetStringSlow("SeenEventsCharacterEvent", "[damaged");
  EventSeenTracking::MarkEventSeen(options, fairs.at(0));
  EventSeenTracking::MarkEventSeen(options, fairs.at(1));
  EventSeenTracking::GarbageCollectSeenData(options, now, fairs, CampaignSubType::CharacterEvent);
  EXPECT_EQ(stored(), R"({"schedule_lanternfair:1767283200":true})");
  EXPECT_TRUE(EventSeenTracking::WasEventSeen(options, now, fairs.at(0)));
  EventSeenTracking::GarbageCollectSeenData(options, now + day, fairs, CampaignSubType::CharacterEvent);
  EXPECT_EQ(stored(), "{}");
}

}  // namespace
