#include "game/combat/view/camera/CombatCameraProceduralStrategy.h"

#include "game/combat/view/camera/ChoreographyCamera.h"
#include "game/combat/view/camera/CombatCamera.h"
#include "game/combat/view/camera/CombatCameraNode.h"
#include "game/common/OstrelApp.h"
#include "game/render/motion/CharacterAnimationController.h"

static const Json::Registered<CombatCameraProceduralStrategy> registered;

void CombatCameraProceduralStrategy::Activate(const ChoreographyCamera& choreography, BattleSpeed speed,
                                              Vec3 position, Quat rotation, float startFrame,
                                              const Ref<Object>& parent) {
  Object::Destroy(_hostObject);
  _hostObject = Object::Create("CameraHost", parent);
  _hostObject->SetLocalPlace(position, rotation, Vec3(1));
  _choreography = &choreography;
  _speed = speed;
  currentFrame = startFrame;
  _isFirstFrame = true;
  _heard.End();
  if (const Ref<OstrelApp> app = OstrelApp::Instance()) _speed.Follow(app->GetEventManager(), _heard);
}

void CombatCameraProceduralStrategy::Deactivate() {
  _heard.End();
  Object::Destroy(_hostObject);
  _choreography = nullptr;
}

void CombatCameraProceduralStrategy::CameraUpdate() {
  if (!_choreography || !_hostObject) return;
  const auto length = static_cast<float>(_choreography->totalFrames);
  if (!std::exchange(_isFirstFrame, false))
    currentFrame += _speed.FrameTime() * CharacterAnimationController::AnimationFramerate;
  currentFrame = std::min(currentFrame, length);

  const float progress = length > 0 ? currentFrame / length : 1;
  const Quat turned = _hostObject->Rotation() * _choreography->RotationAt(progress);
  _camera->SetTargetPose({_hostObject->ToWorld(_choreography->PositionAt(progress)), turned * Vec3(0, 0, 1),
                          turned * Vec3(0, 1, 0)});
  if (_choreography->fov.Empty()) return;
  const float fov = _choreography->fov.At(progress);
  // Narrow windows show more, so that nobody is cut off. But the figures must stay large.
  _camera->SetTargetFoV(std::min(CombatCameraNode::FoVForWindow(fov, 1.6f), 1.5f * fov));
}
