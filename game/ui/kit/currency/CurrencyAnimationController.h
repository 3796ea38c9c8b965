#pragma once

#include "engine/objects/Object.h"
#include "game/ui/kit/rewards/IUIStates.h"

class Label;
class Widget;

// Lets the amount of a reward appear, and count up to what its label says.
class CurrencyAnimationController final : public Component, public IUIStates {
 public:
  static void Describe(Type<CurrencyAnimationController>& type);

  Ref<Label> Text;
  Ref<Widget> Icon;                // if it is named, it hides with the amount and arrives with a sound
  bool NoVisibleAnimation = true;  // it shows before a screen has it count
  bool LabelFade = true;

  void SetVisible(bool visible, Action<> callback = {}, bool immediate = false) override;
  void SetAlpha(float alphaValue);

  void OnCreated() override { SetVisible(false); }
  void OnFirstFrame() override;
  void OnFrame() override;

 private:
  Routine CountUp();
  void FadeIn();
  void BringOnIcon();

  bool test = false;  // counts once, for whoever works on the layout
};
