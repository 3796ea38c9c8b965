#include "engine/drawing/Renderer.h"
#include "game/devtools/measure/FillrateTool.h"
#include "game/devtools/measure/Instruments.h"
#include "game/devtools/measure/OverdrawCalculator.h"
#include "tests/game/render/Fixtures.h"

namespace {

// White plates lie in front of the camera. Each covers the whole picture or its lower half.
struct PictureMeasuresTest : SceneTest {
  PictureMeasuresTest() { camera->background = {0, 0.2f, 0.4f, 1}; }
  static Ref<Object> LayPlate(float height, bool half = false) {
    const Ref<Object> plate = Object::Create("Plate");
    auto mesh = std::make_unique<Mesh>();
    const float far = half ? 0.0f : 50.0f;
    mesh->SetPositions({{-50, 0, -50}, {50, 0, -50}, {50, 0, far}, {-50, 0, far}});
    mesh->SetTriangles({0, 2, 1, 0, 3, 2});
    auto& renderer = plate->Add<MeshRenderer>();
    renderer.SetOwnMesh(std::move(mesh));
    std::vector<std::unique_ptr<Material>> materials;
    materials.push_back(std::make_unique<Material>(Shader::Find("Unlit/Opaque Colored")));
    renderer.SetOwnMaterials(std::move(materials));
    plate->SetPosition({0, height, 0});
    return plate;
  }
  void Pass(float seconds) {
    for (; seconds > 0; seconds -= 0.25f) World::Frame(0.25f);
  }
  static float ReadBy(HardwareStatsTool::Instrument& instrument) {
    EXPECT_TRUE(instrument.HasMeasurements());
    return instrument.HasMeasurements() ? instrument.LastMeasurement() : -1;
  }
};

TEST_F(PictureMeasuresTest, CoverageIsThePartOfRedPixels) {
  const std::pair<Color, float> cases[] = {
      {{0, 0, 0, 1}, 0}, {{1, 0, 0, 1}, 100}, {{1, 1, 0, 1}, 0}, {{1, 0, 1, 1}, 100}, {{0.5f, 0, 1, 1}, 0}};
  for (const auto& [color, coverage] : cases)
    EXPECT_EQ(FillrateTool::CoverageOf(Image(8, 4, color)), coverage) << color.Text();
  EXPECT_EQ(OverdrawCalculator::OverdrawOf(Image(8, 4, {1, 0, 1, 1})), 0);
  EXPECT_EQ(OverdrawCalculator::OverdrawOf(Image(8, 4, {0, 1, 0, 1})), 100);
}

TEST_F(PictureMeasuresTest, TheFillRateIsReadOnceASecondAndLeavesNoTrace) {
  LayPlate(0, true);
  World::Frame(0);
  const Image before = Picture();
  FillrateInstrument instrument;
  instrument.Run(FillrateInstrument::RecordMode::ForceRecord);
  const Ref<FillrateTool> tool = FillrateTool::SharedInstance;
  Pass(1);
  EXPECT_FALSE(instrument.HasMeasurements()) << "exactly a second is not enough";
  Pass(0.5f);
  EXPECT_NEAR(ReadBy(instrument), 50, 1);
  EXPECT_FALSE(tool);
  World::Frame(0);
  EXPECT_EQ(Picture().bytes, before.bytes);
}

TEST_F(PictureMeasuresTest, AnInstrumentThatGoesTooEarlyLeavesNoTraceEither) {
  LayPlate(0, true);
  World::Frame(0);
  const Image before = Picture();
  const auto begin = [&](HardwareStatsTool::Instrument&& instrument) {
    instrument.Run(HardwareStatsTool::RecordMode::ForceRecord);
    Pass(0.5f);
    EXPECT_NE(Picture().bytes, before.bytes);
  };
  begin(FillrateInstrument());
  begin(OverdrawInstrument());
  World::Frame(0);
  EXPECT_EQ(Picture().bytes, before.bytes);
}

TEST_F(PictureMeasuresTest, OverdrawGrowsWithWhatLiesOverEachOther) {
  Graphics::Rest();  // as in a run without a window
  const Ref<Object> lowest = LayPlate(0);
  LayPlate(1);
  LayPlate(2, true);
  OverdrawInstrument instrument, second;
  instrument.Run(OverdrawInstrument::RecordMode::ForceRecord);
  second.Run(OverdrawInstrument::RecordMode::ForceRecord);
  Pass(2.5f);
  const float three = ReadBy(instrument);
  EXPECT_GT(three, 20);
  EXPECT_LT(three, 30);
  EXPECT_FALSE(second.HasMeasurements()) << "one at a time";
  EXPECT_FALSE(Graphics::DrawsFrames());

  Object::Destroy(lowest);
  second.Run(OverdrawInstrument::RecordMode::ForceRecord);
  Pass(2.5f);
  EXPECT_NEAR(three - ReadBy(second), 10, 0.5f);

  const Ref<Object> live = Object::Create();
  auto& calculator = live->Add<OverdrawCalculator>();
  calculator.Compute = OverdrawCalculator::ComputeFrequency::FrameBased;
  calculator.isInUIOnlyMode = true;
  float heard = -1;
  calculator.AddObserver([&](float overdraw) { heard = overdraw; });
  Pass(0.75f);
  EXPECT_EQ(heard, 0) << "all of it is the world's";
  Object::Destroy(live);
  ASSERT_TRUE(Graphics::Open({}));
}

TEST_F(PictureMeasuresTest, EachToolTakesBackOnlyItsOwnPicture) {
  LayPlate(0, true);
  World::Frame(0);
  const Image before = Picture();
  const Ref<Object> watch = Object::Create(), live = Object::Create();
  auto& calculator = live->Add<OverdrawCalculator>();
  calculator.Compute = OverdrawCalculator::ComputeFrequency::FrameBased;
  float overdraw = -1;
  calculator.AddObserver([&](float heard) { overdraw = heard; });
  Pass(0.75f);
  const float alone = std::exchange(overdraw, -1);
  EXPECT_GT(alone, 0);

  watch->Add<FillrateWatch>();
  Pass(0.75f);  // it starts with its first frame
  overdraw = -1;
  Pass(1.5f);
  EXPECT_NEAR(FillrateTool::SharedInstance->CurrentCoverage(), 50, 1);
  EXPECT_EQ(overdraw, -1) << "the one that came last draws";
  Object::Destroy(watch);
  Pass(0.75f);
  EXPECT_EQ(overdraw, alone);

  Object::Destroy(live);
  World::Frame(0);
  World::Frame(0);
  EXPECT_EQ(Picture().bytes, before.bytes);
}

// This also works without a window.
TEST_F(PictureMeasuresTest, ScreenshotsAreNumberedAndShowTheRealFrame) {
  LayPlate(0, true);
  Graphics::Rest();
  const TemporaryFolder folder;
  const auto take = [this](const std::string& where) {
    RenderingInstrumentation::ScreenshotSaveDir = where;
    const Action<const Image&> save(&RenderingInstrumentation::SaveTextureToCameraRoll);
    camera->Start(RenderingInstrumentation::CaptureScreenshotAtEndOfFrame(save));
    Frames(4);
  };
  take(folder.Path() + "/new/folder");
  take("/proc/nowhere");  // does not use up a number
  for (int i = 0; i < 2; ++i) take(folder.Path() + "/new/folder");
  RenderingInstrumentation::ScreenshotSaveDir.clear();

  std::vector<int> numbers;
  for (const auto& file : std::filesystem::directory_iterator(folder.Path() + "/new/folder")) {
    numbers.push_back(std::stoi(file.path().filename()));
    const Image picture = Image::FromPng(ReadFile(file.path()).value()).value();
    EXPECT_EQ(picture.width, Graphics::Width());
    EXPECT_NE(picture.At(80, 10), picture.At(80, 110)) << "the plate and what is behind it";
  }
  std::ranges::sort(numbers);
  ASSERT_EQ(numbers.size(), 3);
  EXPECT_EQ(numbers[2] - numbers[0], 2);
  EXPECT_FALSE(Graphics::DrawsFrames());
  ASSERT_TRUE(Graphics::Open({}));
}

}  // namespace
