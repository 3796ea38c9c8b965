#include <benchmark/benchmark.h>

#include "engine/objects/Layout.h"
#include "engine/objects/References.h"
#include "engine/objects/World.h"

namespace {

class Turning : public Component {
 public:
  static void Describe(Type<Turning>& type) {
    type.Base<Component>();
    type.Field("text", &Turning::text);
    type.Field("color", &Turning::color);
    type.Field("size", &Turning::size);
    type.Field("neighbour", &Turning::neighbour);
  }
  void OnFrame() override { angle += 1; }

  std::string text = "a label's text";
  Color color;
  int32_t size = 20;
  Ref<Turning> neighbour;
  float angle = 0;
};
const Json::Registered<Turning> registered;

// 20,000 objects with a frame hook: under 2 ms.
void BM_FrameOf20000Objects(benchmark::State& state) {
  World::Reset();
  for (int i = 0; i < 20000; ++i) Object::Create()->Add<Turning>();
  for (auto _ : state) World::Frame(0.016f);
  World::Reset();
}
BENCHMARK(BM_FrameOf20000Objects)->Unit(benchmark::kMillisecond);

// A template of 200 objects, copied into the scene: under 0.5 ms.
void BM_CopyTemplateOf200Objects(benchmark::State& state) {
  World::Reset();
  const Ref<Object> root = Object::Create("root");
  for (int i = 0; i < 199; ++i) {
    const Ref<Object> child = Object::Create("child", i % 10 == 0 ? root : Ref<Object>(&root->Child(i / 10)));
    if (i % 6 == 0) child->Add<Turning>();
  }
  for (auto _ : state) {
    const Ref<Object> copy = Object::Copy(*root);
    state.PauseTiming();
    Object::Destroy(copy);
    World::Frame(0.016f);
    state.ResumeTiming();
  }
  World::Reset();
}
BENCHMARK(BM_CopyTemplateOf200Objects)->Unit(benchmark::kMillisecond);

}  // namespace
