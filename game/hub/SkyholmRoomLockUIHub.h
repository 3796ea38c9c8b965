#pragma once

#include "game/cellar/Fields.h"
#include "game/ui/framework/UIElement.h"

class Sprite;

// The lock over a room that is still closed. It is entered with whether the player has to wait for it; if
// not, it glitters.
class SkyholmRoomLockUIHub final : public UIElement {
 public:
  static constexpr const char* UIKey = "skyholm.lock";
  static void Describe(Type<SkyholmRoomLockUIHub>& type);

  Ref<Sprite> Image;
  SpriteId LockSpriteName, ReadyToUnlockSpriteName;
  AssetId ReadyToUnlockVFXName;

  void OnEnter(int32_t direction, const std::any& param) override;
};
