#include "engine/drawing/RenderTexture.h"

#include "engine/drawing/Graphics.h"
#include "engine/drawing/Material.h"
#include "engine/drawing/Mesh.h"

namespace {

std::vector<std::unique_ptr<RenderTexture>>& Pool() {
  static std::vector<std::unique_ptr<RenderTexture>> pool;
  return pool;
}

const Mesh& WholeTarget() {
  static const Mesh* quad = [] {
    auto* made = new Mesh;
    made->SetPositions({{-1, -1, 0}, {-1, 1, 0}, {1, 1, 0}, {1, -1, 0}});
    made->SetUvs({{0, 0}, {0, 1}, {1, 1}, {1, 0}});
    made->SetTriangles({0, 1, 2, 2, 3, 0});
    return made;
  }();
  return *quad;
}

const Material& Plain() {
  static const auto* material = new Material(new Shader("Copy", R"(
#pragma cull None
#pragma depth Always Off
#pragma vertex
void main() { Uv = uv; gl_Position = vec4(position, 1); }
#pragma fragment
uniform sampler2D _MainTex;
void main() { result = texture(_MainTex, Uv); }
)"));
  return *material;
}

}  // namespace

RenderTexture::RenderTexture(int32_t width, int32_t height, PixelFormat format, bool withDepth)
    : Texture(std::max(width, 1), std::max(height, 1)), _format(format), _withDepth(withDepth) {}

RenderTexture::~RenderTexture() {
  Release();
}

void RenderTexture::Release() {
  Graphics::DeleteTarget(std::exchange(_target, 0));
  Graphics::DeleteTexture(std::exchange(_depth, 0));
  Graphics::DeleteTexture(std::exchange(_onDevice, 0));
}

uint32_t RenderTexture::OnDevice() const {
  Target();
  return _onDevice;
}

uint32_t RenderTexture::Target() const {
  ++_changes;  // the caller may draw into it
  if (_target || !Graphics::IsOpen()) return _target;
  _onDevice = Graphics::MakeTexture(_format, _width, _height, nullptr);
  ApplySampling();
  if (_withDepth) _depth = Graphics::MakeTexture(PixelFormat::DepthStencil, _width, _height, nullptr);
  _target = Graphics::MakeTarget(_onDevice, _depth);
  return _target;
}

uint32_t RenderTexture::DepthsOnDevice() const {
  Target();
  return _depth;
}

Image RenderTexture::ReadImage() const {
  return Graphics::Read(Target(), 0, 0, _width, _height);
}

void RenderTexture::Clear(std::optional<Color> color, bool depth) const {
  if (!Graphics::IsOpen()) return;
  Graphics::SetTarget(Target(), 0, 0, _width, _height);
  Graphics::Clear(color, depth);
}

RenderTexture::Borrowed RenderTexture::Borrow(int32_t width, int32_t height, PixelFormat format,
                                              bool withDepth) {
  for (std::unique_ptr<RenderTexture>& free : Pool()) {
    if (free->_width != width || free->_height != height || free->_format != format ||
        free->_withDepth != withDepth) {
      continue;
    }
    Borrowed borrowed(free.release());
    std::erase(Pool(), nullptr);
    return borrowed;
  }
  return Borrowed(new RenderTexture(width, height, format, withDepth));
}

void RenderTexture::BackToPool::operator()(RenderTexture* texture) const {
  constexpr size_t most = 16;  // any more are mostly former sizes of the window
  if (Pool().size() == most) Pool().erase(Pool().begin());
  Pool().emplace_back(texture);
}

void FullScreen::Copy(const Texture& source, const RenderTexture* target) {
  Draw(source, target, Plain());
}

void FullScreen::CopyHere(const Texture& source) {
  DrawHere(source, Plain());
}

void FullScreen::Draw(const Texture& source, const RenderTexture* target, const Material& material,
                      int32_t pass) {
  if (!Graphics::IsOpen()) return;
  const int32_t width = target ? target->Width() : Graphics::Width();
  const int32_t height = target ? target->Height() : Graphics::Height();
  source.OnDevice();  // before the target is set: making a texture may need one
  Graphics::SetTarget(target ? target->Target() : 0, 0, 0, width, height);
  DrawHere(source, material, pass);
}

void FullScreen::DrawOver(const Texture& source, const RenderTexture& target, const RenderTexture& depths,
                          const Material& material) {
  const uint32_t both = Graphics::MakeTarget(target.OnDevice(), depths.DepthsOnDevice());
  Graphics::SetTarget(both, 0, 0, target.Width(), target.Height());
  DrawHere(source, material);
  Graphics::DeleteTarget(both);
}

void FullScreen::DrawHere(const Texture& source, const Material& material, int32_t pass) {
  if (!Graphics::IsOpen()) return;
  Properties block;
  block.SetTexture("_MainTex", const_cast<Texture*>(&source));
  for (int32_t next = 0; next < material.PassCount(); ++next) {
    if (pass >= 0 && next != pass) continue;
    if (material.Use(next, Shader::Variant::One, &block)) WholeTarget().Draw(0);
  }
}
