#include "engine/drawing/ParticleSystem.h"

#include "engine/objects/Layout.h"
#include "json/Parser.h"
#include "tests/engine/drawing/Fixtures.h"

namespace {

class ParticleSystemTest : public PictureTest {
 protected:
  // Shows one red particle, 20 wide, which stands still for a second. The fields may change that.
  static Ref<ParticleSystem> Show(const std::string& fields) {
    const Json::Value system = Json::Parser::Parse(R"({"class": "ParticleSystem", "burst": 1, "rate": 0,
        "loops": false, "life": 1, "speed": 0, "size": 20, "color": "#FF0000", "fadeIn": 0, "fadeOut": 0,
        "picture": "Textures/Effects/Disk"})");
    const Json::Value changes = Json::Parser::Parse("{" + fields + "}");
    for (const auto& [name, value] : changes.Members()) system.SetItem(name, value);
    const Json::Value layout = Json::Value::Object();
    layout.SetItem("components", Json::Value::Array({system}));
    const Template read(Layout::Read(layout, "test"));
    return Object::Copy(read.Root())->Get<ParticleSystem>();
  }
};

TEST_F(ParticleSystemTest, ParticlesLiveWithoutBeingDrawn) {
  const Ref<ParticleSystem> system = &Object::Create("Sparks")->Add<ParticleSystem>();
  system->rate = 100;
  system->maximum = 20;
  system->life = 0.5f;
  Frames(3);
  EXPECT_EQ(system->Count(), 20);
  system->playbackSpeed = 0;
  Frames(20);
  EXPECT_EQ(system->Count(), 20);
  system->playbackSpeed = 1;
  system->StopEmitting();
  Frames(1);
  EXPECT_GT(system->Count(), 0) << "those that live play out";
  Frames(6);
  EXPECT_EQ(system->Count(), 0);
  EXPECT_FALSE(system->Alive());
}

TEST_F(ParticleSystemTest, HalfwayThroughItsLifeAPictureIsAsItsFieldsSay) {
  const struct {
    std::string fields;
    Vec2 shown, empty;
    std::string color = "#FF0000FF";
  } cases[] = {
      {"", {0, 8}, {0, 11}},
      {R"("hollow": [[0, 0.2], [1, 1]])", {0, 8}, {0, 3}},
      {R"("wipe": [[0, 0], [1, 1]])", {6, 0}, {-6, 0}},
      {R"("wipe": [[0, -1], [1, 0]])", {-6, 0}, {6, 0}},
      {R"("wipe": [[0, 0], [1, 1]], "aspect": -1)", {-6, 0}, {6, 0}},
      {R"("wipe": [[0, 0], [1, 1]], "rotation": 90)", {0, 6}, {0, -6}},
      {R"("sizes": [[0, 0], [1, 1]])", {3, 0}, {6, 0}},
      {R"("widths": [[0, 0], [1, 1]])", {0, 7}, {6, 0}},
      {R"("color": "#FFFFFF", "colors": ["#FF0000", "#00FF00", "#00FF00", "#0000FF"])",
       {0, 0},
       {12, 0},
       "#00FF00FF"},
      {R"("size": 6, "shape": "Ring", "radius": 5, "arc": 360, "even": true, "burst": 2, "flies": "Outward",
          "angle": 0, "speed": 20)",
       {-15, 0},
       {-5, 0}},
      {R"("size": 4, "speed": 1, "angle": 0, "stretch": 10)", {0, 7}, {4, 0}},
  };
  for (const auto& [fields, shown, empty, color] : cases) {
    const Ref<ParticleSystem> system = Show(fields);
    Frames(5);
    EXPECT_EQ(At(shown.x, shown.y), color) << fields;
    EXPECT_EQ(At(empty.x, empty.y), "#000000FF") << fields;
    Object::Destroy(&system->Owner());
  }
  EXPECT_EQ(problems, std::vector<std::string>());
}

TEST_F(ParticleSystemTest, AMeshStandsInPlaceOfThePicture) {
  Show(
      R"("picture": null, "mesh": "Meshes/Ground", "axis": [1, 0, 0], "rotation": -90, "size": 8, "shine": 1)");
  Frames(1);
  EXPECT_EQ(At(3, 3), "#FF0000FF");
  EXPECT_EQ(At(10, 0), "#000000FF");
}

TEST_F(ParticleSystemTest, ADelayHoldsBackTheBurstAndADyeReachesThoseThatLive) {
  const Ref<ParticleSystem> late = Show(R"("delay": 0.25, "burst": 3, "duration": 0)");
  Frames(2);
  EXPECT_EQ(late->Count(), 0);
  EXPECT_TRUE(late->Alive());
  Frames(3);
  EXPECT_EQ(late->Count(), 3);
  late->Dye({0, 0, 1, 1});
  Frames(1);
  EXPECT_EQ(At(0, 0), "#0000FFFF");
}

TEST_F(ParticleSystemTest, AFastEmitterLeavesATrailWithoutGaps) {
  const Ref<ParticleSystem> trail = Show(R"("burst": 0, "perUnit": 0.5, "size": 6)");
  Frames(1);
  trail->Owner().SetPosition({24, 0, 0});
  Frames(1);
  for (const float x : {3.0f, 11.0f, 23.0f}) EXPECT_EQ(At(x, 0), "#FF0000FF") << x;
}

}  // namespace
