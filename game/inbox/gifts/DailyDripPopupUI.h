#pragma once

#include "game/ui/framework/tendrils/PopupBehaviour.h"

class Label;

// Tells how fast the well fills, and when there will be enough to collect.
class DailyDripPopupUI final : public PopupBehaviour {
 public:
  static constexpr std::string_view UIKey = "dailyDrip.popup";
  static void Describe(Type<DailyDripPopupUI>& type);

  static void Show();

  void Setup(const PopupData& data, bool permanent) override;

 private:
  void Refresh();
  Routine KeepRefreshing();

  Ref<Label> Title, Body, Countdown;
};
