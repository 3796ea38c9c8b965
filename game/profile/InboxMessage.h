#pragma once

#include "game/cellar/LocalizationManager.h"
#include "game/data/config/InboxSettings.h"
#include "game/data/records/Reward.h"

// A message in the player's inbox, from the server or made up by the game. The display formats decide which
// of its fields are shown.
class InboxMessage {
 public:
  using MessageType = InboxMessageType;

  explicit InboxMessage(const Json::Value& record);
  static std::shared_ptr<InboxMessage> Parse(const Json::Value& record);  // null for null

  std::string ID;
  int32_t Priority;
  MessageType Type;
  std::string DisplayFormat;
  int64_t Date;
  int64_t ExpirationDate;  // 0: never
  std::vector<Reward> Rewards;
  std::string TargetUri;  // where its button leads
  bool Seen;
  bool OriginalSeen;      // when it arrived
  bool Injected = false;  // made up by the game
  bool WasClaimed = false;

  bool HasRewards() const { return !Rewards.empty(); }
  bool IsClaimableType() const {
    return Type == MessageType::ClaimableMessage || Type == MessageType::PvPLeagueClaim;
  }
  bool DoesExpire() const { return ExpirationDate > 0; }
  bool HasExpired(int64_t now) const { return DoesExpire() && now >= ExpirationDate; }
  int64_t GetTimeRemaining(int64_t now) const {
    return DoesExpire() ? std::max(ExpirationDate - now, int64_t{0}) : 0;
  }

  std::string GetField(std::string_view field) const { return _data[field].Text(); }
  std::vector<Reward> GetRewardsList(std::string_view field) const;
  // The field itself or, if it is a text id, that text with the message's values filled in.
  std::string GetTextField(const LocalizationManager& texts, std::string_view field) const;
  std::string GetSubject(const LocalizationManager& texts) const { return GetTextField(texts, "subject"); }
  std::string GetFrom(const LocalizationManager& texts) const { return GetTextField(texts, "from"); }
  std::string GetButtonLabel(const LocalizationManager& texts) const {
    return GetTextField(texts, "buttonLabel");
  }
  bool FieldIsToBeLocalized(std::string_view field) const;

  // The order of the inbox, for a stable sort.
  struct SortingComparer {
    bool timeAscending;  // the newer ones first
    bool priorityAscending;

    bool operator()(const InboxMessage& a, const InboxMessage& b) const {
      if (a.Priority != b.Priority) return (a.Priority < b.Priority) != priorityAscending;
      return a.Date != b.Date && (a.Date < b.Date) != timeAscending;
    }
  };

 private:
  Json::Value _data;
};
