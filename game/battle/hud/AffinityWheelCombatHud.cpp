#include "game/battle/hud/AffinityWheelCombatHud.h"

#include "engine/toolkit/Label.h"
#include "engine/toolkit/Tweens.h"
#include "game/battle/BattleManager.h"
#include "game/battle/hud/AffinityWheelHub.h"
#include "game/battle/hud/AffinityWheelPopup.h"
#include "game/battle/hud/BattleUIController.h"
#include "game/battle/hud/WaveCounterUIController.h"
#include "game/cellar/LocalizationManager.h"
#include "game/combat/sim/BattleInstance.h"
#include "game/combat/sim/BattleModel.h"
#include "game/combat/sim/CombatantInstance.h"
#include "game/combat/view/arena/ArenaPerformer.h"
#include "game/combat/view/choreography/CameraNodes.h"
#include "game/common/OstrelApp.h"
#include "game/survival/SurvivalModeManager.h"
#include "game/ui/framework/UIManager.h"
#include "game/ui/framework/tendrils/PopupManager.h"

namespace {

const Json::Registered<AffinityWheelCombatHud> registered;

using Cinematic = ChoreographyNodeCameraAnimation;

constexpr std::string_view heard[] = {
    BattleWords::CombatantBeginsTurnEventName.name, Cinematic::CinematicCameraStartedEvent.name,
    Cinematic::CinematicCameraEndedEvent.name,      ArenaPerformer::ShowWaveCounterEvent.name,
    ArenaPerformer::HideWaveCounterEvent.name,
};

// In the survival mode the threats of the day are counted, not the waves; "" elsewhere.
std::string ThreatCount() {
  const OstrelApp& app = *OstrelApp::Instance();
  const Ref<BattleModel> model = app.GetBattleManager().BattleModel();
  if (!model || !model->CurrentBattleInstance() || !model->CurrentBattleInstance()->IsSurvivalMode) return "";
  const SurvivalModeManager& run = app.GetSurvivalModeManager();
  return app.GetLocalizationManager().T(
      "tf_survival_battle_node_count",
      {{"0", std::to_string(run.NumNodesCleared + 1)}, {"1", std::to_string(run.TotalNodes())}});
}

}  // namespace

void AffinityWheelCombatHud::Describe(Type<AffinityWheelCombatHud>& type) {
  type.Base<UIElement>();
  JSON_FIELDS(AffinityWheelCombatHud, AffinityWheel, WaveCount);
  type.Operation("OnAffinityClick", &AffinityWheelCombatHud::OnAffinityClick);
}

void AffinityWheelCombatHud::Show() {
  OstrelApp::Instance()->GetUIManager().Show(UIKey, {}, static_cast<int32_t>(UIGroupStack::ShowFlag::Overlay),
                                             UILayerEnums::DefaultHUDLayer, nullptr, {},
                                             static_cast<int32_t>(TendrilFlag::NoNavigation));
}

void AffinityWheelCombatHud::OnEnter(int32_t, const std::any&) {
  _events = &OstrelApp::Instance()->GetEventManager();
  for (const std::string_view name : heard) _events->AddListener(this, name);
  SetWaveCount(ThreatCount());
  if (const CombatantInstance* acting = OstrelApp::Instance()->GetBattleUIController().GetActingCombatant())
    TakeUpTurn(*acting);
}

// After another screen has covered the battle.
void AffinityWheelCombatHud::TakeUpTurn(const CombatantInstance& acting) {
  AffinityWheel->SetupDamageType(acting.DamageType());
  const BattleModel& battle = acting.Battle();
  const auto waves = static_cast<int32_t>(battle.CurrentBattleInstance()->Encounters.size());
  if (ThreatCount().empty() && battle.CurrentEncounter < waves)
    SetWaveCount(WaveCounterUIController::TextOf(battle.CurrentEncounter, waves));
}

void AffinityWheelCombatHud::OnExit(int32_t) {
  if (!_events) return;
  for (const std::string_view name : heard) _events->DetachListener(this, name);
  if (!_popupId.empty()) OstrelApp::Instance()->GetPopupManager().CancelPopup(_popupId);
}

bool AffinityWheelCombatHud::HandleEvent(const IEvent& event) {
  if (const auto* acting = event.Read(BattleWords::CombatantBeginsTurnEventName)) {
    if (*acting && !(*acting)->IsDead()) AffinityWheel->SetupDamageType((*acting)->DamageType());
  }
  if (event.Is(Cinematic::CinematicCameraStartedEvent)) TweenAlpha::Begin(Owner(), 0, 0);
  if (event.Is(Cinematic::CinematicCameraEndedEvent)) TweenAlpha::Begin(Owner(), 0.14f, 1);
  if (!ThreatCount().empty()) return false;
  if (const auto* number = event.Read(ArenaPerformer::ShowWaveCounterEvent))
    SetWaveCount(WaveCounterUIController::TextOf(number->wave, number->waves));
  if (event.Is(ArenaPerformer::HideWaveCounterEvent)) SetWaveCount("");
  return false;
}

void AffinityWheelCombatHud::SetWaveCount(const std::string& text) {
  WaveCount->SetText(text);
  WaveCount->Owner().SetActive(!text.empty());  // with its plate
}

void AffinityWheelCombatHud::OnAffinityClick() {
  _popupId = AffinityWheelPopup::Show();
}
