#pragma once

#include "engine/objects/Object.h"
#include "game/ui/kit/icons/SmartUITextureIcon.h"

// Beside a sprite: shows a sprite of the atlas in its place, or the painted icon of a move, as the name says.
class MoveIcon final : public Component {
 public:
  static void Describe(Type<MoveIcon>& type) { type.Base<Component>(); }

  void Show(const std::string& name, bool inColor);

 private:
  std::optional<SmartUITextureIcon> _icon;
};
