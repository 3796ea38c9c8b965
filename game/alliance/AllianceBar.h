#pragma once

#include "engine/objects/Object.h"

class ChatTickerHub;

// The bar below the screens of an alliance: its chat messages, and buttons for the chat and the store.
class AllianceBar final : public Component {
 public:
  static void Describe(Type<AllianceBar>& type);

  void OpenChat();
  void OpenStore();

  void OnFirstFrame() override;

 private:
  Ref<ChatTickerHub> chatTickerHub;
};
