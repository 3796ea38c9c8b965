#pragma once

#include "engine/objects/Object.h"

// Reuses empty objects to which other things are attached, and keeps them below one container in the scene.
class DummyObjectStack {
 public:
  Ref<Object> GetDummyObject();  // the one released last, or a new one
  void ReleaseDummyObject(const Ref<Object>& object) { _stack.push_back(object); }

 private:
  std::vector<Ref<Object>> _stack;
};

class SceneObjectFactory {
 public:
  // A copy of the packaged layout, facing along `forward`. Null if there is no such layout.
  static Ref<Object> SpawnObject(const std::string& name, Vec3 position, Vec3 forward);
};
