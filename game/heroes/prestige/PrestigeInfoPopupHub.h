#pragma once

#include "engine/toolkit/Label.h"
#include "game/ui/kit/popups/InfoPopupHub.h"

// Explains a legend's new beginning.
class PrestigeInfoPopupHub final : public InfoPopupHub {
 public:
  static constexpr const char* UIKey = "PrestigeInfoPopup";
  static void Describe(Type<PrestigeInfoPopupHub>& type);

  static void Show();
  void OnEnter(int32_t direction, const std::any& param) override;

 private:
  Ref<Label> whoMay;
};
