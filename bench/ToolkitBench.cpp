#include <benchmark/benchmark.h>

#include "engine/base/Log.h"
#include "engine/objects/Layers.h"
#include "engine/objects/Layout.h"
#include "engine/objects/World.h"
#include "engine/toolkit/Label.h"
#include "engine/toolkit/Panel.h"
#include "engine/toolkit/Sprite.h"

// Without a device, nothing is drawn, so this measures only the toolkit.
namespace {

struct Screen {
  Screen() {
    World::Reset();
    const Ref<Object> root = Layout::Show("Prefabs/UIRoot");
    for (int i = 0; i < 20; ++i) {
      const Ref<Object> panel = Object::Create("Panel", root->FindChild("Camera"));
      panel->SetLayer(Layers::UI);
      panel->Add<Panel>().SetDepth(i);
      for (int j = 0; j < 50; ++j) AddButton(panel, j);
    }
    World::Frame(0.016f);
  }
  ~Screen() { World::Reset(); }

  void AddButton(const Ref<Object>& panel, int i) {
    const Ref<Object> object = Object::Create("Button", panel);
    object->SetLocalPosition({static_cast<float>(i % 10) * 60, static_cast<float>(i / 10) * 60, 0});
    object->Add<Sprite>().SetSpriteName("button");
    label = &Object::Create("Label", object)->Add<Label>();
    label->anchors.left.toParent = label->anchors.right.toParent = true;
    label->SetText("Fight");
  }

  Ref<Label> label;
};

void TwoThousandStillWidgets(benchmark::State& state) {
  const Screen screen;
  for (auto _ : state) World::Frame(0.016f);
}
BENCHMARK(TwoThousandStillWidgets)->Unit(benchmark::kMillisecond);

void OneOfTwoThousandChanges(benchmark::State& state) {
  const Screen screen;
  const int64_t before = Panel::BatchesFilled();
  int number = 0;
  for (auto _ : state) {
    screen.label->SetText(std::to_string(++number % 100));
    World::Frame(0.016f);
  }
  state.counters["filled"] =
      static_cast<double>(Panel::BatchesFilled() - before) / static_cast<double>(state.iterations());
}
BENCHMARK(OneOfTwoThousandChanges)->Unit(benchmark::kMillisecond);

}  // namespace
