#pragma once

#include "game/ui/framework/UIElement.h"

class ChatHub;

// The screen of the chat.
class ChatPopup final : public UIElement {
 public:
  static constexpr const char* UIKey = "chat.popup";
  static void Describe(Type<ChatPopup>& type);
  static void Show(const std::string& groupID);

  using UIElement::OnExit;
  void OnEnter(int32_t direction, const std::any& param) override;
  void OnExit(int32_t direction) override;
  void OnBack() override;

 private:
  Ref<ChatHub> chatHub;
  std::any _param;
};
