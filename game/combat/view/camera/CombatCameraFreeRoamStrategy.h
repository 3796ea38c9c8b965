#pragma once

#include "game/combat/view/camera/CombatCameraStrategy.h"

class Clip;

// For developers: flies the scene's camera with a gamepad, whatever the game does, and records and plays its
// path. The left stick turns, the right stick and up and down move, the triggers speed up both. Back records
// and stops, Start plays and pauses, the bumpers step, left ends a playback, right looks ahead again.
class CombatCameraFreeRoamStrategy final : public CombatCameraStrategy {
 public:
  enum class RecordState { FreeRoam, Recording, Playback };
  struct RecordFrame {
    Vec3 position, forward;
  };
  static void Describe(Type<CombatCameraFreeRoamStrategy>& type);

  static void EnterFreeRoam();
  static void LeaveFreeRoam();  // returns to the previous mode

  float movementScale = 2, rotationScale = 2;  // with the trigger fully pressed
  Vec3 movementSpeed = Vec3(10), yawPitchRollSpeed = Vec3(70);
  float recordFPS = 30, playbackFPS = 30;

  CombatCameraStrategyKey Key() const override { return CombatCameraStrategyKey::FreeRoam; }
  void OnEnterMode(const std::any& param) override;
  void CameraUpdate() override;

  RecordState State() const { return _state; }
  void FreeRoam() { _state = RecordState::FreeRoam; }
  void ResetCameraPosition() { _turned = Vec2(0); }

  // --- the path
  const std::vector<RecordFrame>& Recording() const { return _recordedFrames; }
  // Keeps the frames before this index; none if it is negative.
  void StartRecording(int32_t startIndexOfRecording);
  void ClearRecording();
  void Play();  // if there is a path
  void Pause() { _playDirection = 0; }
  void Stop();
  void Seek(int32_t direction);                               // stops at the ends of the path
  void Step(int32_t direction);                               // wraps around at the ends
  std::unique_ptr<Clip> ConvertRecordingToAnimation() const;  // for the camera's object

 private:
  void UpdateCameraFromInput(float dt);
  void Record(float dt);
  void PlayBack(float dt);
  void HearButtons();
  void HearButtonsInPlayback();
  int32_t FrameCount() const { return static_cast<int32_t>(_recordedFrames.size()); }

  CombatCameraStrategyKey _previousMode = CombatCameraStrategyKey::None;
  RecordState _state = RecordState::FreeRoam;
  Vec2 _ahead = Vec2(0), _turned = Vec2(0);  // degrees to the right and up: at the start, and since then
  std::vector<RecordFrame> _recordedFrames;
  int32_t _currentPlaybackFrame = 0, _playDirection = 1;
  float _timer = 0;  // until the next frame of the path
};
