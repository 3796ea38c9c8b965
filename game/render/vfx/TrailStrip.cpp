#include "game/render/vfx/TrailStrip.h"

#include "engine/drawing/Camera.h"
#include "engine/drawing/Renderer.h"
#include "game/render/vfx/VFXBase.h"

static const Json::Registered<TrailStrip> registered;

void TrailStrip::Describe(Type<TrailStrip>& type) {
  type.Base<Component>();
  JSON_FIELDS(TrailStrip, pointsToSample, attachmentStart, attachmentEnd, trailWidth, colorStops, taper,
              trailMaterial, uvScale);
  type.Operation("Dye", &TrailStrip::Dye);
}

void TrailStrip::Dye(Color dye) {
  if (colorStops.empty()) colorStops.resize(2);
  for (Color& stop : colorStops) stop = {dye.r, dye.g, dye.b, stop.a};
}

// Starts a new ribbon, so that none leads back to where it was switched off.
void TrailStrip::OnSwitchedOn() {
  if (colorStops.empty()) colorStops.resize(2);
  _segments = CircularArray<TrailSegment>(std::max(pointsToSample, 2));
  _lastPosition.reset();
  _mesh.SetChangesOften();
}

// Runs late, after the bones have moved. In a paused battle, the ribbon stays as it is.
void TrailStrip::OnLateFrame() {
  const bool isSpanned = attachmentStart && attachmentEnd && attachmentStart != attachmentEnd;
  const Ref<VFXBase> effect = Owner().GetInParents<VFXBase>();
  if (!effect || effect->CalculatedPlayBackRate() > 0) {
    _segments.Add(isSpanned ? TrailSegment{attachmentStart->Position(), attachmentEnd->Position()}
                            : AcrossTheWay());
  }
  if (_segments.Count() < 2 || !trailMaterial) return;
  GenerateMesh();
  // The vertices are relative to this object, so that the ribbon is sorted together with its effect.
  DrawOnce::Mesh(&_mesh, Trs(Owner().Position(), Quat(1, 0, 0, 0), Vec3(1)), trailMaterial);
}

TrailStrip::TrailSegment TrailStrip::AcrossTheWay() {
  const Vec3 here = Owner().Position();
  const Ref<Camera> camera = Camera::Main();
  const Vec3 motion = Normalize(here - std::exchange(_lastPosition, here).value_or(here));
  Vec3 view = Normalize(here - (camera ? camera->Owner().Position() : Vec3(0)));
  if (Near(view, motion)) std::swap(view.x, view.z);
  const Vec3 aside = Normalize(Cross(motion, view)) * trailWidth * 0.5f;
  return {here + aside, here - aside};
}

// The first part of the ribbon has the color of the first stop. Each further part blends into the next.
Color TrailStrip::ColorAt(float age) const {
  const float place = age * static_cast<float>(colorStops.size());
  const int32_t stop = TruncateToInt(place);
  return Lerp(colorStops.at(std::max(stop - 1, 0)), colorStops.at(stop), place - static_cast<float>(stop));
}

void TrailStrip::GenerateMesh() {
  const auto count = static_cast<uint32_t>(_segments.Count());
  const Vec3 here = Owner().Position();
  std::vector<Vec3> positions(2 * count);
  std::vector<Vec2> uvs(2 * count);
  std::vector<Color32> colors(2 * count);
  for (uint32_t i = 0; i < count; ++i) {
    const auto [start, end] = _segments[i];
    const auto behind = static_cast<float>(count - 1 - i);
    const float age = behind / static_cast<float>(count);
    const Vec3 narrowed = (end - start) * age * taper * 0.5f;
    positions[2 * i] = start + narrowed - here;
    positions[2 * i + 1] = end - narrowed - here;
    uvs[2 * i] = {behind * uvScale, 1};
    uvs[2 * i + 1] = {behind * uvScale, 0};
    colors[2 * i] = colors[2 * i + 1] = ColorAt(age);
  }
  _mesh.SetPositions(std::move(positions));
  _mesh.SetUvs(std::move(uvs));
  _mesh.SetColors(std::move(colors));
  if (_mesh.Triangles().size() == 6 * (count - 1)) return;
  std::vector<uint32_t> triangles;
  for (uint32_t v = 0; v + 2 < 2 * count; v += 2)
    triangles.insert(triangles.end(), {v, v + 1, v + 2, v + 2, v + 1, v + 3});
  _mesh.SetTriangles(std::move(triangles));
}
