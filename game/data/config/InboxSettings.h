#pragma once

#include "game/cellar/Fields.h"

class LocalizationManager;

JSON_ENUM(InboxMessageType, Message, ClaimableMessage, PvPLeagueClaim, Newsletter, Event, UpcomingEvent,
          LeaderboardClaim, LoginBonus, UpcomingLoginBonus);

// An entry of the inbox's forum tab.
struct InboxForumItem {
  TextId Title;
  TextId Byline;
  SpriteId Image;
  LinkId TargetUri;
  static void Describe(Type<InboxForumItem>& type);
};

// What the inbox adds to the server's messages, and how it sorts and shows all of them.
struct InboxSettings {
  JSON_MEMBER_ENUM(ItemCategory, Mail, News);

  // For messages that the game writes itself.
  struct MessageFields {
    std::string from;
    TextId localizedFrom;  // replaces `from`
    TextId buttonLabel;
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
  AtLeast<0> daysNoticeOfUpcomingLoginBonuses;
  bool autoSelectFirstItemOnOpen = false;
  AtLeast<1> messageLoadLimit;
  AtLeast<0, float> expirationTimerDangerZone;
  AtLeast<0, float> expirationTimerColorFadeDuration;
  Json::OrderedMap<std::vector<InboxMessageType>> categorization;  // by the name of the category
  std::vector<InboxForumItem> forumItems;

  // Without duplicates.
  std::vector<InboxMessageType> GetMessageTypesForCategories(
      const std::vector<ItemCategory>& categories) const;

  static void Describe(Type<InboxSettings>& type);
};
