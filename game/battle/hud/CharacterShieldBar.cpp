#include "game/battle/hud/CharacterShieldBar.h"

#include "game/battle/hud/SegmentedHealthBar.h"
#include "game/combat/sim/BattleModel.h"
#include "game/data/config/GlobalConfigManager.h"
#include "game/ui/kit/tweens/ControlTweens.h"

static const Json::Registered<CharacterShieldBar> registered;

void CharacterShieldBar::Describe(Type<CharacterShieldBar>& type) {
  type.Base<CombatHudElement>();
  JSON_FIELDS(CharacterShieldBar, shieldBar, segments);
}

void CharacterShieldBar::OnAttached(const Bearer& bearer) {
  const auto follow = [this](const ShownHealthData& shield) {
    Show(shield.Value, shield.MaxValue, InCinematic() || !On());
  };
  HearOwn(BattleModel::UpdateShieldEvent, {this, follow});
  Show(bearer.combatant.Shields(), bearer.combatant.MaxShields(), true);
  segments->Setup(SegmentedHealthBar::SegmentsFor(bearer.combatant.MaxShields(), bearer.segmentsAverage));
}

void CharacterShieldBar::SetVisible(bool visible, bool force) {
  CombatHudElement::SetVisible(visible && _performerShield > 0, force);
}

void CharacterShieldBar::Show(int32_t shield, int32_t maxShield, bool atOnce) {
  const bool breaks = std::exchange(_performerShield, shield) > 0 && shield < 1;
  _dismissal.Stop();
  if (breaks && !atOnce) {
    _dismissal = Start(Dismiss());
    return;
  }
  Glide(*shieldBar, static_cast<float>(shield) / static_cast<float>(std::max(maxShield, 1)), atOnce);
  SetVisible(true, false);
}

Routine CharacterShieldBar::Dismiss() {
  TweenProgressBar::Begin(*shieldBar, Config().healthBarColorTweenTime, 0);
  co_await Seconds(Config().healthBarColorTweenTime);
  SetVisible(false, false);
}
