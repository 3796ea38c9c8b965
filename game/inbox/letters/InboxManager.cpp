#include "game/inbox/letters/InboxManager.h"

#include "game/arena/LeaderboardManagerV2.h"
#include "game/cellar/ServerTime.h"
#include "game/common/App.h"
#include "game/common/Managed.h"
#include "game/data/config/GlobalConfigManager.h"
#include "game/events/EventsSkyholmRoom.h"
#include "game/profile/InboxMessage.h"
#include "game/profile/Profile.h"
#include "game/profile/SkyholmInfo.h"
#include "game/system/OnlineTroubles.h"
#include "game/ui/framework/flow/OutsideLink.h"

static const Managed<InboxManager> managed({.setUp = &InboxManager::Setup,
                                            .update = &InboxManager::OnUpdate});

InboxManager& OstrelApp::GetInboxManager() const {
  return managed.Of(*this);
}

void InboxManager::Setup(OstrelApp& app) {
  _transactionsInProgress = 0;
  if (std::exchange(_isLoadingMessages, false)) _dirty = true;
  _loadCallbacks.clear();
  _heard.End();
  _heard.On(app.GetEventManager(), EventsSkyholmRoom::UnlockedEvent, {this, &InboxManager::MarkDirty});
  _heard.On(app.GetEventManager(), SkyholmInfo::Received,
            {this, [this](const SkyholmInfo& info) { StoreMessages(info.reply, info.askedAt); }});
  _injectedMessagesReadData.emplace(
      app.GetOptionsManager(), ReadMessagesPrefsKey, false, [](bool read) { return Json::Value(read); },
      [](const Json::Value& read) { return read.AsBoolean(); },
      StatePool<bool>::OnChanged(this, [this](const std::string& id, bool) {
        App().GetEventManager().QueueEvent(MessageReadStateChangedEvent, id);
      }));
}

void InboxManager::OnUpdate() {
  const int64_t now = ServerTime::Now;
  std::set<std::string> expired;
  for (const Message& message : _messages) {
    if (message->HasExpired(now) && message->ExpirationDate > _lastTimeExpirationChecked)
      expired.insert(message->ID);
  }
  if (!expired.empty()) App().GetEventManager().QueueEvent(MessagesExpiredEvent, expired);
  _lastTimeExpirationChecked = now;
}

// --- the list

void InboxManager::MarkDirty() {
  _dirty = true;
  App().GetEventManager().TriggerEvent(MarkedDirtyEvent);
}

void InboxManager::LoadMessages(bool forceReload, int64_t now, Action<> onComplete) {
  _loadCallbacks.push_back(std::move(onComplete));
  if (!_dirty && !forceReload) {
    if (!_isLoadingMessages) RunLoadCallbacks();
    return;
  }
  if (!App().GetProfile().Ready) return RunLoadCallbacks();
  _dirty = false;
  if (std::exchange(_isLoadingMessages, true)) return;

  const Profile::OnReply received(this,
                                  [this, now](const Json::Value& result) { StoreMessages(result, now); });
  const Profile::OnReply failed(this, [this](const Json::Value&) {
    MarkDirty();
    _isLoadingMessages = false;
    RunLoadCallbacks();
  });
  const int32_t limit = std::max<int32_t>(1, App().GetGlobalConfig().inboxSettings.messageLoadLimit);
  App().GetProfile().SendProfileTransaction(ServerInboxController, "GetMessages",
                                            Json::Value::Object({{"limit", limit}}), received, failed);
}

// A callback that loads the letters again goes into a new list.
void InboxManager::RunLoadCallbacks() {
  for (const Action<>& callback : std::exchange(_loadCallbacks, {})) callback();
}

void InboxManager::StoreMessages(const Json::Value& result, int64_t now) {
  if (result["messages"].IsObject()) {
    Messages messages;
    for (const auto& [id, record] : result["messages"].Members()) {
      const Message message = InboxMessage::Parse(record);
      if (!message) continue;
      // The server is told what has been read only when the inbox is closed.
      const auto read = _messagesReadSinceLoad.find(message->ID);
      if (read != _messagesReadSinceLoad.end()) message->Seen = read->second;
      messages.push_back(message);
    }
    InjectEvents(now, messages);
    InjectLoginBonuses(now, messages);
    InjectLeaderboardClaims(now, messages);
    _messages = std::move(messages);

    std::vector<std::string> ids;
    for (const Message& message : _messages) ids.push_back(message->ID);
    _injectedMessagesReadData->GarbageCollect(ids);
    App().GetEventManager().QueueEvent(MessageDataRefreshedEvent);
    _dirty = false;
  } else {
    MarkDirty();
  }
  _isLoadingMessages = false;
  RunLoadCallbacks();
}

InboxManager::Messages InboxManager::Select(int64_t now, const MessageTypes& types) const {
  Messages selected;
  std::ranges::copy_if(_messages, std::back_inserter(selected), [&](const Message& message) {
    return std::ranges::count(types, message->Type) > 0 && !message->HasExpired(now) && !message->WasClaimed;
  });
  return selected;
}

void InboxManager::GetMessages(bool forceReload, int64_t now, const Action<const Messages&>& onComplete,
                               Sorting sorting, const MessageTypes& types) {
  const auto answer = [this, now, onComplete, sorting, types] {
    Messages messages = Select(now, types);
    const InboxMessage::SortingComparer comesBefore{.timeAscending = sorting == Sorting::Descending,
                                                    .priorityAscending = true};
    if (sorting != Sorting::None) {
      std::ranges::stable_sort(messages,
                               [&](const Message& a, const Message& b) { return comesBefore(*a, *b); });
    }
    onComplete(messages);
  };
  LoadMessages(forceReload, now, {this, answer});
}

// Compares the ids, because the letters may have been loaded again since the player opened this one.
bool InboxManager::RemoveMessage(const Message& message) {
  return std::erase_if(_messages, [&](const Message& each) { return each->ID == message->ID; }) > 0;
}

// --- what has been read

int32_t InboxManager::GetUnreadMessagesCount(int64_t now, const MessageTypes& types) const {
  return GetUnreadMessagesCountIn(Select(now, types));
}

int32_t InboxManager::GetUnreadMessagesCountIn(const Messages& messages) {
  return static_cast<int32_t>(std::ranges::count(messages, false, &InboxMessage::Seen));
}

void InboxManager::SetMessageReadState(const Message& message, bool read) {
  message->Seen = read;
  if (message->Injected) return _injectedMessagesReadData->Set(message->ID, read);
  if (read == message->OriginalSeen) {
    _messagesReadSinceLoad.erase(message->ID);
  } else {
    _messagesReadSinceLoad[message->ID] = read;
  }
  _unsaved.Keep({this, [this] { FlushReadData(); }});
  App().GetEventManager().QueueEvent(MessageReadStateChangedEvent, message->ID);
}

void InboxManager::FlushReadData(const Action<bool>& onComplete) {
  _unsaved.Saved();
  if (!App().GetProfile().Ready) return;
  const Json::Value states = Json::Value::Object();
  for (const auto& [id, read] : std::exchange(_messagesReadSinceLoad, {})) states.SetItem(id, read);
  SaveMessageSeenStates(states, onComplete);
}

void InboxManager::SaveMessageSeenStates(const Json::Value& states, const Action<bool>& onComplete) {
  if (states.IsEmpty()) return;
  App().GetProfile().SendProfileTransaction(
      ServerInboxController, "SetMessageSeenStates", Json::Value::Object({{"messageStates", states}}),
      [onComplete](const Json::Value&) { onComplete(true); },
      [onComplete](const Json::Value&) { onComplete(false); });
}

// --- the button of a message

bool InboxManager::MessageIsCollectible(const InboxMessage& message) const {
  if (message.Type == InboxMessageType::LeaderboardClaim)
    return App().GetProfile().LeaderboardManagerV2().CanCollect();
  return message.IsClaimableType() && message.HasRewards();
}

bool InboxManager::MessageHasCallToAction(const InboxMessage& message) const {
  return message.IsClaimableType() || message.Type == InboxMessageType::LeaderboardClaim
             ? MessageIsCollectible(message)
             : !message.TargetUri.empty();
}

void InboxManager::HandleMessageCallToAction(const Message& message, const OnClaimed& onComplete) {
  if (message->HasExpired(ServerTime::Now)) return onComplete(false, Code::GeneralError);
  if (message->Type == InboxMessageType::LeaderboardClaim) return ClaimLeaderboard(message, onComplete);
  if (message->IsClaimableType()) return ClaimMessage(message, onComplete);
  if (message->TargetUri.empty()) return;
  if (message->Injected) {
    App().GetURLHandler().HandleURL(message->TargetUri);
  } else {
    OutsideLink::Open(message->TargetUri);
  }
  onComplete(true, Code::Success);
}

void InboxManager::ClaimLeaderboard(const Message& message, const OnClaimed& onComplete) {
  const LeaderboardCollectible* board = App().GetProfile().LeaderboardManagerV2().GetCollectible();
  if (!board) return onComplete(false, Code::GeneralError);
  ++_transactionsInProgress;
  const Profile::OnReply claimed(this, [this, message, onComplete](const Json::Value&) {
    --_transactionsInProgress;
    RemoveMessage(message);
    message->WasClaimed = true;
    if (InjectLeaderboardClaims(ServerTime::Now, _messages))
      App().GetEventManager().QueueEvent(MessageDataRefreshedEvent);
    onComplete(true, Code::Success);
  });
  const Profile::OnReply failed(
      this, [this, onComplete](const Json::Value& error) { OnClaimFailed(error, onComplete); });
  App().GetProfile().SendProfileTransaction(
      LeaderboardManagerV2::LeaderboardController, LeaderboardManagerV2::ClaimRewardAction,
      Json::Value::Object({{"LeaderboardId", board->id}}), claimed, failed, true);
}

void InboxManager::ClaimMessage(const Message& message, const OnClaimed& onComplete) {
  ++_transactionsInProgress;
  const Profile::OnReply replied(this, [this, message, onComplete](const Json::Value& result) {
    --_transactionsInProgress;
    const bool success = result["success"].AsBoolean();
    if (success) {
      RemoveMessage(message);
      message->WasClaimed = true;
    } else {
      MarkDirty();  // this list is out of date
    }
    onComplete(success, static_cast<Code>(result["errorCode"].AsInt()));
  });
  const Profile::OnReply failed(
      this, [this, onComplete](const Json::Value& error) { OnClaimFailed(error, onComplete); });
  App().GetProfile().SendProfileTransaction(ServerInboxController, "ClaimMessage",
                                            Json::Value::Object({{"messageId", message->ID}}), replied,
                                            failed, true);
}

// After a lost connection, the claim stays in progress: it will be sent again, and must not be made twice.
void InboxManager::OnClaimFailed(const Json::Value& error, const OnClaimed& onComplete) {
  if (App().GetOnlineTroubles().IsSentAgain(error)) return;
  --_transactionsInProgress;
  onComplete(false, Code::GeneralError);
}
