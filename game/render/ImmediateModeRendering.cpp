#include "game/render/ImmediateModeRendering.h"

#include "engine/base/Utf8.h"
#include "engine/drawing/Renderer.h"

namespace {

const Json::Registered<ImmediateModeRendering> registered;

constexpr int32_t firstQueue = 4000;  // above everything in the scene
constexpr float glyphPixels = 32;     // the resolution of letters

// Calls place(letter, pen) for each letter, and returns the last pen position. Pens are in font sizes.
template <class F>
Vec2 WalkLetters(const Font& font, std::string_view text, F&& place) {
  Vec2 pen(0);
  for (const char32_t code : DecodeUtf8(text)) {
    if (code == U'\n') pen = {0, pen.y - 1};
    if (code < U' ') continue;
    for (const Font::Letter& letter : font.Write({&code, 1}, FontStyle::Normal)) {
      place(letter, pen);
      pen.x += letter.advance;
    }
  }
  return pen;
}

}  // namespace

Ref<ImmediateModeRendering> ImmediateModeRendering::GetImmediateRenderingForLayer(int32_t layer) {
  for (Camera* camera : Camera::All()) {
    if (!camera->Sees(layer)) continue;
    const Ref<ImmediateModeRendering> there = camera->Owner().Get<ImmediateModeRendering>();
    return there ? there : Ref<ImmediateModeRendering>(&camera->Owner().Add<ImmediateModeRendering>());
  }
  return nullptr;
}

// --- queueing

void ImmediateModeRendering::Begin(bool isOrtho, Topology topology, const Ref<Material>& material) {
  auto command = std::make_unique<Command>();
  command->isOrtho = isOrtho;
  command->topology = topology;
  command->material = material ? std::make_unique<Material>(*material)
                               : std::make_unique<Material>(Shader::Find("Unlit/Transparent Colored"));
  _commands.push_back(std::move(command));
  _isOpen = true;
}

void ImmediateModeRendering::BeginImmediateDraw(Topology topology, Ref<Material> material) {
  Begin(false, topology, material);
}

void ImmediateModeRendering::BeginImmediateOrthoDraw(Topology topology, Ref<Material> material) {
  Begin(true, topology, material);
}

void ImmediateModeRendering::BeginImmediateText(Ref<Font> font) {
  Begin(false, Topology::Triangle, nullptr);
  Open().font = std::move(font);
  Open().material->SetShader(Shader::Find("Unlit/Text"));
  Open().material->SetMainTexture(Font::Sheet());
}

ImmediateModeRendering::Command& ImmediateModeRendering::Open() {
  if (!_isOpen) throw std::logic_error("Nothing has begun that this could be added to");
  return *_commands.back();
}

void ImmediateModeRendering::AddVertex(Vec3 position, Color color, Vec2 uv) {
  Command& open = Open();
  open.positions.push_back(position);
  open.colors.emplace_back(color);
  open.uvs.push_back(uv);
}

void ImmediateModeRendering::AddLine(Vec3 from, Color fromColor, Vec3 to, Color toColor) {
  const auto first = static_cast<uint32_t>(Open().positions.size());
  AddVertex(from, fromColor, Vec2(0));
  AddVertex(to, toColor, Vec2(0));
  for (const uint32_t corner : {0, 1}) Open().indices.push_back(first + corner);
}

void ImmediateModeRendering::AddQuad(const std::array<Vec3, 4>& corners, const std::array<Color, 4>& colors,
                                     const std::array<Vec2, 4>& uvs) {
  const auto first = static_cast<uint32_t>(Open().positions.size());
  for (size_t corner = 0; corner < 4; ++corner) AddVertex(corners[corner], colors[corner], uvs[corner]);
  for (const uint32_t corner : {0, 1, 2, 2, 3, 0}) Open().indices.push_back(first + corner);
}

void ImmediateModeRendering::AddText(Vec3 position, std::string_view text, float fontSize, Color color) {
  WalkLetters(*Open().font, text, [&](const Font::Letter& letter, Vec2 pen) {
    const auto& [uv, covers] = Font::Draw(letter, glyphPixels, 0, 0);
    const Vec2 low = (pen + Vec2(covers.x, covers.y) / glyphPixels) * fontSize;
    const Vec2 high = low + Vec2(covers.w, covers.h) / glyphPixels * fontSize;
    AddQuad(
        {position + Vec3(low, 0), position + Vec3(low.x, high.y, 0), position + Vec3(high, 0),
         position + Vec3(high.x, low.y, 0)},
        {color, color, color, color},
        {Vec2(uv.x, uv.y), Vec2(uv.x, uv.y + uv.h), Vec2(uv.x + uv.w, uv.y + uv.h), Vec2(uv.x + uv.w, uv.y)});
  });
}

Vec2 ImmediateModeRendering::GetTextSize(std::string_view text, float fontSize) {
  if (text.empty()) return Vec2(0);
  float widest = 0;
  const Vec2 end = WalkLetters(*Open().font, text, [&](const Font::Letter& letter, Vec2 pen) {
    widest = std::max(widest, pen.x + letter.advance);
  });
  return Vec2(widest, 1 - end.y) * fontSize;
}

// --- drawing

// Ortho batches are drawn directly in front of the camera.
void ImmediateModeRendering::OnBeforeCamera(Camera& camera) {
  _shown = std::move(_commands);
  _commands.clear();
  _isOpen = false;
  const float near = camera.nearPlane * 1.01f;
  const Vec3 corner = camera.ViewportToWorld({0, 0, near});
  Mat4 screen(1);
  screen[0] = Vec4(camera.ViewportToWorld({1, 0, near}) - corner, 0);
  screen[1] = Vec4(camera.ViewportToWorld({0, 1, near}) - corner, 0);
  screen[2] = Vec4(0, 0, 0, 0);
  screen[3] = Vec4(corner, 1);

  int32_t queue = firstQueue;
  for (const std::unique_ptr<Command>& command : _shown) {
    if (command->topology == Topology::None) continue;
    command->material->SetQueue(queue++);
    command->mesh.SetPositions(std::move(command->positions));
    command->mesh.SetColors(std::move(command->colors));
    command->mesh.SetUvs(std::move(command->uvs));
    command->mesh.SetTriangles(std::move(command->indices));
    command->mesh.SetTopology(command->topology == Topology::Line ? ::Topology::Lines
                                                                  : ::Topology::Triangles);
    DrawOnce::Mesh(&command->mesh, command->isOrtho ? screen * command->matrix : command->matrix,
                   command->material.get(), Owner().Layer(), &camera);
  }
}
