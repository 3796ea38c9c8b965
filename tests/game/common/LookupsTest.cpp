#include "engine/services/Engagement.h"
#include "engine/toolkit/Grid.h"
#include "engine/toolkit/ScrollView.h"
#include "game/campaign/CampaignManager.h"
#include "game/cellar/ServerTime.h"
#include "game/combat/sim/BattleInstance.h"
#include "game/common/HelpersJson.h"
#include "game/common/HelpersLookups.h"
#include "game/data/config/RuntimeVarsManager.h"
#include "game/data/records/EventSchedulePrototype.h"
#include "game/data/records/MapPrototype.h"
#include "game/data/records/ScheduledEvent.h"
#include "game/data/records/ScriptedBattlePrototype.h"
#include "game/events/EventSeenTracking.h"
#include "game/events/EventUtils.h"
#include "game/profile/MapStateManager.h"
#include "game/ui/kit/icons/HelpersIcons.h"
#include "game/ui/kit/rewards/HelpersRewards.h"
#include "tests/game/ui/PlayerUIFixture.h"

namespace {

class LookupsTest : public PlayerUITest {
 protected:
  static CampaignManager& Campaigns() { return App().GetCampaignManager(); }
  static CampaignManager::Campaign Fair() { return Campaigns().GetCampaign("proto_campaign_lanternfair"); }
  static std::string BossOf(const std::string& mapId) {
    const auto map = App().GetProtoDB().GetPrototype<MapPrototype>(mapId);
    return map->Nodes.at(map->BossNode).Battles.at(0);
  }
  static std::string MapWith(const std::string& battleId) {
    const auto place = Helpers::GetCampaignForScriptedBattle(App().GetProtoDB(), Campaigns(), battleId);
    return place ? place->mapID : "closed";
  }
};

TEST_F(LookupsTest, TheServerSaysWhichCostsTheArenaHas) {
  ScriptedBattlePrototype battle =
      *Helpers::GetFirstScriptedBattleProtoFromPvpEventId("proto_pvpeventdata_default_weekly_tournament");
  EXPECT_EQ(battle.ProtoID, "battle_arena");
  EXPECT_FALSE(Helpers::GetFirstScriptedBattleProtoFromPvpEventId("nothing"));
  battle.Cost.assign("pve_start_battle");
  battle.AutoResolveCost.assign("auto_resolve");
  const auto duel = BattleInstance::CreateFakeBattleInstanceForCostInfo(true);

  EXPECT_EQ(Helpers::GetBattleCost(battle, duel.get()), (std::vector<Currency>{{"Stamina", 3}}));
  EXPECT_EQ(Helpers::GetRevengeCostId(battle), Helpers::GetBattleCostId(battle, duel.get()));
  EXPECT_FALSE(Helpers::GetBattleAutoResolveCost(battle, nullptr).empty());
  EXPECT_TRUE(Helpers::GetBattleAutoResolveCost(battle, duel.get()).empty());

  App().GetRuntimeVarsManager().LoadData(Json::Value::Object({{"USE_NEW_PVP_COST", true}}));
  EXPECT_EQ(Helpers::GetBattleCost(battle, nullptr), (std::vector<Currency>{{"Energy", 6}}));
  EXPECT_EQ(Helpers::GetBattleCostId(battle, duel.get()), "pve_start_battle:startBattleCost");
  EXPECT_EQ(Helpers::GetRevengeCostId(battle), "pve_start_battle:revengeCost");
  EXPECT_EQ(Helpers::GetMachesRefreshCostId(battle), "pve_start_battle:findTargetsCost");
  EXPECT_TRUE(Helpers::GetPvpRevengeCost(battle).empty());
}

TEST_F(LookupsTest, ABattleIsFoundOnceItsMapIsOpen) {
  const CampaignManager::Campaign story = Campaigns().AvailableCampaigns().at(0);
  const CampaignMap &first = story->Maps.at(0), &second = story->Maps.at(1);
  EXPECT_EQ(Helpers::GetCampaignForMapId(Campaigns(), second.HardMapID()), story);
  EXPECT_EQ(Helpers::GetCampaignMapForMapId(Campaigns(), second.HardMapID()), &second);
  EXPECT_FALSE(Helpers::GetCampaignForMapId(Campaigns(), ""));

  EXPECT_EQ(MapWith(BossOf(first.NormalMapID())), first.NormalMapID());
  EXPECT_EQ(MapWith(BossOf(second.NormalMapID())), "closed");
  const Json::Value won = Json::Value::Object({{BossOf(first.NormalMapID()), 1}});
  App().GetProfile().MapStateManager().Load(Json::Value::Object({{"MapState", won}}));
  EXPECT_EQ(MapWith(BossOf(second.NormalMapID())), second.NormalMapID());
  EXPECT_EQ(MapWith(BossOf(second.HardMapID())), "closed");

  std::set<std::string> overADay;
  for (int hour = 0; hour < 24; ++hour, ServerTime::Now += 3600)
    overADay.insert(MapWith("battle_lanternfair_1"));
  EXPECT_EQ(overADay, (std::set<std::string>{"closed", "proto_map_lanternfair"}));
}

TEST_F(LookupsTest, AMapsRewardsReplaceWhatTheGridHeld) {
  const CampaignMap* fair = &Fair()->Maps.at(0);
  EXPECT_EQ(Helpers::GetCurrencyRewardFromRewardList(Helpers::GetPotentialRewardsForCampaignMap(App(), fair),
                                                     "proto_currency_heropoints"),
            150);
  const auto asJson = Helpers::GetPotentialRewardsForCampaignMap(App(), fair, Helpers::RewardAsJson);
  EXPECT_EQ(asJson.at(0)["ID"].Text(), "shard_vesh");

  auto& grid = Object::Create("Rewards", UI().GetOrCreateUIRootNode())->Add<Grid>();
  for (int time = 0; time < 2; ++time)
    EXPECT_EQ(Helpers::CreatePotentialRewardsGridChildrenForCampaignMap(App(), fair, grid), 2);
  ASSERT_EQ(grid.Owner().ChildCount(), 2);
  EXPECT_EQ(grid.Owner().Child(0).Get<ItemRewardIconHub>()->LastAppliedMask,
            Helpers::DecoratorMask::AFFINITY);
  EXPECT_TRUE(grid.Owner().Child(1).Get<DragScrollView>());
}

TEST_F(LookupsTest, EventsAndMessagesLeadThroughTheRouter) {
  std::vector<std::string> opened;
  const auto open = [&](const std::string& url, const URLHandler::Arguments&, bool&) {
    opened.push_back(url);
  };
  App().GetURLHandler().AddURLConfig("vorsk", "liveEvent", open);
  App().GetURLHandler().AddURLConfig("news", "tonight", open);
  const ScheduledEvent tonight{"schedule", 100, 50, Fair(), Fair()->Maps.at(0)};
  EventUtils::GoToLiveEventMap(App(), tonight, false);
  EXPECT_EQ(opened.at(0),
            "vorsk://liveEvent?campaignId=proto_campaign_lanternfair&mapId=proto_map_lanternfair");
  EXPECT_FALSE(EventSeenTracking::WasEventSeen(App().GetOptionsManager(), 120, tonight));
  EventUtils::GoToLiveEventMap(App(), tonight, true);
  EXPECT_TRUE(EventSeenTracking::WasEventSeen(App().GetOptionsManager(), 120, tonight));

  Engagement::ShowMessage("one");
  Engagement::ShowMessage("two");
  Engagement::PressButton("news://tonight");
  Wait(0.2f);
  EXPECT_EQ(UI().GetLayer(UILayerEnums::DebugLayer).Count(), 1);
  EXPECT_EQ(opened.back(), "news://tonight");
  Engagement::DismissMessage("two");
  Wait(0.2f);
  EXPECT_TRUE(UI().IsLayerEmpty(UILayerEnums::DebugLayer));
}

}  // namespace
