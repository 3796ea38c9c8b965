#pragma once

#include "engine/base/Tracked.h"

class OstrelApp;
struct ServerMessage;

// An announcement by the server about a live event: it comes soon, has begun, or is over.
struct EventMessage {
  std::string id, type, title, message, link, image;
  int64_t endTime = 0;

  void Load(const ServerMessage& serverMessage);
};

// Keeps these announcements in the order of their arrival.
class EventServerMessageHandler final : public Tracked {
 public:
  void Setup(OstrelApp& app);
  void Teardown(OstrelApp& app);

  const std::vector<EventMessage>& GetMessageList() const { return _messages; }
  void ClearMessageList() { _messages.clear(); }

 private:
  void OnEventMessage(const ServerMessage& message);

  std::vector<EventMessage> _messages;
};
