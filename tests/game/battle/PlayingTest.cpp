// The player fights a battle by hand.
#include "engine/toolkit/Sprite.h"
#include "engine/toolkit/Touch.h"
#include "game/battle/TurnBasedCombatState.h"
#include "game/battle/hud/CharacterSpeedbar.h"
#include "game/battle/hud/CharacterStatusEffect.h"
#include "game/battle/hud/CombatAbilityUIElement.h"
#include "game/battle/hud/CombatAffinityIndicatorController.h"
#include "game/cellar/LocalizationManager.h"
#include "game/cellar/OptionsManager.h"
#include "game/data/config/GlobalConfigManager.h"
#include "game/tutorial/cutscenes/CutsceneManager.h"
#include "game/ui/kit/icons/SmartUITexture.h"
#include "tests/game/battle/HudFixture.h"

namespace {

using Control = BattleUIController::BattleControl;
using Names = std::vector<std::string>;

struct PlayingTest : HudTest, IEventListener {
  using HudTest::HudTest;
  bool HandleEvent(const IEvent& event) override {
    if (const auto* choice = event.Read(BattleWords::DidSelectAbilityAndEnemyEvent))
      choices.push_back(choice->characterID + " " + choice->abilityProtoID + " " + choice->priorityTargetID);
    return false;
  }

  void Enter(const std::string& battle, const Names& heroes) {
    Events().AddListener(this, BattleWords::DidSelectAbilityAndEnemyEvent);
    EnterBattle(battle, heroes);
    Pass(0.4f);
  }
  static Vec2 PixelOn(const CombatantInstance& combatant) {
    return Screen::PixelOf(Over<CharacterStatusEffect>(combatant).Owner());
  }
  void TapOn(const CombatantInstance& combatant) {
    Input::Tap(PixelOn(combatant));
    Pass(0.2f);
  }
  static std::string MarkOn(const CombatantInstance& combatant) {
    const Ref<Sprite> mark = Over<CombatAffinityIndicatorController>(combatant).arrowSprite;
    return IsSeen(mark) ? mark->SpriteName() : "";
  }
  static CombatAbilityUIElement& ButtonOf(const std::string& move) {
    return *Screen::Named(move).at(0)->Get<CombatAbilityUIElement>();
  }
  // The icons of the classes, lit or not, and the number of the wave.
  static Names Corner() {
    Names shown;
    for (const Ref<Sprite>& sprite : Screen::Named("Info Icon").at(0)->GetAllInTree<Sprite>())
      shown.push_back(sprite->SpriteName());
    shown.push_back(Screen::Named("Wave").at(0)->Get<Label>()->Text());
    return shown;
  }
  static float Speed() { return Model().GetPlayerPrefsAnimationSpeed(); }
  static bool IsFighting() { return State() == TurnBasedCombatState::StateKey; }

  Names choices;
};

TEST_F(PlayingTest, ATurnIsAMoveAndATap) {
  Enter("battle_1_3", {"ashka", "brannoch", "maelis", "pell"});
  Model().Random().SetSeed(1);  // with this seed, the blow hits
  CombatantInstance& ashka = Hero(0);
  ASSERT_EQ(Chooser().get(), &ashka);
  EXPECT_EQ(Ui().GetCurrentAbilityProtoId(), "ashka_quick_step");
  EXPECT_TRUE(ButtonOf("ashka_quick_step").IsCurrentlySelected());
  EXPECT_TRUE(Over<CharacterSpeedbar>(ashka).TurnMark->Active());
  EXPECT_FALSE(Over<CharacterSpeedbar>(Hero(1)).TurnMark->Active());
  EXPECT_EQ(MarkOn(Enemy(0)), "target_normal");
  EXPECT_EQ(MarkOn(Hero(1)), "");
  Look("battle");

  const Vec2 ribbon = Reach("ashka_red_ribbon");
  Hold(ribbon);
  EXPECT_TRUE(Screen::Shows("Rests for 2 turns after use"));
  Look("battle_move_held");
  LetGo(ribbon);
  EXPECT_FALSE(Screen::Shows("Rests for 2 turns after use"));
  EXPECT_EQ(Ui().GetCurrentAbilityProtoId(), "ashka_quick_step") << "reading is not choosing";

  Tap("ashka_red_ribbon");
  const Names corner = Corner();
  ASSERT_EQ(corner.back(), "Wave 1 of 2");
  CoverAndComeBack();
  EXPECT_EQ(Corner(), corner);
  EXPECT_TRUE(ButtonOf("ashka_red_ribbon").IsCurrentlySelected());
  EXPECT_FALSE(ButtonOf("ashka_quick_step").IsCurrentlySelected());
  TapOn(Hero(1));
  EXPECT_EQ(choices, Names());
  Enemy(1).AddShields(5000);
  TapOn(Enemy(1));
  TapOn(Enemy(0));
  EXPECT_EQ(choices, Names{ashka.Id() + " ashka_red_ribbon " + Enemy(1).Id()});
  EXPECT_EQ(MarkOn(Enemy(0)), "");

  AwaitMoves();
  EXPECT_EQ(Over<CharacterStatusEffect>(Enemy(1)).statusIcons[0]->SpriteName(), "effect_bleed");
  for (const auto& [enemy, said] : {std::pair(1, "Open wound"), std::pair(0, "Burr")}) {
    Hold(PixelOn(Enemy(enemy)));
    LetGo(PixelOn(Enemy(enemy)));
    EXPECT_TRUE(Screen::Shows(said));
    EXPECT_EQ(Screen::Named("Nothing").size(), enemy == 0);
    Look("battle_effects_" + std::to_string(enemy));
    Back();
  }
  EXPECT_EQ(choices.size(), 1u) << "a long press strikes nobody";

  for (; Chooser().get() != &ashka; AwaitMoves()) {
    EXPECT_EQ(MarkOn(Enemy(0)), Chooser().get() == &Hero(1) ? "target_strong" : "target_weak");
    if (Chooser().get() == &Hero(3)) {
      Hold(Reach("Passives/1"), 0.5f);
      EXPECT_TRUE(Screen::Shows("A little something"));
      Look("battle_passive");
      LetGo(Reach("Passives/1"));
      EXPECT_FALSE(Screen::Shows("A little something"));
      Tap("Passives/1");
      EXPECT_TRUE(Screen::Shows("A little something")) << "until the next touch";
    }
    Enemy(0).AddShields(5000);
    TapOn(Enemy(0));
    EXPECT_FALSE(Screen::Shows("A little something"));
  }
  EXPECT_EQ(ButtonOf("ashka_red_ribbon").cooldownCounter->Text(), "2");
  EXPECT_TRUE(ButtonOf("ashka_red_ribbon").abilityIcon->Desaturated());
  Tap("ashka_red_ribbon");
  EXPECT_EQ(Ui().GetCurrentAbilityProtoId(), "ashka_quick_step");
  Look("battle_resting");
}

TEST_F(PlayingTest, EachTurnsPicturesAreThereAtOnce) {
  Enter("battle_1_3", {"ashka", "brannoch", "maelis", "pell"});
  for (int32_t turn = 0; turn < 4; ++turn) {
    Enemy(0).AddShields(5000);
    TapOn(Enemy(0));
    AwaitChoice();
    Step(0.02f);
    const std::vector<Ref<CombatAbilityUIElement>> buttons = World::FindAll<CombatAbilityUIElement>();
    EXPECT_GE(buttons.size(), 2u);
    for (const Ref<CombatAbilityUIElement>& button : buttons)
      EXPECT_TRUE(button->abilityIcon->MainTexture()) << button->Owner().Name();
  }
}

TEST_F(PlayingTest, AFallenFriendCanBeTappedForAMoveThatRaises) {
  Enter("battle_1_3", {"maelis", "brannoch"});
  const auto strike = [&](const CombatantInstance& friendToFall) {
    Enemy(0).AddShields(5000);
    Hero(0).AddShields(5000);
    if (friendToFall.CurrentHealth() > 1) Hero(1).ReceiveDamage(friendToFall.CurrentHealth() - 1, true);
    if (Chooser().get() == &Hero(1) && ButtonOf("brannoch_closed_gate").cooldownCounter->Text().empty()) {
      Tap("brannoch_closed_gate");
      return TapOn(Hero(1));
    }
    TapOn(Enemy(0));
  };
  for (int32_t turns = 0; !Hero(1).IsDead() || Chooser().get() != &Hero(0); AwaitMoves()) {
    ASSERT_LT(++turns, 40);
    strike(Hero(1));
  }
  EXPECT_EQ(MarkOn(Hero(1)), "");
  Tap("maelis_second_morning");
  EXPECT_EQ(MarkOn(Hero(1)), "target_strong");
  EXPECT_EQ(MarkOn(Hero(0)), "");
  Look("battle_fallen");
  TapOn(Hero(1));
  Await("the rising", [] { return !Hero(1).IsDead(); });
}

TEST_F(PlayingTest, EverybodyCanBeTouchedAndNoBarsCoverEachOther) {
  Enter("battle_3_7", {"brannoch", "ashka", "pell", "odrun"});
  Look("battle_crowd");
  const std::vector<Ref<CharacterStatusEffect>> areas = World::FindAll<CharacterStatusEffect>();
  EXPECT_GE(areas.size(), 7u);
  for (const Ref<CharacterStatusEffect>& area : areas) {
    EXPECT_EQ(Screen::Obstacle(area->Owner()), "");
    for (const Ref<CharacterStatusEffect>& other : areas) {
      const Vec3 apart = glm::abs(area->Owner().LocalPosition() - other->Owner().LocalPosition());
      EXPECT_TRUE(area == other || apart.x >= 112 || apart.y >= 64) << apart.x << ", " << apart.y;
    }
  }
  Graphics::SetSize(600, 1000);
  Pass(0.4f);
  KeepPicture("battle-upright", 600, 1000);
  for (const Ref<CharacterStatusEffect>& area : areas) EXPECT_EQ(Screen::Obstacle(area->Owner()), "");
}

struct ThiefTest : PlayingTest {
  static CombatantInstance& Find(const std::string& person) {
    const auto isWanted = [&](const CombatantInstance* enemy) { return enemy->ProtoId() == person; };
    const CombatantList everybody = Everybody();
    const auto found = std::ranges::find_if(everybody, isWanted);
    if (found == everybody.end()) throw std::runtime_error(person + " is not there");
    return **found;
  }
  static CombatantList Everybody() {
    CombatantList everybody;
    Model().GetCurrentCombatants(everybody);
    return everybody;
  }
  void ReachHim() {
    Enter("battle_1_5", {"ashka", "brannoch", "selwyn", "pell"});
    Model().Random().SetSeed(1);  // with this seed, the blows hit
    while (Model().CurrentEncounter == 0) {
      for (CombatantInstance* enemy : Everybody()) {
        if (!enemy->IsUserTeam()) Weaken(*enemy);
      }
      TapOn(Enemy(Enemy(0).IsDead()));
      NextChoice();
    }
  }
  static void Weaken(CombatantInstance& enemy) {
    if (enemy.CurrentHealth() > 1) enemy.ReceiveDamage(enemy.CurrentHealth() - 1, true);
  }
  // Shields the heroes, so that none of them falls before the next choice.
  void NextChoice() {
    for (const auto& hero : Model().Attackers()->TeamMembers()) hero->AddShields(5000);
    AwaitMoves();
  }
};

TEST_F(ThiefTest, NothingHurtsTheOthersWhileHeStands) {
  ReachHim();
  CombatantInstance &skirl = Find("skirl"), &burr = Find("burr");
  EXPECT_EQ(MarkOn(burr), "target_useless");
  EXPECT_NE(MarkOn(skirl), "target_useless");
  Look("battle_thief");

  skirl.ReceiveDamage(skirl.CurrentHealth() / 2, true);
  const int32_t before = skirl.CurrentHealth();
  TapOn(burr);
  NextChoice();
  EXPECT_EQ(burr.CurrentHealth(), burr.MaxHealth());
  EXPECT_GT(skirl.CurrentHealth(), before);

  skirl.AddShields(-5000);
  Weaken(skirl);
  while (!skirl.IsDead()) {
    TapOn(skirl);
    NextChoice();
  }
  EXPECT_NE(MarkOn(burr), "target_useless");
  TapOn(burr);
  NextChoice();
  EXPECT_LT(burr.CurrentHealth(), burr.MaxHealth());
}

// He dies in his own turn, when nothing can hurt the others.
TEST_F(ThiefTest, TheirSignGoesWithHimWhenHeBleedsToDeath) {
  ReachHim();
  CombatantInstance &skirl = Find("skirl"), &burr = Find("burr");
  const auto sign = [&] { return Over<CharacterStatusEffect>(burr).statusIcons[0]->SpriteName(); };
  for (; Chooser()->ProtoId() != "ashka"; NextChoice()) TapOn(burr);
  Tap("ashka_red_ribbon");
  for (const CombatantInstance* aim = &skirl; !skirl.IsDead(); aim = &burr) {
    EXPECT_EQ(sign(), "effect_unharmed");
    TapOn(*aim);
    Await("his fall", [&] {
      Weaken(skirl);  // even if he has stolen health meanwhile
      return Chooser() != nullptr;
    });
    NextChoice();
  }
  EXPECT_EQ(sign(), "");
}

// --- whole battles

struct HandsTest : PlayingTest, testing::WithParamInterface<int32_t> {
  // With a gamepad, presses the cross in the direction in which most of the distance lies.
  void Press(const Object& object) {
    if (GetParam() != Finger::Pad) {
      Input::Tap(Screen::PixelOf(object), GetParam());
      return Pass(0.2f);
    }
    for (int32_t steps = 0; Touch::Selected() != &object; ++steps) {
      if (steps > 12) throw std::runtime_error("The gamepad does not get to " + object.Path());
      const Vec2 way =
          Touch::Selected() ? Screen::PixelOf(object) - Screen::PixelOf(*Touch::Selected()) : Vec2(1, 0);
      const PadButton sideways = way.x < 0 ? PadButton::Left : PadButton::Right;
      Push(std::abs(way.y) < 160 ? sideways : way.y < 0 ? PadButton::Down : PadButton::Up);
    }
    Push(PadButton::A);
  }
};

TEST_P(HandsTest, WinAWholeBattle) {
  Enter("battle_1_2", {"ashka", "brannoch", "pell", "selwyn"});
  Ui().BattleControlToggle(Control::FastForward);
  for (size_t turn = 0; IsFighting(); AwaitMoves()) {
    std::vector<AbilityElementData> moves = BattleUIController::AbilitiesOf(*Chooser());
    std::erase_if(moves, [](const AbilityElementData& move) { return !move.enabled; });
    const std::string move = moves.at(turn % moves.size()).move->Id(), hero = Chooser()->Id();
    const auto targets = BattleUIController::TargetsOf(*Chooser(), move).ValidTargetsCombatantList;
    const CombatantInstance& target = *targets.at(turn % targets.size());
    Press(ButtonOf(move).Owner());
    if (turn == 1 && GetParam() == Finger::Pad) KeepPicture("battle_gamepad");
    Press(Over<CharacterStatusEffect>(target).Owner());
    ASSERT_EQ(choices.size(), ++turn);
    ASSERT_EQ(choices.back(), hero + " " + move + " " + target.Id());
  }
  EXPECT_TRUE(Model().BattleResults()->Conquered);
  Settle();
  EXPECT_TRUE(World::FindAll<CombatHudElement>().empty());
  EXPECT_TRUE(Screen::Named("Pause Button").empty());
}

INSTANTIATE_TEST_SUITE_P(MouseFingerAndGamepad, HandsTest, testing::Values(Finger::Mouse, 0, Finger::Pad));

// --- the buttons for pause, speed and auto

TEST_F(PlayingTest, AutoIsNotAskedWhatToDo) {
  Enter("battle_1_3", {"ashka", "brannoch", "maelis", "pell"});
  const CombatantInstance* before = Ui().GetActingCombatant();
  Enemy(0).AddShields(5000);
  TapOn(Enemy(0));
  Await("the frame in which a turn has begun", [&] {
    const CombatantInstance* acting = Ui().GetActingCombatant();
    return acting && acting != before && acting->IsUserTeam();
  });
  ASSERT_FALSE(Chooser());
  Ui().BattleControlToggle(Control::Auto);
  Step(0.05f);
  EXPECT_FALSE(Chooser());
}

TEST_F(PlayingTest, TheRingOfClassesMakesRoomForAScene) {
  Enter("battle_1_3", {"ashka", "brannoch", "maelis", "pell"});
  const Ref<Sprite> ring = Screen::Named("Info Icon").at(0)->Get<Sprite>();
  EXPECT_TRUE(IsSeen(ring));
  App().GetCutsceneManager().PlayCutscene("scene_setting_out", {}, false, true, 0);
  Pass(1);
  EXPECT_FALSE(IsSeen(ring));
  Events().QueueEvent(CutsceneManager::DismissCutsceneEventName);
  Pass(1);
  EXPECT_TRUE(IsSeen(ring));
}

TEST_F(PlayingTest, TheSwitchesHoldFromBattleToBattle) {
  Enter("battle_1_3", {"ashka", "brannoch", "maelis", "pell"});
  Tap("Info Icon");
  Look("battle_wheel");
  Back();
  Tap("Fast Button");
  EXPECT_EQ(Speed(), 2);
  EXPECT_TRUE(App().GetOptionsManager().GetBool(OptionsManager::FastForwardToggledKey, false))
      << "the game may be closed before the battle ends";

  Back();
  EXPECT_EQ(Speed(), 0);
  Look("battle_pause");
  CoverAndComeBack();
  Tap("Resume/Button");
  EXPECT_EQ(Speed(), 2);
  for (int i = 0; i < 2; ++i) Ui().BattleControlToggle(Control::Pause);
  Settle();
  EXPECT_FALSE(Ui().GetBattleControl(Control::Pause)) << "the pop-up's going does not pause again";
  EXPECT_EQ(Speed(), 2);

  const int32_t turns = Model().Turns();
  TapWhatSays("Auto");
  EXPECT_EQ(MarkOn(Enemy(0)), "");
  Tap("Auto Button");
  Await("the player's next turn", [] { return !Ui().GetCurrentAbilityProtoId().empty(); });
  EXPECT_GT(Model().Turns(), turns);

  Tap("Auto Button");
  Tap("Pause Button");
  Tap("Recall/Button");
  AwaitEnd();
  EXPECT_FALSE(Model().BattleResults()->Conquered);
  ReturnToHub();
  EXPECT_EQ(Speed(), 1);

  StartBattle("battle_1_1");
  Await("the switches", [] { return !Screen::Named("Fast Button").empty(); });
  EXPECT_EQ(Speed(), 2);
  for (const char* button : {"Fast Button", "Auto Button"})
    EXPECT_EQ(Screen::Named(button).at(0)->Get<Sprite>()->SpriteName(), "button_round_go");

  // The player pauses while the result is being sent.
  server.SetSilent(true);
  Await("the result", [] { return App().IsBusyConnecting(); });
  Ui().BattleControlToggle(Control::Pause);
  server.SetSilent(false);
  AwaitEnd();
  Settle();
  EXPECT_FALSE(Ui().GetBattleControl(Control::Pause));
  EXPECT_EQ(Speed(), 1);
  EXPECT_TRUE(App().GetOptionsManager().GetBool(OptionsManager::FastForwardToggledKey, false));
}

// --- the very first battle

struct FirstBattleTest : PlayingTest {
  FirstBattleTest() : PlayingTest(R"({"SeenFlags": ["FTUE_EnteredFirstBattle"]})") {}
};

TEST_F(FirstBattleTest, ItTeachesOneThingATurn) {
  App().GetGlobalConfig().enableFTUE = true;
  Enter("battle_1_1", {});
  EXPECT_TRUE(Screen::Named("Pause Button").empty());
  for (const char* hint : {"ftue_tap_attack_message", "ftue_damagetype_message"}) {
    Enemy(0).AddShields(5000);
    EXPECT_TRUE(Screen::Shows(App().GetLocalizationManager().T(hint)));
    Pass(0.5f);
    Look(hint);
    const size_t before = choices.size();
    TapOn(Enemy(0));
    Pass(0.4f);
    ASSERT_EQ(choices.size(), before + 1);
    EXPECT_FALSE(Screen::Shows(App().GetLocalizationManager().T(hint)));
    AwaitMoves();
  }

  const Vec2 move = Screen::PixelOf(ButtonOf(Ui().GetCurrentAbilityProtoId()).Owner());
  TapOn(Enemy(0));
  EXPECT_EQ(choices.size(), 2u) << "not before the move has been held";
  Hold(move, 1.5f);
  EXPECT_TRUE(Screen::Shows("Always ready"));
  LetGo(move);
  EXPECT_FALSE(Screen::Shows("Always ready"));
  TapOn(Enemy(0));
  EXPECT_EQ(choices.size(), 3u);
}

}  // namespace
