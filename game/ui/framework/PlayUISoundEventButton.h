#pragma once

#include "engine/objects/Object.h"

// Makes its object sound like a button.
class PlayUISoundEventButton final : public Component {
 public:
  enum class EventTrigger {
    None = 0,
    OnClick = 1,
    OnMouseOver = 2,
    OnMouseOut = 4,
    OnPress = 8,
    OnRelease = 16
  };
  static void Describe(Type<PlayUISoundEventButton>& type);

  int32_t trigger = 0;  // a sum of the above

  bool IsTrigger(EventTrigger testAgainst) const {
    return (trigger & static_cast<int32_t>(testAgainst)) == static_cast<int32_t>(testAgainst);
  }

  void OnHover(bool over);
  void OnPress(bool down);
  void OnClick();
  void OnSelect(bool selected);

 private:
  bool _isOver = false;  // the last state, whether of hovering or pressing
};
