#include "game/combat/view/camera/CombatCameraFreeRoamStrategy.h"

#include "engine/base/Clock.h"
#include "engine/drawing/Clip.h"
#include "engine/input/Input.h"
#include "engine/objects/World.h"
#include "game/combat/view/camera/CombatCamera.h"

static const Json::Registered<CombatCameraFreeRoamStrategy> registered;

void CombatCameraFreeRoamStrategy::Describe(Type<CombatCameraFreeRoamStrategy>& type) {
  type.Base<CombatCameraStrategy>();
  JSON_FIELDS(CombatCameraFreeRoamStrategy, movementScale, rotationScale, movementSpeed, yawPitchRollSpeed,
              recordFPS, playbackFPS);
}

void CombatCameraFreeRoamStrategy::EnterFreeRoam() {
  const Ref<CombatCamera> camera = World::FindFirst<CombatCamera>();
  if (!camera || camera->Mode() == CombatCamera::Key::FreeRoam) return;
  if (!camera->GetStrategy(CombatCamera::Key::FreeRoam))
    camera->AddStrategy(camera->Owner().Add<CombatCameraFreeRoamStrategy>());
  camera->Owner().Get<CombatCameraFreeRoamStrategy>()->_previousMode = camera->Mode();
  camera->SwitchMode(CombatCamera::Key::FreeRoam);
  camera->LockMode(CombatCamera::Key::FreeRoam);
}

void CombatCameraFreeRoamStrategy::LeaveFreeRoam() {
  const Ref<CombatCamera> camera = World::FindFirst<CombatCamera>();
  const auto roaming = camera ? As<CombatCameraFreeRoamStrategy>(camera->CurrentStrategy()) : nullptr;
  if (!roaming) return;
  camera->UnlockMode(CombatCamera::Key::FreeRoam);
  if (roaming->_previousMode != CombatCamera::Key::None) camera->SwitchMode(roaming->_previousMode);
}

void CombatCameraFreeRoamStrategy::OnEnterMode(const std::any&) {
  const Vec3 forward = Owner().Forward();
  _ahead = {Degrees(std::atan2(forward.x, forward.z)),
            Degrees(std::asin(std::clamp(forward.y, -1.0f, 1.0f)))};
  ResetCameraPosition();
  FreeRoam();
}

void CombatCameraFreeRoamStrategy::CameraUpdate() {
  const float dt = Clock::FrameTime();
  _state == RecordState::Playback ? PlayBack(dt) : UpdateCameraFromInput(dt);
  if (_state == RecordState::Recording) Record(dt);
  _state == RecordState::Playback ? HearButtonsInPlayback() : HearButtons();
}

// --- flying

void CombatCameraFreeRoamStrategy::UpdateCameraFromInput(float dt) {
  constexpr float steepest = 89;
  const Vec3 turn = yawPitchRollSpeed * Lerp(1.0f, rotationScale, Input::Axis(PadAxis::LeftTrigger)) * dt;
  _turned += Vec2(Input::Axis(PadAxis::LeftX) * turn.x, Input::Axis(PadAxis::LeftY) * turn.y);
  _turned.y = std::clamp(_turned.y, -steepest - _ahead.y, steepest - _ahead.y);
  const Vec2 angles = _ahead + _turned;

  const Vec3 wish(Input::Axis(PadAxis::RightX), Input::Held(PadButton::Up) - Input::Held(PadButton::Down),
                  Input::Axis(PadAxis::RightY));
  const Vec3 move = wish * movementSpeed * Lerp(1.0f, movementScale, Input::Axis(PadAxis::RightTrigger)) * dt;
  _camera->SetTargetPose({_camera->TargetPose().position + Owner().Rotation() * move,
                          FromEuler({-angles.y, angles.x, 0}) * Vec3(0, 0, 1),
                          {0, 1, 0}});
}

void CombatCameraFreeRoamStrategy::HearButtons() {
  constexpr int32_t runUp = 10;
  const bool records = _state == RecordState::Recording;
  if (Input::WentDown(PadButton::Start)) {
    records ? FreeRoam() : Seek(-runUp);
    Play();
  } else if (Input::WentDown(PadButton::Back)) {
    records ? FreeRoam() : StartRecording(-1);
  } else if (!records && Input::Held(PadButton::Right)) {
    ResetCameraPosition();
  }
}

// --- the path

void CombatCameraFreeRoamStrategy::StartRecording(int32_t startIndexOfRecording) {
  _state = RecordState::Recording;
  _timer = 0;
  _recordedFrames.resize(std::clamp(startIndexOfRecording, 0, FrameCount()));
  Seek(0);
}

void CombatCameraFreeRoamStrategy::ClearRecording() {
  StartRecording(-1);
  FreeRoam();
}

void CombatCameraFreeRoamStrategy::Record(float dt) {
  for (_timer -= dt; _timer < 0; _timer += 1 / recordFPS)
    _recordedFrames.push_back({_camera->TargetPose().position, _camera->TargetPose().forward});
}

void CombatCameraFreeRoamStrategy::Play() {
  if (_recordedFrames.empty()) return;
  _state = RecordState::Playback;
  _timer = 0;
  _playDirection = 1;
}

void CombatCameraFreeRoamStrategy::Stop() {
  _currentPlaybackFrame = 0;
  _timer = 0;
  Pause();
}

void CombatCameraFreeRoamStrategy::Seek(int32_t direction) {
  _currentPlaybackFrame = std::max(std::min(_currentPlaybackFrame + direction, FrameCount() - 1), 0);
}

void CombatCameraFreeRoamStrategy::Step(int32_t direction) {
  if (_recordedFrames.empty()) return;
  _currentPlaybackFrame = ((_currentPlaybackFrame + direction) % FrameCount() + FrameCount()) % FrameCount();
}

void CombatCameraFreeRoamStrategy::PlayBack(float dt) {
  for (_timer -= dt; _timer < 0; _timer += 1 / playbackFPS) Step(_playDirection);
  const RecordFrame& now = _recordedFrames.at(_currentPlaybackFrame);
  const RecordFrame& next =
      _recordedFrames.at(std::min(_currentPlaybackFrame + _playDirection, FrameCount() - 1));
  _camera->SetTargetPose(CameraPose::Between({now.position, now.forward, {0, 1, 0}},
                                             {next.position, next.forward, {0, 1, 0}},
                                             1 - _timer * playbackFPS));
}

void CombatCameraFreeRoamStrategy::HearButtonsInPlayback() {
  const bool plays = _playDirection != 0;
  if (const int32_t step = Input::WentDown(PadButton::RightBumper) - Input::WentDown(PadButton::LeftBumper)) {
    Pause();
    Step(step);
  } else if (Input::WentDown(PadButton::Start)) {
    plays ? Pause() : Play();
  } else if (Input::WentDown(PadButton::Back)) {
    plays ? Stop() : StartRecording(_currentPlaybackFrame);
  }
  if (Input::Held(PadButton::Left)) FreeRoam();
}

std::unique_ptr<Clip> CombatCameraFreeRoamStrategy::ConvertRecordingToAnimation() const {
  auto clip = std::make_unique<Clip>();
  clip->loops = true;
  clip->length = static_cast<float>(std::max(FrameCount() - 1, 1)) / recordFPS;
  Clip::Track& track = clip->tracks.emplace_back();
  for (int32_t pose = 0; !_recordedFrames.empty() && pose <= RoundToInt(clip->length * Clip::Rate); ++pose) {
    const int32_t index = RoundToInt(static_cast<float>(pose) / Clip::Rate * recordFPS);
    const RecordFrame& frame = _recordedFrames.at(std::min(index, FrameCount() - 1));
    track.positions.push_back(frame.position);
    track.rotations.push_back(LookRotation(frame.forward));
  }
  return clip;
}
