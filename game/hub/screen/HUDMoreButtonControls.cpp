#include "game/hub/screen/HUDMoreButtonControls.h"

#include "engine/toolkit/Tweens.h"

static const Json::Registered<HUDMoreButtonControls> registered;

void HUDMoreButtonControls::Describe(Type<HUDMoreButtonControls>& type) {
  type.Base<Component>();
  JSON_FIELDS(HUDMoreButtonControls, drawer, drawerDestinationPlaceholder);
  type.Operation("OnToggle", &HUDMoreButtonControls::OnToggle);
}

void HUDMoreButtonControls::OnFirstFrame() {
  _openPos = drawer->Owner().LocalPosition();
  drawer->Owner().SetLocalPosition(ClosedPos());
}

Vec3 HUDMoreButtonControls::ClosedPos() const {
  return {0, -drawerDestinationPlaceholder->LocalPosition().y, 0};
}

void HUDMoreButtonControls::OnToggle() {
  constexpr float slide = 0.3f;
  if (std::exchange(_toggling, true)) return;
  TweenPosition::Begin(drawer->Owner(), slide, _isOpen ? ClosedPos() : _openPos)
      .onFinished.AddOnce({this, &HUDMoreButtonControls::OnToggled});
}

void HUDMoreButtonControls::OnToggled() {
  _toggling = false;
  _isOpen = !_isOpen;
}
