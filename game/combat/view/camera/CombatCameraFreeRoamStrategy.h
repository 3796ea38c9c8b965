#pragma once

#include "game/combat/view/camera/CombatCameraStrategy.h"

class Clip;

// For developers: flies the scene's camera with a gamepad, whatever the game wants, and records and plays its
// path. The left stick turns, the right one and up and down move, the triggers hurry both. Back records and
// stops, Start plays and pauses, the bumpers step, left leaves a playback and right looks ahead again.
class CombatCameraFreeRoamStrategy final : public CombatCameraStrategy {
 public:
  enum class RecordState { FreeRoam, Recording, Playback };
  struct RecordFrame {
    Vec3 position, forward;
  };
  static void Describe(Type<CombatCameraFreeRoamStrategy>& type);

  static void EnterFreeRoam();
  static void LeaveFreeRoam();  // to the mode before

  float movementScale = 2, rotationScale = 2;  // at a full trigger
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
  void StartRecording(
      int32_t startIndexOfRecording);  // keeps the frames before that; none for a negative one
  void ClearRecording();
  void Play();  // if there is a path
  void Pause() { _playDirection = 0; }
  void Stop();
  void Seek(int32_t direction);                               // as far as the path goes
  void Step(int32_t direction);                               // round its ends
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
  Vec2 _ahead = Vec2(0), _turned = Vec2(0);  // degrees to the right and up: on entry, and since
  std::vector<RecordFrame> _recordedFrames;
  int32_t _currentPlaybackFrame = 0, _playDirection = 1;
  float _timer = 0;  // until the next frame of the path
};
