#pragma once

#include "engine/base/Tracked.h"

class OstrelApp;
struct ServerMessage;

// Keeps the announcements that no feature handles, until the player is in the hub and can read them.
class GenericServerMessageHandler final : public Tracked {
 public:
  void Setup(OstrelApp& app);
  void Teardown(OstrelApp& app);
  void QueueMessagePopups();  // each only once

 private:
  struct GenericMessage {
    std::string title, message;  // text ids
  };

  void OnGenericMessage(const ServerMessage& message);

  std::vector<GenericMessage> _messages;
};
