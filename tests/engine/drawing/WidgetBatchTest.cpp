#include "engine/drawing/Texture.h"
#include "engine/drawing/WidgetBatch.h"

#include "tests/engine/drawing/Fixtures.h"

namespace {

class WidgetBatchTest : public PictureTest {
 protected:
  static constexpr const char *red = "#FF0000FF", *green = "#00FF00FF", *black = "#000000FF";

  static std::unique_ptr<WidgetBatch> Batch(Object& panel, Rect rect, Color color, int32_t queue) {
    auto batch = std::make_unique<WidgetBatch>(panel);
    batch->SetQuads({{rect.x, rect.y, 0},
                     {rect.x, rect.y + rect.h, 0},
                     {rect.x + rect.w, rect.y + rect.h, 0},
                     {rect.x + rect.w, rect.y, 0}},
                    {{0, 0}, {0, 1}, {1, 1}, {1, 0}}, std::vector<Color32>(4, color));
    batch->material.SetQueue(queue);
    return batch;
  }
};

TEST_F(WidgetBatchTest, TheQueueDecidesWhatLiesOnTopAlsoUnderAFlatScale) {
  const Ref<Object> back = Object::Create("back"), front = Object::Create("front");
  back->SetLocalPlace({0, 0, -5}, Quat(1, 0, 0, 0), {1, 1, 0});  // nearer, but still drawn below
  const auto over = Batch(*front, {0, 0, 8, 8}, {0, 1, 0, 1}, 3001);
  const auto under = Batch(*back, {-4, -4, 8, 8}, {1, 0, 0, 1}, 3000);
  Frames(1);
  EXPECT_EQ(At(-2, -2), red);
  EXPECT_EQ(At(2, 2), green);
  EXPECT_EQ(At(10, 0), black);

  front->SetActive(false);
  Frames(1);
  EXPECT_EQ(At(2, 2), red);
  EXPECT_TRUE(problems.empty());
}

TEST_F(WidgetBatchTest, ClipsCutInThePanelsOwnSpace) {
  const Ref<Object> panel = Object::Create("panel");
  panel->SetLocalPlace({4, 0, 0}, FromEuler({0, 0, 90}), {1, 1, 0});
  const auto batch = Batch(*panel, {-10, -10, 20, 20}, {1, 0, 0, 1}, 3000);
  const ClipArea clips[] = {ClipArea::Around({-2, -8, 8, 16}), ClipArea::Around({-8, -8, 16, 16})};
  batch->SetClips(clips);
  Frames(1);
  // After the rotation by 90 degrees, the clip reaches 8 to both sides of x = 4, and from -2 to 6 in y.
  EXPECT_EQ(At(4 - 7, 5), red);
  EXPECT_EQ(At(4 + 7, -1), red);
  EXPECT_EQ(At(4, 7), black);
  EXPECT_EQ(At(4, -4), black);
  EXPECT_EQ(At(4 + 9, 0), black);

  const ClipArea nothing[] = {{{0, 0}, {5, 0}, {10, 0}}};
  batch->SetClips(nothing);
  Frames(1);
  EXPECT_EQ(At(4, 0), black) << "an area without extent shows nothing";
}

TEST_F(WidgetBatchTest, TexturesTintAndGray) {
  Image picture(2, 1);
  picture.Set(0, 0, {1, 0, 0, 1});
  picture.Set(1, 0, {1, 1, 1, 1});
  Texture texture(std::move(picture));
  texture.SetFilter(TextureFilter::Point);
  const Ref<Object> panel = Object::Create("panel");
  const auto batch = Batch(*panel, {-8, -8, 16, 16}, {0, 1, 0, 1}, 3000);
  batch->material.SetMainTexture(&texture);
  Frames(1);
  EXPECT_EQ(At(-4, 0), black);
  EXPECT_EQ(At(4, 0), green);
  batch->SetGrays({1, 1, 1, 1});
  Frames(1);
  EXPECT_EQ(At(4, 0), "#969696FF");
}

}  // namespace
