#include "game/render/vfx/VFXBeam.h"

#include "engine/base/Clock.h"
#include "engine/drawing/Renderer.h"
#include "game/render/GenerateMesh.h"

static const Json::Registered<VFXBeam> registered;

void VFXBeam::Describe(Type<VFXBeam>& type) {
  type.Base<VFXBase>();
  JSON_FIELDS(VFXBeam, trackPoints, beamMaterial, beamWidth, beamHeight, beamNumSegments, speed, startCap,
              endCap, startColor, endColor);
  type.Operation("Dye", &VFXBeam::Dye);
}

void VFXBeam::Dye(Color dye) {
  for (Color* color : {&startColor, &endColor}) *color = {dye.r, dye.g, dye.b, color->a};
}

void VFXBeam::OnStartEffect(Vec3 start, Vec3 end) {
  _startPos = StartAttachment() ? StartAttachment()->Position() : start;
  _endPos = EndAttachment() ? EndAttachment()->Position() : end;
  _grown = 0;
  UpdateGeometry();
  PlaceCaps();
}

void VFXBeam::OnUpdate() {
  if (trackPoints) Follow();
  const float seconds = Clock::FrameTime() * speed * CalculatedPlayBackRate();
  _grown = Duration() > 0 ? Clamp01(_grown + seconds / Duration()) : 1;
  if (fadeOutWhenDead && IsDead()) Fade();
  RenderGeometry();
  PlaceCaps();
}

void VFXBeam::Follow() {
  const Vec3 start = StartAttachment() ? StartAttachment()->Position() : _startPos;
  const Vec3 end = EndAttachment() ? EndAttachment()->Position() : _endPos;
  if (Near(start, _startPos) && Near(end, _endPos)) return;
  _startPos = start;
  _endPos = end;
  UpdateGeometry();
}

void VFXBeam::Fade() {
  if (!_fadeTimer) {
    _fadeTimer = Duration();
    startColor = endColor;
    endColor.a = 0;
  }
  *_fadeTimer -= Clock::FrameTime();
}

void VFXBeam::UpdateGeometry() {
  const Vec3 direction = Normalize(_endPos - _startPos);
  Vec3 side = Normalize(Cross({0, 1, 0}, direction));
  if (side == Vec3(0)) side = {1, 0, 0};  // the beam goes straight up or down
  GenerateMesh::BisectingPlanes(_mesh, {.width = beamWidth,
                                        .height = beamHeight,
                                        .length = Distance(_startPos, _endPos),
                                        .numSegments = beamNumSegments,
                                        .up = Cross(direction, side),
                                        .forward = direction});
}

void VFXBeam::RenderGeometry() {
  static const PropertyName colorName("_Color"), lengthName("_Length");
  const float blend = _fadeTimer ? 1 - InverseLerp(0, Duration(), *_fadeTimer) : _grown;
  _materialProperties.SetColor(colorName, Lerp(startColor, endColor, blend));
  _materialProperties.SetFloat(lengthName, _grown);
  DrawOnce::Mesh(&_mesh, Trs(_startPos, Quat(1, 0, 0, 0), Vec3(1)), beamMaterial, Owner().Layer(), nullptr, 0,
                 &_materialProperties);
}

void VFXBeam::PlaceCaps() {
  for (const auto& [cap, part] : {std::pair(startCap, 0.0f), std::pair(endCap, _grown)}) {
    if (!cap) continue;
    cap->SetPosition(Lerp(_startPos, _endPos, part));
    cap->SetRotation(LookRotation(_endPos - _startPos));
  }
}
