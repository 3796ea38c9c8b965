#include "game/devtools/measure/Profiling.h"

#include "engine/drawing/Animator.h"
#include "engine/drawing/Renderer.h"
#include "game/bot/ProfilerData.h"
#include "game/devtools/measure/HardwareStatsTool.h"
#include "game/devtools/measure/ProfilerDataConverter.h"
#include "tests/game/render/Fixtures.h"

namespace {

using Texts = std::vector<std::string>;

struct ProfilingTest : SceneTest {
  void SetTriangles(Mesh& mesh, std::initializer_list<size_t> trianglesOfParts) {
    mesh.SetPositions(std::vector<Vec3>(3));
    mesh.SetPartCount(static_cast<int32_t>(trianglesOfParts.size()));
    int32_t part = 0;
    for (const size_t triangles : trianglesOfParts)
      mesh.SetTriangles(std::vector<uint32_t>(3 * triangles), part++);
  }
  Ref<MeshRenderer> Show(const char* name, const char* layer, const Ref<Mesh>& shown) {
    const Ref<Object> object = Object::Create(name);
    object->SetLayer(Layers::Find(layer).value());
    object->Add<MeshRenderer>().SetSharedMesh(shown);
    return object->Get<MeshRenderer>();
  }

  Mesh mesh, small;
  Material material{Shader::Find("Lit/Solid")}, other{Shader::Find("Lit/Solid")};
};

TEST_F(ProfilingTest, AFigureIsCountedWithAllItsMaterials) {
  SetTriangles(mesh, {10, 20});
  const Ref<Object> figure = Object::Create("Odrun");
  EXPECT_FALSE(Profiling::ProfileCharacter(*figure)) << "nobody yet";
  figure->Add<Animator>();
  for (const char* part : {"Body", "Cloak", "Nothing"}) {
    auto& renderer = Object::Create(part, figure)->Add<SkinnedRenderer>();
    renderer.SetSharedMaterials({&material, &other});
    if (part != std::string("Nothing")) renderer.mesh = &mesh;
  }
  const CharacterProfile profile = Profiling::ProfileCharacter(*figure).value();
  EXPECT_EQ(profile.TotalTriangleCount(), 60) << "two parts share a mesh, which counts once";
  EXPECT_EQ(profile.warnings.size(), 1);
  EXPECT_EQ(CharacterSmokeProfilerData::From(profile).ToCSV(), "Odrun,60,6,3,2,0");
}

TEST_F(ProfilingTest, AnEnvironmentIsCountedByItsLayers) {
  SetTriangles(mesh, {100});
  SetTriangles(small, {7});
  Show("Stone", "Default", &small)->SetSharedMaterials({nullptr});
  const auto heavy =
      std::make_unique<Shader>("Standard", "#pragma fragment\nvoid main() { result = vec4(1); }\n");
  Material standard(heavy.get());
  standard.SetName("Gold");
  Show("Tower", "Default", &mesh)->SetSharedMaterials({&standard, &standard});
  Show("Guard", "Combatants", &mesh);
  Show("Ghost", "Combatants", nullptr);
  const EnvironmentProfile profile =
      Profiling::ProfileEnvironment(Profiling::GetEnvironmentLayers(), {"tower", "bridge"});
  EXPECT_EQ(profile.triangleCount, 107);
  EXPECT_EQ(profile.vertexCount, 6);
  ASSERT_EQ(profile.meshes.size(), 2);
  EXPECT_EQ(profile.meshes[0]->Owner().Name(), "Tower");
  const Texts warnings = {
      "Mesh found in scene: tower", "The following game object contains a null mesh. Please fix: Ghost",
      "Warning: Mesh Tower references the Standard Shader through material: Gold",
      "Warning: Mesh Stone has at least one null material. This mesh will be Magenta at runtime."};
  EXPECT_EQ(profile.warnings, warnings);
}

// --- measurements and their evaluation

struct Dial final : HardwareStatsTool::Instrument {
  void Run(RecordMode mode) override { AddMeasurement(value, mode); }
  float value = 0;
};

TEST(HardwareStatsTest, OnlyChangesAreTakenDownUnlessForced) {
  Dial dial;
  for (const float value : {5, 5, 6, 5}) {
    dial.value = value;
    dial.Run(Dial::RecordMode::RecordIfChanged);
  }
  std::vector<float> values;
  for (const auto& reading : dial.Measurements()) values.push_back(reading.Value());
  EXPECT_EQ(values, (std::vector<float>{5, 6, 5}));
  dial.Run(Dial::RecordMode::ForceRecord);
  EXPECT_EQ(dial.Measurements().size(), 4);
}

TEST(HardwareStatsTest, AReportHasWhatWasRead) {
  Clock::Reset();
  HardwareStatsTool stats;
  stats.AddInstrument(std::make_unique<Dial>());
  stats.RunInstrumentsOnce();
  stats.RecordAppEvent("go home, slowly");
  const std::string time = Json::Value(stats.RecordedEvents()[0].TimeSeconds()).Text();

  CSVProfilerDataConverter lines;
  lines.AddData("Content", IProfilerDataConverter::Records());
  lines.AddData(stats);
  EXPECT_EQ(lines.Convert(), "Content\nDial\n" + stats.Instruments()[0]->Measurements()[0].ToCSV() +
                                 "\nApp Event\n" + time + ",go home, slowly\n");

  JsonProfilerDataConverter objects;
  EXPECT_EQ(Json::Parser::Parse(objects.Convert())["version"].Text(), "1.0");
  const auto choreography = std::make_shared<ChoreographySmokeProfilerData>();
  choreography->name = "Intro";
  objects.AddData("Content", {choreography});
  objects.AddData(stats);
  const Json::Value report = Json::Parser::Parse(objects.Convert());
  EXPECT_EQ(report["contentProfile"][0][0]["name"].Text(), "Intro");
  EXPECT_EQ(report["contentProfile"][0][0]["source"].Text(), "Content");
  EXPECT_EQ(report["hardwareProfile"][0][0]["source"].Text(), "Dial");
  EXPECT_EQ(report["hardwareProfile"][1][0]["value"].Text(), "go home, slowly");
  EXPECT_EQ(report["hardwareProfile"][1][0]["time"].Text(), time);
}

}  // namespace
