#include "game/battle/hud/CombatAbilityUISelectorStateWrapper.h"

#include "game/cellar/BattleWords.h"
#include "game/common/OstrelApp.h"
#include "game/ui/framework/UIManager.h"
#include "game/ui/framework/tendrils/TendrilManager.h"
#include "game/ui/framework/tendrils/UIScreenTendril.h"

namespace {

constexpr std::string_view heard[] = {
    BattleUIController::OpenAbilitySelectUIEvent.name,
    BattleWords::DidSelectAbilityAndEnemyEvent.name,
    BattleWords::CombatantBeginsTurnEventName.name,
    BattleWords::InvalidSelectionEvent.name,
    BattleWords::ShouldSelectTargetEvent.name,
    BattleWords::ValidSelectionEvent.name,
    BattleWords::ChangeAutoModeEvent.name,
    BattleWords::TriggerRecallEvent.name,
};

}  // namespace

std::shared_ptr<CombatAbilityUISelectorStateWrapper> CombatAbilityUISelectorStateWrapper::Open(
    OstrelApp& app) {
  const auto wrapper = std::make_shared<CombatAbilityUISelectorStateWrapper>(app.GetEventManager());
  TendrilCollection& screens = app.GetUIManager().GetTendrilManager().GetCurrentOrPushNewWithId("Battle");
  screens.GetTendril<UIScreenTendril>("Battle UI").OpenOverlay(UIKey, wrapper, UILayerEnums::DefaultHUDLayer);
  return wrapper;
}

CombatAbilityUISelectorStateWrapper::CombatAbilityUISelectorStateWrapper(EventManager& events)
    : _events(&events) {
  for (const std::string_view name : heard) events.AddListener(this, name);
}

CombatAbilityUISelectorStateWrapper::~CombatAbilityUISelectorStateWrapper() {
  if (!_events) return;
  for (const std::string_view name : heard) _events->DetachListener(this, name);
}

bool CombatAbilityUISelectorStateWrapper::HandleEvent(const IEvent& event) {
  if (const auto* offer = event.Read(BattleUIController::OpenAbilitySelectUIEvent)) {
    State.visible = true;
    State.abilityData = *offer;
  } else if (const std::string* moveId = event.Read(BattleWords::ShouldSelectTargetEvent)) {
    State.activeAbilityId = *moveId;
  } else if (const auto* acting = event.Read(BattleWords::CombatantBeginsTurnEventName)) {
    State.combatant = *acting;
  } else if (const bool* isAuto = event.Read(BattleWords::ChangeAutoModeEvent)) {
    if (*isAuto) State.visible = false;
  } else {
    State.visible = event.Is(BattleWords::InvalidSelectionEvent);
  }
  onEvent(event);
  return false;
}
