#include "game/battle/TurnBasedCombatCameraIntroState.h"

#include "game/app/OstrelApp.h"
#include "game/assets/audio/MusicManager.h"
#include "game/battle/TurnBasedCombatState.h"
#include "game/combat/sim/BattleInstance.h"
#include "game/data/records/ArenaPrototype.h"
#include "game/data/records/ProtoDBManager.h"

static const Json::Registered<TurnBasedCombatCameraIntroState> registered;

void TurnBasedCombatCameraIntroState::OnStateEntered(const std::any& param) {
  _battle = Parameter::Record<BattleInstance>(param);
  const ProtoDBManager& protoDB = App().GetProtoDB();
  const auto design =
      _battle ? protoDB.GetPrototype<ScriptedBattlePrototype>(_battle->ScriptedBattle) : nullptr;
  if (!design) return SwitchToCombatState();

  if (const auto arena = protoDB.GetPrototype<ArenaPrototype>(design->Arena)) PlayMusic(*arena);
  // later: EncounterNodes::Setup, and the CombatCamera's Tactical mode at the layout's introCameraPosition
  // later: with a TextScroll, the camera's Zoom snaps to "TextScrollCameraNode", and
  // TextScrollManager::PlayTextScroll calls SwitchToCombatState when it is over
  SwitchToCombatState();
}

void TurnBasedCombatCameraIntroState::PlayMusic(const ArenaPrototype& arena) const {
  constexpr float fade = 3;
  if (arena.MusicTrackAsset.empty()) return;
  App().GetMusicManager().PlayMusic(arena.MusicTrackAsset, true, fade, arena.MusicVolumePercent, true);
}

void TurnBasedCombatCameraIntroState::SwitchToCombatState() {
  App().SwitchToState(TurnBasedCombatState::StateKey, _battle);
}
