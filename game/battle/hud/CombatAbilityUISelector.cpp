#include "game/battle/hud/CombatAbilityUISelector.h"

#include "engine/toolkit/Grid.h"
#include "engine/toolkit/Label.h"
#include "engine/toolkit/Tweens.h"
#include "game/battle/hud/CombatAbilityUIElement.h"
#include "game/cellar/EventManager.h"
#include "game/cellar/FrameworkHelpers.h"
#include "game/cellar/LocalizationManager.h"
#include "game/combat/sim/CombatantInstance.h"
#include "game/common/App.h"
#include "game/common/OstrelApp.h"
#include "game/data/config/GlobalConfigManager.h"
#include "game/heroes/skills/HeroSkillTreeController.h"
#include "game/ui/kit/icons/SmartUITexture.h"
#include "game/ui/kit/widgets/HoldButtonElement.h"

namespace {

const Json::Registered<CombatAbilityUISelector> registered;

constexpr Vec3 shownAt{-5, 37, 0}, hiddenAt{-5, -120, 0};

const LocalizationManager& Texts() {
  return App().GetLocalizationManager();
}

std::string AimOf(const MoveInstance& move) {
  if (move.FirstAbilityTargetsDead()) return Texts().T("battle_aim_fallen");
  if (move.FirstAbilityTargetType() == AbilityTargetType::TargetSelf) return Texts().T("battle_aim_self");
  if (move.FirstAbilityTargetsFriendly())
    return move.FirstAbilityTargetAoE() ? Texts().T("battle_aim_friends") : Texts().T("battle_aim_friend");
  return move.FirstAbilityTargetAoE() ? Texts().T("battle_aim_enemies") : Texts().T("battle_aim_enemy");
}

}  // namespace

void CombatAbilityUISelector::Describe(Type<CombatAbilityUISelector>& type) {
  type.Base<UIElement>();
  JSON_FIELDS(CombatAbilityUISelector, abilityFramePrefab, abilityHostFrame, abilityPanel, popupBackground,
              grid, heroPortrait, heroName, moveName, moveAim, enemyName, enemySubname, popupTitle,
              popupLabel, popupCooldown);
}

void CombatAbilityUISelector::OnEnter(const std::shared_ptr<CombatAbilityUISelectorStateWrapper>& param) {
  _wrapper = param;
  _wrapper->onEvent = {this, &CombatAbilityUISelector::HandleEvent};
  if (State().visible) SetupAbilities();
  SetCombatantDetails();
  SetAbilityPanelVisibility(true);
}

void CombatAbilityUISelector::OnExit(int32_t) {
  if (_wrapper) _wrapper->onEvent = nullptr;
}

void CombatAbilityUISelector::HandleEvent(const IEvent& event) {
  if (event.Is(BattleUIController::OpenAbilitySelectUIEvent)) SetupAbilities();
  if (event.Is(BattleWords::ShouldSelectTargetEvent)) SetActiveAbility();
  SetCombatantDetails();
  SetAbilityPanelVisibility(false);
}

// --- showing

void CombatAbilityUISelector::SetupAbilities() {
  _abilityElements.clear();
  FrameworkHelpers::ClearChildrenUnderRootObject(grid->Owner());
  const CombatantInstance* hero =
      App().GetBattleUIController().GetCombatantInstance(State().abilityData.combatantID);
  if (!hero) return;
  ShowHero(*hero);

  const std::vector<AbilityElementData>& abilities = State().abilityData.abilities;
  for (const AbilityElementData& ability : abilities) AddButton(ability);
  abilityHostFrame->SetWidth(RoundToInt(grid->cellWidth) * static_cast<int32_t>(abilities.size()));
  grid->Reposition();

  if (App().GetBattleUIController().GetCurrentAbilityProtoId().empty()) {
    const auto usable = std::ranges::find_if(abilities, &AbilityElementData::enabled);
    if (usable != abilities.end()) OnSelectAbility(usable - abilities.begin());
  }
  SetActiveAbility();
  if (!abilities.empty()) FirstBattleHints::PointAtMove(_abilityElements.front()->Owner());
}

void CombatAbilityUISelector::AddButton(const AbilityElementData& ability) {
  const size_t index = _abilityElements.size();
  const Ref<Object> button = Object::Copy(*abilityFramePrefab, &grid->Owner());
  button->SetName(ability.move->Id());
  button->SetActive(true);
  _abilityElements.emplace_back(button->Get<CombatAbilityUIElement>())
      ->Setup(ability.move->MoveData()->Icon, ability.cooldown, ability.maxCooldown,
              static_cast<int32_t>(index), ability.enabled);
  button->Get<HoldButtonElement>()->RegisterHoldCallback(
      App().GetGlobalConfig().touchHoldTime, {this, [this, index] { OnTapAndHoldAbility(index); }},
      {this, &CombatAbilityUISelector::HidePopup}, {this, [this, index] { OnSelectAbility(index); }});
}

void CombatAbilityUISelector::ShowHero(const CombatantInstance& hero) {
  heroName->SetText(Texts().T(hero.Name()));
  if (const auto& view = hero.CharInstCache()->ViewEntry()) heroPortrait->SetTextureName(view->Portrait);
}

void CombatAbilityUISelector::SetActiveAbility() {
  for (size_t i = 0; i < _abilityElements.size(); ++i) {
    const AbilityElementData& ability = State().abilityData.abilities.at(i);
    const bool isChosen = ability.enabled && ability.move->Id() == State().activeAbilityId;
    _abilityElements[i]->SetSelected(isChosen);
    if (!isChosen) continue;
    moveName->SetText(Texts().T(ability.move->MoveData()->Name));
    moveAim->SetText(AimOf(*ability.move));
  }
}

void CombatAbilityUISelector::SetCombatantDetails() {
  const std::shared_ptr<CombatantInstance> acting = State().combatant.lock();
  const bool isEnemy = acting && !acting->IsUserTeam();
  enemyName->Owner().SetActive(isEnemy);
  if (!isEnemy) return;
  enemyName->SetText(Texts().T(acting->Name()));
  enemySubname->SetText(acting->SubName().empty() ? "" : Texts().T(acting->SubName()));
}

void CombatAbilityUISelector::SetAbilityPanelVisibility(bool force) {
  const bool visible = State().visible;
  if (std::exchange(_abilityShouldBeVisible, visible) == visible && !force) return;
  const float seconds = force ? 0 : 0.2f;
  TweenPosition::Begin(abilityPanel->Owner(), seconds, visible ? shownAt : hiddenAt).method =
      TweenMethod::CubicOut;
  TweenAlpha::Begin(abilityPanel->Owner(), seconds, visible);
  HidePopup();
}

// --- input. The bar ignores it while it slides out.

void CombatAbilityUISelector::OnSelectAbility(size_t index) {
  const AbilityElementData& ability = State().abilityData.abilities.at(index);
  if (!State().visible || !ability.enabled) return;
  if (ability.move->Id() != App().GetBattleUIController().GetCurrentAbilityProtoId())
    App().GetEventManager().TriggerEvent(BattleWords::ShouldSelectTargetEvent, ability.move->Id());
}

void CombatAbilityUISelector::OnTapAndHoldAbility(size_t index) {
  const CombatantInstance* hero =
      App().GetBattleUIController().GetCombatantInstance(State().abilityData.combatantID);
  if (!State().visible || !hero) return;
  const AbilityElementData& ability = State().abilityData.abilities.at(index);
  const MoveModel& move = *ability.move->MoveData();
  popupBackground->Owner().SetActive(true);
  popupTitle->SetText(Texts().T(move.Name));
  popupLabel->SetText(HeroSkillTreeController::GetPanelDescription(Texts(), *hero, move, false));
  popupCooldown->SetText(HeroSkillTreeController::GetRest(Texts(), ability.maxCooldown));
  popupBackground->Owner().GetInTree<Table>()->Reposition();
  FirstBattleHints::OnMoveHeld();
}

void CombatAbilityUISelector::HidePopup() {
  popupBackground->Owner().SetActive(false);
}
