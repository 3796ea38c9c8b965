#include "game/battle/hud/CombatAbilityUISelectorStateWrapper.h"

#include "game/cellar/BattleWords.h"
#include "game/combat/view/arena/ArenaPerformer.h"
#include "game/common/OstrelApp.h"
#include "game/ui/framework/UIManager.h"
#include "game/ui/framework/tendrils/TendrilManager.h"
#include "game/ui/framework/tendrils/UIScreenTendril.h"

std::shared_ptr<CombatAbilityUISelectorStateWrapper> CombatAbilityUISelectorStateWrapper::Open(
    OstrelApp& app) {
  const auto wrapper = std::make_shared<CombatAbilityUISelectorStateWrapper>(app.GetEventManager());
  TendrilCollection& screens = app.GetUIManager().GetTendrilManager().GetCurrentOrPushNewWithId("Battle");
  screens.GetTendril<UIScreenTendril>("Battle UI").OpenOverlay(UIKey, wrapper, UILayerEnums::DefaultHUDLayer);
  return wrapper;
}

CombatAbilityUISelectorStateWrapper::CombatAbilityUISelectorStateWrapper(EventManager& events) {
  _heard.OnAny(
      events,
      {BattleUIController::OpenAbilitySelectUIEvent.name, BattleWords::DidSelectAbilityAndEnemyEvent.name,
       BattleWords::CombatantBeginsTurnEventName.name, BattleWords::InvalidSelectionEvent.name,
       BattleWords::ShouldSelectTargetEvent.name, BattleWords::ValidSelectionEvent.name,
       BattleWords::ChangeAutoModeEvent.name, BattleWords::TriggerRecallEvent.name,
       ArenaPerformer::HideWaveCounterEvent.name},
      {this, &CombatAbilityUISelectorStateWrapper::Follow});
}

void CombatAbilityUISelectorStateWrapper::Follow(const IEvent& event) {
  if (const auto* offer = event.Read(BattleUIController::OpenAbilitySelectUIEvent)) {
    State.visible = true;
    State.abilityData = *offer;
  } else if (const std::string* moveId = event.Read(BattleWords::ShouldSelectTargetEvent)) {
    State.activeAbilityId = *moveId;
  } else if (const auto* acting = event.Read(BattleWords::CombatantBeginsTurnEventName)) {
    State.combatant = *acting;
  } else if (const bool* isAuto = event.Read(BattleWords::ChangeAutoModeEvent)) {
    if (*isAuto) State.visible = false;
  } else if (event.Is(ArenaPerformer::HideWaveCounterEvent)) {
    State.combatant.reset();  // otherwise, the name of an enemy who fell in its own turn would stay
  } else {
    State.visible = event.Is(BattleWords::InvalidSelectionEvent);
  }
  onEvent(event);
}
