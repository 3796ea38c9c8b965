#pragma once

#include "engine/objects/Object.h"

class Label;
class ProgressBar;
class SmartUITexture;

// The button of one move: its picture, gray while it cannot be used, and the turns that it still rests.
class CombatAbilityUIElement final : public Component {
 public:
  static void Describe(Type<CombatAbilityUIElement>& type);

  Ref<SmartUITexture> abilityIcon;
  Ref<Label> cooldownCounter;
  Ref<ProgressBar> cooldownFill;
  Ref<Object> availableIndicator;

  // The index is its place in the row: their shades draw back one after the other.
  void Setup(const std::string& iconName, int32_t cooldown, int32_t maxCooldown, int32_t index, bool enabled);
  void SetSelected(bool isSelected);
  bool IsCurrentlySelected() const { return availableIndicator->ActiveSelf(); }

 private:
  float CDAnimateTime = 0.75f, OrderingDelayTime = 0.15f;
  int32_t SelectedZOrderOffset = 100;
};
