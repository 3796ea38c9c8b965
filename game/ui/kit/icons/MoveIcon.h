#pragma once

#include "engine/objects/Object.h"
#include "game/ui/kit/icons/SmartUITextureIcon.h"

// Beside a sprite: shows a sign of the atlas there, or the painted icon of a move, whichever a name means.
class MoveIcon final : public Component {
 public:
  static void Describe(Type<MoveIcon>& type) { type.Base<Component>(); }

  void Show(const std::string& name, bool inColor);

 private:
  std::optional<SmartUITextureIcon> _icon;
};
