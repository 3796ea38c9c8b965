#pragma once

#include "game/ui/kit/popups/InfoPopupHub.h"

// How the long table goes.
class SurvivalModeInfoPopupHub final : public InfoPopupHub {
 public:
  static constexpr const char* UIKey = "SurvivalModeInfoPopup";
  static void Describe(Type<SurvivalModeInfoPopupHub>& type) { type.Base<InfoPopupHub>(); }
  static void Show();
};
