#include "game/battle/hud/CombatHudElement.h"

#include "engine/toolkit/Tweens.h"
#include "game/battle/hud/BattleUIController.h"
#include "game/combat/sim/BattleModel.h"
#include "game/combat/sim/CombatUtils.h"
#include "game/combat/view/TacticalPerformer.h"
#include "game/combat/view/choreography/BattleNodes.h"
#include "game/combat/view/choreography/CameraNodes.h"
#include "game/common/App.h"
#include "game/common/OstrelApp.h"
#include "game/data/config/GlobalConfigManager.h"
#include "game/ui/kit/floating/FloatersUIController.h"
#include "game/ui/kit/tweens/ControlTweens.h"

using Cinematic = ChoreographyNodeCameraAnimation;

void CombatHudElement::Describe(Type<CombatHudElement>& type) {
  type.Base<Component>();
  JSON_FIELDS(CombatHudElement, shown);
}

const GlobalConfigManager& CombatHudElement::Config() {
  return App().GetGlobalConfig();
}

float CombatHudElement::Glide(ProgressBar& bar, float to, bool atOnce) {
  const float seconds = atOnce ? 0 : std::abs(Clamp01(to) - bar.Value()) * Config().healthBarValueTweenTime;
  TweenProgressBar::Begin(bar, seconds, Clamp01(to));
  return seconds;
}

void CombatHudElement::AttachToCombatant(const Bearer& bearer) {
  _id = bearer.combatant.Id();
  _isDead = bearer.combatant.IsDead();  // a hero may have died in the battle before
  _events = &bearer.combatant.Battle().Events();
  Listen();
  // Heroes who are called home vanish without dying.
  const auto vanish = [this, performer = bearer.model3D.Get<TacticalPerformer>()](const bool& visible) {
    if (!visible && performer && !performer->IsVisible()) SetVisible(false, false);
  };
  Hear(ChoreographyNodeVisibility::PerformerVisibilityChangeEvent, {this, vanish});

  _floaterID = CombatUtils::AttachToHealthModelNode(&bearer.model3D, &Owner());
  _floaters = Owner().GetInParents<FloatersUIController>();
  OnAttached(bearer);
}

void CombatHudElement::Listen() {
  const auto die = [this](const ShownHealthData&) {
    OnDied();
    _isDead = true;
  };
  const auto rise = [this](const ShownHealthData&) {
    _isDead = false;
    OnRevived();
  };
  const auto beginCinematic = [this] {
    _inCinematic = true;
    OnCinematicStarted();
  };
  const auto endCinematic = [this] {
    _inCinematic = false;
    OnCinematicEnded();
  };
  HearOwn(BattleModel::CharacterDiedEvent, {this, die});
  HearOwn(BattleModel::CharacterRevivedEvent, {this, rise});
  _heard.On(*_events, Cinematic::CinematicCameraStartedEvent, {this, beginCinematic});
  _heard.On(*_events, Cinematic::CinematicCameraEndedEvent, {this, endCinematic});
  Hear(BattleUIController::ShowValidTargetEvent, {this, &CombatHudElement::OnValidTargets});
}

void CombatHudElement::OnDestroyed() {
  if (_floaters) _floaters->UnbindFloater(_floaterID);
}

void CombatHudElement::OnDied() {
  SetVisible(false, _inCinematic);
}

void CombatHudElement::OnRevived() {
  SetVisible(true, false);
}

void CombatHudElement::OnValidTargets(const ShowValidTargetEventData& targets) {
  SetVisible(!_isDead || targets.Find(_id), _isDead);
}

void CombatHudElement::SetVisible(bool visible, bool force) {
  if (force || !_isDead) Fade(visible, force ? 0 : fadeTime);
}

void CombatHudElement::Fade(bool visible, float seconds) {
  if (shown) TweenAlpha::Begin(*shown, seconds, visible && !_inCinematic);
}
