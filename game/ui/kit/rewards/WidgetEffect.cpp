#include "game/ui/kit/rewards/WidgetEffect.h"

#include "engine/toolkit/Widget.h"
#include "game/common/App.h"
#include "game/common/HelpersScreen.h"
#include "game/common/OstrelApp.h"
#include "game/render/vfx/VFXManager.h"

void WidgetEffect::Start(VFXBase& effect, Object& holder, Widget& sortedBy, Position position) {
  Helpers::MoveVFXToUI(effect);
  effect.SetAttactmentPoints(nullptr, nullptr);
  effect.StartEffect();
  effect.Owner().SetParent(&holder, false);
  effect.Owner().ResetLocalPlace();

  auto& sorter = effect.Owner().Add<UIParticleSorter>();
  sorter.targetToSortOn = &sortedBy;
  sorter.position = position;
  sorter.continuous = true;
  if (sortedBy.Batch()) sorter.ForceParticleSort();
}

void WidgetEffect::Play(const std::string& name, Object& holder, Widget& sortedBy, Position position,
                        Action<VFXBase&> onStarted) {
  const auto arrived = [=, holder = Ref<Object>(&holder),
                        sortedBy = Ref<Widget>(&sortedBy)](VFXBase& effect) {
    if (!holder || !sortedBy) return effect.EndEffect();
    Start(effect, *holder, *sortedBy, position);
    onStarted(effect);
  };
  App().GetVFXManager().CreateEffect(name, arrived);
}
