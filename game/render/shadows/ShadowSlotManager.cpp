#include "game/render/shadows/ShadowSlotManager.h"

#include "engine/base/Clock.h"
#include "engine/drawing/Camera.h"
#include "engine/objects/Layout.h"
#include "engine/objects/World.h"
#include "game/render/GenerateMesh.h"
#include "game/render/shadows/ShadowSlot.h"

namespace {

const Json::Registered<ShadowSlotManager> registered;

constexpr PixelFormat format = PixelFormat::R8;

Ref<ShadowSlotManager> instance;

bool IsSeen(const ShadowSlot& slot) {
  return std::ranges::any_of(slot.Renderers(),
                             [](const Ref<Renderer>& body) { return body && body->Seen(); });
}

}  // namespace

void ShadowSlotManager::Describe(Type<ShadowSlotManager>& type) {
  type.Base<Component>();
  JSON_FIELDS(ShadowSlotManager, numShadowSlots, shadowTextureWidth, shadowTextureHeight,
              shadowRenderSingleColorShader, shadowRenderPlaneShader, blurShader, shadowCamera);
}

Ref<ShadowSlotManager> ShadowSlotManager::Instance() {
  if (instance) return instance;
  if (const Ref<ShadowSlotManager> stray = World::FindFirst<ShadowSlotManager>())
    Object::Destroy(&stray->Owner());
  if (const Ref<Object> made = Layout::Show("Prefabs/ShadowSlotManager"))
    instance = made->Get<ShadowSlotManager>();
  return instance;
}

Ref<ShadowSlotManager> ShadowSlotManager::DirectInstance() {
  return instance;
}

void ShadowSlotManager::OnCreated() {
  _renderTextures.resize(numShadowSlots);
  for (int32_t index = 0; index < numShadowSlots; ++index) _freeSlots.push_back(index);
  _shadowRenderPlaneMaterial.emplace(shadowRenderPlaneShader);
  _blurMaterial.emplace(blurShader);
  _blurMaterial->SetFloat("_BlurSize", 0.55f);

  shadowCamera->SetEnabled(false);
  shadowCamera->orthographic = true;
  shadowCamera->clear = CameraClear::Color;
  shadowCamera->background = {0, 0, 0, 0};

  const Color near{1, 1, 1, 1}, far{1, 1, 1, 0.25f};
  GenerateMesh::Plane(_shadowPlaneMesh, {.rotationAngle = 90, .uvRect = {1, 0, -1, 1}});
  GenerateMesh::SetPlaneColor(_shadowPlaneMesh, 1, 1, near, near, far, far);
}

// --- lending

int32_t ShadowSlotManager::RequestSlot(ShadowSlot& slot) {
  if (!Enabled()) return InvalidShadowSlot;
  std::erase(_slotQueue, &slot);
  if (_freeSlots.empty()) {
    _slotQueue.emplace_back(&slot);
    return InvalidShadowSlot;
  }
  const int32_t index = _freeSlots.back();
  _freeSlots.pop_back();
  _renderTextures[index].paintedIn = -1;
  _slotData.emplace_back(&slot);
  return index;
}

void ShadowSlotManager::ReleaseSlot(ShadowSlot& slot) {
  std::erase(_slotQueue, &slot);
  if (std::erase(_slotData, &slot) > 0) _freeSlots.push_back(slot.Slot());
}

// --- drawing

void ShadowSlotManager::OnLateFrame() {
  std::erase(_slotQueue, nullptr);
  if (!_freeSlots.empty() && !_slotQueue.empty()) Ref(_slotQueue.back())->Aquire();
  if (!Graphics::DrawsFrames()) return;
  for (const Ref<ShadowSlot>& slot : _slotData) {
    if (slot && slot->IsVisible() && IsSeen(*slot)) Show(*slot);
  }
}

// The ground shows the picture of the previous frame, if there is one, to avoid waiting for the new one.
void ShadowSlotManager::Show(ShadowSlot& slot) {
  auto& [pair, paintedIn] = _renderTextures.at(slot.Slot());
  if (!pair)
    pair =
        std::make_unique<DoubleBufferedRenderTexture>(shadowTextureWidth, shadowTextureHeight, format, false);
  pair->Flip();
  Paint(slot, pair->FrontBuffer());
  const bool goesOn = std::exchange(paintedIn, Clock::FrameNumber()) == Clock::FrameNumber() - 1;
  slot.RenderShadowMesh(goesOn ? pair->BackBuffer() : pair->FrontBuffer(), _shadowPlaneMesh,
                        *_shadowRenderPlaneMaterial);
}

// Keeps enough distance to show the whole head, and puts the feet at a quarter of the picture's height.
void ShadowSlotManager::Aim(const ShadowSlot& slot) {
  const float extent = slot.ShadowExtents();
  const Vec3 light = slot.LightDirection();
  Object& eye = shadowCamera->Owner();
  eye.SetRotation(LookRotation(light));
  eye.SetPosition(slot.Owner().Position() - light * (4 * extent) + eye.Up() * (0.5f * extent));
  shadowCamera->aspect = 1;
  shadowCamera->orthographicSize = extent;
  shadowCamera->nearPlane = 0.1f;
  shadowCamera->farPlane = 6 * extent;
}

void ShadowSlotManager::Paint(const ShadowSlot& slot, const RenderTexture& picture) {
  const RenderTexture::Borrowed sharp = RenderTexture::Borrow(picture.Width(), picture.Height(), format);
  const RenderTexture::Borrowed across = RenderTexture::Borrow(picture.Width(), picture.Height(), format);
  Aim(slot);
  shadowCamera->target = sharp.get();
  shadowCamera->RenderOnly(slot.Renderers(), shadowRenderSingleColorShader);
  shadowCamera->target = nullptr;
  FullScreen::Draw(*sharp, across.get(), *_blurMaterial, 0);
  FullScreen::Draw(*across, &picture, *_blurMaterial, 1);
}
