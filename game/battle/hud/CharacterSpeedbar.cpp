#include "game/battle/hud/CharacterSpeedbar.h"

#include "engine/toolkit/ProgressBar.h"
#include "engine/toolkit/Sprite.h"
#include "game/combat/sim/CombatantInstance.h"
#include "game/combat/sim/SpeedInstance.h"
#include "game/data/config/GlobalConfigManager.h"
#include "game/ui/framework/UIAnimationUtils.h"

static const Json::Registered<CharacterSpeedbar> registered;

void CharacterSpeedbar::Describe(Type<CharacterSpeedbar>& type) {
  type.Base<CombatHudElement>();
  JSON_FIELDS(CharacterSpeedbar, speedBar, Affinity, AffinityGround, SpeedSprite, TurnMark,
              SpeedMeterFullSpriteName, SpeedMeterGlowSpriteName, delayBeforeNextAppearance);
}

void CharacterSpeedbar::OnAttached(const Bearer& bearer) {
  const auto follow = [this](const CharacterSpeedbarEventData& meter) { Show(Clamp01(meter.Speed)); };
  HearOwn(SpeedInstance::CharacterSpeedbarEvent, {this, follow});
  Hear(BattleWords::CombatantBeginsTurnEventName, {this, &CharacterSpeedbar::ShowTurn});
  const BattleWords::DamageType type = bearer.combatant.DamageType();
  if (UIAnimationUtils::DamageTypeToSprite.contains(type)) {
    Affinity->SetSpriteName(UIAnimationUtils::DamageTypeToSprite.at(type));
    AffinityGround->SetTint(UIAnimationUtils::DamageTypeToColor.at(type));
  }
  speedBar->SetValue(bearer.combatant.SpeedPercentage());
  Start(Appear());
}

Routine CharacterSpeedbar::Appear() {
  co_await Seconds(delayBeforeNextAppearance);
  if (!IsDead()) Fade(true, Config().healthBarSlideTweenTime);
}

void CharacterSpeedbar::ShowTurn(const BattleWords::Combatant& acting) {
  const bool acts = acting && acting->Id() == GetCombatantId();
  SpeedSprite->SetSpriteName(acts ? SpeedMeterGlowSpriteName : SpeedMeterFullSpriteName);
  TurnMark->SetActive(acts);
}

void CharacterSpeedbar::Show(float fraction) {
  if (InCinematic() || !On()) {
    _due.clear();
    Glide(*speedBar, fraction, true);
    return;
  }
  _due.push_back(fraction);
  if (!_animation.Running()) _animation = Start(AnimateSpeedBar());
}

Routine CharacterSpeedbar::AnimateSpeedBar() {
  while (!_due.empty()) {
    const float fraction = _due.front();
    _due.pop_front();
    const float seconds = Glide(*speedBar, fraction, fraction < speedBar->Value());
    if (seconds > 0) co_await Seconds(seconds);
  }
}
