#include "game/campaign/CampaignManager.h"
#include "game/cellar/EventManager.h"
#include "game/cellar/ServerTime.h"
#include "game/data/config/GlobalConfigManager.h"
#include "game/data/tables/ProgressionDataManager.h"
#include "game/events/EventSeenTracking.h"
#include "game/profile/LoginRewardManager.h"
#include "game/profile/MapStateManager.h"
#include "game/profile/MissionInstance.h"
#include "game/ui/kit/badges/BadgeBehaviour.h"
#include "game/ui/kit/badges/BadgeManager.h"
#include "json/Parser.h"
#include "tests/game/ui/PlayerUIFixture.h"

namespace {

constexpr EventName<int32_t> requests{"UpdateAllianceRequestValue"};

class BadgesTest : public PlayerUITest {
 protected:
  static void Define(const std::string& badges) {
    GlobalConfigManager config;
    config.ParseFromJson(Json::Parser::Parse(R"({"badges": {)" + badges + "}}"));
    App().GetBadgeManager().Teardown();
    App().GetBadgeManager().Setup(config.badgeDefinitions);
  }
  static Ref<BadgeBehaviour> Badge(const std::string& name, const BadgeContext& context = nullptr) {
    const std::string layout =
        R"({"use": "Prefabs/Pieces/Badge", "set": {":BadgeBehaviour.nodeName": ")" + name + R"("}})";
    const Template read(Layout::Read(Json::Parser::Parse(layout), name));
    const Ref<BadgeBehaviour> badge = Object::Copy(read.Root())->Get<BadgeBehaviour>();
    badge->Setup(context);
    return badge;
  }
  static std::string Shown(const Ref<BadgeBehaviour>& badge) {
    const Ref<Label> label = badge->Owner().GetInTree<Label>();
    return label ? label->Text() : "hidden";
  }
};

TEST_F(BadgesTest, TheDefinitionSaysWhatAValueLooksLike) {
  const auto constant = [](int value) {
    return R"("inputs": {"Campaigns": {"range": {"min": )" + std::to_string(value) + R"(, "max": )" +
           std::to_string(value) + "}}}";
  };
  const std::pair<std::string, const char*> cases[] = {
      {"", "0"},
      {R"("inputs": {"Misspelled": 3})", "0"},
      {R"("enabledRange": {"min": 1})", "hidden"},
      {constant(3) + R"(, "enabled": false)", "hidden"},
      {constant(3) + R"(, "enabled": "no", "outputFormat": {"inRange": 4})", "3"},
      {constant(5) + R"(, "enabledRange": {"min": 5, "max": 1})", "5"},
      {constant(6) + R"(, "enabledRange": {"min": 5, "max": 1})", "hidden"},
      {constant(12) + R"(, "outputValueRange": {"min": 9, "max": 0})", "9+"},
      {constant(12) + R"(, "outputValueRange": {"max": "9"})", "12"},
      {constant(-4) + R"(, "outputValueRange": {"min": -2}, "outputFormat": {"lowCap": "tf_badge_highCap"})",
       "-2+"},
  };
  for (const auto& [definition, shown] : cases) {
    Define(R"("it": {)" + definition + "}");
    EXPECT_EQ(Shown(Badge("it")), shown) << definition;
  }
  EXPECT_EQ(Shown(Badge("unknown")), "hidden");
}

TEST_F(BadgesTest, ItFollowsTheSumOfItsInputsUntilItIsTornDown) {
  Define(R"("it": {"inputs": {"Campaigns": {"range": {"min": 2}}, "AllianceRequests": {}}})");
  const Ref<BadgeBehaviour> badge = Badge("it"), other = Badge("it");
  std::string told;
  badge->onValueChanged = [&](const std::string& text) { told += text + " "; };
  EventManager& events = App().GetEventManager();
  events.TriggerEvent(requests, 3);
  events.TriggerEvent(requests, 3);
  EXPECT_EQ(std::exchange(told, ""), "5 ");
  EXPECT_EQ(Shown(other), "5") << "the first one does not swallow the event";

  badge->Setup();
  Wait(0.1f);
  events.TriggerEvent(requests, 4);
  EXPECT_EQ(std::exchange(told, ""), "2 6 ") << "set up again, it asks the profile, and listens once";

  other->onValueChanged = [&](const std::string&) { Object::Destroy(Ref<Object>(&other->Owner())); };
  badge->Teardown();
  events.TriggerEvent(requests, 7);
  EXPECT_EQ(Shown(badge), "6");
  EXPECT_FALSE(other);
}

TEST_F(BadgesTest, MissionsAreCountedByStateAndCategory) {
  using State = MissionInstance::MissionState;
  std::vector<std::shared_ptr<MissionInstance>> missions;
  for (const char* id : {"mission_daily_battles", "mission_daily_levels", "mission_story_1", "unknown"}) {
    missions.push_back(std::make_shared<MissionInstance>());
    missions.back()->ProtoID = id;
    missions.back()->State = State::Collectable;
  }
  missions[0]->State = State::Active;
  const auto list = std::make_shared<MissionListBadgeContext>(
      [&] { return MissionListBadgeContext::Missions(missions.begin(), missions.end()); });
  const Ref<BadgeBehaviour> delivered = Badge("missions", list);
  EXPECT_EQ(Shown(delivered), "3");
  missions[2]->State = State::Finished;
  App().GetEventManager().TriggerEvent(Profile::ProfileLoadedEventName);
  EXPECT_EQ(Shown(delivered), "2");
  delivered->Refresh(std::make_shared<CharacterBadgeContext>("no list"));
  EXPECT_EQ(Shown(delivered), "hidden");

  Define(R"("daily": {"inputs": {"Missions": {"categories": ["Daily"]}}})");
  EXPECT_EQ(Shown(Badge("daily", list)), "2");
}

TEST_F(BadgesTest, EachHeroCountsAsFarAsItsOwnBadgeWouldShow) {
  Define(
      R"("one": {"inputs": {"AllianceRequests": {}}, "enabled": false, "outputValueRange": {"min": 0, "max": 1}},
            "all": {"inputs": {"CharacterChanges": {"characterDataFrom": "one"}}},
            "lost": {"inputs": {"CharacterChanges": {"characterDataFrom": "none", "range": {"min": 7}}}})");
  const auto& heroes = App().GetProfile().CharacterManager().OwnedCharacters();
  ASSERT_GT(heroes.size(), 1u);
  const auto list = std::make_shared<CharacterListBadgeContext>(heroes);
  const Ref<BadgeBehaviour> badge = Badge("all", list);
  EXPECT_EQ(Shown(badge), "0");
  App().GetEventManager().TriggerEvent(requests, 50);
  EXPECT_EQ(Shown(badge), std::to_string(heroes.size()));
  EXPECT_EQ(Shown(Badge("all")), "0");
  EXPECT_EQ(Shown(Badge("lost", list)), "7");
}

TEST_F(BadgesTest, AHeroIsMarkedWhenLevelGearOrAMoveCanRise) {
  Define(R"("level": {"inputs": {"CharacterLevelUp": {}}}, "gear": {"inputs": {"CharacterGearUpgrade": {}}},
            "moves": {"inputs": {"CharacterTalentPoints": {}}})");
  Profile& profile = App().GetProfile();
  const std::vector<std::string> pieces =
      profile.CharacterManager().GetCharacterByProtoId("brannoch")->Gear();
  ASSERT_GT(pieces.size(), 1u);
  const auto shown = [&](const char* badge, Json::Builder hero) {
    for (const char* key : {"ID", "ProtoID"}) hero.Set(key, "brannoch");
    hero.Set("Rank", 1);
    profile.CharacterManager().Load(Json::Value::Object({{"OwnedCharacters", Json::Value::Array({hero})}}));
    return Shown(Badge(badge, std::make_shared<CharacterBadgeContext>("brannoch")));
  };
  const auto atLevel = [](int32_t level) { return Json::Builder(Json::Value::Object({{"Level", level}})); };

  const auto firstLevel = App().GetProgressionDataManager().HeroLevelCostData().GetHeroLevelData(1);
  const auto pages = static_cast<int32_t>((firstLevel->HeroXPtoLevel + 49) / 50);
  Inventory& items = profile.InventoryManager().XPItems = {};
  items.SetItemStackCount("xpitem_page", pages - 1);
  EXPECT_EQ(shown("level", atLevel(1)), "0");
  items.SetItemStackCount("xpitem_page", pages);
  EXPECT_EQ(shown("level", atLevel(1)), "1");
  items.SetItemStackCount("xpitem_page", 100000);
  EXPECT_EQ(shown("level", atLevel(profile.GetMaxHeroLevel())), "0");

  const auto withGear = [&](size_t made) {
    Json::Builder hero = atLevel(10), gear;
    for (size_t i = 0; i < pieces.size(); ++i) gear.Set(pieces[i], i < made ? 2 : 1);
    hero.Set("GearLevel", 1);
    hero.Set("Gear", gear);
    return hero;
  };
  SetHeld(Currency::HeroPoints, 1500);
  EXPECT_EQ(shown("gear", withGear(pieces.size())), "1");
  EXPECT_EQ(shown("gear", withGear(pieces.size() - 1)), "0");
  EXPECT_NE(shown("moves", atLevel(10)), "0");
  EXPECT_EQ(shown("moves", atLevel(1)), "0");
  SetHeld(Currency::HeroPoints, 0);
  EXPECT_EQ(shown("gear", withGear(pieces.size())) + shown("moves", atLevel(10)), "00");
}

TEST_F(BadgesTest, HeroesAreMarkedWhoseShardsAreAllThere) {
  Profile& profile = App().GetProfile();
  const std::string owned = profile.CharacterManager().OwnedCharacters().at(0)->ProtoID(),
                    locked = profile.CharacterManager().OwnedCharacters().at(1)->ProtoID();
  const auto load = [&](int32_t secondRank) {
    const auto hero = [](const std::string& id, int32_t rank) {
      return Json::Value::Object(
          {{"ID", id}, {"ProtoID", id}, {"Rank", rank}, {"Level", 1}, {"GearLevel", 1}});
    };
    profile.CharacterManager().Load(Json::Value::Object(
        {{"OwnedCharacters", Json::Value::Array({hero(owned, 1), hero(locked, secondRank)})}}));
  };
  const auto giveShards = [&](const std::string& hero, int32_t rank, int32_t missing) {
    const auto row = App().GetProgressionDataManager().HeroStatsData().GetHeroStats(hero, rank);
    profile.InventoryManager().ShardInventoryData.SetItemStackCount(row->RankUpItem,
                                                                    row->RankUpItemQty - missing);
    App().GetEventManager().TriggerEvent(InventoryManager::InventoryLoadedEventName);
  };
  load(0);
  profile.InventoryManager().XPItems = {};
  const Ref<BadgeBehaviour> all = Badge(
      "heroes", std::make_shared<CharacterListBadgeContext>(profile.CharacterManager().OwnedCharacters()));
  const Ref<BadgeBehaviour> one = Badge("hero", std::make_shared<CharacterBadgeContext>(owned));
  giveShards(owned, 1, 1);
  EXPECT_EQ(Shown(all) + Shown(one), "hiddenhidden");
  giveShards(owned, 1, 0);
  giveShards(locked, 0, 0);
  EXPECT_EQ(Shown(all) + Shown(one), "2!");
  const std::string stranger = profile.CharacterManager().GetCharacterByProtoId("runa")->ID();
  const Ref<BadgeBehaviour> waiting = Badge("hero", std::make_shared<CharacterBadgeContext>(stranger));
  EXPECT_EQ(Shown(waiting), "hidden");
  giveShards("runa", 0, 0);
  EXPECT_EQ(Shown(waiting), "!") << "also one who is not in the player's list";

  load(1);
  App().GetEventManager().TriggerEvent(Profile::CharacterRankedUpEventName, owned);
  EXPECT_EQ(Shown(all), "2") << "that was another hero";
  App().GetEventManager().TriggerEvent(Profile::CharacterRankedUpEventName, locked);
  EXPECT_EQ(Shown(all), "1");
}

TEST_F(BadgesTest, OpenEventsCountUntilTheyAreSeen) {
  const auto story = App().GetCampaignManager().GetCampaign("proto_campaign1");
  const int64_t now = ServerTime::Now;
  const std::vector<ScheduledEvent> events = {{"a", now - 10, 9000, story, story->Maps.at(0)},
                                              {"b", now - 20, 9000, story, story->Maps.at(1)},
                                              {"soon", now + 9000, 9000, story, story->Maps.at(0)}};
  const Ref<BadgeBehaviour> badge =
      Badge("liveEvents", std::make_shared<LiveEventListBadgeContext>([&] { return events; }));
  EXPECT_EQ(Shown(badge), "2");
  EventSeenTracking::MarkEventSeen(App().GetOptionsManager(), events[0]);
  Wait(0.1f);
  EXPECT_EQ(Shown(badge), "1");
}

TEST_F(BadgesTest, AHardMapIsMarkedFromItsOpeningToTheFirstVisit) {
  const auto story = App().GetCampaignManager().GetCampaign("proto_campaign1");
  const CampaignMap& chapter = story->Maps.at(0);
  const auto shownOn = [&](const std::string& map) {
    return Shown(Badge("hardMode", std::make_shared<CampaignHardModeBadgeContext>(story, map)));
  };
  EXPECT_EQ(shownOn(chapter.NormalMapID()), "hidden");
  const auto map = App().GetProtoDB().GetPrototype<MapPrototype>(chapter.NormalMapID());
  const Json::Value won = Json::Value::Object({{map->Nodes.at(map->BossNode).Battles.at(0), 1}});
  App().GetProfile().MapStateManager().Load(Json::Value::Object({{"MapState", won}}));
  EXPECT_EQ(shownOn(chapter.NormalMapID()), "!");
  EXPECT_EQ(shownOn(chapter.HardMapID()), "hidden");
  ASSERT_TRUE(
      Until([&] { return App().GetProfile().ProfileData().HasSeen("SeenMap " + chapter.HardMapID()); }));
  // Again, because the server's reply has removed the victory.
  App().GetProfile().MapStateManager().Load(Json::Value::Object({{"MapState", won}}));
  EXPECT_EQ(shownOn(chapter.NormalMapID()), "hidden");
}

TEST_F(BadgesTest, TheLoginRewardIsMarkedWhileItWaits) {
  constexpr int32_t today = 1800000000, day = 24 * 60 * 60;
  const Ref<BadgeBehaviour> badge = Badge("loginRewards");
  for (const auto& [collected, shown] : {std::pair(today - day, "!"), std::pair(today, "hidden")}) {
    App().GetLoginRewardManager().UpdateProfileData(
        Json::Value::Object({{"LastTimeCollected", collected}, {"LastTimeUpdated", today}}));
    Wait(0.1f);
    EXPECT_EQ(Shown(badge), shown);
  }
}

}  // namespace
