#pragma once

#include "game/ui/framework/UIElement.h"
#include "game/ui/kit/icons/SmartUITextureIcon.h"

// The sign of a move in its frame.
class AbilityIconHub final : public UIElement {
 public:
  static void Describe(Type<AbilityIconHub>& type);

  Ref<Sprite> Icon;  // a name that the atlas lacks is streamed
  Ref<Sprite> BackGroundSprite;

  void SetData(const std::string& iconSpriteName, Action<Widget&> onTextureLoadCB = {});
  Ref<Sprite> GetBackground() const { return BackGroundSprite; }

 private:
  std::optional<SmartUITextureIcon> _icon;
};
