#include "game/data/config/InboxSettings.h"

#include "game/cellar/LocalizationManager.h"

void InboxForumItem::Describe(Type<InboxForumItem>& type) {
  type.Field("title", &InboxForumItem::Title);
  type.Field("byline", &InboxForumItem::Byline);
  type.Field("image", &InboxForumItem::Image);
  type.Field("uri", &InboxForumItem::TargetUri);
}

void InboxSettings::MessageFields::Describe(Type<MessageFields>& type) {
  JSON_FIELDS(MessageFields, from, localizedFrom, buttonLabel, priority);
}

std::string InboxSettings::MessageFields::GetFrom(const LocalizationManager& localization) const {
  return localizedFrom.empty() ? from : localization.T(localizedFrom);
}

void InboxSettings::Describe(Type<InboxSettings>& type) {
  JSON_FIELDS(InboxSettings, injectedEventMessages, injectedLoginBonusMessages,
              injectedLeaderboardClaimMessages, injectLeaderboardClaims, injectCurrentLoginBonuses,
              injectUpcomingLoginBonuses, injectCurrentEvents, injectUpcomingEvents,
              daysNoticeOfUpcomingLoginBonuses, autoSelectFirstItemOnOpen, messageLoadLimit,
              expirationTimerDangerZone, expirationTimerColorFadeDuration, categorization, forumItems);
}

std::vector<InboxMessageType> InboxSettings::GetMessageTypesForCategories(
    const std::vector<ItemCategory>& categories) const {
  std::vector<InboxMessageType> types;
  for (const ItemCategory category : categories) {
    const auto listed = categorization.find(Json::NameOf(category));
    if (listed == categorization.end()) continue;
    for (const InboxMessageType type : listed->second) {
      if (std::ranges::find(types, type) == types.end()) types.push_back(type);
    }
  }
  return types;
}
