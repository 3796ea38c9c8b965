#pragma once

#include "game/ui/kit/popups/InfoPopupHub.h"

// Explains a legend's new beginning.
class PrestigeInfoPopupHub final : public InfoPopupHub {
 public:
  static constexpr const char* UIKey = "PrestigeInfoPopup";
  static void Describe(Type<PrestigeInfoPopupHub>& type) { type.Base<InfoPopupHub>(); }

  static void Show();
};
