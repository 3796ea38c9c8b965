#pragma once

#include "game/ui/framework/tendrils/PopupBehaviour.h"

class AffinityWheelHub;
class Label;

// Explains which class beats which, with a wheel that steps through all three.
class AffinityWheelPopup final : public PopupBehaviour {
 public:
  static constexpr std::string_view UIKey = "rpg.affinitywheelpopup";
  static void Describe(Type<AffinityWheelPopup>& type);

  static std::string Show();  // returns the pop-up's id
  void Setup(const PopupData& data, bool permanent) override;

 private:
  Routine GoRound();

  Ref<AffinityWheelHub> wheel;
  Ref<Label> strong, weak;
  float DeltaTime = 1;
};
