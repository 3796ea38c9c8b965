// The letters that the game adds each time the list has been loaded: the live events that are open or come
// next, and the login bonuses of the month. They work like the server's messages, but the device remembers
// which of them have been read.
#include "game/arena/LeaderboardManagerV2.h"
#include "game/campaign/CampaignManager.h"
#include "game/cellar/LocalizationManager.h"
#include "game/cellar/TimeHelpers.h"
#include "game/common/App.h"
#include "game/common/HelpersJson.h"
#include "game/common/OstrelApp.h"
#include "game/data/config/GlobalConfigManager.h"
#include "game/events/EventSeenTracking.h"
#include "game/events/EventSelectionMenuUIController.h"
#include "game/events/EventUtils.h"
#include "game/hub/SkyholmState.h"
#include "game/inbox/gifts/MonthNames.h"
#include "game/inbox/letters/InboxManager.h"
#include "game/profile/InboxMessage.h"
#include "game/profile/LoginRewardManager.h"
#include "game/profile/Profile.h"
#include "game/ui/kit/rewards/HelpersRewards.h"

namespace {

using Fields = InboxSettings::MessageFields;

constexpr int64_t secondsPerDay = 86400;

Json::Value WhatIsToBeWon(const OstrelApp& app, const CampaignMap& map) {
  const Json::Value rewards = Json::Value::Array();
  for (const Json::Value& reward :
       Helpers::GetPotentialRewardsForCampaignMap(app, &map, &Helpers::RewardAsJson))
    rewards.Append(reward);
  return rewards;
}

Json::Value EventMessage(const OstrelApp& app, const ScheduledEvent& event, int64_t now) {
  const LocalizationManager& texts = app.GetLocalizationManager();
  const Fields& fields = app.GetGlobalConfig().inboxSettings.injectedEventMessages;
  const bool isOpen = event.IsEventOpen(now);
  const std::string kind = isOpen ? "tf_current_event_" : "tf_upcoming_event_";
  const LocalizationManager::Values values = {{"name", texts.T(event.Map.Name)},
                                              {"desc", texts.T(event.Map.Description)}};
  return Json::Value::Object(
      {{"id", EventSeenTracking::CreateIdForScheduledEvent(event)},
       {"type", Json::NameOf(isOpen ? InboxMessageType::Event : InboxMessageType::UpcomingEvent)},
       {"displayFormat", "Event"},
       {"subject", texts.T(kind + "subject", values)},
       {"header", texts.T(kind + "header", values)},
       {"body", texts.T(kind + "body", values)},
       {"from", fields.GetFrom(texts)},
       {"timestamp", now},
       {"expirationDate", isOpen ? event.EndTime() : 0},
       {"image", event.Map.InboxImage.empty() ? event.Map.Image : event.Map.InboxImage},
       {"uri", EventSelectionMenuUIController::CreateUiUri(CampaignType::LiveEvent, event.Campaign->SubType,
                                                           event.OwningScheduleId)},
       {"buttonLabel", texts.T(fields.buttonLabel)},
       {"priority", fields.priority},
       {"potentialRewardsHeader", texts.T("tf_possible_rewards")},
       {"potentialRewards", WhatIsToBeWon(app, event.Map)}});
}

}  // namespace

void InboxManager::Inject(const Json::Value& record, Messages& messages) const {
  record.SetItem("seen", _injectedMessagesReadData->Get(record["id"].View()));
  const Message message = InboxMessage::Parse(record);
  message->Injected = true;
  messages.push_back(message);
}

void InboxManager::InjectEvents(int64_t now, Messages& messages) const {
  constexpr std::pair<const char*, CampaignSubType> rooms[] = {
      {"LiveEventsRoom", CampaignSubType::None},
      {"CharacterEventsRoom", CampaignSubType::CharacterEvent},
      {"LegendaryEventsRoom", CampaignSubType::LegendaryEvent}};
  const Ref<SkyholmState> hub = SkyholmState::Current();
  if (!hub) return;
  for (const auto& [name, subType] : rooms) {
    const Ref<SkyholmRoom> room = hub->GetRoom(name);
    if (room && room->IsActivated()) AddEventInbox(now, messages, subType);  // locked rooms send no letters
  }
}

// Open events come first.
void InboxManager::AddEventInbox(int64_t now, Messages& messages, CampaignSubType subType) const {
  const InboxSettings& settings = App().GetGlobalConfig().inboxSettings;
  const auto events = App().GetCampaignManager().ScheduleManager().GetCachedSortedScheduledEvents(
      EventUtils::CacheIdForCampaign(subType, CampaignType::LiveEvent), now, CampaignType::LiveEvent,
      subType);
  auto event = events.begin();
  for (; event != events.end() && event->IsEventOpen(now); ++event) {
    if (settings.injectCurrentEvents) Inject(EventMessage(App(), *event, now), messages);
  }
  if (settings.injectUpcomingEvents && event != events.end())
    Inject(EventMessage(App(), *event, now), messages);
}

void InboxManager::InjectLoginBonuses(int64_t now, Messages& messages) const {
  const InboxSettings& settings = App().GetGlobalConfig().inboxSettings;
  const Fields& fields = settings.injectedLoginBonusMessages;
  const LocalizationManager& texts = App().GetLocalizationManager();
  const int64_t remaining = LoginRewardManager::GetTimeRemainingUntilReset(now), reset = now + remaining;
  const int64_t notice = settings.daysNoticeOfUpcomingLoginBonuses * secondsPerDay;

  const auto message = [&](InboxMessageType type, const std::string& kind, const std::string& month) {
    const LocalizationManager::Values values = {{"month", month}};
    return Json::Value::Object({{"id", "lobo-" + month + "-" + std::to_string(reset)},
                                {"type", Json::NameOf(type)},
                                {"subject", texts.T(kind + "subject", values)},
                                {"header", texts.T(kind + "header", values)},
                                {"body", texts.T(kind + "body", values)},
                                {"from", fields.GetFrom(texts)},
                                {"priority", fields.priority}});
  };
  if (settings.injectCurrentLoginBonuses) {
    const Json::Value current =
        message(InboxMessageType::LoginBonus, "tf_current_login_bonuses_", MonthNames::Of(texts, now));
    current.SetItem("timestamp", TimeHelpers::GetStartOfMonthFor(now));
    current.SetItem("expirationDate", reset);
    current.SetItem("uri", "vorsk://skyholm?room=loginbonuses");
    current.SetItem("buttonLabel", texts.T(fields.buttonLabel));
    Inject(current, messages);
  }
  if (settings.injectUpcomingLoginBonuses && remaining <= notice) {
    const Json::Value upcoming = message(InboxMessageType::UpcomingLoginBonus, "tf_upcoming_login_bonuses_",
                                         MonthNames::Of(texts, now, 1));
    upcoming.SetItem("timestamp", reset - notice);
    Inject(upcoming, messages);
  }
}

bool InboxManager::InjectLeaderboardClaims(int64_t now, Messages& messages) const {
  const InboxSettings& settings = App().GetGlobalConfig().inboxSettings;
  const LeaderboardCollectible* board = App().GetProfile().LeaderboardManagerV2().GetCollectible();
  if (!settings.injectLeaderboardClaims || !board) return false;
  const Fields& fields = settings.injectedLeaderboardClaimMessages;
  const LocalizationManager& texts = App().GetLocalizationManager();
  const LocalizationManager::Values values = {
      {"name", texts.T(board->name)},
      {"rank", std::to_string(board->userRank)},
      {"percentile", LeaderboardManagerV2::GetRankPercentile(board->userRank, board->count)}};
  Inject(Json::Value::Object({{"id", "lebo-" + board->id},
                              {"type", Json::NameOf(InboxMessageType::LeaderboardClaim)},
                              {"subject", texts.T("tf_inbox_claim_leaderboard_subject", values)},
                              {"header", texts.T("tf_inbox_claim_leaderboard_header", values)},
                              {"body", texts.T("tf_inbox_claim_leaderboard_body", values)},
                              {"from", fields.GetFrom(texts)},
                              {"timestamp", now},
                              {"rewards", board->rewards},
                              {"buttonLabel", texts.T(fields.buttonLabel)},
                              {"priority", fields.priority}}),
         messages);
  return true;
}
