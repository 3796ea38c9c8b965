#pragma once

#include "game/ui/framework/UIElement.h"

class LoginBonusesContentHub;

// The screen that greets players with today's gift.
class LoginBonuses final : public UIElement {
 public:
  static constexpr std::string_view UIKey = "login.bonuses.ui";
  static void Describe(Type<LoginBonuses>& type);

  static void Show();

  using UIElement::OnExit;
  void OnEnter(int32_t direction, const std::any& param) override;
  void OnExit(int32_t direction) override;
  void OnBack() override { Close(); }
  void Close() override;

 private:
  Ref<LoginBonusesContentHub> content;
};
