#pragma once

#include "game/cellar/Event.h"
#include "game/ui/framework/UIElement.h"

class AffinityWheelHub;
class CombatantInstance;
class EventManager;
class Label;

// In the corner of a battle: the class of whoever acts, in the ring of the three, and which wave this is.
class AffinityWheelCombatHud final : public UIElement, public IEventListener {
 public:
  static constexpr const char* UIKey = "rpg.affinitywheelbattleHud";
  static void Describe(Type<AffinityWheelCombatHud>& type);

  static void Show();

  using UIElement::OnExit;
  void OnEnter(int32_t direction, const std::any& param) override;
  void OnExit(int32_t direction) override;
  bool HandleEvent(const IEvent& event) override;
  void OnAffinityClick();

 private:
  void TakeUpTurn(const CombatantInstance& acting);
  void SetWaveCount(const std::string& text);

  Ref<AffinityWheelHub> AffinityWheel;
  Ref<Label> WaveCount;

  Ref<EventManager> _events;
  std::string _popupId;
};
