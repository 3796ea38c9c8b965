#include "game/devtools/measure/OverdrawCalculator.h"

#include "engine/base/Clock.h"
#include "engine/drawing/Graphics.h"
#include "engine/objects/Layout.h"
#include "engine/toolkit/Label.h"
#include "game/devtools/measure/CameraLooks.h"
#include "game/devtools/measure/OverdrawTool.h"
#include "json/Text.h"

static const Json::Registered<OverdrawCalculator> registered;

namespace {

constexpr int32_t ownLayer = 31;  // not used by anything else
const Vec3 farAway(1000);

}  // namespace

// Its camera draws last, and draws only the text.
void OverdrawCalculator::OnCreated() {
  Owner().SetPosition(farAway);
  Camera& camera = Owner().Add<Camera>();
  camera.depth = 3000;
  camera.clear = CameraClear::Depth;
  camera.cullingMask = Layers::Mask(ownLayer);
  camera.orthographic = true;
  camera.orthographicSize = 360;
  camera.nearPlane = -10;
  camera.farPlane = 10;
  const Ref<Object> text = Layout::Show("Prefabs/UI/Devtools/Measure/Overdraw", &Owner());
  text->SetLayerOfTree(ownLayer);
  _textLabel = text->GetInTree<Label>();
}

void OverdrawCalculator::OnSwitchedOn() {
  _waking.emplace();
}

void OverdrawCalculator::OnSwitchedOff() {
  _waking.reset();
  OverdrawTool::RemoveFromCameras(OtherCameras());
}

std::vector<Camera*> OverdrawCalculator::OtherCameras() const {
  std::vector<Camera*> cameras = Camera::All();
  std::erase_if(cameras, [this](const Camera* camera) { return &camera->Owner() == &Owner(); });
  return cameras;
}

// The cameras change with the scenes.
void OverdrawCalculator::OnFrame() {
  const Ref<Camera> world = isInUIOnlyMode ? Camera::Main() : nullptr;
  OverdrawTool::AttachToCameras(OtherCameras(), [&](const Camera& camera) { return world == &camera; });
  const std::optional<float> news = std::exchange(_news, std::nullopt);
  if (!news) return;
  _textLabel->SetText("Overdraw: " + Json::FormatFloat(*news) + "%");
  NotifyObservers(*news);
}

bool OverdrawCalculator::IsDue() {
  const Ref<Camera> world = Camera::Main();
  const Ref<OverdrawTool> tool = world ? world->Owner().Get<OverdrawTool>() : nullptr;
  if (!tool || !CameraLooks::Of(*world).Holds(*tool)) return false;
  if (Compute == ComputeFrequency::FrameBased) return true;
  _scoreTimeAccumulator += Clock::FrameTime();
  if (_scoreTimeAccumulator < scoreTimeStep) return false;
  _scoreTimeAccumulator = 0;
  return true;
}

// At this point, the other cameras have drawn, but the text is not there yet.
void OverdrawCalculator::OnBeforeCamera(Camera&) {
  if (IsDue()) _news = OverdrawOf(Graphics::Read(0, 0, 0, Graphics::Width(), Graphics::Height()));
}

float OverdrawCalculator::OverdrawOf(const Image& picture) {
  double green = 0;
  for (size_t i = 1; i < picture.bytes.size(); i += 4) green += picture.bytes[i] / 255.0;
  const int64_t pixels = int64_t(picture.width) * picture.height;
  if (pixels == 0) return 0;
  return static_cast<float>(std::nearbyint(green / static_cast<double>(pixels) * 100 * 100) / 100);
}
