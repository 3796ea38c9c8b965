#pragma once

#include "engine/objects/Object.h"
#include "game/cellar/Fields.h"

class UIButton;

// Buttons of which one looks chosen. A click only tells the owner, who says which one that is.
class TabRow final : public Component {
 public:
  static void Describe(Type<TabRow>& type);

  std::vector<Ref<UIButton>> buttons;

  void Setup(int32_t count, const Action<int32_t>& onClicked);  // hides the buttons beyond that many
  void Select(int32_t index);

 private:
  SpriteId selectedSprite, defaultSprite;
};
