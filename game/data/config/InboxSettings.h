#pragma once

#include "json/Type.h"

class LocalizationManager;

JSON_ENUM(InboxMessageType, Message, ClaimableMessage, PvPLeagueClaim, Newsletter, Event, UpcomingEvent,
          LeaderboardClaim, LoginBonus, UpcomingLoginBonus);

// An entry of the inbox's forum tab.
struct InboxForumItem {
  std::string Title;
  std::string Byline;
  std::string Image;
  std::string TargetUri;
  static void Describe(Type<InboxForumItem>& type);
};

// What the inbox adds to the server's messages, and how it sorts and shows them all.
struct InboxSettings {
  JSON_MEMBER_ENUM(ItemCategory, Mail, News);

  // Of messages that the inbox writes itself.
  struct MessageFields {
    std::string from;
    std::string localizedFrom;  // a text id that stands for `from`
    std::string buttonLabel;
    int32_t priority = 0;

    std::string GetFrom(const LocalizationManager& localization) const;
    static void Describe(Type<MessageFields>& type);
  };

  MessageFields injectedEventMessages;
  MessageFields injectedLoginBonusMessages;
  MessageFields injectedLeaderboardClaimMessages;
  bool injectLeaderboardClaims = false;
  bool injectCurrentLoginBonuses = false;
  bool injectUpcomingLoginBonuses = false;
  bool injectCurrentEvents = false;
  bool injectUpcomingEvents = false;
  int32_t daysNoticeOfUpcomingLoginBonuses = 0;
  bool autoSelectFirstItemOnOpen = false;
  int32_t messageLoadLimit = 0;
  float expirationTimerDangerZone = 0;
  float expirationTimerColorFadeDuration = 0;
  Json::OrderedMap<std::vector<InboxMessageType>> categorization;  // by the name of the category
  std::vector<InboxForumItem> forumItems;

  // Each type once.
  std::vector<InboxMessageType> GetMessageTypesForCategories(
      const std::vector<ItemCategory>& categories) const;

  static void Describe(Type<InboxSettings>& type);
};
