#include "engine/objects/World.h"

#include "engine/base/Bin.h"
#include "engine/base/Clock.h"
#include "engine/base/Log.h"

namespace {

std::vector<Component*> living;    // all components that were created, in that order
std::vector<Component*> starting;  // switched on and not started yet
std::array<std::vector<Action<>>, 4> steps;
std::vector<std::pair<double, Ref<Object>>> condemned;  // to be destroyed at that time
int depth = 0;
bool quitting = false;

void RunStep(Step step) {
  const std::vector<Action<>>& work = steps[static_cast<size_t>(step)];
  for (size_t i = 0; i < work.size(); ++i) {
    Guarded([&] { work[i](); }, [] { return std::string("a step of the frame"); });
  }
}

}  // namespace

void World::OnStep(Step step, Action<> work) {
  steps[static_cast<size_t>(step)].push_back(std::move(work));
}

void World::List(Component& component) {
  living.push_back(&component);
  component._listed = true;
}

void World::AwaitStart(Component& component) {
  starting.push_back(&component);
}

void World::RunStartHooks() {
  for (size_t i = 0; i < starting.size(); ++i) {
    Component& component = *starting[i];
    if (component._started || !component._on) continue;
    component._started = true;
    Guarded([&] { component.OnFirstFrame(); }, [&] { return component.Place(); });
  }
  if (depth == 1) starting.clear();
}

void World::DestroyDue() {
  for (size_t i = 0; i < condemned.size(); ++i) {
    if (condemned[i].first > Clock::Time()) continue;
    const Ref<Object> object = condemned[i].second;
    condemned.erase(condemned.begin() + static_cast<ptrdiff_t>(i--));
    Object::Destroy(object);
  }
}

void Object::DestroyAfter(const Ref<Object>& object, float seconds) {
  if (object) condemned.emplace_back(Clock::Time() + seconds, object);
}

void World::Frame(float seconds) {
  ++depth;
  Clock::Advance(seconds);
  Scene::LoadDue();
  DestroyDue();
  RunStartHooks();
  RunStep(Step::Outside);

  // Components that are created meanwhile have their first frame in the next one.
  const size_t count = living.size();
  for (size_t i = 0; i < count; ++i) {
    Component& component = *living[i];
    if (!component._frames || !component._on || !component._started) continue;
    Guarded([&] { component.OnFrame(); }, [&] { return component.Place(); });
  }
  Routines::RunFrame();
  RunStep(Step::Animate);
  RunStartHooks();
  for (size_t i = 0; i < living.size(); ++i) {
    Component& component = *living[i];
    if (!component._lateFrames || !component._on || !component._started) continue;
    Guarded([&] { component.OnLateFrame(); }, [&] { return component.Place(); });
  }
  RunStep(Step::Layout);
  RunStep(Step::Draw);
  Routines::RunEndOfFrame();

  if (--depth > 0) return;
  do {  // again if freeing objects has destroyed others
    std::erase_if(living, [](const Component* component) { return component->Gone(); });
    std::erase_if(starting, [](const Component* component) { return component->Gone(); });
  } while (Bin::EmptyOnce());
}

void World::SetPaused(bool paused) {
  for (size_t i = 0; i < living.size(); ++i) {
    Component& component = *living[i];
    if (component._on) Guarded([&] { component.OnPaused(paused); }, [&] { return component.Place(); });
  }
}

void World::Quit() {
  quitting = true;
}
bool World::Quitting() {
  return quitting;
}

void World::Reset() {
  Scene::Open().DestroyAll();
  Scene::Kept().DestroyAll();
  Scene::ForgetLoads();
  Routines::Reset();
  living.clear();
  starting.clear();
  condemned.clear();
  quitting = false;
  Bin::Empty();
}
