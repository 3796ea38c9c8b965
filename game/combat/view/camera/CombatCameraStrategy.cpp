#include "game/combat/view/camera/CombatCameraStrategy.h"

#include "engine/base/Clock.h"

float CombatCameraStrategy::Progress(double began, float duration) {
  return duration > 0 ? Clamp01(static_cast<float>(Clock::Time() - began) / duration) : 1;
}
