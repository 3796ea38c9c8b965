#pragma once

#include <set>

#include "game/cellar/Listening.h"
#include "game/cellar/StatePool.h"
#include "game/cellar/Unsaved.h"
#include "game/data/config/InboxSettings.h"

class InboxMessage;
class OstrelApp;
enum class CampaignSubType : int32_t;

// The player's letters: those from the server, and those that the game adds (InjectedMessages.cpp). It loads
// them on request if they may have changed, remembers which ones have been read, and claims their rewards.
class InboxManager final : public Tracked {
 public:
  using Message = std::shared_ptr<InboxMessage>;
  using Messages = std::vector<Message>;
  using MessageTypes = std::vector<InboxMessageType>;

  JSON_MEMBER_ENUM(Sorting, None, Ascending, Descending);  // by time, within the same priority
  // The result of a claim. Only the server uses the codes after GeneralError.
  JSON_MEMBER_ENUM(Code, Success = -1, GeneralError, InvalidMessage, MessageExpired, NoRewards,
                   UnableToDelete, MessageNotClaimable);
  using OnClaimed = Action<bool, Code>;

  static constexpr EventName<std::string> MessageReadStateChangedEvent{"InboxMessageReadStateChanged"};
  static constexpr EventName<std::set<std::string>> MessagesExpiredEvent{"InboxMessagesExpired"};
  static constexpr EventName<> MessageDataRefreshedEvent{"MessageDataRefreshed"};
  static constexpr EventName<> MarkedDirtyEvent{"MarkedDirty"};
  static constexpr const char* ReadMessagesPrefsKey = "ReadInboxMessages";
  static constexpr const char* ServerInboxController = "InboxController";

  void Setup(OstrelApp& app);  // also at a restart: keeps the letters, and forgets open requests
  void OnUpdate();             // announces letters that have expired

  // --- the list
  void MarkDirty();  // the next request will load the letters from the server
  void LoadMessages(bool forceReload, int64_t now, Action<> onComplete);
  // Passes on the letters of these types that are visible at `now`. Without a reply, it uses the last list.
  void GetMessages(bool forceReload, int64_t now, const Action<const Messages&>& onComplete, Sorting sorting,
                   const MessageTypes& types);
  void GetMessages(int64_t now, const Action<const Messages&>& onComplete, Sorting sorting,
                   const MessageTypes& types) {
    GetMessages(false, now, onComplete, sorting, types);
  }
  bool RemoveMessage(const Message& message);

  // --- what has been read
  int32_t GetUnreadMessagesCount(int64_t now, const MessageTypes& types) const;
  static int32_t GetUnreadMessagesCountIn(const Messages& messages);
  void SetMessageReadState(const Message& message, bool read);
  void FlushReadData(const Action<bool>& onComplete = {});  // sends it to the server once the inbox is closed

  // Returns true only once for each id while the game runs, so that the hub announces each letter only once.
  bool TellOnce(const std::string& id) { return _told.insert(id).second; }

  // --- the button of a message
  bool MessageIsCollectible(const InboxMessage& message) const;
  bool MessageHasCallToAction(const InboxMessage& message) const;
  // Claims the rewards, or opens the message's link. It calls back once. If the connection was lost, that is
  // only after the player has tried again.
  void HandleMessageCallToAction(const Message& message, const OnClaimed& onComplete);
  bool TransactionInProgress() const { return _transactionsInProgress > 0; }

 private:
  void StoreMessages(const Json::Value& result, int64_t now);  // from a reply
  Messages Select(int64_t now, const MessageTypes& types) const;
  void RunLoadCallbacks();
  void ClaimMessage(const Message& message, const OnClaimed& onComplete);
  void ClaimLeaderboard(const Message& message, const OnClaimed& onComplete);
  void OnClaimFailed(const Json::Value& error, const OnClaimed& onComplete);
  void SaveMessageSeenStates(const Json::Value& states, const Action<bool>& onComplete);

  // --- letters that the game adds (InjectedMessages.cpp)
  void Inject(const Json::Value& record, Messages& messages) const;
  void InjectEvents(int64_t now, Messages& messages) const;
  void AddEventInbox(int64_t now, Messages& messages, CampaignSubType subType) const;
  void InjectLoginBonuses(int64_t now, Messages& messages) const;
  bool InjectLeaderboardClaims(int64_t now, Messages& messages) const;  // false if there is nothing to claim

  Listening _heard;
  Messages _messages;
  std::set<std::string> _told;
  std::map<std::string, bool> _messagesReadSinceLoad;  // only those that differ from the server's list
  Unsaved _unsaved;
  std::optional<StatePool<bool>> _injectedMessagesReadData;
  int64_t _lastTimeExpirationChecked = 0;
  bool _dirty = true;
  bool _isLoadingMessages = false;
  std::vector<Action<>> _loadCallbacks;
  int32_t _transactionsInProgress = 0;
};
