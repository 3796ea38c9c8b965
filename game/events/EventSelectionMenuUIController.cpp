#include "game/events/EventSelectionMenuUIController.h"

#include "engine/toolkit/Grid.h"
#include "engine/toolkit/Label.h"
#include "engine/toolkit/ScrollView.h"
#include "game/arena/PvPMatchManager.h"
#include "game/campaign/CampaignManager.h"
#include "game/campaign/MapSkyholmRoom.h"
#include "game/cellar/LoggingManager.h"
#include "game/cellar/ServerTime.h"
#include "game/common/App.h"
#include "game/common/FrameworkUIHelpers.h"
#include "game/common/HelpersScreen.h"
#include "game/common/OstrelApp.h"
#include "game/data/config/GlobalConfigManager.h"
#include "game/data/config/KnownIds.h"
#include "game/data/config/RuntimeVarsManager.h"
#include "game/data/records/PvPEventDataPrototype.h"
#include "game/data/tables/CostManager.h"
#include "game/events/EventCardHubV2.h"
#include "game/events/EventUtils.h"
#include "game/hub/RoomUIController.h"
#include "game/hub/SkyholmDoor.h"
#include "game/profile/Profile.h"
#include "game/system/notifications/OstrelLocalNotificationQueue.h"
#include "game/tutorial/FTUEManager.h"
#include "game/tutorial/FTUESeenFlags.h"
#include "game/ui/framework/flow/OutsideLink.h"
#include "game/ui/framework/flow/Screens.h"
#include "game/ui/kit/widgets/UITopBarHub.h"
#include "json/Converter.h"

namespace {

const Json::Registered<EventSelectionMenuUIController> registered;
const OutsideLink::Screen linked(EventSelectionMenuUIController::UIKey);

using Schedules = EventScheduleManager;

CampaignSubType SubTypeIn(const URLHandler::Arguments& query) {
  return Json::Converter::AsEnum<CampaignSubType>(
      Json::Factory::CreateString(URLHandler::FirstValue(query, "subtype")));
}

const char* RoomOf(const URLHandler::Arguments& query) {
  return EventUtils::RoomOf(SubTypeIn(query));
}

// "vorsk://skyholm?room=events&subtype=CharacterEvent"
const SkyholmDoor door("events", SkyholmDoor::AlsoByLink, &RoomOf, [](const URLHandler::Arguments& query) {
  EventSelectionMenuUIController::Show(CampaignType::LiveEvent, SubTypeIn(query));
});
const SkyholmDoor tournamentsDoor("tournaments", SkyholmDoor::ByButton, [](const URLHandler::Arguments&) {
  EventSelectionMenuUIController::Show(CampaignType::PvP, CampaignSubType::PvP);
});

// The server decides which tournaments exist.
Schedules::ScheduleIds ValidSchedules(CampaignType type) {
  if (type != CampaignType::PvP) return std::nullopt;
  std::set<std::string> ids;
  const auto& tournaments = App().GetProfile().PvPMatchManager().EventData();
  for (const PvPMatchManager::Event& event : tournaments.value_or(std::vector<PvPMatchManager::Event>()))
    ids.insert(event->scheduleId);
  return ids;
}

}  // namespace

void EventSelectionMenuUIController::Describe(Type<EventSelectionMenuUIController>& type) {
  type.Base<UIElement>();
  JSON_FIELDS(EventSelectionMenuUIController, eventsGrid, eventsScrollView, eventCardTemplate, noEventsLabel);
}

std::string EventSelectionMenuUIController::CreateUiUri(CampaignType type, CampaignSubType subType,
                                                        const std::string& eventScheduleId) {
  return Screens::Address(UIKey, UILayerEnums::DefaultScreenLayer,
                          {{"uitype", std::string(Json::NameOf(type))},
                           {"uisubtype", std::string(Json::NameOf(subType))},
                           {"eventScheduleId", eventScheduleId}});
}

void EventSelectionMenuUIController::Show(CampaignType type, CampaignSubType subType,
                                          const std::string& eventScheduleId) {
  App().GetURLHandler().HandleURL(CreateUiUri(type, subType, eventScheduleId));
}

// --- opening and closing

void EventSelectionMenuUIController::OnEnter(const Json::Value& query) {
  _type = Json::Converter::AsEnum<CampaignType>(query["uitype"]);
  _subType = Json::Converter::AsEnum<CampaignSubType>(query["uisubtype"]);
  _urlHandle = App().GetURLHandler().AddURLConfig(
      "vorsk", "liveEvent", {this, &EventSelectionMenuUIController::LiveEventURLHandlerCallback});
  _heard.OnAny(
      App().GetEventManager(),
      {Schedules::LiveEventBecameVisibleMessage.name, Schedules::LiveEventScheduleDeactivatedMessage.name,
       Schedules::LiveEventScheduleRefreshRequiredMessage.name},
      {this, [this] { LoadCards(""); }});
  // The player can go back even if the server does not reply.
  if (_type == CampaignType::PvP) SetupTopBar(ShownEvents());
  LoadCards(query["eventScheduleId"].Text());
}

// The server says which tournaments are open.
void EventSelectionMenuUIController::LoadCards(const std::string& focus) {
  if (_type != CampaignType::PvP) return RefreshCards(focus);
  const auto show = [this, focus](const Json::Value&) {
    RefreshCards(focus);
    ScheduleTournamentEndNotification();
  };
  const auto showKnown = [this, focus] { RefreshCards(focus); };
  App().GetProfile().PvPMatchManager().GetUserPvpDataFromServer({this, show}, false, {this, showKnown});
}

// The device tells the player when a tournament is about to end, even while the game is closed.
void EventSelectionMenuUIController::ScheduleTournamentEndNotification() {
  const auto& settings = App().GetGlobalConfig().notificationSettings;
  const auto isOn = [&](const std::string& flag) {
    return App().GetRuntimeVarsManager().GetVar(flag).AsBoolean();
  };
  if (isOn(settings.loggingLocalFlagName))
    LoggingManager::Log("Local PVPEnd notification intent made for user: " + App().GetProfile().GetID());
  if (!isOn(settings.featureLocalFagName)) return;
  for (const ScheduledEvent& event : ShownEvents()) {
    if (!event.IsEventOpen(ServerTime::Now)) continue;
    std::string trigger = OstrelLocalNotificationQueue::NotificationPvpTournamentEndingSoon;
    trigger.append("_").append(event.OwningScheduleId);
    App().GetLocalNofitQueue().AddLocalNotifsForEventTrigger(trigger, event.GetTimeUntilEnd(ServerTime::Now));
  }
}

void EventSelectionMenuUIController::OnExit(int32_t) {
  _heard.End();
  if (const Ref<OstrelApp> app = OstrelApp::Instance()) app->GetURLHandler().RemoveURLConfig(_urlHandle);
}

void EventSelectionMenuUIController::OnBack() {
  Screens::Leave(UIKey);
}

void EventSelectionMenuUIController::LiveEventURLHandlerCallback(const std::string&,
                                                                 const URLHandler::Arguments& query,
                                                                 bool& shouldSwallowURL) {
  shouldSwallowURL = true;
  const auto place = std::make_shared<MapSkyholmRoomParams>();
  place->campaignProtoId = URLHandler::FirstValue(query, "campaignId");
  place->mapProtoId = URLHandler::FirstValue(query, "mapId");
  RoomUIController::Show(MapSkyholmRoom::RoomName, place, false);
}

// --- the cards

EventScheduleManager::Events EventSelectionMenuUIController::ShownEvents() const {
  return App().GetCampaignManager().ScheduleManager().GetSortedScheduledEvents(
      ServerTime::Now, _type, _subType, ValidSchedules(_type));
}

void EventSelectionMenuUIController::RefreshCards(const std::string& focusOnEventScheduleId) {
  const Schedules::Events events = ShownEvents();
  if (!_topBarHub) SetupTopBar(events);
  SetShown(noEventsLabel, events.empty());

  std::optional<int32_t> focus;
  const std::function<Ref<EventCardHubV2>()> make = [this] {
    return Object::Copy(eventCardTemplate->Owner(), &eventsGrid->Owner())->Get<EventCardHubV2>();
  };
  const std::function<void(int32_t, const Ref<EventCardHubV2>&)> fill = [&](int32_t i,
                                                                            const Ref<EventCardHubV2>& card) {
    card->Owner().SetName("Card-" + std::to_string(100000 + i).substr(1));
    card->Setup(App(), events[i]);
    if (events[i].OwningScheduleId == focusOnEventScheduleId && events[i].IsEventOpen(ServerTime::Now))
      focus = i;
  };
  Helpers::CreateReusableItemsWithPool<EventCardHubV2>(static_cast<int32_t>(events.size()), _cards,
                                                       eventsGrid->Owner(), make, fill);
  eventsGrid->Reposition();
  eventsScrollView->ShowStart();
  if (eventsScrollView->ShouldMoveHorizontally()) {
    eventsScrollView->SetDragAmount(0, 0, true);  // a few are centered, and many begin at the left
    if (focus) Helpers::SimpleHorizontalCenterOnGridItemInScrollView(*eventsScrollView, *eventsGrid, *focus);
  }
  OfferToTutorial(events);
}

// Leads players who are new to tournaments into an open one: the weekly one, if possible.
void EventSelectionMenuUIController::OfferToTutorial(const Schedules::Events& events) {
  if (_type != CampaignType::PvP || events.empty()) return;
  if (App().GetProfile().ProfileData().HasSeen(FTUESeenFlags::PvPEventsFirstTime)) return;
  const auto isOpen = [](const ScheduledEvent& event) { return event.IsEventOpen(ServerTime::Now); };
  const auto isWeekly = [&](const ScheduledEvent& event) {
    const auto tournament =
        App().GetProfile().PvPMatchManager().GetEventDataForScheduleID(event.OwningScheduleId);
    return isOpen(event) && tournament && tournament->ProtoID == KnownIds::Current().weeklyTournament;
  };
  auto open = std::ranges::find_if(events, isWeekly);
  if (open == events.end()) open = std::ranges::find_if(events, isOpen);
  if (open == events.end()) return;
  _cards.at(open - events.begin())->SetupPVPFTUE();
  App().GetFTUEManager().TriggerEvent(FTUESeenFlags::PvPEventsFirstTime);
}

void EventSelectionMenuUIController::SetupTopBar(const Schedules::Events& events) {
  std::vector<std::string> currencies;
  for (const ScheduledEvent& event : events) {
    const std::string currency = CostManager::GetCurrencyFromCurrencyProto(event.Map.CurrencyID);
    if (!currency.empty() && std::ranges::find(currencies, currency) == currencies.end())
      currencies.push_back(currency);
  }
  const std::string title = "tf_events_" + std::string(Json::NameOf(_subType));
  _topBarHub = UITopBarHub::Show(*this, {.name = T(title),
                                         .includeNativeShare = true,
                                         .currencies = currencies,
                                         .onBack = {this, &EventSelectionMenuUIController::OnBack}});
}
