#include "game/hub/SkyholmRoomLockUIHub.h"

#include "engine/toolkit/Sprite.h"
#include "game/app/OstrelApp.h"
#include "game/common/Helpers.h"
#include "game/render/VFXManager.h"
#include "game/ui/framework/UIParticleSorter.h"

static const Json::Registered<SkyholmRoomLockUIHub> registered;

void SkyholmRoomLockUIHub::Describe(Type<SkyholmRoomLockUIHub>& type) {
  type.Base<UIElement>();
  JSON_FIELDS(SkyholmRoomLockUIHub, Image, LockSpriteName, ReadyToUnlockSpriteName, ReadyToUnlockVFXName);
}

void SkyholmRoomLockUIHub::OnEnter(int32_t, const std::any& param) {
  constexpr int32_t aboveTheLabels = 145;
  const bool locked = Parameter::Require<bool>(param);
  for (const Ref<Widget>& widget : Owner().GetAllInTree<Widget>(true)) {
    widget->SetDepth(widget->Depth() + aboveTheLabels);
  }
  Image->SetSpriteName(locked ? LockSpriteName : ReadyToUnlockSpriteName);
  if (locked || ReadyToUnlockVFXName.empty()) return;

  const auto onCreated = [lock = Ref<SkyholmRoomLockUIHub>(this)](VFXBase& effect) {
    lock ? lock->Glitter(effect) : effect.EndEffect();
  };
  OstrelApp::Instance()->GetVFXManager().CreateEffect(ReadyToUnlockVFXName, onCreated);
}

void SkyholmRoomLockUIHub::Glitter(VFXBase& effect) {
  Object& glitter = effect.Owner();
  Helpers::MoveVFXToUI(effect);
  effect.SetAttactmentPoints(nullptr, nullptr);
  effect.StartEffect();
  effect.fadeOutWhenDead = true;
  glitter.SetParent(&Image->Owner());
  glitter.SetPosition(Image->Owner().Position());

  const Ref<UIParticleSorter> present = glitter.Get<UIParticleSorter>();
  UIParticleSorter& sorter = present ? *present : glitter.Add<UIParticleSorter>();
  sorter.targetToSortOn = Image;
  sorter.position = UIParticleSorter::Position::Behind;
  sorter.continuous = true;
}
