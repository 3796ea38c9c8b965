#pragma once

#include "game/cellar/Fields.h"
#include "game/data/records/Currency.h"
#include "game/ui/framework/ScreenOf.h"

class CurrencyButton;
class Sprite;

// The lock over a room that is still closed. Its parameter says whether the player still has to wait. If not,
// the lock glitters.
class SkyholmRoomLockUIHub final : public ScreenOf<bool> {
 public:
  static constexpr const char* UIKey = "skyholm.lock";
  static void Describe(Type<SkyholmRoomLockUIHub>& type);

  Ref<Sprite> Image;
  SpriteId LockSpriteName, ReadyToUnlockSpriteName;
  AssetId ReadyToUnlockVFXName;

  void OnEnter(bool locked) override;
  void ShowPrice(const std::vector<Currency>& price);

 private:
  Ref<CurrencyButton> Price;
};
