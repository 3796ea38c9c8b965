#include "game/battle/hud/CombatHudElement.h"

#include "engine/toolkit/Tweens.h"
#include "game/battle/hud/BattleUIController.h"
#include "game/combat/sim/BattleModel.h"
#include "game/combat/sim/CombatUtils.h"
#include "game/combat/view/choreography/CameraNodes.h"
#include "game/common/OstrelApp.h"
#include "game/data/config/GlobalConfigManager.h"
#include "game/ui/floaters/FloatersUIController.h"
#include "game/ui/kit/tweens/ControlTweens.h"

using Cinematic = ChoreographyNodeCameraAnimation;

void CombatHudElement::Describe(Type<CombatHudElement>& type) {
  type.Base<Component>();
  JSON_FIELDS(CombatHudElement, shown);
}

const GlobalConfigManager& CombatHudElement::Config() {
  return OstrelApp::Instance()->GetGlobalConfig();
}

float CombatHudElement::Glide(ProgressBar& bar, float to, bool atOnce) {
  const float seconds = atOnce ? 0 : std::abs(Clamp01(to) - bar.Value()) * Config().healthBarValueTweenTime;
  TweenProgressBar::Begin(bar, seconds, Clamp01(to));
  return seconds;
}

void CombatHudElement::AttachToCombatant(const Bearer& bearer) {
  _id = bearer.combatant.Id();
  _isDead = bearer.combatant.IsDead();  // a hero may bring that from the battle before
  _events = &bearer.combatant.Battle().Events();
  Listen(BattleModel::CharacterDiedEvent);
  Listen(BattleModel::CharacterRevivedEvent);
  Listen(Cinematic::CinematicCameraStartedEvent);
  Listen(Cinematic::CinematicCameraEndedEvent);
  Listen(BattleUIController::ShowValidTargetEvent);

  _floaterID = CombatUtils::AttachToHealthModelNode(&bearer.model3D, &Owner());
  _floaters = Owner().GetInParents<FloatersUIController>();
  OnAttached(bearer);
}

void CombatHudElement::Listen(std::string_view event) {
  _events->AddListener(this, _heard.emplace_back(event));
}

void CombatHudElement::OnDestroyed() {
  if (_floaters) _floaters->UnbindFloater(_floaterID);
  if (!_events) return;
  for (const std::string_view event : _heard) _events->DetachListener(this, event);
}

const ShownHealthData* CombatHudElement::Own(const IEvent& event, EventName<ShownHealthData> name) const {
  const ShownHealthData* change = event.Read(name);
  return change && change->CombatantID == _id ? change : nullptr;
}

bool CombatHudElement::HandleEvent(const IEvent& event) {
  if (Own(event, BattleModel::CharacterDiedEvent)) {
    OnDied();
    _isDead = true;
  } else if (Own(event, BattleModel::CharacterRevivedEvent)) {
    _isDead = false;
    OnRevived();
  } else if (event.Is(Cinematic::CinematicCameraStartedEvent)) {
    _inCinematic = true;
    OnCinematicStarted();
  } else if (event.Is(Cinematic::CinematicCameraEndedEvent)) {
    _inCinematic = false;
    OnCinematicEnded();
  } else if (const auto* targets = event.Read(BattleUIController::ShowValidTargetEvent)) {
    OnValidTargets(*targets);
  } else {
    OnEvent(event);
  }
  return false;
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
  if (shown && (force || !_isDead)) TweenAlpha::Begin(*shown, force ? 0 : fadeTime, visible && !_inCinematic);
}
