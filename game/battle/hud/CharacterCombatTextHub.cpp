#include "game/battle/hud/CharacterCombatTextHub.h"

#include "engine/base/Clock.h"
#include "engine/device/Culture.h"
#include "game/combat/sim/BattleModel.h"
#include "game/combat/sim/CombatUtils.h"
#include "game/data/config/GlobalConfigManager.h"

static const Json::Registered<CharacterCombatTextHub> registered;

using enum CombatTextBehavior;

void CharacterCombatTextHub::OnAttached(const Bearer& bearer) {
  HearOwn(BattleModel::UpdateHealthEvent, {this, &CharacterCombatTextHub::ShowHealthChange});
  HearOwn(BattleModel::UpdateShieldEvent, {this, &CharacterCombatTextHub::ShowShieldChange});
  HearOwn(BattleModel::ShowTextEffects, {this, &CharacterCombatTextHub::ShowResults});
  _battle = &bearer.combatant.Battle();
  _health = bearer.combatant.CurrentHealth();
  _shields = bearer.combatant.Shields();
  _textPlayer = bearer.model3D.Get<CombatTextPlayer>();
  _textManager = std::make_unique<CombatTextManager>();
}

// Otherwise the results of the previous move would cover a face in the close-up.
void CharacterCombatTextHub::OnCinematicStarted() {
  _queue.clear();
  if (_textPlayer) _textPlayer->Clear();
}

// --- numbers. The values at the start of a battle or wave are not shown, nor added to the first blow.

void CharacterCombatTextHub::ShowHealthChange(const ShownHealthData& change) {
  const int32_t before = std::exchange(_health, change.Value), old = std::max(before, 0);
  if (change.ExecutionType < MoveExecutionType::BeginTurn || change.Value == before) return;
  if (change.Value > old) HandleHeal(old, change.MaxValue, change.Value - old);
  if (change.Value < old) HandleDamage(old, change);
}

void CharacterCombatTextHub::HandleHeal(int32_t oldHealth, int32_t maximum, int32_t delta) {
  const int32_t healed = std::clamp(maximum - oldHealth, 0, delta);
  QueueNumber(healed, "Heal", FloatUp);
  QueueNumber(delta - healed, "Overheal", FloatUp);
}

void CharacterCombatTextHub::HandleDamage(int32_t oldHealth, const ShownHealthData& change) {
  const AttackSeverity severity =
      CombatUtils::GetMatchupAttackSeverity(*_battle, change.AttackerCombatantID, change.CombatantID);
  const bool isWeak = severity == AttackSeverity::Weak, isStrong = severity == AttackSeverity::Strong;
  const int32_t delta = AddPoints(oldHealth, -change.Value);
  const int32_t ofOverheal = std::clamp(oldHealth - change.MaxValue, 0, delta);
  QueueNumber(ofOverheal, "Overheal", FloatDown);
  QueueNumber(delta - ofOverheal, isWeak ? "HitWeak" : isStrong ? "HitStrong" : "HitNormal", FloatDown);
  if (isWeak || isStrong)
    _queue.push_back({{isWeak ? "tf_weak_hit" : "tf_heavy_hit", FloatDown, -35, 0.5f}, "Miss", true});
}

void CharacterCombatTextHub::ShowShieldChange(const ShownHealthData& change) {
  const int32_t shields = std::max(change.Value, 0), gain = shields - std::exchange(_shields, shields);
  if (change.ExecutionType < MoveExecutionType::BeginTurn) return;
  QueueNumber(std::abs(gain), gain > 0 ? "ShieldsUp" : "ShieldsDown", gain > 0 ? FloatUp : FloatDown);
}

void CharacterCombatTextHub::QueueNumber(int32_t number, const char* color, CombatTextBehavior behavior) {
  if (number > 0) _queue.push_back({{Culture::Format(int64_t{number}), behavior, 0, 1.1f}, color});
}

// --- words

void CharacterCombatTextHub::ShowResults(const ShownTextEffectsData& results) {
  for (const CombatantExecutionResultSnapshot& result : results.TextEffectData) ShowResult(result);
}

void CharacterCombatTextHub::ShowResult(const CombatantExecutionResultSnapshot& result) {
  using Result = AbilityExecutionResultType;
  const bool isDamage = result.AbilityType == "DamageCombatAbility";
  switch (result.ExecutionResult) {
    case Result::Hit:
      return QueueWord(result.ChoreographyText, result.ChoreographyTextColorConfigName, Shake);
    case Result::CriticalHit:
      return QueueWord("tf_critical_hit", isDamage ? "Miss" : "Heal", isDamage ? FloatDown : FloatUp, true);
    case Result::Miss:
      if (isDamage || result.isRootAbility) QueueWord("tf_miss", "Miss", Config().missTextBehavior);
      return;
    case Result::PositiveImmune:
      return QueueWord("tf_immune", "PositiveImmune", Config().immuneTextBehavior);
    case Result::NegativeImmune:
      return QueueWord("tf_immune", "NegativeImmune", Config().immuneTextBehavior);
    case Result::NoTargets:
      return;
  }
}

void CharacterCombatTextHub::QueueWord(std::string_view word, std::string_view color,
                                       CombatTextBehavior behavior, bool goWithPrevious) {
  if (!word.empty())
    _queue.push_back({{std::string(word), behavior, 40, 0.75f}, std::string(color), goWithPrevious});
}

// --- one after the other

void CharacterCombatTextHub::OnFrame() {
  if (_queue.empty() || !_battle) return;
  const GlobalConfigManager& config = Config();
  const bool isFast = _battle->GetPlayerPrefsAnimationSpeed() != config.combatAnimationSpeedNormal;
  const double now = Clock::SinceStart();
  while (!_queue.empty() &&
         (_queue.front().goWithPrevious || _lastTextEffectShownAt + config.TextEffectDelay < now)) {
    _lastTextEffectShownAt = now;
    TextEffectData& next = _queue.front();
    next.text.animationSpeed =
        isFast ? config.combatTextAnimationSpeedFast : config.combatTextAnimationSpeedNormal;
    if (_textPlayer && !next.goWithPrevious) _textPlayer->MakeRoom();
    if (_textPlayer) _textPlayer->ShowCombatText(*_textManager, next.text, next.colorConfigName);
    _queue.pop_front();
  }
}
