#pragma once

#include "game/combat/view/camera/CombatCameraStrategy.h"

// Leaves the camera where it is and shifts its picture, so that a panel does not cover what matters. An
// offset of 1 is half the screen.
class CombatCameraOffsetStrategy final : public CombatCameraStrategy {
 public:
  static void Describe(Type<CombatCameraOffsetStrategy>& type);

  Vec2 centerOffset = Vec2(0);  // kept here for the campaign map

  CombatCameraStrategyKey Key() const override { return CombatCameraStrategyKey::Offset; }
  void OnExitMode() override;
  void CameraUpdate() override;

  Vec2 GetCameraOffset() const;
  void SetCameraOffset(Vec2 offset);
  void OffsetCamera(Vec2 offset, float duration, Action<> done = {});
  void SnapOffsetCamera(Vec2 offset, const Action<>& done = {});

 private:
  struct Move {
    Vec2 from, to;
    double began;
    float duration;
    Action<> done;
  };
  std::optional<Move> _move;
};
