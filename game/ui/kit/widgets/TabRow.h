#pragma once

#include "engine/objects/Object.h"
#include "game/cellar/Fields.h"

class UIButton;

// A row of buttons, one of which looks selected. A click only calls the owner, which then selects a button.
class TabRow final : public Component {
 public:
  static void Describe(Type<TabRow>& type);

  std::vector<Ref<UIButton>> buttons;

  void Setup(int32_t count, const Action<int32_t>& onClicked);  // hides the buttons beyond that many
  void Select(int32_t index);

 private:
  SpriteId selectedSprite, defaultSprite;
};
