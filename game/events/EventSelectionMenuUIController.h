#pragma once

#include "game/cellar/Listening.h"
#include "game/cellar/URLHandler.h"
#include "game/events/EventScheduleManager.h"
#include "game/ui/framework/ScreenOf.h"

class EventCardHubV2;
class Grid;
class Label;
class ScrollView;
class UITopBarHub;

// The menu for one kind of live events, with a card for each event that is open or opens soon. While the menu
// is open, a link "vorsk://liveEvent?campaignId=...&mapId=..." leads to an event's map.
class EventSelectionMenuUIController final : public ScreenOf<Json::Value> {
 public:
  static constexpr const char* UIKey = "event.selection.menu";
  static void Describe(Type<EventSelectionMenuUIController>& type);

  // If there is the id of a schedule, the menu opens with the open event of this schedule in the middle.
  static std::string CreateUiUri(CampaignType type, CampaignSubType subType,
                                 const std::string& eventScheduleId = "");
  static void Show(CampaignType type, CampaignSubType subType, const std::string& eventScheduleId = "");

  void OnEnter(const Json::Value& query) override;
  using UIElement::OnExit;
  void OnExit(int32_t direction) override;
  void OnBack() override;

 private:
  EventScheduleManager::Events ShownEvents() const;
  void ScheduleTournamentEndNotification();
  void LoadCards(const std::string& focusOnEventScheduleId);
  void RefreshCards(const std::string& focusOnEventScheduleId);
  void OfferToTutorial(const EventScheduleManager::Events& events);
  void SetupTopBar(const EventScheduleManager::Events& events);
  void LiveEventURLHandlerCallback(const std::string& url, const URLHandler::Arguments& query,
                                   bool& shouldSwallowURL);

  Ref<Grid> eventsGrid;
  Ref<ScrollView> eventsScrollView;
  Ref<EventCardHubV2> eventCardTemplate;
  Ref<Label> noEventsLabel;

  Listening _heard;
  Ref<UITopBarHub> _topBarHub;
  URLHandler::URLConfigHandle _urlHandle;
  CampaignType _type = CampaignType::LiveEvent;
  CampaignSubType _subType = CampaignSubType::None;
  std::vector<Ref<EventCardHubV2>> _cards;  // in the order of the list; unused ones are hidden
};
