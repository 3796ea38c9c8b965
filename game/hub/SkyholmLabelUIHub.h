#pragma once

#include "engine/toolkit/Label.h"
#include "engine/toolkit/Sprite.h"
#include "game/ui/framework/UIElement.h"

// The name of a room, over the room. It is entered with the text.
class SkyholmLabelUIHub final : public UIElement {
 public:
  static constexpr const char* UIKey = "skyholm.label";
  static void Describe(Type<SkyholmLabelUIHub>& type);

  Ref<::Label> Label;
  Ref<Sprite> Background;
  float TweenInDuration = 0.05f;

  void OnEnter(int32_t direction, const std::any& param) override;
};

// The lock over a room that is still closed. It is entered with whether the player has to wait for it.
class SkyholmRoomLockUIHub final : public UIElement {
 public:
  static constexpr const char* UIKey = "skyholm.lock";
  static void Describe(Type<SkyholmRoomLockUIHub>& type);

  Ref<Sprite> Image;
  std::string LockSpriteName, ReadyToUnlockSpriteName;

  void OnEnter(int32_t direction, const std::any& param) override;
};
