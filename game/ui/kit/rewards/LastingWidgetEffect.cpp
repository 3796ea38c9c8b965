#include "game/ui/kit/rewards/LastingWidgetEffect.h"

#include "game/render/vfx/VFXBase.h"
#include "game/ui/kit/rewards/WidgetEffect.h"

void LastingWidgetEffect::Play(const std::string& name, Object& holder, Widget& sortedBy) {
  if (name == _name) return;
  End();
  _name = name;
  const auto started = [this, name](VFXBase& effect) {
    if (name != _name || _effect) return effect.EndEffect();
    _effect = &effect;
  };
  WidgetEffect::Play(name, holder, sortedBy, WidgetEffect::Position::InFront, {this, started});
}

void LastingWidgetEffect::End() {
  _name.clear();
  if (const Ref<VFXBase> effect = std::exchange(_effect, nullptr)) effect->EndEffect();
}
