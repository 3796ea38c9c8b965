#pragma once

#include "game/ui/kit/popups/InfoPopupHub.h"

class Label;

// The rules of the arena. Players who are new to a tournament see them, too.
class PvpInfoPopupHub final : public InfoPopupHub {
 public:
  static constexpr const char* UIKey = "PvPInfoPopup";
  static void Describe(Type<PvpInfoPopupHub>& type);

  static void Show();

  using UIElement::OnExit;
  void OnEnter(int32_t direction, const std::any& param) override;
  void OnExit(int32_t direction) override;

 private:
  Ref<Label> arenaTypeText;
};
