#include "game/battle/hud/AffinityWheelCombatHud.h"

#include "engine/toolkit/Label.h"
#include "engine/toolkit/Tweens.h"
#include "game/battle/BattleKind.h"
#include "game/battle/hud/AffinityWheelHub.h"
#include "game/battle/hud/AffinityWheelPopup.h"
#include "game/battle/hud/BattleUIController.h"
#include "game/combat/sim/BattleInstance.h"
#include "game/combat/sim/BattleModel.h"
#include "game/combat/sim/CombatantInstance.h"
#include "game/combat/view/BattleManager.h"
#include "game/combat/view/arena/ArenaPerformer.h"
#include "game/combat/view/arena/WaveCounterUIController.h"
#include "game/combat/view/choreography/CameraNodes.h"
#include "game/common/App.h"
#include "game/common/OstrelApp.h"
#include "game/tutorial/cutscenes/CutsceneUIController.h"
#include "game/ui/framework/UIManager.h"
#include "game/ui/framework/tendrils/PopupManager.h"

namespace {

const Json::Registered<AffinityWheelCombatHud> registered;

using Cinematic = ChoreographyNodeCameraAnimation;

// "" if the battle shows the number of the wave.
std::string OwnCounter() {
  const Ref<BattleModel> model = App().GetBattleManager().BattleModel();
  const BattleInstance* battle = model ? model->CurrentBattleInstance() : nullptr;
  return battle ? BattleKind::Of(*battle).Counter() : "";
}

}  // namespace

void AffinityWheelCombatHud::Describe(Type<AffinityWheelCombatHud>& type) {
  type.Base<UIElement>();
  JSON_FIELDS(AffinityWheelCombatHud, AffinityWheel, WaveCount);
  type.Operation("OnAffinityClick", &AffinityWheelCombatHud::OnAffinityClick);
}

void AffinityWheelCombatHud::Show() {
  App().GetUIManager().Show(UIKey, {}, static_cast<int32_t>(UIGroupStack::ShowFlag::Overlay),
                            UILayerEnums::DefaultHUDLayer, nullptr, {},
                            static_cast<int32_t>(TendrilFlag::NoNavigation));
}

void AffinityWheelCombatHud::OnEnter(int32_t, const std::any&) {
  Listen(App().GetEventManager());
  SetWaveCount(OwnCounter());
  if (const CombatantInstance* acting = App().GetBattleUIController().GetActingCombatant())
    TakeUpTurn(*acting);
}

void AffinityWheelCombatHud::Listen(EventManager& events) {
  const auto takeTurn = [this](const BattleWords::Combatant& acting) {
    if (acting && !acting->IsDead()) AffinityWheel->SetupDamageType(acting->DamageType());
  };
  const auto hide = [this] { TweenAlpha::Begin(Owner(), 0, 0); };
  const auto show = [this] { TweenAlpha::Begin(Owner(), 0.14f, 1); };
  _heard.On(events, BattleWords::CombatantBeginsTurnEventName, {this, takeTurn});
  _heard.On(events, Cinematic::CinematicCameraStartedEvent, {this, hide});
  _heard.On(events, Cinematic::CinematicCameraEndedEvent, {this, show});
  _heard.On(events, CutsceneUIController::EVENT_CUTSCENE_STARTED, {this, hide});
  _heard.On(events, CutsceneUIController::EVENT_CUTSCENE_ENDED, {this, [show](bool) { show(); }});

  const auto showWave = [this](const ArenaPerformer::WaveNumber& number) {
    if (OwnCounter().empty()) SetWaveCount(WaveCounterUIController::TextOf(number.wave, number.waves));
  };
  const auto hideWave = [this] {
    if (OwnCounter().empty()) SetWaveCount("");
  };
  _heard.On(events, ArenaPerformer::ShowWaveCounterEvent, {this, showWave});
  _heard.On(events, ArenaPerformer::HideWaveCounterEvent, {this, hideWave});
}

// Restores the display after another screen has covered the battle.
void AffinityWheelCombatHud::TakeUpTurn(const CombatantInstance& acting) {
  AffinityWheel->SetupDamageType(acting.DamageType());
  const BattleModel& battle = acting.Battle();
  const auto waves = static_cast<int32_t>(battle.CurrentBattleInstance()->Encounters.size());
  if (OwnCounter().empty() && battle.CurrentEncounter < waves)
    SetWaveCount(WaveCounterUIController::TextOf(battle.CurrentEncounter, waves));
}

void AffinityWheelCombatHud::OnExit(int32_t) {
  _heard.End();
  if (!_popupId.empty()) App().GetPopupManager().CancelPopup(_popupId);
}

void AffinityWheelCombatHud::SetWaveCount(const std::string& text) {
  WaveCount->SetText(text);
  WaveCount->Owner().SetActive(!text.empty());  // together with its background
}

void AffinityWheelCombatHud::OnAffinityClick() {
  _popupId = AffinityWheelPopup::Show();
}
