#pragma once

#include "game/ui/framework/UIElement.h"
#include "game/ui/kit/icons/SmartUITextureIcon.h"

// The icon of a move, in its frame.
class AbilityIconHub final : public UIElement {
 public:
  static void Describe(Type<AbilityIconHub>& type);

  Ref<Sprite> Icon;  // if the atlas does not have the icon, it is streamed
  Ref<Sprite> BackGroundSprite;

  void SetData(const std::string& iconSpriteName, Action<Widget&> onTextureLoadCB = {});
  Ref<Sprite> GetBackground() const { return BackGroundSprite; }

 private:
  std::optional<SmartUITextureIcon> _icon;
};
