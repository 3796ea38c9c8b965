#include "engine/drawing/WidgetBatch.h"

#include "engine/drawing/Camera.h"

WidgetBatch::WidgetBatch(Object& panel)
    : material(Shader::Find("Unlit/Transparent Colored")), _panel(&panel) {
  _mesh.SetChangesOften();
  SetShown(true);
}

void WidgetBatch::SetQuads(std::vector<Vec3> positions, std::vector<Vec2> uvs, std::vector<Color32> colors) {
  const auto quads = static_cast<uint32_t>(positions.size() / 4);
  if (_mesh.Triangles().size() != quads * 6) {
    std::vector<uint32_t> triangles;
    triangles.reserve(quads * 6);
    for (uint32_t first = 0; first < quads * 4; first += 4) {
      for (const uint32_t corner : {0u, 1u, 2u, 2u, 3u, 0u}) triangles.push_back(first + corner);
    }
    _mesh.SetTriangles(std::move(triangles));
  }
  _mesh.SetPositions(std::move(positions));
  _mesh.SetUvs(std::move(uvs));
  _mesh.SetColors(std::move(colors));
}

void WidgetBatch::SetGrays(const std::vector<float>& grays) {
  std::vector<Vec2> second;
  for (const float gray : grays) second.emplace_back(gray, 0);
  _mesh.SetUvs2(std::move(second));
}

void WidgetBatch::SetClips(std::span<const ClipArea> clips) {
  static const PropertyName names[] = {"Clip0", "Clip1", "Clip2"};
  _clips.Clear();
  for (size_t i = 0; i < std::min(clips.size(), std::size(names)); ++i) {
    // Converts points inside the area to -1..1 in both directions.
    const ClipArea& clip = clips[i];
    const Vec2 right = clip.right * 0.5f, up = clip.up * 0.5f, center = clip.corner + right + up;
    const float area = right.x * up.y - right.y * up.x;
    Mat4 inside(0);
    inside[2] = Vec4(1);
    if (area == 0) {
      inside[1] = Vec4(2, 2, 1, 1);
    } else {
      const Vec2 across(up.y / area, -up.x / area), along(-right.y / area, right.x / area);
      const auto sharp = [](float half, float softness) { return softness > 0 ? half / softness : 10000; };
      inside[0] = Vec4(across, along);
      inside[1] = Vec4(-glm::dot(across, center), -glm::dot(along, center),
                       sharp(glm::length(right), clip.softness.x), sharp(glm::length(up), clip.softness.y));
    }
    _clips.SetMatrix(names[i], inside);
  }
  _clips.SetFloat("Faded", 1 - _alpha);
}

void WidgetBatch::SetAlpha(float alpha) {
  if (std::exchange(_alpha, alpha) != alpha) _clips.SetFloat("Faded", 1 - alpha);
}

void WidgetBatch::Collect(const Camera& camera, DrawList& list) {
  if (_alpha < 0.001f || !_panel || !_panel->Active() || _mesh.Positions().empty() ||
      !camera.Sees(_panel->Layer()))
    return;
  DrawCall call;
  call.mesh = &_mesh;
  call.material = &material;
  call.block = _clips.Empty() ? nullptr : &_clips;
  call.place = _panel->LocalToWorld();
  call.layer = _panel->Layer();
  call.ignoresDepth = _ignoresDepth;
  call.distance = camera.DistanceTo(Vec3(call.place[3]));
  list.Add(call);
}
