#include "game/render/motion/SmallMotions.h"

#include "engine/base/Clock.h"
#include "engine/drawing/Texture.h"
#include "engine/objects/References.h"

namespace {

const Json::Registered<TextureAnimator> animator;
const Json::Registered<TextureScroll> scroll;
const Json::Registered<BasicRotation> rotation;
const Json::Registered<SlowFade> fade;
const Json::Registered<ForceRenderQueue> queue;

// Texture coordinates may go beyond the edges of the picture.
void Repeat(const Ref<Material>& material) {
  if (const Ref<Texture> picture = material ? material->MainTexture() : nullptr)
    picture->SetWrap(TextureWrap::Repeat);
}

}  // namespace

// --- TextureAnimator

void TextureAnimator::Describe(Type<TextureAnimator>& type) {
  type.Base<Component>();
  JSON_FIELDS(TextureAnimator, uvAnimationTileX, uvAnimationTileY, framesPerSecond);
}

void TextureAnimator::OnFrame() {
  const Ref<Renderer> renderer = Owner().Get<Renderer>();
  const int32_t frames = uvAnimationTileX * uvAnimationTileY;
  if (!renderer || frames <= 0) return;
  const int32_t index = TruncateToInt(static_cast<float>(Clock::SinceStart()) * framesPerSecond) % frames;
  if (index == _prevIndex) return;
  if (_prevIndex < 0 && !renderer->UsedMaterials().empty()) Repeat(renderer->UsedMaterials().front());
  _prevIndex = index;
  const Vec2 size(1 / static_cast<float>(uvAnimationTileX), 1 / static_cast<float>(uvAnimationTileY));
  const auto column = static_cast<float>(index % uvAnimationTileX);
  const auto row = static_cast<float>(index / uvAnimationTileX);
  Properties block = renderer->Block();
  block.SetVector("_MainTex_ST", {size.x, size.y, size.x * column, size.y - size.y * row});
  renderer->SetBlock(block);
}

// --- TextureScroll

void TextureScroll::Describe(Type<TextureScroll>& type) {
  type.Base<Component>();
  JSON_FIELDS(TextureScroll, diffuse1ScrollX, diffuse1ScrollY, diffuse2ScrollX, diffuse2ScrollY,
              normal1ScrollX, normal1ScrollY, normal2ScrollX, normal2ScrollY, rotate1, rotate2);
}

void TextureScroll::OnFrame() {
  const Ref<Renderer> rend = Owner().Get<Renderer>();
  const Ref<Material> material = rend ? rend->OwnMaterial() : nullptr;
  if (!material) return;
  Repeat(material);
  const auto time = static_cast<float>(Clock::SinceStart());
  const auto turned = [&](float speed) { return Trs(Vec3(0), AngleAxis(speed * time, {0, 0, 1}), Vec3(1)); };
  material->SetTextureOffset("_MainTex", Vec2(diffuse1ScrollX, diffuse1ScrollY) * time);
  material->SetTextureOffset("_BumpMap", Vec2(normal1ScrollX, normal1ScrollY) * time);
  material->SetMatrix("_Rotation", turned(rotate1));
  material->SetTextureOffset("_MainTex1", Vec2(diffuse2ScrollX, diffuse2ScrollY) * time);
  material->SetTextureOffset("_BumpMap1", Vec2(normal2ScrollX, normal2ScrollY) * time);
  material->SetMatrix("_Rotation1", turned(rotate2));
}

// --- BasicRotation

void BasicRotation::Describe(Type<BasicRotation>& type) {
  type.Base<Component>();
  JSON_FIELDS(BasicRotation, Axis, WorldSpace, Speed);
}

void BasicRotation::OnFrame() {
  Object& object = Owner();
  object.RotateAround(WorldSpace ? object.Position() : object.LocalPosition(), object.LocalRotation() * Axis,
                      Clock::FrameTime() * Speed);
}

// --- SlowFade

void SlowFade::Describe(Type<SlowFade>& type) {
  type.Base<Component>();
  JSON_FIELDS(SlowFade, Target, From, To, Delay, Duration);
}

void SlowFade::OnFrame() {
  _time += Clock::FrameTime();
  if (_time > Delay) Show(Lerp(From.a, To.a, Duration > 0 ? (_time - Delay) / Duration : 1));
}

void SlowFade::Show(float alpha) const {
  const Ref<Material> material = Target ? Target->OwnMaterial() : nullptr;
  if (!material) return;
  Color color = material->MainColor();
  color.a = alpha;
  material->SetMainColor(color);
}

// --- ForceRenderQueue

void ForceRenderQueue::Describe(Type<ForceRenderQueue>& type) {
  type.Base<Component>();
  type.Field("renderQueue", &ForceRenderQueue::renderQueue);
}

void ForceRenderQueue::OnFirstFrame() {
  const Ref<Renderer> renderer = Owner().Get<Renderer>();
  if (const Ref<Material> material = renderer ? renderer->OwnMaterial() : nullptr)
    material->SetQueue(renderQueue);
}
