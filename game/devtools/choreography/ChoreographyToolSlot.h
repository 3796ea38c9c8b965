#pragma once

#include "engine/objects/Object.h"

class CharacterInstance;
class UIButton;
class Widget;

// A place on the stage of the choreography tool, with its figure and the part that this figure plays.
class ChoreographyToolSlot final : public Component {
 public:
  static void Describe(Type<ChoreographyToolSlot>& type);

  Action<> onChosen, onTargeted;

  void ShowFigure(const CharacterInstance* figure);  // null for an empty place
  void ShowPart(bool acts, bool isTarget);
  void OnClicked() { onChosen(); }
  void OnTargetClicked() { onTargeted(); }

 private:
  Ref<Widget> card;
  Ref<Object> plus, mark;
  Ref<UIButton> target;
};
