#include "game/render/GenerateMesh.h"
#include "game/render/vfx/VFXBeam.h"
#include "game/render/vfx/VFXProjectile.h"
#include "tests/game/render/Fixtures.h"

namespace {

class MovingEffectsTest : public SceneTest {
 protected:
  Ref<VFXBase> Start(const std::string& components, Vec3 start, Vec3 end) {
    from->SetPosition(start);
    to->SetPosition(end);
    const Ref<VFXBase> effect = ShowLayout(R"({"components": [)" + components + "]}")->Get<VFXBase>();
    effect->OverrideParticleSystemColor({1, 0, 0, 1});
    effect->SetAttactmentPoints(from, to);
    effect->StartEffect(start, end);
    return effect;
  }
  bool IsRedAt(Vec3 place) const { return At(place).r > 0.9f && At(place).b < 0.6f; }

  const Ref<Object> from = Object::Create(), to = Object::Create();
  const std::string beam =
      R"({"class": "VFXBeam", "type": "WorldStart", "life": 2, "beamWidth": 2, "beamHeight": 0,
                               "fadeOutWhenDead": true, "beamMaterial": "Materials/Beam"})";
};

TEST_F(MovingEffectsTest, ABeamGrowsAtTheBattlesSpeedFollowsItsEndAndFades) {
  const Ref<VFXBase> effect = Start(beam, {-3, 0, 0}, {3, 0, 0});
  effect->UpdatePlaybackRate(2);
  Frames(5);
  EXPECT_TRUE(IsRedAt({-1, 0, 0.6f}));
  EXPECT_FALSE(IsRedAt({0.5f, 0, 0.6f}));

  effect->UpdatePlaybackRate(0);
  to->SetPosition({9, 0, 0});
  Frames(1);
  EXPECT_TRUE(IsRedAt({2, 0, 0.6f})) << "half of the new length";
  EXPECT_FALSE(IsRedAt({3.5f, 0, 0.6f}));

  effect->life = -1;
  Frames(10);
  EXPECT_NEAR(At({0, 0, 0.6f}).b, 0.57f, 0.1f);
  Frames(12);
  EXPECT_EQ(BrightnessAt({0, 0, 0.6f}), 1);
}

TEST_F(MovingEffectsTest, ABeamMayStandUprightOrHaveNoLength) {
  Start(beam, {2, 0, 0}, {2, 0, 0});
  Start(beam, {0, -2, 0}, {0, 2, 0});
  Frames(19);
  EXPECT_TRUE(IsRedAt({0.6f, 0, 0}));
  EXPECT_EQ(BrightnessAt({2, 0, 0}), 1);
}

TEST_F(MovingEffectsTest, AProjectileDiesWhereItsFieldsSay) {
  const struct {
    std::string fields;
    Vec3 end, moved, dies;
    float leastHeight = 0;
  } cases[] = {
      {R"("hitRadius": 0.5)", {0, 3, 10}, {0, 3, 10}, {0, 3, 10}},
      {R"("arcHeight": 2)", {0, 0, 10}, {0, 0, 10}, {0, 0, 10}, 1},
      {R"("turnSpeed": 10)", {0, 0, 10}, {5, 0, 10}, {5, 0, 10}},
      {R"("followTarget": false)", {0, 0, 10}, {5, 0, 10}, {0, 0, 10}},
      {R"("maxDistance": 4)", {0, 0, 10}, {0, 0, 10}, {0, 0, 4}},
      {R"("arcWidth": 1, "arcHeight": 1)", {0, 0, 0}, {0, 0, 0}, {0, 0, 0}},
  };
  camera->SetEnabled(false);
  for (const auto& [fields, end, moved, dies, leastHeight] : cases) {
    const Ref<VFXBase> effect = Start(
        R"({"class": "VFXProjectile", "type": "WorldStart", "life": 9, "velocity": 10, )" + fields + "}", {},
        end);
    to->SetPosition(moved);
    float height = 0;
    for (int frame = 0; frame < 100 && !effect->IsDead(); ++frame) {
      Frames(1, 0.02f);
      height = std::max(height, effect->Owner().Position().y);
    }
    EXPECT_TRUE(effect->IsDead()) << fields;
    EXPECT_LT(Distance(effect->Owner().Position(), dies), 0.6f) << fields;
    EXPECT_GE(height, leastHeight) << fields;
  }
}

TEST_F(MovingEffectsTest, ATrailCoversTheLastStepsOfItsWay) {
  Start(R"({"class": "VFXBase", "type": "TargetedStart", "life": 9},
           {"class": "TrailStrip", "pointsToSample": 4, "trailWidth": 1, "trailMaterial": "Materials/Trail"})",
        {-3, 0, 0}, {});
  for (float x = -3; x <= 3; ++x) {
    from->SetPosition({x, 0, 0});
    Frames(1);
  }
  EXPECT_TRUE(IsRedAt({2.5f, 0, 0}));
  EXPECT_TRUE(IsRedAt({0.5f, 0, 0}));
  EXPECT_FALSE(IsRedAt({-0.5f, 0, 0}));
  EXPECT_FALSE(IsRedAt({2.5f, 0, 1}));
}

TEST(GenerateMeshTest, ShapesHaveTheirCornersAndFaceUp) {
  const auto facing = [](const Mesh& mesh) {
    const auto corner = [&](size_t back) { return mesh.Positions().at(mesh.Triangles().end()[-back]); };
    return Normalize(Cross(corner(2) - corner(3), corner(1) - corner(3)));
  };
  Mesh mesh;
  GenerateMesh::Disk(mesh, {.ringSegments = 0, .thetaSegments = 3});
  EXPECT_EQ(mesh.Positions().size(), 10);
  EXPECT_EQ(mesh.Triangles().size(), 24);
  EXPECT_TRUE(Near(facing(mesh), {0, 1, 0}));

  GenerateMesh::Plane(mesh, {.center = {1, 2, 3}, .widthSegments = 2, .topLeftCenter = true});
  EXPECT_EQ(mesh.Triangles().size(), 12);
  EXPECT_EQ(mesh.Positions().at(0), Vec3(1, 2, 3));
  EXPECT_TRUE(Near(facing(mesh), {0, 1, 0}));

  GenerateMesh::Line(mesh, {2, 0, 0}, {2, 0, 4}, 1, 2);
  EXPECT_EQ(mesh.Positions().front(), Vec3(0.5f, 0, 0));
  EXPECT_EQ(mesh.Positions().back(), Vec3(-0.5f, 0, 4));
  EXPECT_TRUE(Near(facing(mesh), {0, 1, 0}));
}

}  // namespace
