#include "game/render/vfx/VFXProjectile.h"

#include "engine/base/Clock.h"

static const Json::Registered<VFXProjectile> registered;

void VFXProjectile::Describe(Type<VFXProjectile>& type) {
  type.Base<VFXBase>();
  JSON_FIELDS(VFXProjectile, velocity, turnSpeed, hitRadius, followTarget, faceTarget, rotateProjectile,
              maxDistance, arcWidth, arcHeight, rotationAxis, rotationSpeed);
}

void VFXProjectile::OnStartEffect(Vec3 start, Vec3 end) {
  _startPos = StartAttachment() ? StartAttachment()->Position() : start;
  _endPos = EndAttachment() ? EndAttachment()->Position() : end;
  _forward = Near(_startPos, _endPos) ? Vec3(0, 0, 1) : Normalize(_endPos - _startPos);
  Owner().SetRotation(LookRotation(_forward));
}

void VFXProjectile::OnUpdate() {
  const float seconds = Clock::FrameTime() * CalculatedPlayBackRate();
  if (IsDead() || seconds <= 0) return;
  if (followTarget && EndAttachment()) Home(seconds);
  if (arcHeight != 0 || arcWidth != 0) Bend();
  if (faceTarget) Owner().SetRotation(LookRotation(_forward));
  Fly(seconds);
  if (rotateProjectile) {
    Owner().SetLocalRotation(Owner().LocalRotation() *
                             AngleAxis(Clock::FrameTime() * rotationSpeed, rotationAxis));
  }
  if (HasArrived()) life = -1;
}

void VFXProjectile::Home(float seconds) {
  _endPos = Lerp(_endPos, EndAttachment()->Position(), seconds * turnSpeed);
  _forward = Slerp(_forward, Normalize(_endPos - Owner().Position()), seconds * turnSpeed);
}

// Aims at a point above and beside the target, which moves onto the target as the projectile gets closer.
void VFXProjectile::Bend() {
  constexpr Vec3 up(0, 1, 0);
  const Vec3 here = Owner().Position();
  if (Near(here, _endPos) || Near(_startPos, _endPos)) return;
  const Vec3 along = Normalize(_endPos - _startPos);
  const float left = 1 - Dot(here - _startPos, along) / Distance(_startPos, _endPos);
  _forward = Normalize(_endPos + (up * arcHeight + Cross(along, up) * arcWidth) * left * 2.0f - here);
}

void VFXProjectile::Fly(float seconds) {
  const Vec3 here = Owner().Position();
  const float step = seconds * velocity;
  Owner().SetPosition(Distance(here, _endPos) < step ? _endPos : here + _forward * step);
}

bool VFXProjectile::HasArrived() const {
  const Vec3 counts(1, arcHeight != 0, 1), here = Owner().Position();
  return Length((_endPos - here) * counts) <= hitRadius || Length((here - _startPos) * counts) > maxDistance;
}
