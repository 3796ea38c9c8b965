#include "game/battle/hud/BattleUIController.h"

#include "engine/objects/Layout.h"
#include "engine/toolkit/Touch.h"
#include "game/alliance/chat/ChatCombatHub.h"
#include "game/alliance/chat/ChatManager.h"
#include "game/battle/BattleManager.h"
#include "game/battle/hud/AffinityWheelCombatHud.h"
#include "game/battle/hud/BattleControlsHub.h"
#include "game/battle/hud/CharacterStatusEffect.h"
#include "game/battle/hud/CombatAbilityUISelectorStateWrapper.h"
#include "game/battle/hud/StatusEffectPopupHub.h"
#include "game/cellar/Files.h"
#include "game/cellar/LoggingManager.h"
#include "game/combat/sim/BattleModel.h"
#include "game/combat/sim/TargetUtils.h"
#include "game/combat/view/AbilitySelectRing.h"
#include "game/combat/view/TacticalPerformer.h"
#include "game/combat/view/TacticalPerformerSpawner.h"
#include "game/common/Managed.h"
#include "game/profile/Profile.h"
#include "game/ui/framework/UIManager.h"
#include "game/ui/framework/tendrils/PopupManager.h"

namespace {

const Managed<BattleUIController> managed({.madeAnew = true,
                                           .setUp = &BattleUIController::Setup,
                                           .tearDown = &BattleUIController::Teardown});

constexpr const char* elementLayouts[] = {
    Files::healthBar, Files::speedBar, Files::shieldbar, Files::statusEffect, Files::affinityMatchDoinker,
    Files::combatText};

constexpr std::string_view heard[] = {
    BattleWords::CombatBeginEvent.name,
    BattleWords::CombatFinishEvent.name,
    BattleWords::BattleWillFinishEvent.name,
    BattleWords::CombatCancelEventName.name,
    BattleUIController::SuppressBattleUIEventName.name,
    TacticalPerformerSpawner::PerformerSpawnedEvent.name,
    TacticalPerformerSpawner::PerformerDespawnedEvent.name,
    BattleWords::CombatantBeginsTurnEventName.name,
    BattleWords::ShouldSelectAbilityEvent.name,
    BattleWords::ShouldSelectTargetEvent.name,
    BattleWords::ResetSelectTargetEvent.name,
    BattleWords::ValidSelectionEvent.name,
    BattleWords::TriggerRecallEvent.name,
    BattleUIController::EnemyClickEventName.name,
    BattleUIController::EnemyTapAndHoldEventName.name,
};

}  // namespace

BattleUIController& OstrelApp::GetBattleUIController() const {
  return managed.Of(*this);
}

const CombatantInstance* ShowValidTargetEventData::Find(const std::string& combatantId) const {
  return FindById(ValidTargetsCombatantList, combatantId);
}

void BattleUIController::Setup(OstrelApp& app) {
  _app = &app;
  for (const std::string_view name : heard) Events().AddListener(this, name);
}

void BattleUIController::Teardown() {
  if (!_app) return;
  _abilitySelectorUI = nullptr;
  for (const std::string_view name : heard) Events().DetachListener(this, name);
  StoreFastForward();
  DestroyAllBars();
  _battleControlStates = {};
  _app = nullptr;
}

Ref<BattleModel> BattleUIController::Model() const {
  return _app->GetBattleManager().BattleModel();
}

EventManager& BattleUIController::Events() const {
  return _app->GetEventManager();
}

CombatantInstance* BattleUIController::GetCombatantInstance(const std::string& combatantId) const {
  return Model() ? Model()->GetCombatantInstance(combatantId) : nullptr;
}

std::string BattleUIController::GetEnemyId(int32_t index) const {
  const Borrowed<CombatantList> enemies;
  if (Model()) Model()->GetAllCurrentCombatants(*enemies);
  std::erase_if(*enemies, std::mem_fn(&CombatantInstance::IsUserTeam));
  return index >= 0 && index < std::ssize(*enemies) ? enemies->at(index)->Id() : "";
}

bool BattleUIController::isEnemyDead(int32_t index) const {
  const CombatantInstance* enemy = GetCombatantInstance(GetEnemyId(index));
  return enemy && enemy->IsDead();
}

bool BattleUIController::HandleEvent(const IEvent& event) {
  if (event.Is(BattleWords::CombatBeginEvent)) OnCombatBegin();
  if (event.Is(BattleWords::CombatFinishEvent)) CloseScreens();
  if (event.Is(BattleWords::BattleWillFinishEvent)) OnBattleWillFinish();
  HandlePerformers(event);
  HandleTurn(event);
  return false;
}

// --- a battle's beginning and end

void BattleUIController::OnCombatBegin() {
  if (BattleModel::IsBattleHeadless() || _suppressBattleUI) return;
  _isInBattle = true;
  _currentCombatantId.clear();
  _abilityProtoId.clear();
  _abilitySelectorUI = CombatAbilityUISelectorStateWrapper::Open(*_app);
  AffinityWheelCombatHud::Show();
  if (_app->GetProfile().ChatManager().IsChatProfileEnable()) ChatCombatHub::Show();
  AbilitySelectRing::Show(Events(), *Model());
  TakeUpControls();
}

// Or they would wake when the screen of the result is left.
void BattleUIController::CloseScreens() {
  if (!std::exchange(_abilitySelectorUI, nullptr)) return;
  if (GetBattleControl(BattleControl::Pause)) BattleControlToggle(BattleControl::Pause);
  for (const char* key : {CombatAbilityUISelectorStateWrapper::UIKey, AffinityWheelCombatHud::UIKey,
                          BattleControlsHub::UIKey, ChatCombatHub::UIKey}) {
    _app->GetUIManager().KillLastUI(key);
  }
}

void BattleUIController::OnBattleWillFinish() {
  DestroyAllBars();
  _app->GetPopupManager().CancelPopup(std::exchange(_statusEffectPopup, ""));
  StoreFastForward();
}

// --- what hangs over the performers

void BattleUIController::HandlePerformers(const IEvent& event) {
  if (const bool* suppress = event.Read(SuppressBattleUIEventName)) _suppressBattleUI = *suppress;
  if (event.Is(BattleWords::CombatCancelEventName)) {
    _suppressBattleUI = true;
    DestroyAllBars();
  }
  if (_suppressBattleUI) return;
  if (const auto* performer = event.Read(TacticalPerformerSpawner::PerformerSpawnedEvent)) {
    if (performer->Model3D) OnPerformerSpawned(performer->CombatantID, *performer->Model3D);
  }
  if (const auto* performer = event.Read(TacticalPerformerSpawner::PerformerDespawnedEvent))
    OnPerformerDespawned(performer->CombatantID);
}

void BattleUIController::OnPerformerSpawned(const std::string& combatantId, Object& model3D) {
  const CombatantInstance* combatant = GetCombatantInstance(combatantId);
  if (!combatant) return;
  if (const Ref<Object> node = model3D.FindChild(TacticalPerformer::HealthBarNode))
    node->SetLocalPosition(node->LocalPosition() + combatant->GetHealthBarOffset());

  const CombatHudElement::Bearer bearer{*combatant, model3D, Model()->GetAverageMaxHealth()};
  for (const char* layout : elementLayouts)
    _hudElements.emplace_back(Layout::Show(layout)->Get<CombatHudElement>())->AttachToCombatant(bearer);
}

void BattleUIController::OnPerformerDespawned(const std::string& combatantId) {
  for (const Ref<CombatHudElement>& element : _hudElements) {
    if (element && element->GetCombatantId() == combatantId) Object::Destroy(&element->Owner());
  }
  std::erase(_hudElements, nullptr);
}

void BattleUIController::DestroyAllBars() {
  for (const Ref<CombatHudElement>& element : std::exchange(_hudElements, {})) {
    if (element) Object::Destroy(&element->Owner());
  }
}

// --- a turn of the player

void BattleUIController::HandleTurn(const IEvent& event) {
  if (const auto* acting = event.Read(BattleWords::CombatantBeginsTurnEventName)) {
    _currentCombatantId = (*acting)->Id();
  } else if (const auto* asked = event.Read(BattleWords::ShouldSelectAbilityEvent)) {
    _abilityProtoId.clear();
    Events().QueueEvent(OpenAbilitySelectUIEvent, {AbilitiesOf(**asked), (*asked)->Id()});
  } else if (const std::string* moveId = event.Read(BattleWords::ShouldSelectTargetEvent)) {
    ChooseMove(*moveId);
  } else if (event.Is(BattleWords::ResetSelectTargetEvent)) {
    ChooseMove(_abilityProtoId);
  } else if (const std::string* tapped = event.Read(EnemyClickEventName)) {
    OnEnemyClick(*tapped);
  } else if (const std::string* held = event.Read(EnemyTapAndHoldEventName)) {
    OnEnemyTapAndHold(*held);
  } else if (event.Is(BattleWords::ValidSelectionEvent)) {
    ChooseMove("");
    _hints.OnTargetChosen();
  } else if (event.Is(BattleWords::TriggerRecallEvent)) {
    ChooseMove("");
  }
}

std::vector<AbilityElementData> BattleUIController::AbilitiesOf(CombatantInstance& combatant) {
  const Borrowed<CombatantInstance::MoveEntries> moves;
  const Borrowed<CombatantList> everybody;
  combatant.FindSelectableMoves(*moves);
  combatant.Battle().GetAllCurrentCombatants(*everybody);

  std::vector<AbilityElementData> abilities;
  for (const std::shared_ptr<MoveInstance>& move : *moves) {
    if (move->MoveData()->IsLockedByRank(combatant.Rank())) continue;
    abilities.push_back({move, move->CurrentCooldown(), move->GetAdjustedCooldown(combatant, *everybody),
                         move->GetMoveStatus(combatant, *everybody).IsEnabled()});
  }
  return abilities;
}

ShowValidTargetEventData BattleUIController::TargetsOf(CombatantInstance& attacker,
                                                       const std::string& moveId) {
  ShowValidTargetEventData targets{.attackerCombatant = &attacker};
  const std::shared_ptr<MoveInstance> move = moveId.empty() ? nullptr : attacker.GetMoveById(moveId);
  if (!move) return targets;
  const Borrowed<CombatantList> everybody;
  attacker.Battle().GetAllCurrentCombatants(*everybody);
  TargetUtils::FindTargetsOf(*move, attacker, *everybody, targets.ValidTargetsCombatantList);
  targets.targetsDead = move->FirstAbilityTargetsDead();
  return targets;
}

void BattleUIController::ChooseMove(const std::string& moveId) {
  _abilityProtoId = moveId;
  CombatantInstance* attacker = GetCombatantInstance(_currentCombatantId);
  if (!attacker) return;
  const ShowValidTargetEventData targets = TargetsOf(*attacker, _abilityProtoId);
  Events().TriggerEvent(ShowValidTargetEvent, targets);
  if (!targets.ValidTargetsCombatantList.empty())
    OfferTarget(targets.ValidTargetsCombatantList.front()->Id());
}

// To a newcomer, and to a gamepad that is not on a target already.
void BattleUIController::OfferTarget(const std::string& combatantId) {
  const Ref<Object> selected = Touch::Selected();
  const Ref<CharacterStatusEffect> aimedAt = selected ? selected->Get<CharacterStatusEffect>() : nullptr;
  const bool needsAim =
      Input::Scheme() == ControlScheme::Controller && !(aimedAt && aimedAt->IsValidTarget());
  for (const Ref<CombatHudElement>& element : _hudElements) {
    const Ref<CharacterStatusEffect> target = As<CharacterStatusEffect>(element);
    if (!target || target->GetCombatantId() != combatantId) continue;
    if (needsAim) Touch::Select(&target->Owner());
    _hints.PointAtTarget(target->Model3D(), target->Owner());
  }
}

void BattleUIController::OnEnemyClick(const std::string& enemyId) {
  if (_abilityProtoId.empty())
    return LoggingManager::LogError("BattleUIController no abilityProtoId selected to Click on an enemy");
  Events().TriggerEvent(BattleWords::DidSelectAbilityAndEnemyEvent,
                        {_currentCombatantId, enemyId, _abilityProtoId});
}

void BattleUIController::OnEnemyTapAndHold(const std::string& combatantId) {
  if (CombatantInstance* combatant = GetCombatantInstance(combatantId))
    _statusEffectPopup = StatusEffectPopupHub::ShowPopup(*combatant);
}
