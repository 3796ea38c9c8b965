#include "engine/toolkit/Button.h"
#include "engine/toolkit/Label.h"
#include "engine/toolkit/Sprite.h"
#include "engine/toolkit/UIRoot.h"
#include "tests/engine/toolkit/Fixtures.h"

namespace {

// The scene that shows every piece and widget. OSTREL_PICTURES names a folder to keep its pictures in.
class GalleryTest : public WorldTest {
 protected:
  GalleryTest() {
    Touch::Reset();
    opened = Graphics::Open({});
    Graphics::SetSize(1280, 720);
    Scene::Load("Gallery");
    Frames(3);
    gallery = Object::Find("Gallery");
  }
  ~GalleryTest() override {
    Graphics::SetSize(1280, 720);
    Touch::Reset();
  }
  void SetUp() override {
    ASSERT_TRUE(opened);
    ASSERT_TRUE(gallery);
  }

  static Image Picture(const std::string& name) {
    Frames(2);
    Image picture = Graphics::Read(0, 0, 0, Graphics::Width(), Graphics::Height());
    if (const char* folder = std::getenv("OSTREL_PICTURES")) {
      picture.SavePng(std::string(folder) + "/" + name + ".png", false);
    }
    return picture;
  }

  // Whether something of a widget can be told from its surroundings.
  static bool Shows(const Widget& widget, const Image& picture) {
    const Ref<Camera> view = UICamera::Main()->View();
    const std::array<Vec3, 4> corners = widget.WorldCorners();
    const Vec3 low = view->WorldToScreen(corners[0]), high = view->WorldToScreen(corners[2]);
    std::optional<Color> first;
    for (float y = low.y; y < high.y; ++y) {
      for (float x = low.x; x < high.x; ++x) {
        const Color color = picture.At(static_cast<int32_t>(x), static_cast<int32_t>(y));
        if (!first) first = color;
        if (std::abs(color.r - first->r) + std::abs(color.g - first->g) + std::abs(color.b - first->b) >
            0.25f) {
          return true;
        }
      }
    }
    return false;
  }

  bool opened = false;
  Ref<Object> gallery;
};

TEST_F(GalleryTest, EverythingLoadsShowsAndCanBeRead) {
  gallery->FindChild("Controls/Later")->Get<Button>()->SetState(ButtonState::Hover, true);
  gallery->FindChild("Controls/Discard")->Get<Button>()->SetState(ButtonState::Pressed, true);
  const Image picture = Picture("gallery-720");
  EXPECT_EQ(problems, std::vector<std::string>());
  for (const Ref<Sprite>& sprite : gallery->GetAllInTree<Sprite>()) {
    EXPECT_TRUE(sprite->UsedAtlas() && sprite->UsedAtlas()->Has(sprite->SpriteName()))
        << sprite->Owner().Path();
  }
  for (const Ref<Label>& label : gallery->GetAllInTree<Label>()) {
    EXPECT_GE(label->ShownFontSize(), 16) << label->Owner().Path();
    if (label->Text().empty() || !label->DrawingPanel()->Shows(label->WorldCorners()[0])) continue;
    EXPECT_TRUE(Shows(*label, picture)) << label->Owner().Path();
  }

  const Ref<Label> first = gallery->FindChild("Lists/List/View/Rows/Korva/Title")->Get<Label>();
  EXPECT_TRUE(Shows(*first, picture)) << "a list begins with its first row";

  gallery->FindChild("Popup")->SetActive(true);
  Picture("popup-720");
  Graphics::SetSize(1920, 1080);
  Picture("popup-1080");
  gallery->FindChild("Popup")->SetActive(false);
  Picture("gallery-1080");
  Graphics::SetSize(1024, 768);
  Picture("gallery-768");
  EXPECT_GE(UIRoot::VisiblePart().w, 1279.9f)
      << "a screen that is less wide shows more above and below instead";
}

}  // namespace
