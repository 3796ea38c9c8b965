#include "game/devtools/measure/FillrateTool.h"

#include "engine/base/Clock.h"
#include "engine/drawing/Graphics.h"
#include "engine/drawing/Image.h"
#include "engine/drawing/Shader.h"
#include "game/devtools/measure/CameraLooks.h"

static const Json::Registered<FillrateTool> registered;
static const Json::Registered<FillrateWatch> registeredWatch;

void FillrateTool::OnSwitchedOn() {
  _camera = Owner().Get<Camera>();
  CameraLooks::Of(*_camera).Begin(*this, Shader::Find("Vantor/Rendering/Utility/FillrateTool"));
  _waking.emplace();
}

void FillrateTool::OnSwitchedOff() {
  _waking.reset();
  if (_camera) CameraLooks::Of(*_camera).End(*this);
}

void FillrateTool::OnAfterCamera(Camera&) {
  if (!CameraLooks::Of(*_camera).Holds(*this)) return;
  _accumTime += Clock::FrameTime();
  if (_accumTime <= updateGapSecs) return;
  _accumTime = 0;
  _currCoverage = CoverageOf(Graphics::Read(0, 0, 0, Graphics::Width(), Graphics::Height()));
  _maxCoverage = std::max(_maxCoverage, _currCoverage);
  _minCoverage = std::min(_minCoverage, _currCoverage);
  _news = _currCoverage;
}

void FillrateTool::OnFrame() {
  if (const std::optional<float> news = std::exchange(_news, std::nullopt)) NotifyObservers(*news);
}

void FillrateWatch::OnFrame() {
  const Ref<Camera> camera = Camera::Main();
  if (camera && !FillrateTool::SharedInstance)
    FillrateTool::SharedInstance = _tool = &camera->Owner().Add<FillrateTool>();
}

float FillrateTool::CoverageOf(const Image& picture) {
  int64_t covered = 0;
  for (size_t i = 0; i + 3 < picture.bytes.size(); i += 4) {
    const uint8_t red = picture.bytes[i], green = picture.bytes[i + 1], blue = picture.bytes[i + 2];
    if (red > green && red >= blue) ++covered;
  }
  const int64_t pixels = int64_t(picture.width) * picture.height;
  return pixels == 0 ? 0 : static_cast<float>(covered) / static_cast<float>(pixels) * 100;
}
