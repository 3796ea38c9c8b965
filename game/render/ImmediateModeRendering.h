#pragma once

#include "engine/drawing/Camera.h"
#include "engine/drawing/Material.h"
#include "engine/drawing/Mesh.h"
#include "engine/toolkit/Font.h"

JSON_ENUM(ImmediateModeRenderingTopology, None, Line, Triangle);

// For tools, beside a camera: lines, areas and texts are queued during a frame and drawn once, over the
// camera's picture, in the order in which they were added.
//
//   const auto draw = ImmediateModeRendering::GetImmediateRenderingForLayer(Layers::Default);
//   draw->BeginImmediateDraw(ImmediateModeRenderingTopology::Line);
//   draw->AddLine(from, to, red);
//   draw->EndImmediate();
class ImmediateModeRendering final : public Component, public CameraHooks {
 public:
  using Topology = ImmediateModeRenderingTopology;
  static void Describe(Type<ImmediateModeRendering>& type) { type.Base<Component>(); }

  // A batch is open until EndImmediate. In an ortho batch, the picture goes from 0, 0 (bottom left) to 1, 1.
  void BeginImmediateDraw(Topology topology, Ref<Material> material = nullptr);
  void BeginImmediateText(Ref<Font> font);
  void SetMatrix(const Mat4& matrix) { Open().matrix = matrix; }
  void AddLine(Vec3 from, Vec3 to, Color color) { AddLine(from, color, to, color); }
  void AddLine(Vec3 from, Color fromColor, Vec3 to, Color toColor);
  void AddQuad(const std::array<Vec3, 4>& corners, const std::array<Color, 4>& colors,
               const std::array<Vec2, 4>& uvs = {Vec2(0, 0), Vec2(0, 1), Vec2(1, 1), Vec2(1, 0)});
  // Starts on the baseline of the first line; more lines follow below it. `fontSize` is the height of a line.
  void AddText(Vec3 position, std::string_view text, float fontSize, Color color);
  void EndImmediate() { _isOpen = false; }

  void OnBeforeCamera(Camera& camera) override;

  // --- used only by tests so far
  // Belongs to the first active camera that sees the layer; null if there is none.
  static Ref<ImmediateModeRendering> GetImmediateRenderingForLayer(int32_t layer);
  void BeginImmediateOrthoDraw(Topology topology, Ref<Material> material = nullptr);
  void SetTRS(Vec3 position, Quat rotation, Vec3 scale) { SetMatrix(Trs(position, rotation, scale)); }
  Vec2 GetTextSize(std::string_view text, float fontSize);

 private:
  struct Command {
    bool isOrtho = false;
    Topology topology = Topology::Line;
    std::unique_ptr<Material> material;
    Ref<Font> font;
    Mat4 matrix = Mat4(1);
    std::vector<Vec3> positions;
    std::vector<Color32> colors;
    std::vector<Vec2> uvs;
    std::vector<uint32_t> indices;
    Mesh mesh;
  };

  void Begin(bool isOrtho, Topology topology, const Ref<Material>& material);
  Command& Open();
  void AddVertex(Vec3 position, Color color, Vec2 uv);

  std::vector<std::unique_ptr<Command>> _commands, _shown;  // the latter until the next picture
  bool _isOpen = false;
};
