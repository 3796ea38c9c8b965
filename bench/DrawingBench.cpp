#include <benchmark/benchmark.h>

#include "engine/drawing/Camera.h"
#include "engine/drawing/Renderer.h"
#include "engine/objects/World.h"

// A camera's picture of 1,000 meshes with 20 materials: finding, sorting and handing over all of them.
namespace {

void Submit(benchmark::State& state) {
  if (!Graphics::Open({})) return state.SkipWithError("there is nothing to draw with");
  World::Reset();
  Shader shader("Plain", R"(
#pragma property _Color #FFFFFF
#pragma fragment
uniform vec4 _Color;
void main() { result = _Color; }
)");
  std::vector<std::unique_ptr<Material>> materials;
  for (int i = 0; i < 20; ++i) materials.push_back(std::make_unique<Material>(&shader));
  Mesh mesh;
  mesh.SetPositions({{0, 0, 0}, {0, 1, 0}, {1, 1, 0}});
  mesh.SetTriangles({0, 1, 2});
  for (int i = 0; i < 1000; ++i) {
    const Ref<Object> object = Object::Create();
    object->SetPosition({i % 40 - 20, i / 40 - 12, 40});
    MeshRenderer& renderer = object->Add<MeshRenderer>();
    renderer.SetSharedMesh(&mesh);
    renderer.SetSharedMaterials({materials[i * 7 % 20].get()});
  }
  Camera& camera = Object::Create()->Add<Camera>();
  camera.Render();
  for (auto _ : state) camera.Render();
  Graphics::Rest();  // or the benchmarks after this one would draw too
  World::Reset();
}
BENCHMARK(Submit)->Unit(benchmark::kMicrosecond);

}  // namespace
