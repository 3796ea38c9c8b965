#include "game/ui/kit/gallery/Gallery.h"

#include "engine/objects/Layout.h"
#include "engine/toolkit/Label.h"
#include "engine/toolkit/Panel.h"
#include "engine/toolkit/Sprite.h"
#include "engine/toolkit/UICamera.h"
#include "game/ui/framework/UIManager.h"
#include "game/ui/kit/icons/SmartUITexture.h"
#include "json/Parser.h"
#include "tests/game/app/BootFixture.h"

namespace {

Vec2 OnScreen(Vec3 world) {
  return UICamera::Main()->View()->WorldToScreen(world);
}

// Shows the gallery in the running game, so that its pages have a player, texts and assets. To save the
// pictures, set OSTREL_PICTURES to a folder. To see only one page, set OSTREL_PAGE to its name.
class GalleryTest : public ServedBootTest {
 protected:
  GalleryTest() { Touch::Reset(); }
  ~GalleryTest() override {
    Graphics::SetSize(1280, 720);
    Touch::Reset();
  }

  void SetUp() override {
    StartWithoutHub();
    ASSERT_TRUE(Until([] { return IsBooted() && !App().IsBusyConnecting(); }));
    ASSERT_TRUE(Graphics::Open({}));
    App().GetUIManager().DismissEverything();
    const Ref<Object> shown = Layout::Show("Prefabs/Gallery", App().GetUIManager().GetOrCreateUIRootNode());
    shown->ResetLocalPlace();
    gallery = shown->Get<Gallery>();
  }

  // Takes the picture when everything on the page has been loaded and has faded in.
  Image Picture(const std::string& name) {
    const auto isLoading = [this] {
      return std::ranges::any_of(gallery->Owner().GetAllInTree<SmartUITexture>(),
                                 [](const Ref<SmartUITexture>& texture) { return texture->IsLoading(); });
    };
    for (int frame = 0; frame < 5 || WebRequest::AnyUnderWay() || isLoading(); ++frame) Step(0.06f);
    for (int frame = 0; frame < 4; ++frame) Step(0.06f);
    Image picture = Graphics::Read(0, 0, 0, Graphics::Width(), Graphics::Height());
    if (const char* pictures = std::getenv("OSTREL_PICTURES")) {
      picture.SavePng(std::string(pictures) + "/" + name + "-" + std::to_string(picture.height) + ".png",
                      false);
    }
    return picture;
  }

  // Whether any part of a widget stands out from its surroundings.
  static bool Shows(const Widget& widget, const Image& picture) {
    const std::array<Vec3, 4> corners = widget.WorldCorners();
    const glm::ivec2 low = glm::max(OnScreen(corners[0]), Vec2(0));
    const glm::ivec2 high = glm::min(OnScreen(corners[2]), Vec2(picture.width, picture.height));
    std::optional<Color> first;
    for (int32_t y = low.y; y < high.y; ++y) {
      for (int32_t x = low.x; x < high.x; ++x) {
        const Color color = picture.At(x, y);
        if (!first) first = color;
        if (std::abs(color.r - first->r) + std::abs(color.g - first->g) + std::abs(color.b - first->b) >
            0.2f) {
          return true;
        }
      }
    }
    return false;
  }

  static void ExpectReadable(const Object& page, const Image& picture) {
    for (const Ref<Sprite>& sprite : page.GetAllInTree<Sprite>()) {
      if (!sprite->Enabled() || sprite->SpriteName().empty()) continue;
      EXPECT_TRUE(sprite->UsedAtlas()->Has(sprite->SpriteName())) << sprite->Owner().Path();
    }
    for (const Ref<Label>& label : page.GetAllInTree<Label>()) {
      if (!label->Enabled() || label->Text().empty() || label->FinalAlpha() < 0.5f) continue;
      if (label->Owner().WorldScale().y < page.WorldScale().y * 0.5f) continue;  // it is still appearing
      EXPECT_GE(label->ShownFontSize(), 16) << label->Owner().Path();
      const auto isInside = [&](Vec3 corner) { return label->DrawingPanel()->Shows(corner); };
      if (!std::ranges::all_of(label->WorldCorners(), isInside)) continue;
      EXPECT_TRUE(Shows(*label, picture)) << label->Owner().Path();
    }
  }

  Ref<Gallery> gallery;
};

TEST_F(GalleryTest, EveryPageLoadsShowsAndCanBeRead) {
  const char* only = std::getenv("OSTREL_PAGE");
  for (const std::string& name : gallery->Pages()) {
    if (only && name != only) continue;
    SCOPED_TRACE(name);
    for (const int32_t height : {720, 1080}) {
      Graphics::SetSize(height * 16 / 9, height);
      const Ref<Object> page = gallery->Open(name);
      ExpectReadable(*page, Picture(name));
      if (!std::getenv("OSTREL_PICTURES") && name != gallery->Pages().front())
        break;  // the large pictures take long
    }
  }
  EXPECT_EQ(problems, std::vector<std::string>());
}

using GallerySceneTest = BootTest;

TEST_F(GallerySceneTest, StandsByItselfAndTurnsItsPages) {
  Touch::Reset();
  Scene::Load("Gallery");
  Frames(2);
  const Ref<Gallery> gallery = World::FindFirst<Gallery>();
  ASSERT_TRUE(gallery);
  Input::Tap(OnScreen(gallery->Owner().FindChild("View/Tabs/Texts")->Position()));
  Frames(2);
  EXPECT_TRUE(gallery->Owner().FindChild("Stage/Texts(Clone)"));
  EXPECT_EQ(gallery->Owner().FindChild("Stage")->ChildCount(), 1);
  EXPECT_EQ(problems, std::vector<std::string>());
  Touch::Reset();
}

}  // namespace
