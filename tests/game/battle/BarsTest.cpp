// Bars and texts above the combatants. The tests trigger the events that otherwise come from the view.
#include "engine/base/Clock.h"
#include "engine/device/Preferences.h"
#include "engine/toolkit/ProgressBar.h"
#include "game/battle/hud/CharacterHealthBar.h"
#include "game/battle/hud/CharacterShieldBar.h"
#include "game/battle/hud/CharacterSpeedbar.h"
#include "game/battle/hud/CharacterStatusEffect.h"
#include "game/battle/hud/CombatAbilityUIElement.h"
#include "game/battle/hud/SegmentedHealthBar.h"
#include "game/cellar/Files.h"
#include "game/combat/rules/MoveData.h"
#include "game/combat/sim/SpeedInstance.h"
#include "game/combat/view/CombatTextPlayer.h"
#include "game/combat/view/TacticalPerformer.h"
#include "game/combat/view/arena/WaveCounterUIController.h"
#include "game/combat/view/choreography/BattleNodes.h"
#include "game/combat/view/choreography/CameraNodes.h"
#include "game/data/config/GlobalConfigManager.h"
#include "game/survival/HealthTooltipHub.h"
#include "game/ui/kit/floating/FloatingCombatTextController.h"
#include "tests/game/battle/HudFixture.h"

namespace {

using Cinematic = ChoreographyNodeCameraAnimation;
using Names = std::vector<std::string>;

struct BarsTest : HudTest {
  void SetUp() override {
    HudTest::SetUp();
    EnterBattle("battle_1_3", {"ashka", "brannoch"});
    Pass(2);
  }
  // Triggers an event about the first enemy, a striker, caused by a hero.
  static void Tell(EventName<ShownHealthData> event, int32_t value, int32_t hero = 0,
                   MoveExecutionType when = MoveExecutionType::Selected) {
    Events().TriggerEvent(event, {Enemy(0).Id(), Hero(hero).Id(), value, 1000, when});
  }
  // The texts in order of appearance. Those that appear in the same frame are joined.
  Names TextsWithin(float seconds) {
    Names texts;
    std::vector<Ref<FloatingCombatTextController>> known = World::FindAll<FloatingCombatTextController>();
    for (float time = 0; time < seconds; time += 0.05f) {
      Step(0.05f);
      std::string together;
      for (const auto& text : World::FindAll<FloatingCombatTextController>()) {
        if (std::ranges::count(known, text) > 0) continue;
        together += (together.empty() ? "" : " ") + known.emplace_back(text)->FloatingLabel()->Text();
      }
      if (!together.empty()) texts.push_back(together);
    }
    return texts;
  }
};

TEST(SegmentsTest, EachIsAQuarterOfTheAverage) {
  for (const auto& [maximum, segments] : {std::pair(1000, 4), {625, 2}, {875, 4}, {100, 2}, {5000, 12}})
    EXPECT_EQ(SegmentedHealthBar::SegmentsFor(maximum, 1000), segments) << maximum;
  EXPECT_EQ(SegmentedHealthBar::SegmentsFor(100, 0), 2);
}

TEST_F(BarsTest, TheBarsFollowWhatIsShown) {
  CharacterHealthBar& health = Over<CharacterHealthBar>(Enemy(0));
  const struct {
    int32_t health;
    float filled, beyond;
    Ref<Sprite> color;
  } cases[] = {{250, 0.25f, 0, health.healthBarYellow}, {249, 0.249f, 0, health.healthBarRed},
               {500, 0.5f, 0, health.healthBarGreen},   {1500, 1, 0.5f, health.healthBarGreen},
               {-40, 0, 0, health.healthBarRed},        {1000, 1, 0, health.healthBarGreen}};
  for (const auto& [value, filled, beyond, color] : cases) {
    SCOPED_TRACE(value);
    Tell(BattleModel::UpdateHealthEvent, value);
    Pass(1);
    EXPECT_FLOAT_EQ(health.healthBar->Value(), filled);
    EXPECT_FLOAT_EQ(health.overhealBar->Value(), beyond);
    EXPECT_FLOAT_EQ(color->DrawRegion().z, filled);
    for (const Ref<Sprite>& each : {health.healthBarGreen, health.healthBarYellow, health.healthBarRed})
      EXPECT_EQ(IsSeen(each), each == color);
  }
  Tell(BattleModel::UpdateHealthEvent, 1);
  Pass(1);
  EXPECT_GE(health.healthBarRed->DrawRegion().z, CharacterHealthBar::LeastSeen) << "and still stands";
  Tell(BattleModel::UpdateHealthEvent, 300);
  Tell(BattleModel::UpdateHealthEvent, 1000);
  Pass(1);
  EXPECT_EQ(health.healthBar->Value(), 1) << "a blow that is healed at once leaves nothing behind";

  ProgressBar& shield = *Over<CharacterShieldBar>(Enemy(0)).shieldBar;
  EXPECT_FALSE(IsSeen(shield.foreground));
  Tell(BattleModel::UpdateShieldEvent, 300);
  Pass(0.4f);
  EXPECT_TRUE(IsSeen(shield.foreground));
  EXPECT_FLOAT_EQ(shield.Value(), 0.3f);
  Tell(BattleModel::UpdateShieldEvent, 0);
  Pass(0.06f);
  EXPECT_TRUE(IsSeen(shield.foreground) && shield.Value() > 0 && shield.Value() < 0.3f) << "it drains first";
  Pass(0.4f);
  EXPECT_FALSE(IsSeen(shield.foreground));

  ProgressBar& meter = *Over<CharacterSpeedbar>(Enemy(0)).speedBar;
  for (const float speed : {-0.4f, 1.7f, 0.1f})
    Events().TriggerEvent(SpeedInstance::CharacterSpeedbarEvent, {Enemy(0).Id(), speed});
  EXPECT_EQ(meter.Value(), 0);
  Pass(0.6f);
  EXPECT_GT(meter.Value(), 0.8f);
  Pass(0.2f);
  EXPECT_FLOAT_EQ(meter.Value(), 0.1f);

  Events().TriggerEvent(Cinematic::CinematicCameraStartedEvent, {});
  EXPECT_FALSE(IsSeen(meter.foreground));
  Tell(BattleModel::UpdateHealthEvent, 0);
  Tell(BattleModel::CharacterDiedEvent, 0);
  EXPECT_EQ(health.healthBar->Value(), 0);
  Events().TriggerEvent(Cinematic::CinematicCameraEndedEvent);
  Pass(0.3f);
  EXPECT_FALSE(IsSeen(meter.foreground));
  EXPECT_TRUE(IsSeen(Over<CharacterSpeedbar>(Enemy(1)).SpeedSprite));
  Tell(BattleModel::CharacterRevivedEvent, 100);
  Pass(0.3f);
  EXPECT_TRUE(IsSeen(meter.foreground));
  Stage().GetPerformerByIdInCurrentLayout(Enemy(0).Id())->SetVisibility(false);
  Events().TriggerEvent(ChoreographyNodeVisibility::PerformerVisibilityChangeEvent, false);
  Pass(0.3f);
  EXPECT_FALSE(IsSeen(meter.foreground)) << "whoever leaves takes it along";

  App().GetGlobalConfig().healthBarSlideTweenTime = 2;
  const Ref<CharacterSpeedbar> newcomer = Layout::Show(Files::speedBar)->Get<CharacterSpeedbar>();
  newcomer->AttachToCombatant({Hero(0), Stage().GetPerformerByIdInCurrentLayout(Hero(0).Id())->Owner(), 1});
  Pass(newcomer->delayBeforeNextAppearance + 1);
  EXPECT_NEAR(newcomer->SpeedSprite->FinalAlpha(), 0.5f, 0.2f) << "it comes in as slowly as it is set";
}

TEST_F(BarsTest, EffectsOfAKindShareASign) {
  const auto effect = [](const char* icon, int32_t order = 1000) {
    StatusEffectSnapshot made(*Hero(0).LoadMoveFromCache("bleed"));
    made.Icon = icon;
    made.VisibilityOrder = order;
    return made;
  };
  CharacterStatusEffect& signs = Over<CharacterStatusEffect>(Enemy(0));
  const auto show = [&](std::vector<StatusEffectSnapshot> effects) {
    Events().TriggerEvent(BattleWords::CombatStatusSetEvent, {Enemy(0).Id(), std::move(effects)});
    Names icons;
    for (const Ref<Sprite>& icon : signs.statusIcons) icons.push_back(icon->SpriteName());
    return icons;
  };
  std::vector effects{effect("effect_mend", 5), effect("effect_bleed"), effect("effect_stunned", 3),
                      effect("effect_taunt", 1200)};
  EXPECT_EQ(show(effects), (Names{"effect_stunned", "effect_mend", "effect_taunt", "effect_bleed"}));
  EXPECT_FALSE(signs.statusExtra->Active());
  effects.insert(effects.end(), {effect("effect_mend"), effect("effect_mend"), effect("effect_hidden")});
  show(effects);
  EXPECT_TRUE(signs.statusExtra->Active());
  EXPECT_EQ(signs.statusStack[1]->Value(), 2 * signs.ProgressBarSteps);
  EXPECT_EQ(As<Sprite>(signs.statusStack[1]->foreground)->SpriteName(), signs.greenStack);
  Tell(BattleModel::UpdateShieldEvent, 400);
  Tell(BattleModel::UpdateHealthEvent, 350, 1);
  Pass(0.7f);
  KeepPicture("battle_signs");

  effects = {effect("effect_bleed"), effect("effect_mend")};
  effects[1].IsPassive = true;
  EXPECT_EQ(show(effects), (Names{"effect_bleed", "", "", ""}));
}

TEST_F(BarsTest, WhatHappensIsToldOneThingAtATime) {
  Tell(BattleModel::UpdateHealthEvent, 900, 0, MoveExecutionType::BeginEncounter);
  Tell(BattleModel::UpdateHealthEvent, 1200);
  EXPECT_EQ(TextsWithin(2), (Names{"100", "200"}));

  using Result = AbilityExecutionResultType;
  Tell(BattleModel::UpdateShieldEvent, 0);
  Tell(BattleModel::UpdateHealthEvent, -1500, 1);
  Events().TriggerEvent(BattleModel::ShowTextEffects,
                        {Enemy(0).Id(),
                         {{.AbilityType = "DamageCombatAbility", .ExecutionResult = Result::CriticalHit},
                          {.ExecutionResult = Result::Hit},
                          {.ExecutionResult = Result::Miss},
                          {.isRootAbility = true, .ExecutionResult = Result::Miss},
                          {.ExecutionResult = Result::NegativeImmune}}});
  Tell(BattleModel::UpdateHealthEvent, -1500, 1);
  EXPECT_EQ(TextsWithin(4), (Names{"200", "2,500 Strong Lucky", "Missed", "No effect"}));
  EXPECT_TRUE(World::FindAll<FloatingCombatTextController>().empty());

  Tell(BattleModel::UpdateHealthEvent, 900);
  Tell(BattleModel::UpdateShieldEvent, 50);
  EXPECT_EQ(TextsWithin(0.1f).size(), 1u);
  Events().TriggerEvent(Cinematic::CinematicCameraStartedEvent, {});
  Step(0.05f);
  EXPECT_TRUE(World::FindAll<FloatingCombatTextController>().empty());
  EXPECT_EQ(TextsWithin(2), Names()) << "nothing of the move before comes up in a close-up";
  Events().TriggerEvent(Cinematic::CinematicCameraEndedEvent);

  // A text stays in its place if the combatant moves. With the option set, no text appears at all.
  Object& performer = Stage().GetPerformerByIdInCurrentLayout(Enemy(0).Id())->Owner();
  CombatTextManager manager;
  const auto show = [&] {
    performer.Get<CombatTextPlayer>()->ShowCombatText(manager, {"7", CombatTextBehavior::Pulse}, "Heal",
                                                      true);
    Pass(0.1f);
    return World::FindFirst<FloatingCombatTextController>();
  };
  const Ref<FloatingCombatTextController> text = show();
  const Ref<Object> anchor = text->tempTrackObject;
  const Vec3 place = text->Owner().Position();
  performer.SetPosition(Vec3(0));
  Pass(0.1f);
  EXPECT_EQ(text->Owner().Position(), place);
  Pass(3);
  EXPECT_EQ(show()->tempTrackObject, anchor);
  Pass(3);
  Preferences::SetInt(CombatTextPlayer::DisableDamageUIKey, 1);
  EXPECT_FALSE(show());
}

// --- without a battle

struct BesideBattleTest : HubTest {};

TEST_F(BesideBattleTest, AWaveIsAnnouncedAndOnlyTheFirstCallsToFight) {
  for (const auto& [wave, seconds] : {std::pair(0, 2.6), {2, 1.6}}) {
    const double start = Clock::Time();
    bool done = false, calledToFight = false;
    WaveCounterUIController::Show({wave, 3, [&] { done = true; }, wave == 0});
    ASSERT_TRUE(Says("Wave " + std::to_string(wave + 1) + " of 3"));
    Until([&] {
      calledToFight |= std::ranges::count(Screen::Texts(), "Fight!") > 0;
      return done;
    });
    EXPECT_NEAR(Clock::Time() - start, seconds, 0.45);
    EXPECT_EQ(calledToFight, wave == 0);
    EXPECT_EQ(GoHome(), 0);
  }
}

TEST_F(BesideBattleTest, ATooltipTellsWhatAHeroBringsAlong) {
  const auto hero = App().GetProfile().CharacterManager().GetCharacterByProtoId("ashka");
  const Ref<HealthTooltipHub> tooltip = App()
                                            .GetUIManager()
                                            .AppendToLayer(UILayerEnums::TooltipLayer, "tooltip.health")
                                            ->Get<HealthTooltipHub>();
  tooltip->Setup({-1.7f, 0.9f, 0}, {.characterProtoId = "ashka"}, {});
  const auto fill = [] { return Screen::Named("Health/Fill").at(0)->Get<Sprite>()->SpriteName(); };
  EXPECT_EQ(fill(), "survival_meter_high");

  const int32_t full = hero->MaxHP();
  CharacterStatusData status(full / 5, full, full * 2, 0, false);
  status.AbilityCooldowns["ashka_quick_step"] = 1;
  status.AbilityCooldowns["ashka_red_ribbon"] = 2;
  tooltip->ShowStatus(*hero, &status);
  EXPECT_EQ(fill(), "survival_meter_low");
  EXPECT_TRUE(Screen::Shows(std::to_string(full) + "/" + std::to_string(full)))
      << "no more shield than health";
  Names rests;
  for (const auto& move : tooltip->Owner().GetAllInTree<CombatAbilityUIElement>())
    rests.push_back(move->cooldownCounter->Text());
  EXPECT_EQ(rests, (Names{"", "2", ""}));
  Settle();
  Look("health_tooltip");
}

}  // namespace
