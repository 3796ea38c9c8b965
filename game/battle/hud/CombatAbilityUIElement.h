#pragma once

#include "engine/objects/Object.h"

class Label;
class ProgressBar;
class SmartUITexture;

// The button of one move: its picture, gray while it cannot be used, and the remaining turns of its cooldown.
class CombatAbilityUIElement final : public Component {
 public:
  static void Describe(Type<CombatAbilityUIElement>& type);

  Ref<SmartUITexture> abilityIcon;
  Ref<Label> cooldownCounter;
  Ref<ProgressBar> cooldownFill;
  Ref<Object> availableIndicator;

  // `index` is the button's place in the row. The cooldown shades move one after the other in this order.
  void Setup(const std::string& iconName, int32_t cooldown, int32_t maxCooldown, int32_t index, bool enabled);
  void SetSelected(bool isSelected);
  bool IsCurrentlySelected() const { return availableIndicator->ActiveSelf(); }

 private:
  float CDAnimateTime = 0.75f, OrderingDelayTime = 0.15f;
  int32_t SelectedZOrderOffset = 100;
};
