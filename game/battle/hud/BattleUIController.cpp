#include "game/battle/hud/BattleUIController.h"

#include "engine/objects/Layout.h"
#include "engine/toolkit/Touch.h"
#include "game/alliance/chat/ChatCombatHub.h"
#include "game/alliance/chat/ChatManager.h"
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
#include "game/combat/view/BattleManager.h"
#include "game/combat/view/BattleStage.h"
#include "game/combat/view/TacticalPerformer.h"
#include "game/common/Managed.h"
#include "game/data/config/GlobalConfigManager.h"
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

}  // namespace

BattleUIController& OstrelApp::GetBattleUIController() const {
  return managed.Of(*this);
}

const CombatantInstance* ShowValidTargetEventData::Find(const std::string& combatantId) const {
  return FindById(ValidTargetsCombatantList, combatantId);
}

void BattleUIController::Setup(OstrelApp& app) {
  _app = &app;
  Listen();
  // The game may have been closed during a battle that was fast or paused.
  SetSpeed(app.GetGlobalConfig().combatAnimationSpeedNormal);
}

void BattleUIController::Listen() {
  EventManager& events = Events();
  _heard.On(events, BattleWords::CombatBeginEvent, {this, &BattleUIController::OnCombatBegin});
  // This comes first. If there is a closing scene, the buttons would come back between the two events.
  _heard.On(events, BattleWords::AllCombatPerformanceEndedEventName, {this, [this] { CloseScreens(); }});
  _heard.On(events, BattleWords::CombatFinishEvent, {this, &BattleUIController::CloseScreens});
  _heard.On(events, BattleWords::BattleWillFinishEvent, {this, &BattleUIController::OnBattleWillFinish});

  const auto suppress = [this](const bool& isSuppressed) { _suppressBattleUI = isSuppressed; };
  const auto cancel = [this] {
    _suppressBattleUI = true;
    DestroyAllBars();
  };
  using Spawner = TacticalPerformerSpawner;
  _heard.On(events, SuppressBattleUIEventName, {this, suppress});
  _heard.On(events, BattleWords::CombatCancelEventName, {this, cancel});
  _heard.On(events, Spawner::PerformerSpawnedEvent, {this, &BattleUIController::OnPerformerSpawned});
  _heard.On(events, Spawner::PerformerDespawnedEvent, {this, &BattleUIController::OnPerformerDespawned});

  const auto takeTurn = [this](const BattleWords::Combatant& acting) { _currentCombatantId = acting->Id(); };
  const auto chooseNone = [this] { ChooseMove(""); };
  const auto chooseAgain = [this] { ChooseMove(_abilityProtoId); };
  const auto finishChoice = [this] {
    ChooseMove("");
    _hints.OnTargetChosen();
  };
  _heard.On(events, BattleWords::CombatantBeginsTurnEventName, {this, takeTurn});
  _heard.On(events, BattleWords::ShouldSelectAbilityEvent, {this, &BattleUIController::OfferMoves});
  _heard.On(events, BattleWords::ShouldSelectTargetEvent, {this, &BattleUIController::ChooseMove});
  _heard.On(events, BattleWords::ResetSelectTargetEvent, {this, chooseAgain});
  _heard.On(events, EnemyClickEventName, {this, &BattleUIController::OnEnemyClick});
  _heard.On(events, EnemyTapAndHoldEventName, {this, &BattleUIController::OnEnemyTapAndHold});
  _heard.On(events, BattleWords::ValidSelectionEvent, {this, finishChoice});
  _heard.On(events, BattleWords::TriggerRecallEvent, {this, chooseNone});
}

void BattleUIController::Teardown() {
  if (!_app) return;
  _abilitySelectorUI = nullptr;
  _heard.End();
  RestoreSpeed();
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

// --- a battle's beginning and end

void BattleUIController::OnCombatBegin() {
  if (BattleModel::IsBattleHeadless() || _suppressBattleUI) return;
  _isInBattle = true;
  _currentCombatantId.clear();
  _abilityProtoId.clear();
  _abilitySelectorUI = CombatAbilityUISelectorStateWrapper::Open(*_app);
  AffinityWheelCombatHud::Show();
  if (_app->GetProfile().ChatManager().IsChatProfileEnable()) ChatCombatHub::Show();
  AbilitySelectRing::Show(Events(), *_app->GetBattleManager().Stage());
  TakeUpControls();
}

// Otherwise they would come back when the player leaves the result screen.
void BattleUIController::CloseScreens() {
  EndPause();
  if (!std::exchange(_abilitySelectorUI, nullptr)) return;
  for (const char* key : {CombatAbilityUISelectorStateWrapper::UIKey, AffinityWheelCombatHud::UIKey,
                          BattleControlsHub::UIKey, ChatCombatHub::UIKey}) {
    _app->GetUIManager().KillLastUI(key);
  }
}

void BattleUIController::OnBattleWillFinish() {
  DestroyAllBars();
  _app->GetPopupManager().CancelPopup(std::exchange(_statusEffectPopup, ""));
  RestoreSpeed();
}

// --- the bars over the performers

using Performer = TacticalPerformerSpawner::TacticalPerformerSpawnerData;

void BattleUIController::OnPerformerSpawned(const Performer& performer) {
  const CombatantInstance* combatant = GetCombatantInstance(performer.CombatantID);
  if (_suppressBattleUI || !performer.Model3D || !combatant) return;
  if (const Ref<Object> node = performer.Model3D->FindChild(TacticalPerformer::HealthBarNode))
    node->SetLocalPosition(node->LocalPosition() + combatant->GetHealthBarOffset());

  const CombatHudElement::Bearer bearer{*combatant, *performer.Model3D, Model()->GetAverageMaxHealth()};
  for (const char* layout : elementLayouts)
    _hudElements.emplace_back(Layout::Show(layout)->Get<CombatHudElement>())->AttachToCombatant(bearer);
}

void BattleUIController::OnPerformerDespawned(const Performer& performer) {
  if (_suppressBattleUI) return;
  for (const Ref<CombatHudElement>& element : _hudElements) {
    if (element && element->GetCombatantId() == performer.CombatantID) Object::Destroy(&element->Owner());
  }
  std::erase(_hudElements, nullptr);
}

void BattleUIController::DestroyAllBars() {
  for (const Ref<CombatHudElement>& element : std::exchange(_hudElements, {})) {
    if (element) Object::Destroy(&element->Owner());
  }
}

// --- a turn of the player

void BattleUIController::OfferMoves(const BattleWords::Combatant& asked) {
  _abilityProtoId.clear();
  Events().QueueEvent(OpenAbilitySelectUIEvent, {AbilitiesOf(*asked), asked->Id()});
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

// Points at the target for new players, and selects it for a gamepad that is not on a target yet.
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
