#pragma once

#include "game/cellar/Listening.h"
#include "game/ui/framework/UIElement.h"

class ChatTickerHub;
class Sprite;
class UIButton;

// The messages of the public chat, shown one by one above a battle.
class ChatCombatHub final : public UIElement {
 public:
  static constexpr const char* UIKey = "rpg.chatHub";
  static void Describe(Type<ChatCombatHub>& type);

  static void Show();

  using UIElement::OnExit;
  void OnEnter(int32_t direction, const std::any& param) override;
  void OnExit(int32_t direction) override;
  void OnChatClick();
  void OnDeactivatedChatClick();

 private:
  Ref<ChatTickerHub> chatTickerHub;
  Ref<UIButton> chatButton;
  Ref<Sprite> chatIcon;

  Listening _heard;
};
