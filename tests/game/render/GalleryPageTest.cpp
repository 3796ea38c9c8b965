// The gallery's page for things that no screen shows. Each piece must change the picture as intended.
#include "engine/toolkit/Widget.h"
#include "game/ui/kit/gallery/Gallery.h"
#include "game/ui/kit/widgets/CameraPane.h"
#include "tests/game/app/BootFixture.h"

namespace {

class GalleryPageTest : public BootTest {
 protected:
  void SetUp() override {
    ASSERT_TRUE(Graphics::Open({}));
    Graphics::SetSize(1280, 720);
    Scene::Load("Gallery");
    Frames(2);
    page = World::FindFirst<Gallery>()->Open("Light");
    Frames(40);
  }

  static Image Picture() { return Graphics::Read(0, 0, 0, Graphics::Width(), Graphics::Height()); }
  Rect PaneOf(const std::string& name) const {
    const Rect part = page->FindChild(name)->Get<CameraPane>()->view->area;
    return {part.x * 1280, part.y * 720, part.w * 1280, part.h * 720};
  }
  // The share of a pane's pixels that differ, from 0 to 1.
  float Difference(const std::string& pane, const Image& a, const Image& b) const {
    const Rect area = PaneOf(pane);
    int32_t differ = 0, all = 0;
    for (auto y = static_cast<int32_t>(area.y); y < static_cast<int32_t>(area.y + area.h); ++y) {
      for (auto x = static_cast<int32_t>(area.x); x < static_cast<int32_t>(area.x + area.w); ++x, ++all) {
        const Color one = a.At(x, y), other = b.At(x, y);
        differ += std::abs(one.r - other.r) + std::abs(one.g - other.g) + std::abs(one.b - other.b) > 0.06f;
      }
    }
    return static_cast<float>(differ) / static_cast<float>(all);
  }
  Ref<Object> In(const std::string& pane, const std::string& path) const {
    return page->FindChild(pane)->Get<CameraPane>()->view->Owner().Parent()->FindChild(path);
  }

  Ref<Object> page;
};

TEST_F(GalleryPageTest, EachPieceChangesThePictureThatItIsMeantFor) {
  const struct {
    const char *pane, *object, *piece;  // without a piece, it is the whole object
    float least;
  } cases[] = {{"Outline", "Figure", "OutlineSlot", 0.005f},
               {"Glass", "Glass", "", 0.01f},
               {"Fog", "Eye", "RefractionMagicImageEffect", 0.3f},
               {"Film", "Eye", "TintGrainImageEffect", 0.5f},
               {"Blur", "Eye", "BlurImageEffect", 0.01f},
               {"Lamp", "Floor", "ShadowReceiver", 0.01f},
               {"Slot", "Figure", "ShadowSlot", 0.01f},
               {"Sign", "Edges", "", 0.05f},
               {"Sign", "Sign", "", 0.02f},
               {"Effect", "Tester", "", 0},
               {"Lines", "Eye", "LineSample", 0.005f}};
  for (const auto& [pane, object, piece, least] : cases) {
    SCOPED_TRACE(std::string(pane) + " without " + object + " " + piece);
    const Image with = Picture();
    const Ref<Object> of = In(pane, object);
    ASSERT_TRUE(of);
    if (*piece) {
      ASSERT_TRUE(of->Get(piece));
      of->Get(piece)->SetEnabled(false);
    } else {
      of->SetActive(false);
    }
    Frames(4, 0);
    const Image without = Picture();
    EXPECT_GE(Difference(pane, with, without), least);
    EXPECT_LT(Difference(std::string(pane) == "Stone" ? "Moving" : "Stone", with, without), 0.001f);
  }
  EXPECT_EQ(problems, std::vector<std::string>());
}

TEST_F(GalleryPageTest, StoneIsGrayAndSmallThingsMove) {
  const Image before = Picture();
  const Rect pane = PaneOf("Stone");
  const Color middle =
      before.At(static_cast<int32_t>(pane.x + pane.w / 2), static_cast<int32_t>(pane.y + pane.h / 2));
  EXPECT_NEAR(middle.r, middle.b, 0.12f);
  Frames(20, 0.05f);
  const Image after = Picture();
  for (const char* pane : {"Moving", "Effect"}) EXPECT_GT(Difference(pane, before, after), 0.02f) << pane;
}

}  // namespace
