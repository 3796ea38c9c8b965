#include "game/ui/kit/icons/MoveIcon.h"

static const Json::Registered<MoveIcon> registered;

// Makes the icon only here, because a panel may be filled before it has ever been switched on.
void MoveIcon::Show(const std::string& name, bool inColor) {
  if (!_icon) _icon.emplace(Owner().Get<Sprite>());
  if (_icon->SpriteName() != name) _icon->SetSprite(name);
  _icon->SetDesaturatedValue(!inColor);
}
