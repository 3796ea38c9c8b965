#pragma once

#include "game/cellar/Listening.h"
#include "game/ui/framework/UIElement.h"

class AffinityWheelHub;
class CombatantInstance;
class Label;

// In a corner of the battle: the acting combatant's class in the ring of three, and the number of the wave.
class AffinityWheelCombatHud final : public UIElement {
 public:
  static constexpr const char* UIKey = "rpg.affinitywheelbattleHud";
  static void Describe(Type<AffinityWheelCombatHud>& type);

  static void Show();

  using UIElement::OnExit;
  void OnEnter(int32_t direction, const std::any& param) override;
  void OnExit(int32_t direction) override;
  void OnAffinityClick();

 private:
  void Listen(EventManager& events);
  void TakeUpTurn(const CombatantInstance& acting);
  void SetWaveCount(const std::string& text);

  Ref<AffinityWheelHub> AffinityWheel;
  Ref<Label> WaveCount;

  std::string _popupId;
  Listening _heard;
};
