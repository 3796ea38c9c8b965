#include "game/cellar/SceneObjects.h"

#include "engine/content/Resources.h"
#include "engine/objects/Layout.h"

namespace {

constexpr const char* containerName = "DummyContainer";

}  // namespace

Ref<Object> DummyObjectStack::GetDummyObject() {
  while (!_stack.empty()) {
    const Ref<Object> released = _stack.back();
    _stack.pop_back();
    if (released) return released;  // it may have been destroyed with its scene
  }
  Ref<Object> container = Object::Find(containerName);
  if (!container) container = Object::Create(containerName);
  return Object::Create("Dummy", container);
}

Ref<Object> SceneObjectFactory::SpawnObject(const std::string& name, Vec3 position, Vec3 forward) {
  const Ref<Template> layout = Resources::Load<Template>(name);
  return layout ? Object::Copy(layout->Root(), position, LookRotation(forward)) : nullptr;
}
