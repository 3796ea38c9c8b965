#include "game/battle/hud/CharacterStatusEffect.h"

#include "engine/drawing/Camera.h"
#include "engine/physics/BoxCollider.h"
#include "engine/toolkit/ProgressBar.h"
#include "engine/toolkit/Sprite.h"
#include "engine/toolkit/UIRoot.h"
#include "game/battle/hud/BattleUIController.h"
#include "game/cellar/LoggingManager.h"
#include "game/combat/rules/StatusEffectSnapshot.h"
#include "game/combat/sim/CombatUtils.h"
#include "game/combat/sim/CombatantInstance.h"
#include "game/common/App.h"
#include "game/common/OstrelApp.h"
#include "game/data/config/ColorManager.h"
#include "game/data/config/GlobalConfigManager.h"
#include "game/ui/kit/widgets/HoldButtonElement.h"

namespace {

const Json::Registered<CharacterStatusEffect> registered;

EventManager& Events() {
  return App().GetEventManager();
}

bool BarsRevival(const StatusEffectSnapshot& effect) {
  return effect.Type == "ImmunityModifier" && effect.SubType == "Healing";
}

}  // namespace

void CharacterStatusEffect::Describe(Type<CharacterStatusEffect>& type) {
  type.Base<CombatHudElement>();
  JSON_FIELDS(CharacterStatusEffect, statusIcons, statusStack, greenStack, redStack, ProgressBarSteps,
              statusExtra);
}

void CharacterStatusEffect::OnAttached(const Bearer& bearer) {
  const auto follow = [this](const BattleWords::SetStatusEffectEventData& status) {
    if (status.combatantId == GetCombatantId()) SetStatusEffects(status.statusEffects);
  };
  const auto leaveToAI = [this](const bool& isAuto) {
    if (isAuto) _isValidTarget = false;
  };
  Hear(BattleWords::CombatStatusSetEvent, {this, follow});
  Hear(BattleWords::ChangeAutoModeEvent, {this, leaveToAI});
  _model3D = &bearer.model3D;
  _isUserTeam = bearer.combatant.IsUserTeam();
  SetStatusEffects({});
  Owner().Get<HoldButtonElement>()->RegisterHoldCallback(Config().touchHoldTime,
                                                         {this, &CharacterStatusEffect::OnTapAndHold}, {},
                                                         {this, &CharacterStatusEffect::OnClickStatusEffect});
  SetVisible(true, false);
}

// --- the icons

std::vector<StatusEffectSnapshot> CharacterStatusEffect::Displayed(
    std::vector<StatusEffectSnapshot> effects) {
  CombatUtils::GetStatusEffectListUISorted(effects);
  std::ranges::reverse(effects);
  std::erase_if(effects, [](const StatusEffectSnapshot& effect) {
    return effect.IsPassive || !effect.DisplayIcon || !effect.IsAlive;
  });
  return effects;
}

void CharacterStatusEffect::SetStatusEffects(const std::vector<StatusEffectSnapshot>& effects) {
  _isRevivable = std::ranges::none_of(effects, BarsRevival);
  for (const Ref<Sprite>& icon : statusIcons) icon->SetSpriteName("");
  for (const Ref<ProgressBar>& stack : statusStack) stack->SetValue(0);

  bool overflows = false;
  for (const StatusEffectSnapshot& effect : Displayed(effects)) {
    if (effect.Icon.empty()) {
      LoggingManager::LogError("CharacterStatusEffect: No icon specified for the  " +
                               std::string(effect.Name));
    } else if (!AddSign(std::string(effect.Icon))) {
      overflows = true;
    }
  }
  statusExtra->SetActive(overflows);
  for (const Ref<ProgressBar>& stack : statusStack) stack->Owner().SetActive(stack->Value() > 0);
}

bool CharacterStatusEffect::AddSign(const std::string& icon) {
  const auto slot = std::ranges::find_if(statusIcons, [&](const Ref<Sprite>& sign) {
    return sign->SpriteName().empty() || sign->SpriteName() == icon;
  });
  if (slot == statusIcons.end()) return false;
  ProgressBar& stack = *statusStack.at(slot - statusIcons.begin());
  if ((*slot)->SpriteName() == icon) {
    stack.SetValue(stack.Value() + ProgressBarSteps);
    return true;
  }

  (*slot)->SetSpriteName(icon);
  if (const auto color = App().GetColorManager().GetColorByName(icon)) {
    As<Sprite>(stack.foreground)
        ->SetSpriteName(color->MainColor == Color{0, 1, 0, 1} ? greenStack : redStack);
  } else {
    LoggingManager::LogError("CharacterStatusEffect: No color found for the status effect " + icon);
  }
  return true;
}

// --- the touch area

void CharacterStatusEffect::OnFrame() {
  constexpr float shortest = 160, tallest = 420;
  const Ref<Camera> camera = Camera::Main();
  if (!camera || !_model3D) return;
  const float feet =
      (camera->WorldToScreen(_model3D->Position()).y - camera->PixelHeight() / 2.0f) * UIRoot::PixelSize() -
      Owner().LocalPosition().y;
  BoxCollider& area = *Owner().Get<BoxCollider>();
  const float top = area.center.y + area.size.y / 2;
  area.size.y = std::clamp(std::round(top - feet), shortest, tallest);
  area.center.y = top - area.size.y / 2;
}

void CharacterStatusEffect::SetClickable(bool clickable) {
  Owner().Get<BoxCollider>()->SetEnabled(clickable);
}

void CharacterStatusEffect::OnDied() {
  CombatHudElement::OnDied();
  if (!_isUserTeam) SetClickable(false);
}

void CharacterStatusEffect::OnRevived() {
  CombatHudElement::OnRevived();
  SetClickable(true);
  if (!_isUserTeam) Events().QueueEvent(BattleWords::ResetSelectTargetEvent);
}

void CharacterStatusEffect::OnValidTargets(const ShowValidTargetEventData& targets) {
  _isValidTarget = targets.Find(GetCombatantId()) != nullptr;
  SetVisible(!IsDead(), IsDead());
  SetClickable(!IsDead() || (_isValidTarget && _isRevivable));
}

void CharacterStatusEffect::OnClickStatusEffect() {
  if (_isValidTarget) Events().TriggerEvent(BattleUIController::EnemyClickEventName, GetCombatantId());
}

void CharacterStatusEffect::OnTapAndHold() {
  Events().TriggerEvent(BattleUIController::EnemyTapAndHoldEventName, GetCombatantId());
}
