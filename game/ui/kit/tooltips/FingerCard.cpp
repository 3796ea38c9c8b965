#include "game/ui/kit/tooltips/FingerCard.h"

#include "engine/toolkit/UICamera.h"
#include "engine/toolkit/Widget.h"

namespace {

// The card may be new, and its anchors not up to date.
Vec2 PlaceOf(Widget& point) {
  point.UpdateAnchors();
  return point.Owner().Position();
}

}  // namespace

void FingerCard::Describe(Type<FingerCard>& type) {
  type.Base<Component>();
  type.Field("clickBorder", &FingerCard::clickBorder);
  type.Field("borderMargin", &FingerCard::borderMargin);
  type.Field("topLeftOriginPoint", &FingerCard::topLeftOriginPoint);
  type.Field("bottomRightOriginPoint", &FingerCard::bottomRightOriginPoint);
}

Vec3 FingerCard::FingerPosition() {
  const Ref<UICamera> camera = UICamera::Main();
  return camera ? camera->View()->ScreenToRay(Touch::LastPosition()).origin : Vec3(0);
}

float FingerCard::SideStep() const {
  return (borderMargin + static_cast<float>(clickBorder->Width() / 2)) * clickBorder->Owner().WorldScale().x;
}

Vec2 FingerCard::TopLeftLimit() const {
  return PlaceOf(*topLeftOriginPoint);
}

Vec2 FingerCard::BottomRightLimit() const {
  return PlaceOf(*bottomRightOriginPoint);
}
