#include <set>

#include "engine/drawing/ParticleSystem.h"
#include "game/assets/quality/QualitySettingsManager.h"
#include "game/combat/sim/BattleModel.h"
#include "game/combat/view/TacticalPerformer.h"
#include "game/common/App.h"
#include "game/render/motion/CharacterAnimationController.h"
#include "game/render/vfx/VFXManager.h"
#include "tests/game/battle/Fixtures.h"
#include "tools/look/Rehearsal.h"

namespace {

using Names = std::set<std::string>;

Ref<TacticalPerformer> PerformerOf(const CombatantInstance& combatant) {
  return App().GetBattleManager().Stage()->GetPerformerByIdInCurrentLayout(combatant.Id());
}

Names LastingOn(const CombatantInstance& combatant) {
  constexpr std::string_view prefix = "fx_lasting_";
  Names names;
  for (const Ref<VFXBase>& effect : PerformerOf(combatant)->Owner().GetAllInTree<VFXBase>()) {
    const std::string& name = effect->Owner().Name();
    if (name.starts_with(prefix)) names.insert(name.substr(prefix.size(), name.find('(') - prefix.size()));
  }
  return names;
}

using LastingEffectsTest = FightTest;

TEST_F(LastingEffectsTest, AFigureShowsWhatLastsOnItUntilThatEndsOrItFalls) {
  Rehearsal rehearsal([this] { Pass(1 / 30.0f); });
  rehearsal.Begin({.attackers = {"brannoch", "selwyn", "ashka"}, .defenders = {"mire", "husk"}});
  Rehearsal::Model().Random().SetSeed(1);  // with this seed, every move here hits
  const auto play = [&](const std::string& move, bool deadly = false) {
    rehearsal.Cue(move, 0, deadly);
    rehearsal.AwaitRest();
    Pass(1.5f);
  };
  const CombatantInstance &brannoch = *Rehearsal::Team(true).at(0), &mire = *Rehearsal::Team(false).at(0);
  const auto actionOf = [](const CombatantInstance& combatant) {
    return PerformerOf(combatant)->Owner().Get<CharacterAnimationController>()->CurrentAction();
  };

  play("brannoch_closed_gate");
  EXPECT_EQ(LastingOn(brannoch), (Names{"shield", "taunt"})) << "and not his gift as the leader";

  play("selwyn_thunderhead");
  EXPECT_EQ(LastingOn(mire), Names{"stun"});
  EXPECT_EQ(actionOf(mire), AnimationAction::EmoteDazed);
  EXPECT_EQ(LastingOn(brannoch), (Names{"shield", "taunt"})) << "they are back after the cinematic";

  Rehearsal::Model().Events().TriggerEvent(BattleWords::CombatStatusSetEvent, {mire.Id(), {}});
  rehearsal.Await("the end of the daze", [&] { return actionOf(mire) == AnimationAction::Idle; });
  EXPECT_EQ(LastingOn(mire), Names{});

  play("ashka_red_ribbon");
  EXPECT_TRUE(LastingOn(mire).contains("wound"));
  play("ashka_quick_step", true);
  EXPECT_EQ(LastingOn(mire), Names{});
}

TEST_F(LastingEffectsTest, ARestartEndsTheSlowMotionAndTheQualityCapsParticles) {
  App().GetEventManager().TriggerEvent(BattleModel::CombatAnimationSpeedApplyModifierEventName, 0.25f);
  App().Relaunch();
  Step(0.02f);
  ASSERT_TRUE(Until(IsInHub));
  Ref<VFXBase> effect;
  App().GetVFXManager().CreateEffect("fx_heal", [&](VFXBase& made) { effect = &made; });
  ASSERT_TRUE(Until([&] { return effect != nullptr; }));
  effect->StartEffect();
  EXPECT_EQ(effect->CalculatedPlayBackRate(), 1);
  EXPECT_EQ(effect->MainParticleSystem()->maximum,
            App().GetQualitySettingsManager().GetExtra("MaxVFXParticles"));
}

}  // namespace
