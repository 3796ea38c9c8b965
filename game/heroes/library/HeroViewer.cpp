#include "game/heroes/library/HeroViewer.h"

#include "engine/base/Clock.h"

static const Json::Registered<HeroViewer> registered;

void HeroViewer::Describe(Type<HeroViewer>& type) {
  type.Base<Widget>();
  JSON_FIELDS(HeroViewer, rotationSpeed, rotateBackTimeout, inputRotationScale);
  type.Operation("OnDragStart", &HeroViewer::OnDragStart);
  type.Operation("OnDrag", &HeroViewer::OnDrag);
  type.Operation("OnDragEnd", &HeroViewer::OnDragEnd);
}

void HeroViewer::SetTarget(const Ref<Object>& target) {
  _object = target;
  Reset();
  for (const Action<>& loaded : std::vector(onLoaded)) loaded();
}

void HeroViewer::OnFrame() {
  if (!_object) return;
  const float time = Clock::UnscaledFrameTime();
  if (_rotTimer > 0 && (_rotTimer -= time) <= 0) TurnBack();
  if (std::abs(_rot - _toRot) < 0.001f) return;
  _rot = Lerp(_rot, _toRot, Clamp01(rotationSpeed * time));
  _object->SetLocalRotation(AngleAxis(_rot, Vec3(0, 1, 0)));
}

// Turns back the short way round.
void HeroViewer::TurnBack() {
  _rotTimer = _toRot = 0;
  _rot = std::fmod(std::fmod(_rot, 360.0f) + 360, 360.0f);
  if (_rot > 180) _rot -= 360;
}
