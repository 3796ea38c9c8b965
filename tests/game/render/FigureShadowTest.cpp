#include "game/render/motion/CharacterAnimationController.h"
#include "game/render/shadows/ShadowSlot.h"
#include "game/render/shadows/ShadowSlotManager.h"
#include "tests/game/render/Fixtures.h"

namespace {

// The sun is on the left, and the camera sees only a lit plane as the ground.
class FigureShadowTest : public SceneTest {
 protected:
  FigureShadowTest() {
    ShowLayout(R"({"children": [
        {"name": "Sun", "rotation": [35, 90, 0], "components": ["Light", {"class": "SunShadows", "reach": [4, 4, 8]}]},
        {"name": "Ground", "scale": 20, "components": [
          {"class": "MeshRenderer", "mesh": "Meshes/Ground", "materials": ["Materials/Figure"]}]}]})");
  }
  static Ref<Object> Figure(int32_t shadows) {
    const Ref<Object> figure = Layout::Show("Figures/ashka");
    figure->Add<CharacterAnimationController>();
    FigureShadow::Add(*figure, shadows);
    return figure;
  }
  bool IsDarkAt(Vec3 place) const { return BrightnessAt(place) < BrightnessAt({-3, 0, -2}) - 0.03f; }

  const Vec3 beforeTheFeet{-0.1f, 0, -0.25f}, behind{1, 0, 0}, farBehind{2.2f, 0, 0};
};

TEST_F(FigureShadowTest, AFigureHasTheOneShadowThatWasChosen) {
  const struct {
    int32_t shadows;
    bool beforeTheFeet, behind, farBehind;
  } cases[] = {
      {1, true, false, false}, {2, true, false, false}, {3, false, true, false}, {4, false, true, true}};
  for (const auto& expected : cases) {
    SCOPED_TRACE(expected.shadows);
    const Ref<Object> figure = Figure(expected.shadows);
    Frames(3);
    EXPECT_EQ(IsDarkAt(beforeTheFeet), expected.beforeTheFeet);
    EXPECT_EQ(IsDarkAt(behind), expected.behind);
    EXPECT_EQ(IsDarkAt(farBehind), expected.farBehind);
    if (expected.shadows < 4) {
      figure->Send("SetShadowVisible", false);
      Frames(1);
      EXPECT_FALSE(IsDarkAt(beforeTheFeet) || IsDarkAt(behind));
    }
    Object::Destroy(figure);
  }
}

TEST_F(FigureShadowTest, AShadowFallsIntoThePictureFromOutside) {
  constexpr Vec3 besideThePicture(-4.8f, 0, 0);
  Figure(4)->SetPosition(besideThePicture);
  Frames(3);
  EXPECT_TRUE(IsDarkAt(besideThePicture + farBehind));
}

TEST_F(FigureShadowTest, WhereTheSunCastsNoShadowsAFigureStandsOnItsSpot) {
  Quality::Set({.samples = 0, .shaderDetail = 200});
  Figure(4);
  Frames(2);
  EXPECT_TRUE(IsDarkAt(beforeTheFeet));
  EXPECT_FALSE(IsDarkAt(behind));
}

TEST_F(FigureShadowTest, TheLastWhoWaitsGetsTheSlotOfOneWhoGoes) {
  camera->SetEnabled(false);
  std::vector<Ref<ShadowSlot>> slots(ShadowSlotManager::Instance()->numShadowSlots + 3);
  for (Ref<ShadowSlot>& slot : slots) {
    slot = &Object::Create()->Add<ShadowSlot>();
    slot->SetupShadowSlot();
  }
  const Ref<ShadowSlot> first = slots.end()[-3], second = slots.end()[-2];
  slots.back()->Release();  // no longer waits for a slot
  const int32_t freed = slots[5]->Slot();
  Object::Destroy(&slots[5]->Owner());
  Frames(2);
  EXPECT_EQ(second->Slot(), freed);
  EXPECT_EQ(first->Slot(), ShadowSlotManager::InvalidShadowSlot);
}

}  // namespace
