#include "game/battle/hud/CharacterHealthBar.h"

#include "engine/toolkit/ProgressBar.h"
#include "engine/toolkit/Tweens.h"
#include "game/battle/hud/SegmentedHealthBar.h"
#include "game/combat/sim/BattleModel.h"
#include "game/data/config/GlobalConfigManager.h"

static const Json::Registered<CharacterHealthBar> registered;

void CharacterHealthBar::Describe(Type<CharacterHealthBar>& type) {
  type.Base<CombatHudElement>();
  JSON_FIELDS(CharacterHealthBar, healthBar, overhealBar, healthBarGreen, healthBarYellow, healthBarRed,
              segments);
}

void CharacterHealthBar::OnAttached(const Bearer& bearer) {
  const auto follow = [this](const ShownHealthData& health) {
    Show(health.Value, health.MaxValue, InCinematic() || !On());
  };
  HearOwn(BattleModel::UpdateHealthEvent, {this, follow});
  Show(bearer.combatant.CurrentHealth(), bearer.combatant.MaxHealth(), true);
  segments->Setup(SegmentedHealthBar::SegmentsFor(bearer.combatant.MaxHealth(), bearer.segmentsAverage));
  SetVisible(true, false);
}

void CharacterHealthBar::Show(int32_t health, int32_t maxHealth, bool atOnce) {
  const float fraction =
      std::max(0.0f, static_cast<float>(health) / static_cast<float>(std::max(maxHealth, 1)));
  const float overheal =
      Clamp01((fraction - 1) / static_cast<float>(std::max<int32_t>(Config().maxOverhealFactor, 1)));
  TweenAlpha::Begin(overhealBar->Owner(), atOnce ? 0 : fadeTime, overheal > 0);
  Glide(*overhealBar, overheal, atOnce);

  // An animation that is still running would end at an outdated value.
  _animation.Stop();
  if (atOnce || healthBar->Value() == Clamp01(fraction)) {
    ShowColor(fraction, 0);
    Glide(*healthBar, fraction, true);
  } else {
    _animation = Start(AnimateHealthBar(fraction));
  }
}

// The new color appears at once, below the old ones, which fade out.
void CharacterHealthBar::ShowColor(float fraction, float seconds) {
  const Ref<Sprite> due = fraction < RedPercentage      ? healthBarRed
                          : fraction < YellowPercentage ? healthBarYellow
                                                        : healthBarGreen;
  for (const Ref<Sprite>& color : {healthBarGreen, healthBarYellow, healthBarRed})
    TweenAlpha::Begin(color->Owner(), color == due ? 0 : seconds, color == due);
}

Routine CharacterHealthBar::AnimateHealthBar(float fraction) {
  ShowColor(fraction, Config().healthBarColorTweenTime);
  co_await Seconds(Config().healthBarColorTweenTime);
  Glide(*healthBar, fraction, false);
}

// The progress bar itself fills only the green sprite. A living combatant always has some health showing next
// to the badge, which covers the start of the bar.
void CharacterHealthBar::OnLateFrame() {
  const float health = healthBar->Value();
  const Vec4 filled{0, 0, health > 0 ? std::max(health, LeastSeen) : 0, 1};
  healthBarYellow->SetDrawRegion(filled);
  healthBarRed->SetDrawRegion(filled);
}
