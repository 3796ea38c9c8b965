#include "game/battle/TurnBasedCombatCameraIntroState.h"

#include "engine/objects/World.h"
#include "game/assets/audio/MusicManager.h"
#include "game/battle/TurnBasedCombatState.h"
#include "game/combat/sim/BattleInstance.h"
#include "game/combat/view/EncounterNodes.h"
#include "game/combat/view/camera/CombatCamera.h"
#include "game/combat/view/camera/CombatCameraNode.h"
#include "game/combat/view/camera/CombatCameraZoomStrategy.h"
#include "game/common/OstrelApp.h"
#include "game/data/records/ArenaPrototype.h"
#include "game/data/records/ProtoDBManager.h"
#include "game/tutorial/TextScrollManager.h"

static const Json::Registered<TurnBasedCombatCameraIntroState> registered;

// Chooses the layout, and moves the camera to the start of its flight into the arena.
static void SetUpArena(const BattleInstance* battle) {
  const Ref<EncounterNodes> nodes = World::FindFirst<EncounterNodes>();
  if (nodes) nodes->Setup(battle);
  const Ref<CombatCamera> camera = World::FindFirst<CombatCamera>();
  if (!camera) return;
  if (!camera->IsSetup()) camera->Setup();
  camera->SwitchMode(CombatCamera::Key::Tactical);
  const Ref<TacticalEncounterLayout> layout = nodes ? nodes->SelectedLayout() : nullptr;
  if (layout && layout->introCameraPosition)
    camera->SetTargetPose(CameraPose::Of(*layout->introCameraPosition));
}

// Points the camera at the arena's view for the text, if there is one.
static void LookAwayForTheText() {
  const Ref<CombatCamera> camera = World::FindFirst<CombatCamera>();
  if (!camera) return;
  camera->SwitchMode(CombatCamera::Key::Zoom);
  for (const Ref<CombatCameraNode>& node : World::FindAll<CombatCameraNode>()) {
    if (node->Owner().Name() == "TextScrollCameraNode")
      As<CombatCameraZoomStrategy>(camera->GetStrategy(CombatCamera::Key::Zoom))->Snap(*node);
  }
}

void TurnBasedCombatCameraIntroState::OnStateEntered(const std::any& param) {
  _battle = Parameter::Record<BattleInstance>(param);
  SetUpArena(_battle.get());
  const ProtoDBManager& protoDB = App().GetProtoDB();
  const auto design =
      _battle ? protoDB.GetPrototype<ScriptedBattlePrototype>(_battle->ScriptedBattle) : nullptr;
  if (!design) return SwitchToCombatState();

  if (const auto arena = protoDB.GetPrototype<ArenaPrototype>(design->Arena)) PlayMusic(*arena);
  if (design->TextScroll.empty()) return SwitchToCombatState();
  LookAwayForTheText();
  _textScroll = design->TextScroll;
}

// Not in OnStateEntered: a new scene fades in after that, and would show the arena before the text.
void TurnBasedCombatCameraIntroState::OnUpdate() {
  if (_textScroll.empty()) return;
  App().GetTextScrollManager().PlayTextScroll(std::exchange(_textScroll, ""),
                                              {this, &TurnBasedCombatCameraIntroState::SwitchToCombatState},
                                              true, false, true);
}

void TurnBasedCombatCameraIntroState::OnStateExited() {
  _battle = nullptr;
  _textScroll.clear();
}

void TurnBasedCombatCameraIntroState::PlayMusic(const ArenaPrototype& arena) const {
  constexpr float fade = 3;
  if (arena.MusicTrackAsset.empty()) return;
  App().GetMusicManager().PlayMusic(arena.MusicTrackAsset, true, fade, arena.MusicVolumePercent, true);
}

void TurnBasedCombatCameraIntroState::SwitchToCombatState() {
  App().SwitchToState(TurnBasedCombatState::StateKey, _battle);
}
