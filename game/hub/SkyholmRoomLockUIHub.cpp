#include "game/hub/SkyholmRoomLockUIHub.h"

#include "engine/toolkit/Sprite.h"
#include "game/render/vfx/VFXBase.h"
#include "game/ui/kit/currency/CurrencyButton.h"
#include "game/ui/kit/rewards/WidgetEffect.h"

static const Json::Registered<SkyholmRoomLockUIHub> registered;

void SkyholmRoomLockUIHub::Describe(Type<SkyholmRoomLockUIHub>& type) {
  type.Base<UIElement>();
  JSON_FIELDS(SkyholmRoomLockUIHub, Image, LockSpriteName, ReadyToUnlockSpriteName, ReadyToUnlockVFXName,
              Price);
}

void SkyholmRoomLockUIHub::OnEnter(bool locked) {
  constexpr int32_t aboveTheLabels = 145;
  for (const Ref<Widget>& widget : Owner().GetAllInTree<Widget>(true)) {
    widget->SetDepth(widget->Depth() + aboveTheLabels);
  }
  Image->SetSpriteName(locked ? LockSpriteName : ReadyToUnlockSpriteName);
  if (locked || ReadyToUnlockVFXName.empty()) return;

  WidgetEffect::Play(ReadyToUnlockVFXName, Image->Owner(), *Image, WidgetEffect::Position::Behind,
                     [](VFXBase& glitter) { glitter.fadeOutWhenDead = true; });
}

void SkyholmRoomLockUIHub::ShowPrice(const std::vector<Currency>& price) {
  Price->Owner().SetActive(true);
  Price->UpdateCurrency(price, "");
}
