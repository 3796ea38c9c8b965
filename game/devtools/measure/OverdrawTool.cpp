#include "game/devtools/measure/OverdrawTool.h"

#include "engine/drawing/Shader.h"
#include "game/devtools/measure/CameraLooks.h"

static const Json::Registered<OverdrawTool> registered;

namespace {

constexpr const char* colorName = "_OverdrawColor";
const Color uiColor{0, 1, 0, 0.1f}, worldColor{1, 0, 0, 0.1f};

}  // namespace

void OverdrawTool::AttachToCameras(const std::vector<Camera*>& cameras,
                                   const std::function<bool(const Camera&)>& excludeCond) {
  for (Camera* camera : cameras) {
    // Skip cameras that draw into a texture, such as for shadows, because they draw nothing on the screen.
    if (camera->target || camera->Owner().Get<OverdrawTool>()) continue;
    OverdrawTool& tool = camera->Owner().Add<OverdrawTool>();
    if (excludeCond && excludeCond(*camera)) tool.ToolMode = Mode::BOTHUIANDWORLD;
  }
}

void OverdrawTool::RemoveFromCameras(const std::vector<Camera*>& cameras) {
  for (const Camera* camera : cameras) Object::Destroy(camera->Owner().Get<OverdrawTool>());
}

void OverdrawTool::OnSwitchedOn() {
  _camera = Owner().Get<Camera>();
  CameraLooks::Of(*_camera).Begin(*this, Shader::Find("Vantor/Rendering/Utility/OverdrawTool"));
}

void OverdrawTool::OnSwitchedOff() {
  if (_camera) CameraLooks::Of(*_camera).End(*this);
}

void OverdrawTool::OnBeforeCamera(Camera&) {
  Shader::Globals().SetColor(colorName, ToolMode == Mode::BOTHUIANDWORLD ? worldColor : uiColor);
}
