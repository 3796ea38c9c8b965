#pragma once

#include "engine/base/Action.h"
#include "json/Value.h"

// An announcement that the server sends with the player's state.
struct ServerMessage {
  explicit ServerMessage(const Json::Value& record)
      : id(record["Id"].Text()),
        type(record["Type"].Text()),
        startTime(record["StartTime"].AsLong()),
        endTime(record["EndTime"].AsLong()),
        triggerCount(record["TriggerCount"].AsLong()),
        extraData(record["ExtraData"]) {}

  std::string id, type;
  int64_t startTime, endTime, triggerCount;
  Json::Value extraData;
};

// Passes each announcement to the callbacks for its type. If there are none, the default callback gets it.
class ServerMessageManager final : public Tracked {
 public:
  using ServerMessageCallback = Action<const ServerMessage&>;

  void Teardown();

  void Register(const std::string& type, const ServerMessageCallback& callback);
  void Unregister(const std::string& type, const ServerMessageCallback& callback);
  void RegisterDefault(const ServerMessageCallback& callback) { _defaultCallback = callback; }
  void UnregisterDefault() { _defaultCallback = {}; }
  void HandleMessages(const Json::Value& messages);

 private:
  void Notify(const ServerMessage& message);

  ServerMessageCallback _defaultCallback;
  std::map<std::string, std::vector<ServerMessageCallback>> _notifiers;
};
