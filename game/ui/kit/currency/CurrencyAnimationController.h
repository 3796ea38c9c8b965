#pragma once

#include "engine/objects/Object.h"

class Label;

// Lets the amount of a reward appear, and count up to what its label says.
class CurrencyAnimationController final : public Component {
 public:
  static void Describe(Type<CurrencyAnimationController>& type);

  void SetVisible(bool visible, bool immediate = false);
  void SetAlpha(float alphaValue);

  void OnCreated() override { SetVisible(false); }
  void OnFirstFrame() override;
  void OnFrame() override;

 private:
  Routine CountUp();
  void FadeIn();

  Ref<Label> Text;
  bool NoVisibleAnimation = true;  // it shows before a screen has it count
  bool LabelFade = true;
  bool test = false;  // counts once, for whoever works on the layout
};
