#pragma once

#include "game/ui/framework/ScreenOf.h"

class ChatHub;

// The screen of the chat.
class ChatPopup final : public ScreenOf<Json::Value> {
 public:
  static constexpr const char* UIKey = "chat.popup";
  static void Describe(Type<ChatPopup>& type);
  static void Show(const std::string& groupID);

  using UIElement::OnExit;
  void OnEnter(const Json::Value& args) override;
  void OnExit(int32_t direction) override;
  void OnBack() override;

 private:
  Ref<ChatHub> chatHub;
  Json::Value _args;  // as given to Show
};
