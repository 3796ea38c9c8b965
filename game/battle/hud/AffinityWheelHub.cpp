#include "game/battle/hud/AffinityWheelHub.h"

#include "engine/toolkit/Sprite.h"

static const Json::Registered<AffinityWheelHub> registered;

void AffinityWheelHub::Describe(Type<AffinityWheelHub>& type) {
  type.Base<Component>();
  JSON_FIELDS(AffinityWheelHub, Affinities, AffinityArrows, AffinityNames, AffinityArrowHighlightName,
              AffinityArrowNormalName, SelectedNameAddon, AffinityArrowNotSelectedAlpha,
              AffinityNotSelectedAlpha);
}

void AffinityWheelHub::SetupDamageType(BattleWords::DamageType damageType) {
  using enum BattleWords::DamageType;
  constexpr std::array ring{DamageTypeB, DamageTypeA, DamageTypeC};
  const size_t selected = std::ranges::find(ring, damageType) - ring.begin();
  if (selected == ring.size()) return;

  const float otherArrows = damageType == DamageTypeC ? 0.25f : AffinityArrowNotSelectedAlpha;
  for (size_t step = 0; step < ring.size(); ++step) {
    const size_t i = (selected + step) % ring.size();
    Affinities.at(i)->SetSpriteName(AffinityNames.at(i) + (step == 0 ? SelectedNameAddon : ""));
    Affinities.at(i)->SetAlpha(step == 2 ? AffinityNotSelectedAlpha : 1);
    AffinityArrows.at(i)->SetSpriteName(step == 0 ? AffinityArrowHighlightName : AffinityArrowNormalName);
    AffinityArrows.at(i)->SetAlpha(step == 0 ? 1 : otherArrows);
  }
}
