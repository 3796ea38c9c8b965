#include "game/ui/framework/popups/BusyIndicatorController.h"

#include "engine/base/Clock.h"
#include "engine/drawing/Texture.h"
#include "engine/toolkit/TextureWidget.h"

static const Json::Registered<BusyIndicatorController> registered;

void BusyIndicatorController::Describe(Type<BusyIndicatorController>& type) {
  type.Base<Component>();
  JSON_FIELDS(BusyIndicatorController, SideA, SpinContainer, TextureList, SpinSpeed, TurnoverPadding);
}

void BusyIndicatorController::ApplyNextFace() {
  _lastFlip = Clock::SinceStart();
  if (!TextureList.empty()) SideA->SetMainTexture(TextureList[_currentTextureIndex++ % TextureList.size()]);
}

void BusyIndicatorController::OnFrame() {
  Object& card = SpinContainer->Owner();
  card.SetRotation(FromEuler(Vec3(0, Clock::FrameTime() / SpinSpeed * 360, 0)) * card.Rotation());
  const bool showsItsEdge = std::abs(card.Forward().x) > std::abs(1 - TurnoverPadding);
  if (showsItsEdge && Clock::SinceStart() - _lastFlip > SpinSpeed * 0.5f) ApplyNextFace();
}
