#include "game/heroes/library/HeroPopupUIController.h"
#include "game/heroes/library/HeroViewer.h"
#include "tests/game/ui/PlayerUIFixture.h"

namespace {

TEST_F(PlayerUITest, AHeroIsToldInAPanelAndTurnedUnderAFinger) {
  const Ref<Object> root = UI().GetOrCreateUIRootNode();
  const auto popup = Layout::Show("Prefabs/UI/Heroes/Parts/HeroPopup", root)->Get<HeroPopupUIController>();
  popup->Setup(*App().GetProfile().CharacterManager().GetCharacterByProtoId("brannoch"));
  Wait(0.3f);
  EXPECT_TRUE(Screen::Shows("Brannoch") && Screen::Shows("Strength") && Screen::Shows("Health"));
  EXPECT_EQ(Screen::Flaws(), std::vector<std::string>());
  popup->HideDetails();
  popup->HideDetails();
  Wait(0.2f);
  EXPECT_FALSE(Screen::Shows("Brannoch"));

  const Ref<Object> figure = Object::Create("Figure");
  HeroViewer& viewer = Object::Create("Viewer", root)->Add<HeroViewer>();
  const auto angle = [&] { return ToEuler(figure->LocalRotation()).y; };
  viewer.SetTarget(figure);
  viewer.OnDragStart();
  viewer.OnDrag({270, 5});
  Wait(8);
  EXPECT_NEAR(angle(), 90, 3) << "to the right, seen from the front";
  viewer.OnDragEnd();
  Wait(1.9f);
  EXPECT_NEAR(angle(), 90, 3);
  Wait(1.2f);
  EXPECT_GT(angle(), 20) << "back by the short way";
  EXPECT_LT(angle(), 60);
}

}  // namespace
