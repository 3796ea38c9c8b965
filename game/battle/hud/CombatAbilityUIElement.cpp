#include "game/battle/hud/CombatAbilityUIElement.h"

#include "engine/toolkit/Label.h"
#include "engine/toolkit/Tweens.h"
#include "game/ui/kit/icons/SmartUITexture.h"
#include "game/ui/kit/tweens/ControlTweens.h"
#include "game/ui/kit/widgets/UIButton.h"

static const Json::Registered<CombatAbilityUIElement> registered;

void CombatAbilityUIElement::Describe(Type<CombatAbilityUIElement>& type) {
  type.Base<Component>();
  JSON_FIELDS(CombatAbilityUIElement, abilityIcon, cooldownCounter, cooldownFill, availableIndicator,
              CDAnimateTime, OrderingDelayTime, SelectedZOrderOffset);
}

void CombatAbilityUIElement::Setup(const std::string& iconName, int32_t cooldown, int32_t maxCooldown,
                                   int32_t index, bool enabled) {
  const bool isUsable = enabled && cooldown < 1;
  abilityIcon->SetTextureName(iconName);
  abilityIcon->SetDesaturated(!isUsable);
  cooldownCounter->SetText(cooldown < 1 ? "" : std::to_string(cooldown));
  if (!isUsable) Owner().Get<UIButtonSound>()->ClickSound = UIButtonSound::Sound::FalseTap;

  const float turn = 1 / static_cast<float>(std::max(maxCooldown, 0) + 1);
  cooldownFill->SetValue(cooldown < 1 ? 0 : static_cast<float>(cooldown + 1) * turn);
  Tween& shade = TweenProgressBar::Begin(*cooldownFill, CDAnimateTime, static_cast<float>(cooldown) * turn);
  shade.delay = static_cast<float>(index) * OrderingDelayTime;
  shade.method = TweenMethod::CubicOut;
}

void CombatAbilityUIElement::SetSelected(bool isSelected) {
  if (isSelected == IsCurrentlySelected()) return;
  availableIndicator->SetActive(isSelected);
  Owner().Get<UIButton>()->SetSpriteName(isSelected ? "abilityframe_combat_select" : "abilityframe_combat");
  Widget::AddDepth(Owner(), isSelected ? SelectedZOrderOffset : -SelectedZOrderOffset);
  TweenScale::Begin(Owner(), 0.12f, Vec3(isSelected ? 1.14f : 1)).method = TweenMethod::CubicOut;
}
