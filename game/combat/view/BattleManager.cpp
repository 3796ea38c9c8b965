#include "game/combat/view/BattleManager.h"

#include "game/combat/sim/BattleInstance.h"
#include "game/combat/sim/BattleModel.h"
#include "game/combat/view/BattleStage.h"
#include "game/combat/view/EncounterNodes.h"
#include "game/combat/view/HeroPerformersUC.h"
#include "game/combat/view/TacticalPerformerSpawner.h"
#include "game/combat/view/animation/DynamicAnimationLoader.h"
#include "game/common/App.h"
#include "game/common/Managed.h"
#include "game/data/config/KnownIds.h"
#include "game/profile/Profile.h"
#include "game/render/vfx/VFXManager.h"
#include "game/tutorial/FTUEManager.h"

static const Managed<BattleManager> managed({.setUp = &BattleManager::Setup,
                                             .update = &BattleManager::OnUpdate,
                                             .tearDown = &BattleManager::Teardown});

BattleManager& OstrelApp::GetBattleManager() const {
  return managed.Of(*this);
}

BattleManager::BattleManager() = default;
BattleManager::~BattleManager() = default;

void BattleManager::Setup(OstrelApp& app) {
  _battleModel = std::make_unique<::BattleModel>(
      BattleServices{.design = app.GetProfile().Services().design,
                     .aiTuning = app.GetCombatAITuningDataManager(),
                     .events = app.GetEventManager(),
                     .options = &app.GetOptionsManager(),
                     .offerToTutorial = {this, &BattleManager::OfferToTutorial}});
  _stage = std::make_unique<BattleStage>();
  Listen(app.GetEventManager());
}

void BattleManager::Listen(EventManager& events) {
  const auto wait = [this] { _waitingForCombatTransitionToFinish = true; };
  const auto goOn = [this] { _waitingForCombatTransitionToFinish = false; };
  const auto recall = [this] {
    if (_sim) _sim->OnRecall();
  };
  _heard.On(events, CombatBeginEncounterEvent, {this, wait});
  _heard.On(events, CombatFinishedTransitionEvent, {this, goOn});
  _heard.On(events, SequenceBeginEventName, {this, [this] { SetActiveChoreos(_numActiveChoreos + 1); }});
  _heard.On(events, SequenceCompleteEventName, {this, [this] { SetActiveChoreos(_numActiveChoreos - 1); }});
  _heard.On(events, TriggerRecallEvent, {this, recall});
  _heard.On(events, BattleFinishedEventName, {this, &BattleManager::OnBattleFinished});
  _heard.On(events, CombatCancelEventName, {this, &BattleManager::Teardown});
}

void BattleManager::Teardown() {
  _heard.End();
  TeardownBattle();
  _stage.reset();
  _battleModel.reset();
  _currentBattleInstance.reset();
}

Ref<BattleModel> BattleManager::BattleModel() const {
  return _battleModel.get();
}

Ref<BattleStage> BattleManager::Stage() const {
  return _stage.get();
}

// --- the beginning

void BattleManager::PrepareBattle(const BattleInstance& battleInstance) {
  ::BattleModel& model = *BattleModel();
  const bool autoPlay =
      !battleInstance.IsSurvivalMode && !battleInstance.IsPVP && model.GetPlayerPrefsAutoPlay();
  TeardownBattle();

  _currentBattleInstance = std::make_unique<BattleInstance>(
      battleInstance.Save(), model.Design(),
      autoPlay ? CharacterControllerType::PlayerAICharacterController : battleInstance.AttackerController,
      battleInstance.DefenderController);
  _currentBattleInstance->IsFakeBattle = battleInstance.IsFakeBattle;
  model.OnStartBattle(*_currentBattleInstance, autoPlay);
  _stage->Set(App(), model);
  SetActiveChoreos(0);
  _waitingForCombatTransitionToFinish = true;
}

void BattleManager::BeginBattle(const BattleInstance& battleInstance) {
  if (!::BattleModel::IsBattleHeadless()) SetUpSpawners(battleInstance.ScriptedBattle);
  App().GetEventManager().TriggerEvent(CombatBeginEvent);
  const float speed = _battleModel->GetPlayerPrefsAnimationSpeed();  // CombatBeginEvent has just restored it
  App().GetEventManager().TriggerEvent(ChangeAnimationSpeedEvent, speed);
}

void BattleManager::SetUpSpawners(const std::string& battleId) {
  if (!_stage->EncounterNodes())
    throw std::runtime_error("Battle model has invalid encounter nodes for battle " + battleId);
  const Ref<TacticalEncounterLayout> layout = _stage->SelectedLayout();
  if (!layout) throw std::runtime_error("Tactical Encounter was found to be null for battle " + battleId);
  VFXManager::SetGroundPoint(layout->GetBattleCenter());

  _performers = std::make_unique<HeroPerformersUC>(*_battleModel, *_stage);
  for (int32_t node = 0; node < layout->NumEncounterNodes(); ++node) {
    const Ref<TacticalPerformerSpawner> spawner = layout->GetNodeSpawner(node);
    if (!spawner) {
      throw std::runtime_error("Spawner requested by battle " + battleId + " with node " +
                               std::to_string(node) + " Could not be found");
    }
    spawner->Setup(*_performers, App().GetQualitySettingsManager());
  }
}

// --- every frame

void BattleManager::OnUpdate() {
  if (_stage) _stage->BattleAssetManager().Update();
  if (_view) HandOverMove();
  if (_sim) _sim->Update();
  if (_view && _numActiveChoreos > 0) _view->Update();
}

void BattleManager::HandOverMove() {
  if (_waitingForCombatTransitionToFinish || _battleModel->IsMoveHistoryEmpty() ||
      !_battleModel->AcceptingInput() || !_view->CanExecuteMove()) {
    return;
  }
  _view->ExecuteMove(*_battleModel->PopMoveHistory());
}

void BattleManager::SetActiveChoreos(int32_t count) {
  _numActiveChoreos = std::max(count, 0);
  _battleModel->InputDesired = _numActiveChoreos == 0;
}

// --- the end

void BattleManager::OnBattleFinished() {
  App().GetVFXManager().ResetGroundPoint();
  App().GetEventManager().QueueEvent(BattleWillFinishEvent);
  App().GetEventManager().TriggerEvent(CombatFinishEvent);
  _battleModel->OnFinishBattle();
  _stage->Clear();
  TeardownBattle();
}

void BattleManager::OfferToTutorial(BattleResultData& results) {
  const bool isTaken =
      App().GetFTUEManager().TriggerEvent(results.Conquered ? "BattleSuccess" : "BattleFailed");
  // A battle that the server knows keeps its own result.
  if (!isTaken || !_battleModel->CurrentBattleInstance()->IsFakeBattle) return;
  results.ScriptedBattleID = KnownIds::Current().firstBattle;
  results.Rewards = ::BattleModel::GenerateFTUERewards(App().GetProfile());
}

void BattleManager::TeardownBattle() {
  _performers.reset();  // spawners and performers refer to it
  _sim.reset();
  _view.reset();
  if (_currentBattleInstance) _currentBattleInstance->Teardown();
  App().GetDynamicAnimationLoader().ReleaseAndReset();
}
