#include "game/heroes/gear/HeroGearController.h"
#include "game/heroes/profile/UIHeroProfileHub.h"
#include "game/missions/find/FindFrameHub.h"
#include "game/profile/Profile.h"
#include "game/render/vfx/VFXBase.h"
#include "tests/game/hub/Fixtures.h"

namespace {

class GearTest : public HubTest {
 protected:
  GearTest() : HubTest("rich", R"({"Heroes": 9, "Rank": 3, "HeroLevel": 20})") {}

  static std::shared_ptr<CharacterInstance> Hero(const std::string& name = "brannoch") {
    return App().GetProfile().CharacterManager().GetCharacterByProtoId(name);
  }
  void Open() {
    UIHeroProfileHub::Show(Hero()->ID(), false, false);
    EXPECT_TRUE(Settle());
  }
};

TEST_F(GearTest, EveryPieceIsMadeAndThenTheGearIsRaised) {
  const int32_t level = Hero()->GearLevel();
  Open();
  Look("gear");
  for (const std::string& piece : Hero()->Gear()) {
    Tap("Gear/" + piece);
    if (piece == Hero()->Gear().front()) Look("gear-popup");
    const Currency price =
        App().GetHeroGearController().GetGearCraftingCost("brannoch", piece, App().GetProfile());
    const int64_t gold = App().GetProfile().ProfileData().GetCurrencyRaw(Currency::HeroPoints);
    Tap("GearPopup/Craft");
    EXPECT_EQ(Hero()->GetPieceOfGearLevel(piece), level + 1);
    EXPECT_TRUE(Until([&] {
      return Screen::Named("Gear/" + piece).front()->GetInTree<VFXBase>() != nullptr;
    })) << "it flashes";
    EXPECT_EQ(App().GetProfile().ProfileData().GetCurrencyRaw(Currency::HeroPoints), gold - price.Value);
    Tap("Gear/" + piece);
    EXPECT_EQ(Screen::Named("GearPopup/Materials/Material1").size(), 1) << "what the level after takes";
    Back();
  }
  Tap("Power");
  const Ref<Object> health = LabelThatSays("Health")->Owner().Parent();
  EXPECT_NE(health->FindChild("Gear")->Get<Label>()->Text(), "(+0)") << "the mail adds stamina";
  Back();
  Look("gear-ready");
  Tap("Gear/Raise");
  EXPECT_EQ(Hero()->GearLevel(), level + 1);
  EXPECT_TRUE(Reads("Nothing is lost.")) << "every piece is gray again";
  Look("gear-raised");

  Tap("Gear/" + Hero()->Gear().front());
  Tap("Material1/material_metal");
  EXPECT_TRUE(World::FindFirst<FindFrameHub>());
  Back();
  Reach("GearPopup/Craft");
  GoHome();
}

struct EmptyHandedTest : HubTest {
  EmptyHandedTest()  // with enough for one hammer
      : HubTest("rich",
                R"({"Rewards": [{"ID": "material_metal", "Type": "Material", "Amount": 2, "Rank": 1}]})") {}
};

TEST_F(EmptyHandedTest, TheSignOfAMissingMaterialLeadsToIt) {
  UIHeroProfileHub::Show(App().GetProfile().CharacterManager().GetCharacterByProtoId("brannoch")->ID(), false,
                         false);
  ASSERT_TRUE(Settle());
  for (const char* button : {"Gear/gear_hammer", "GearPopup/Craft", "Gear/gear_hammer"}) Tap(button);
  EXPECT_TRUE(Reads("It is ready")) << "although there is nothing for the level after";
  Back();
  Tap("Gear/gear_mail");
  Tap("Material1/Find");
  EXPECT_TRUE(World::FindFirst<FindFrameHub>());
  GoHome();
}

TEST_F(GearTest, MakingAPieceSurvivesWhatScreensGoThrough) {
  Cross({.open =
             [&] {
               Open();
               Tap("Gear/gear_mail");
             },
         .button = "GearPopup/Craft",
         .action = "LevelUpGearPiece"});
}

}  // namespace
