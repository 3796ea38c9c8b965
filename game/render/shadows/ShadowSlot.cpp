#include "game/render/shadows/ShadowSlot.h"

#include "engine/drawing/Camera.h"
#include "engine/drawing/Light.h"
#include "game/render/Body.h"
#include "game/render/shadows/ShadowSlotManager.h"

static const Json::Registered<ShadowSlot> registered;

void ShadowSlot::Describe(Type<ShadowSlot>& type) {
  type.Base<FigureShadow>();
  JSON_FIELDS(ShadowSlot, aquireOnEnable, aquireOnVisible, shadowLightDirection);
}

void ShadowSlot::SetupShadowSlot() {
  if (!aquireOnEnable && !aquireOnVisible) Aquire();
}

void ShadowSlot::Aquire() {
  if (_slot != ShadowSlotManager::InvalidShadowSlot) return;
  const Ref<ShadowSlotManager> manager = ShadowSlotManager::Instance();
  if (!manager) return;
  TakeOver();
  _renderers = Body::Of(Owner());
  Bounds area;
  for (const Ref<Renderer>& renderer : _renderers) area.Grow(renderer->WorldBounds());
  _shadowExtents = Length(area.Size()) * 0.5f;
  _slot = manager->RequestSlot(*this);
}

void ShadowSlot::Release() {
  if (const Ref<ShadowSlotManager> manager = ShadowSlotManager::DirectInstance()) manager->ReleaseSlot(*this);
  _slot = ShadowSlotManager::InvalidShadowSlot;
  _renderers.clear();
}

// --- when it holds a slot

void ShadowSlot::OnSwitchedOn() {
  if (aquireOnEnable) Aquire();
}

void ShadowSlot::OnSwitchedOff() {
  if (aquireOnEnable) Release();
}

void ShadowSlot::OnSeen() {
  if (aquireOnVisible) Aquire();
}

void ShadowSlot::OnUnseen() {
  if (aquireOnVisible) Release();
}

void ShadowSlot::OnLateFrame() {
  const Ref<Camera> camera = aquireOnVisible ? Camera::Main() : nullptr;
  if (!camera) return;
  const Vec3 seen = camera->WorldToViewport(Owner().Position());
  _isOnScreen = seen.x > 0 && seen.x < 1 && seen.y > 0 && seen.y < 1;
  _isOnScreen ? Aquire() : Release();
}

// --- being drawn

bool ShadowSlot::IsVisible() const {
  const auto shows = [](const Ref<Renderer>& renderer) { return renderer && renderer->On(); };
  return _isOnScreen && _shadowVisible && std::ranges::any_of(_renderers, shows);
}

Vec3 ShadowSlot::LightDirection() const {
  if (shadowLightDirection) return Normalize(*shadowLightDirection);
  return -Vec3(Atmosphere::For(Owner().Layer(), Vec3(0)).sunDirection);
}

// In the picture, the feet are at a quarter of the height.
void ShadowSlot::RenderShadowMesh(Texture& picture, Mesh& shadowMesh, Material& material) {
  static const PropertyName mainTexture("_MainTex");
  const Vec3 away = Normalize(LightDirection() * Vec3(1, 0, 1));
  _props.SetTexture(mainTexture, &picture);
  Draw(shadowMesh, Owner().Position() + away * _shadowExtents * 0.5f, LookRotation(away),
       Vec3(2 * _shadowExtents), material);
}
