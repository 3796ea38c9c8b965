#pragma once

#include "game/ui/kit/popups/InfoPopupHub.h"

// Explains the long table.
class SurvivalModeInfoPopupHub final : public InfoPopupHub {
 public:
  static constexpr const char* UIKey = "SurvivalModeInfoPopup";
  static void Describe(Type<SurvivalModeInfoPopupHub>& type) { type.Base<InfoPopupHub>(); }
  static void Show();
};
