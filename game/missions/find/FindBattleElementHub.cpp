#include "game/missions/find/FindBattleElementHub.h"

#include "engine/toolkit/Label.h"
#include "game/battle/results/RewardsV2UIController.h"
#include "game/campaign/BattleButton.h"
#include "game/campaign/CampaignManager.h"
#include "game/campaign/MapRefreshOffer.h"
#include "game/campaign/MapSkyholmRoom.h"
#include "game/campaign/MapStateManager.h"
#include "game/cellar/ServerTime.h"
#include "game/combat/sim/BattleResultData.h"
#include "game/common/App.h"
#include "game/common/Helpers.h"
#include "game/common/OstrelApp.h"
#include "game/data/records/ArenaPrototype.h"
#include "game/data/records/MapPrototype.h"
#include "game/data/records/ScriptedBattlePrototype.h"
#include "game/hub/RoomUIController.h"
#include "game/missions/find/FindFrameHub.h"
#include "game/profile/Profile.h"
#include "game/teams/VersusUIHub.h"
#include "game/ui/framework/UIManager.h"
#include "game/ui/framework/popups/GenericPurchaseController.h"
#include "game/ui/framework/tendrils/PopupManager.h"
#include "game/ui/kit/currency/CurrencyButton.h"
#include "game/ui/kit/icons/SmartUITexture.h"

namespace {

const Json::Registered<FindBattleElementHub> registered;

using Schedules = EventScheduleManager;

constexpr std::string_view heard[] = {OutpostManager::CoolDownDataEventName.name,
                                      OutpostManager::ListCoolDownDataEventName.name,
                                      OutpostManager::MapCoolDownDataEventName.name,
                                      OutpostManager::ListMapCoolDownDataEventName.name,
                                      OutpostManager::AutoResolveEventName.name,
                                      OutpostManager::RefreshMapTransactionCompleteEventName.name,
                                      OutpostManager::ResetMapBattleCountTransactionCompleteEventName.name,
                                      FindFrameHub::HideLockedBattlesEvent.name,
                                      Schedules::LiveEventScheduleDeactivatedMessage.name,
                                      Schedules::LiveEventOpenedMessage.name,
                                      Schedules::LiveEventClosedMessage.name};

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
  for (const std::string_view name : heard) App().GetEventManager().AddListener(this, name);
  ShowTexts();
  SetUpButtons();
  RefreshState();
  if (_source->arena) texture->SetTextureName(_source->arena->ScreenshotAsset);
  ShowTimeRemaining();
}

void FindBattleElementHub::OnDestroyed() {
  if (!_source || !OstrelApp::Instance()) return;
  for (const std::string_view name : heard) App().GetEventManager().DetachListener(this, name);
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

// Also while it is closed: the time is that of the next change.
void FindBattleElementHub::ShowTimeRemaining() {
  if (!_source->IsLiveEvent()) return _row->SetNotificationText("");
  const int64_t left = App().GetCampaignManager().ScheduleManager().GetLeastLogicalTimeRemaining(
      *_source->campaign, _source->map->ProtoID, ServerTime::Now);
  if (std::exchange(_shownTime, left) != left)
    _row->SetNotificationTimeRemaining(std::max<int64_t>(left, 0), _isClosed);
}

void FindBattleElementHub::OnFrame() {
  if (_source && _source->IsLiveEvent() && OstrelApp::Instance()) ShowTimeRemaining();
}

// --- open or not

void FindBattleElementHub::RefreshState() {
  _isLocked = !_source->isNodeAvailable || _isClosed;
  openLook->SetActive(!_isLocked);
  lockedLook->SetActive(_isLocked);
}

void FindBattleElementHub::SetClosed(bool closed) {
  _isClosed = closed;
  _shownTime = -1;
  autoResolveButton->Owner().SetActive(false);
  UpdateRefreshButton();
  RefreshState();
  if (!_isLocked) _row->Owner().SetActive(true);  // it may have been hidden with what is closed
}

void FindBattleElementHub::OnSchedule(const IEvent& event) {
  const auto concerns = [&](EventName<Schedules::Schedule> name) {
    const Schedules::Schedule* schedule = event.Read(name);
    return schedule && *schedule && (*schedule)->CampaignId == _source->campaign->ProtoID;
  };
  if (!_source->IsLiveEvent()) return;
  if (concerns(Schedules::LiveEventOpenedMessage)) SetClosed(false);
  if (concerns(Schedules::LiveEventClosedMessage)) SetClosed(true);
  if (concerns(Schedules::LiveEventScheduleDeactivatedMessage)) _onExpired();
}

// --- the buttons

void FindBattleElementHub::SetUpButtons() {
  std::vector<Currency> costs = Helpers::GetBattleAutoResolveCost(*_source->battle, nullptr);
  for (const Currency& price : Helpers::GetBattleCost(*_source->battle, nullptr)) costs.push_back(price);
  battleButton->SetupButton(_source->battle->ProtoID, T("tf_battle_plan"), "", "", true, true);
  autoResolveButton->UpdateCurrency(costs, T("tf_autoresolve"), "", "",
                                    {.showInvalidClickMessage = false, .currencyPrompt = true});
  autoResolveButton->Owner().SetActive(false);
  refreshBattleButton->Owner().SetActive(false);
}

bool FindBattleElementHub::HandleEvent(const IEvent& event) {
  if (const auto* counters = event.Read(OutpostManager::CoolDownDataEventName)) {
    if (counters->BattleInstanceID == _source->battle->ProtoID) ShowAutoResolve(*counters);
  }
  if (const auto* list = event.Read(OutpostManager::ListCoolDownDataEventName)) {
    for (const auto& counters : *list) {
      if (counters.BattleInstanceID == _source->battle->ProtoID) ShowAutoResolve(counters);
    }
  }
  if (const auto* counters = event.Read(OutpostManager::MapCoolDownDataEventName)) Take(*counters);
  if (const auto* list = event.Read(OutpostManager::ListMapCoolDownDataEventName)) {
    for (const auto& counters : *list) Take(counters);
  }
  if (const auto* results = event.Read(OutpostManager::AutoResolveEventName)) OnSwept(*results);
  if (event.Is(OutpostManager::RefreshMapTransactionCompleteEventName) ||
      event.Is(OutpostManager::ResetMapBattleCountTransactionCompleteEventName))
    UpdateRefreshButton();
  if (const bool* hides = event.Read(FindFrameHub::HideLockedBattlesEvent))
    _row->Owner().SetActive(!_isLocked || !*hides);
  OnSchedule(event);
  return false;
}

void FindBattleElementHub::Take(const OutpostManager::MapCoolDownData& counters) {
  if (counters.MapSetId != _source->Chapter().MapSetID) return;
  _mapCooldownData = counters;
  UpdateRefreshButton();
}

// The limit of a map holds in place of that of its battles.
bool FindBattleElementHub::IsUsedUp(const OutpostManager::CoolDownData& counters) const {
  const CampaignMap& chapter = _source->Chapter();
  if (chapter.DailyMaximum > 0)
    return _mapCooldownData && MapRefreshOffer::IsUsedUp(chapter, *_mapCooldownData);
  const int32_t most = _source->battle->DailyMaximum;
  return most > 0 && counters.DailyBattleFought >= most * (counters.DailyRefreshCount + 1);
}

// What was won without a loss can be won again without a fight.
void FindBattleElementHub::ShowAutoResolve(const OutpostManager::CoolDownData& counters) {
  const int32_t stars =
      App().GetProfile().MapStateManager().GetBattleRatingForBattle(_source->battle->ProtoID);
  const bool isForSale = !Helpers::GetBattleAutoResolveCost(*_source->battle, nullptr).empty();
  const bool canBeFought = !_isLocked && !refreshBattleButton->Owner().ActiveSelf();
  autoResolveButton->Owner().SetActive(canBeFought && isForSale && !IsUsedUp(counters) &&
                                       stars >= MapStateManager::MaxBattleRating);
  autoResolveButton->SetEnableState(true);
}

void FindBattleElementHub::UpdateRefreshButton() {
  const auto offer = _mapCooldownData && !_isLocked
                         ? MapRefreshOffer::For(_source->Chapter(), *_mapCooldownData)
                         : std::nullopt;
  refreshBattleButton->Owner().SetActive(offer.has_value());
  if (!offer) return;
  autoResolveButton->Owner().SetActive(false);
  refreshBattleButton->UpdateCurrency(std::vector{offer->price}, offer->Caption(), offer->Caption(), "",
                                      {.showInvalidClickMessage = false, .currencyPrompt = true});
  refreshBattleButton->SetEnableState(true);
}

void FindBattleElementHub::OnBattleClicked() {
  VersusUIHub::Show(VersusUIHub::GenerateParams(_source->battle->ProtoID));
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
  // The screen asks for all counters again.
  App().GetEventManager().TriggerEvent(
      ObjectEvent(std::string(Schedules::LiveEventScheduleRefreshRequiredMessage.name)));
}

void FindBattleElementHub::OnRefreshMapClicked() {
  if (!_mapCooldownData || !refreshBattleButton->IsEnableState()) return;
  const std::optional<MapRefreshOffer> offer = MapRefreshOffer::For(_source->Chapter(), *_mapCooldownData);
  if (!offer) return UpdateRefreshButton();
  const auto buy = [this, offer](PopupBehaviour& popup) {
    popup.Close();
    refreshBattleButton->SetEnableState(false);
    offer->Buy("FindMenu");
  };
  GenericPurchaseController::ShowPopup(T("tf_battlerefresh_info_title"), T("tf_battlerefresh_info_body"), "",
                                       {offer->price}, {this, buy}, T("tf_refresh"),
                                       &PopupManager::ClosePopup, T("tf_cancel"), "", -1, {},
                                       PopupImportance::PurchaseAction);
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
