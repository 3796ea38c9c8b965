#include "engine/toolkit/Grid.h"
#include "engine/toolkit/Sprite.h"
#include "game/heroes/profile/UIHeroProfileHub.h"
#include "game/heroes/room/HeroesSkyholmRoom.h"
#include "game/heroes/skills/SkillTreeHub.h"
#include "game/profile/Profile.h"
#include "tests/game/hub/Fixtures.h"

namespace {

class SkillsTest : public HubTest {
 protected:
  explicit SkillsTest(const std::string& changes = R"({"Heroes": 9, "Rank": 3, "HeroLevel": 20})")
      : HubTest("rich", changes) {}

  static std::shared_ptr<CharacterInstance> Hero(const std::string& name = "ashka") {
    return App().GetProfile().CharacterManager().GetCharacterByProtoId(name);
  }
  static int32_t Learned(const std::string& move) {
    for (const auto& upgrade : Hero()->MoveUpgrades()) {
      if (upgrade.MoveId == move) return upgrade.CommonLevel + 10 * upgrade.AscensionLevel;
    }
    return 0;
  }
  void Open() {
    UIHeroProfileHub::Show(Hero()->ID(), false, false);
    EXPECT_TRUE(Settle());
    Look("abilities");
    const Ref<Object> chest = As<HeroesSkyholmRoom>(Hub()->GetActiveRoom())->GetHeroVFXPoint();
    const Vec3 eye = Eye();
    Input::Tap(Reach("Abilities/heroability2"));
    Pass(0.1f);
    EXPECT_EQ(Eye(), eye) << "the camera does not jump";
    EXPECT_TRUE(Settle());
    EXPECT_TRUE(chest) << "the hero does not vanish for a moment";
  }
};

// Pretends that Brannoch has a sixth move.
TEST_F(SkillsTest, MoreMovesThanFitAreScrolled) {
  const auto addOne = [](const std::string& last, const char* name) {
    const Ref<Object> row = Screen::Named(last).at(0), list = row->Parent();
    Object::Copy(*row, &*list)->SetName(name);
    list->Get<Grid>()->Reposition();
  };
  UIHeroProfileHub::Show(Hero("brannoch")->ID(), false, false);
  ASSERT_TRUE(Settle());
  addOne("Grid/heroability5", "sixth");
  Reach("Grid/sixth");
  KeepPicture("abilities-six");
  Tap("Grid/heroability5");
  addOne("Grid/brannoch_behind_me", "sixth");
  Reach("Grid/sixth");
  KeepPicture("skills-six");
}

TEST_F(SkillsTest, AMoveIsLearnedStepByStep) {
  Open();
  Look("skills");
  Tap("View/Grid/ashka_quick_step/LevelUpButton");
  Look("skills-next");
  const int64_t gold = App().GetProfile().ProfileData().GetCurrencyRaw(Currency::HeroPoints);
  Tap("Right/Next/UpgradeButton");
  EXPECT_EQ(Learned("ashka_quick_step"), 1);
  EXPECT_EQ(App().GetProfile().ProfileData().GetCurrencyRaw(Currency::HeroPoints), gold - 400);
  Tap("Right/Next/UpgradeButton");
  EXPECT_TRUE(Until([] { return Reads("The gear must reach level 3."); }));
  const Ref<Object> button = Screen::Named("ashka_quick_step").front()->FindChild("LevelUpButton");
  EXPECT_EQ(button->FindChild("Arrow")->Get<Sprite>()->SpriteName(), "lock");
  Look("skills-missing");
  Tap("View/Grid/ashka_quick_step/Legend");
  EXPECT_TRUE(Until([] { return Reads("Only for a legend."); }));
  Look("skills-legend");
}

TEST_F(SkillsTest, AHoldExplainsAMoveAndIsNoTap) {
  UIHeroProfileHub::Show(Hero()->ID(), false, false);
  for (const int32_t finger : {0, Finger::Mouse}) {
    const Vec2 move = Reach("Abilities/heroability3");
    Input::Add({InputEvent::Kind::FingerDown, finger, move});
    Pass(1.5f);
    EXPECT_TRUE(Reads("Strikes all enemies"));
    KeepPicture("abilities-held");
    Input::Add({InputEvent::Kind::FingerUp, finger, move});
    EXPECT_TRUE(Settle());
    EXPECT_FALSE(World::FindFirst<SkillTreeHub>()) << finger;
  }
}

TEST_F(SkillsTest, LearningSurvivesWhatScreensGoThrough) {
  Cross({.open =
             [&] {
               SkillTreeHub::Show(Hero()->ID());
               Tap("View/Grid/ashka_quick_step/LevelUpButton");
             },
         .button = "Right/Next/UpgradeButton",
         .action = "UpgradeMove"});
}

}  // namespace
