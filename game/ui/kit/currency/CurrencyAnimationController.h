#pragma once

#include "engine/objects/Object.h"
#include "game/ui/kit/rewards/IUIStates.h"

class Label;
class Widget;

// Shows the amount of a reward, and counts up to the number in its label.
class CurrencyAnimationController final : public Component, public IUIStates {
 public:
  static void Describe(Type<CurrencyAnimationController>& type);

  Ref<Label> Text;
  Ref<Widget> Icon;                // if set, it hides with the amount and appears with a sound
  bool NoVisibleAnimation = true;  // the amount is visible before a screen starts the count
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

  bool test = false;  // counts once, for testing a layout
};
