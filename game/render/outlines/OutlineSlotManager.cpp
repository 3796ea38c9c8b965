#include "game/render/outlines/OutlineSlotManager.h"

#include "engine/objects/World.h"
#include "game/render/outlines/OutlineSlot.h"

static const Json::Registered<OutlineSlotManager> registered;

Ref<OutlineSlotManager> OutlineSlotManager::Instance() {
  static Ref<OutlineSlotManager> instance;
  if (!instance) instance = World::FindFirst<OutlineSlotManager>();
  return instance;
}

void OutlineSlotManager::AddOutlineSlot(OutlineSlot& slot) {
  if (std::ranges::find(_outlineObjects, &slot) == _outlineObjects.end()) _outlineObjects.emplace_back(&slot);
}

void OutlineSlotManager::RemoveOutlineSlot(OutlineSlot& slot) {
  if (std::erase(_outlineObjects, &slot) > 0 && _outlineObjects.empty()) CleanUp();
}

Ref<Texture> OutlineSlotManager::FinishedTexture() {
  return _outlineRT ? &_outlineRT->BackBuffer() : nullptr;
}

void OutlineSlotManager::CleanUp() {
  _outlineRT.reset();
  if (_outlineCamera) Object::Destroy(&_outlineCamera->Owner());
}

void OutlineSlotManager::UpdateCamera() {
  if (!_outlineCamera) {
    _outlineCamera = &Object::Create("OutlineCamera")->Add<Camera>();
    _outlineCamera->SetEnabled(false);
  }
  const Camera& mainCamera = *Owner().Get<Camera>();
  if (!_outlineRT || !_outlineRT->HasSize(mainCamera.PixelWidth(), mainCamera.PixelHeight()))
    _outlineRT.emplace(mainCamera.PixelWidth(), mainCamera.PixelHeight(), PixelFormat::Rgb565, false);
  _outlineRT->Flip();
  _outlineCamera->CopySettings(mainCamera);
  _outlineCamera->area = {0, 0, 1, 1};
  _outlineCamera->clear = CameraClear::Color;
  _outlineCamera->background = {0, 0, 0, 0};  // black means that there is no figure
  _outlineCamera->target = &_outlineRT->FrontBuffer();
}

// The last slot is drawn in front of the others.
void OutlineSlotManager::OnLateFrame() {
  if (_outlineObjects.empty() || !Graphics::DrawsFrames()) return;
  UpdateCamera();
  const Ref<Shader> outlineShader = Shader::Find("Vantor/Rendering/Write Color");
  for (const Ref<OutlineSlot>& slot : _outlineObjects) {
    if (!slot) continue;
    Shader::Globals().SetColor("_RenderColor", slot->outlineColor);
    _outlineCamera->RenderOnly(slot->Renderers(), outlineShader);
    _outlineCamera->clear = CameraClear::Nothing;
  }
  _outlineCamera->target = nullptr;
}
