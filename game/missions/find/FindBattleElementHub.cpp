#include "game/missions/find/FindBattleElementHub.h"

#include "engine/toolkit/Label.h"
#include "game/analytics/TrackingManager.h"
#include "game/battle/BattleButton.h"
#include "game/battle/VersusScreenParams.h"
#include "game/battle/results/RewardsV2UIController.h"
#include "game/campaign/CampaignManager.h"
#include "game/campaign/MapManager.h"
#include "game/campaign/MapSkyholmRoom.h"
#include "game/cellar/ServerTime.h"
#include "game/combat/sim/BattleResultData.h"
#include "game/common/App.h"
#include "game/common/HelpersLookups.h"
#include "game/common/OstrelApp.h"
#include "game/data/records/ArenaPrototype.h"
#include "game/data/records/MapPrototype.h"
#include "game/data/records/ScriptedBattlePrototype.h"
#include "game/hub/RoomUIController.h"
#include "game/missions/find/FindFrameHub.h"
#include "game/profile/MapStateManager.h"
#include "game/profile/Profile.h"
#include "game/ui/framework/UIManager.h"
#include "game/ui/kit/currency/CurrencyButton.h"
#include "game/ui/kit/icons/SmartUITexture.h"

namespace {

const Json::Registered<FindBattleElementHub> registered;

using Schedules = EventScheduleManager;

// Some battles have the same name: all those of a trial, and a heroic battle and its normal version.
std::string DifficultyOf(const UserFindBattleData& source) {
  if (source.isOnlyFirst) return T("find_first_win");
  if (source.mode != CampaignMap::NormalMode) return T("map_heroic");
  constexpr const char* names[] = {"map_easy", "map_medium", "map_hard"};
  const std::vector<std::string> battles = MapStateManager::GetBattleIdsOnNode(*source.map, source.mapNode);
  const size_t place = std::ranges::find(battles, source.battle->ProtoID) - battles.begin();
  return battles.size() > 1 && place < std::size(names) ? T(names[place]) : "";
}

}  // namespace

void FindBattleElementHub::Describe(Type<FindBattleElementHub>& type) {
  type.Base<Component>();
  JSON_FIELDS(FindBattleElementHub, texture, openLook, lockedLook, battleButton, autoResolveButton,
              refreshBattleButton);
  type.Operation("OnBattleClicked", &FindBattleElementHub::OnBattleClicked);
  type.Operation("OnAutoResolveClicked", &FindBattleElementHub::OnAutoResolveClicked);
  type.Operation("OnRefreshMapClicked", &FindBattleElementHub::OnRefreshMapClicked);
}

void FindBattleElementHub::Setup(FindElementHub& row, std::shared_ptr<const UserFindBattleData> source,
                                 Action<> onExpired) {
  _row = &row;
  _source = std::move(source);
  _onExpired = std::move(onExpired);
  _isClosed = _source->isCampaignMapLocked;
  Listen();
  ShowTexts();
  SetUpButtons();
  RefreshState();
  if (_source->arena) texture->SetTextureName(_source->arena->ScreenshotAsset);
  ShowTimeRemaining();
}

void FindBattleElementHub::Listen() {
  EventManager& events = App().GetEventManager();
  const auto onCounted = [this](const BattleButton::BattleButtonEventData& button) {
    if (button.BattleId == _source->battle->ProtoID) ShowShortcuts();
  };
  const auto hideLocked = [this](bool hides) { _row->Owner().SetActive(!_isLocked || !hides); };
  _heard.On(events, BattleButton::BattleButtonUpdatedEvent, {this, onCounted});
  _heard.On(events, OutpostManager::RefreshMapTransactionCompleteEventName,
            {this, &FindBattleElementHub::ShowShortcuts});
  _heard.On(events, OutpostManager::ResetMapBattleCountTransactionCompleteEventName,
            {this, &FindBattleElementHub::ShowShortcuts});
  _heard.On(events, OutpostManager::AutoResolveEventName, {this, &FindBattleElementHub::OnSwept});
  _heard.On(events, FindFrameHub::HideLockedBattlesEvent, {this, hideLocked});
  if (_source->IsLiveEvent()) ListenToSchedule();
}

void FindBattleElementHub::ListenToSchedule() {
  const auto when = [this](EventName<Schedules::Schedule> name, const Action<>& act) {
    const auto ifItIsOurs = [this, act](const Schedules::Schedule& schedule) {
      if (schedule && schedule->CampaignId == _source->campaign->ProtoID) act();
    };
    _heard.On(App().GetEventManager(), name, {this, ifItIsOurs});
  };
  when(Schedules::LiveEventOpenedMessage, [this] { SetClosed(false); });
  when(Schedules::LiveEventClosedMessage, [this] { SetClosed(true); });
  when(Schedules::LiveEventScheduleDeactivatedMessage, _onExpired);
}

void FindBattleElementHub::ShowTexts() {
  const auto node = _source->map->Nodes.find(_source->mapNode);
  const bool isKnown = node != _source->map->Nodes.end();
  const CampaignMap& chapter = _source->Chapter();
  _row->SetTitle(T(isKnown && !node->second.Name.empty() ? node->second.Name : _source->battle->Name));
  _row->SetDescription(
      T(isKnown && !node->second.Description.empty() ? node->second.Description : chapter.Name));
  _row->SetPercentage(_source->percentage);
}

// Shows the time until the next change. For a closed event, that is when it opens.
void FindBattleElementHub::ShowTimeRemaining() {
  if (!_source->IsLiveEvent()) return _row->SetNotificationText(DifficultyOf(*_source));
  Schedules& schedules = App().GetCampaignManager().ScheduleManager();
  const std::string& map = _source->map->ProtoID;
  const int64_t left = schedules.GetLeastLogicalTimeRemaining(*_source->campaign, map, ServerTime::Now);
  if (std::exchange(_shownTime, left) == left) return;
  const bool isOpen = schedules.IsCampaignWithMapActive(*_source->campaign, map, ServerTime::Now);
  _row->SetNotificationTimeRemaining(std::max<int64_t>(left, 0), !isOpen);
}

void FindBattleElementHub::OnFrame() {
  if (_source && _source->IsLiveEvent() && OstrelApp::Instance()) ShowTimeRemaining();
}

// --- open or closed

void FindBattleElementHub::RefreshState() {
  _isLocked = !_source->isNodeAvailable || _isClosed;
  openLook->SetActive(!_isLocked);
  lockedLook->SetActive(_isLocked);
}

void FindBattleElementHub::SetClosed(bool closed) {
  _isClosed = closed;
  _shownTime = -1;
  RefreshState();
  ShowShortcuts();
  if (!_isLocked) _row->Owner().SetActive(true);  // it may have been hidden while it was closed
}

// --- the buttons

void FindBattleElementHub::SetUpButtons() {
  battleButton->SetupButton(_source->battle->ProtoID, T("tf_battle_plan"), "", "", true, true);
  autoResolveButton->UpdateCurrency(Allowance::CostOfSweep(*_source->battle), T("tf_autoresolve"), "", "",
                                    {.showInvalidClickMessage = false, .currencyPrompt = true});
  ShowShortcuts();
}

// An offer of more tries for the whole map. The battle's own button offers more tries for this battle only.
std::optional<RefreshOffer> FindBattleElementHub::MoreOfMap() const {
  const std::optional<Allowance> today = _isLocked ? std::nullopt : battleButton->Today();
  const bool isOffered = today && today->more && today->more->type != RefreshOffer::RefreshType::Battle;
  return isOffered ? today->more : std::nullopt;
}

// A battle that was won without losses can be won again without a fight.
bool FindBattleElementHub::CanBeSwept() const {
  const std::optional<Allowance> today = _isLocked ? std::nullopt : battleButton->Today();
  return today && !today->IsUsedUp() && !today->rests &&
         !Helpers::GetBattleAutoResolveCost(*_source->battle, nullptr).empty() &&
         App().GetProfile().MapStateManager().GetBattleRatingForBattle(_source->battle->ProtoID) >=
             MapStateManager::MaxBattleRating;
}

// There is only room for one of the buttons.
void FindBattleElementHub::ShowShortcuts() {
  const std::optional<RefreshOffer> more = MoreOfMap();
  autoResolveButton->Owner().SetActive(CanBeSwept());
  autoResolveButton->SetEnableState(true);
  refreshBattleButton->Owner().SetActive(more.has_value());
  if (!more) return;
  refreshBattleButton->UpdateCurrency(std::vector{more->price}, more->Caption(), more->Caption(), "",
                                      {.showInvalidClickMessage = false, .currencyPrompt = true});
  refreshBattleButton->SetEnableState(true);
}

// After the fight, the way back leads to the battle's map. Going back from the team leads to this card.
void FindBattleElementHub::OnBattleClicked() {
  _row->Remember();
  MapManager::RememberPlace(_source->campaign->ProtoID, _source->map->ProtoID, _source->mapNode);
  VersusScreenParams::GenerateParams(_source->battle->ProtoID).Show();
}

void FindBattleElementHub::OnAutoResolveClicked() {
  if (!autoResolveButton->IsEnableState()) return;
  if (App().GetProfile().OutpostManager().AutoResolve(_source->battle->ProtoID))
    autoResolveButton->SetEnableState(false);
}

void FindBattleElementHub::OnSwept(const OutpostManager::Results& results) {
  if (results->ScriptedBattleID != _source->battle->ProtoID) return;
  RewardsV2UIController::ShowFromRewards(results->Rewards, RewardsFlowType::AutoComplete,
                                         "tf_auto_resolve_success", "tf_auto_resolve_header",
                                         {&App().GetProfile(), &Profile::PerformPlayerLevelUp});
  // This makes the screen load all counters again.
  App().GetEventManager().TriggerEvent(
      ObjectEvent(std::string(Schedules::LiveEventScheduleRefreshRequiredMessage.name)));
}

void FindBattleElementHub::OnRefreshMapClicked() {
  const std::optional<RefreshOffer> offer = MoreOfMap();
  if (!refreshBattleButton->IsEnableState()) return;
  if (!offer) return ShowShortcuts();
  const auto buying = [this, price = offer->price] {
    refreshBattleButton->SetEnableState(false);
    TrackingManager::Current().TrackRefreshUpgradeEvents("FindMenu", price);
  };
  offer->Ask({this, buying});
}

bool FindBattleElementHub::OnElementClick() {
  if (_isLocked) return false;
  const auto place = std::make_shared<MapSkyholmRoomParams>();
  place->campaignProtoId = _source->campaign->ProtoID;
  place->mapProtoId = _source->map->ProtoID;
  place->mapNodeId = _source->mapNode;
  place->selectNode = true;
  place->comingBackToMap = ReturningToMapType::FromFind;
  RoomUIController::Show(MapSkyholmRoom::RoomName, place, false);
  return true;
}
