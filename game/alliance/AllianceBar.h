#pragma once

#include "engine/objects/Object.h"

class ChatTickerHub;

// Below the screens of an alliance: what is being said, and the ways to its chat and to its market.
class AllianceBar final : public Component {
 public:
  static void Describe(Type<AllianceBar>& type);

  void OpenChat();
  void OpenStore();

  void OnFirstFrame() override;

 private:
  Ref<ChatTickerHub> chatTickerHub;
};
