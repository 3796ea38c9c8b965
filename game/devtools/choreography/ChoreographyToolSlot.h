#pragma once

#include "engine/objects/Object.h"

class CharacterInstance;
class UIButton;
class Widget;

// A place of the choreography tool's stage: who stands there, and what part that figure has.
class ChoreographyToolSlot final : public Component {
 public:
  static void Describe(Type<ChoreographyToolSlot>& type);

  Action<> onChosen, onTargeted;

  void ShowFigure(const CharacterInstance* figure);  // null for nobody
  void ShowPart(bool acts, bool isTarget);
  void OnClicked() { onChosen(); }
  void OnTargetClicked() { onTargeted(); }

 private:
  Ref<Widget> card;
  Ref<Object> plus, mark;
  Ref<UIButton> target;
};
