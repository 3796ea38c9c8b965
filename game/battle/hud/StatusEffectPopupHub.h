#pragma once

#include "game/ui/framework/tendrils/PopupBehaviour.h"

class CombatantInstance;
class Grid;
class Label;
class ScrollView;
class StatusEffectSnapshot;
class Widget;

// Shows who a combatant is, and which effects it has for how long.
class StatusEffectPopupHub final : public PopupBehaviour {
 public:
  static constexpr std::string_view UIKey = "hero.battlehud.statuseffect";
  static void Describe(Type<StatusEffectPopupHub>& type);

  static std::string ShowPopup(CombatantInstance& combatant);  // returns the pop-up's id
  void Setup(const PopupData& data, bool permanent) override;

 private:
  void SetData(const CombatantInstance& combatant);
  void AddRow(const StatusEffectSnapshot& effect);

  Ref<Label> heroName, heroSubName;
  Ref<Widget> heroPicture;
  Ref<class Grid> Grid;
  Ref<class ScrollView> ScrollView;
  Ref<Object> StatusEffectGob, NoStatusEffect;
};
