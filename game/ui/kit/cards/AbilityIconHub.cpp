#include "game/ui/kit/cards/AbilityIconHub.h"

static const Json::Registered<AbilityIconHub> registered;

void AbilityIconHub::Describe(Type<AbilityIconHub>& type) {
  type.Base<UIElement>();
  type.Field("Icon", &AbilityIconHub::Icon);
  type.Field("BackGroundSprite", &AbilityIconHub::BackGroundSprite);
}

void AbilityIconHub::SetData(const std::string& iconSpriteName, Action<Widget&> onTextureLoadCB) {
  if (!_icon) _icon.emplace(Icon);
  _icon->onTextureLoaded = std::move(onTextureLoadCB);
  _icon->SetSprite(iconSpriteName);
}
