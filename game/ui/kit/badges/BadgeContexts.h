#pragma once

#include "engine/base/Query.h"
#include "game/data/records/ScheduledEvent.h"

class CharacterInstance;
class InboxMessage;
class MissionInstance;

// What a screen tells a badge about the thing that it belongs to. Each input accepts one class of context,
// and ignores all others.
struct IBadgeContext {
  virtual ~IBadgeContext() = default;
};
using BadgeContext = std::shared_ptr<const IBadgeContext>;

struct CharacterBadgeContext final : IBadgeContext {
  explicit CharacterBadgeContext(std::string characterId) : characterId(std::move(characterId)) {}

  std::string characterId;  // of the instance
};

struct CharacterListBadgeContext final : IBadgeContext {
  using Characters = std::vector<std::shared_ptr<CharacterInstance>>;
  explicit CharacterListBadgeContext(Characters characters) : characters(std::move(characters)) {}

  Characters characters;
};

// Each load of the profile replaces the missions, so the badge must ask for them every time.
struct MissionListBadgeContext final : IBadgeContext {
  using Missions = std::vector<std::shared_ptr<const MissionInstance>>;
  explicit MissionListBadgeContext(Query<Missions()> missionsDelegate)
      : missionsDelegate(std::move(missionsDelegate)) {}

  Missions GetMissions() const { return missionsDelegate(); }

  Query<Missions()> missionsDelegate;
};

struct LiveEventListBadgeContext final : IBadgeContext {
  explicit LiveEventListBadgeContext(Query<std::vector<ScheduledEvent>()> liveEventDelegate)
      : liveEventDelegate(std::move(liveEventDelegate)) {}

  std::vector<ScheduledEvent> GetLiveEvents() const { return liveEventDelegate(); }

  Query<std::vector<ScheduledEvent>()> liveEventDelegate;
};

struct CampaignHardModeBadgeContext final : IBadgeContext {
  CampaignHardModeBadgeContext(std::shared_ptr<const CampaignPrototype> campaignProto, std::string mapID)
      : campaignProto(std::move(campaignProto)), mapID(std::move(mapID)) {}

  std::shared_ptr<const CampaignPrototype> campaignProto;
  std::string mapID;
};

struct UnreadInboxItemsBadgeContext final : IBadgeContext {
  using Messages = std::vector<std::shared_ptr<InboxMessage>>;
  explicit UnreadInboxItemsBadgeContext(Query<std::optional<Messages>()> displayedMessagesDelegate)
      : displayedMessagesDelegate(std::move(displayedMessagesDelegate)) {}

  // The letters in the open tab of the inbox. Null if the tab shows none.
  std::optional<Messages> GetDisplayedMessages() const { return displayedMessagesDelegate(); }

  Query<std::optional<Messages>()> displayedMessagesDelegate;
};
