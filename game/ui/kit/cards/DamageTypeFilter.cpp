#include "game/ui/kit/cards/DamageTypeFilter.h"

#include "engine/toolkit/Sprite.h"
#include "game/common/FrameworkUIHelpers.h"
#include "game/ui/framework/UIAnimationUtils.h"

static const Json::Registered<DamageTypeFilter> registered;

void DamageTypeFilter::Describe(Type<DamageTypeFilter>& type) {
  type.Base<Component>();
  JSON_FIELDS(DamageTypeFilter, AffinityToggle, AffinityToggleIcon);
  type.Operation("OnDamageTypeA", &DamageTypeFilter::OnDamageTypeA);
  type.Operation("OnDamageTypeB", &DamageTypeFilter::OnDamageTypeB);
  type.Operation("OnDamageTypeC", &DamageTypeFilter::OnDamageTypeC);
}

void DamageTypeFilter::setDamageType(DamageType value) {
  _damageType = value == _damageType ? DamageType::Unset : value;
  UpdateAffinityToggles();
  onChanged();
}

void DamageTypeFilter::UpdateAffinityToggles() {
  size_t place = 0;
  for (const auto& [type, color] : UIAnimationUtils::DamageTypeToColor) {
    SetShown(AffinityToggle.at(place), type == _damageType);
    Sprite& icon = *AffinityToggleIcon.at(place++);
    icon.SetTint(color);
    icon.SetAlpha(Admits(type) ? 1 : 0.5f);
    icon.SetDesaturated(!Admits(type));
  }
}
