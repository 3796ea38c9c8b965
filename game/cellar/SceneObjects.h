#pragma once

#include "engine/objects/Object.h"

// Empty objects to hang things on, kept below one container in the scene and handed out again.
class DummyObjectStack {
 public:
  Ref<Object> GetDummyObject();  // the one released last, or a new one
  void ReleaseDummyObject(const Ref<Object>& object) { _stack.push_back(object); }

 private:
  std::vector<Ref<Object>> _stack;
};

class SceneObjectFactory {
 public:
  // A copy of the packaged layout, looking along `forward`. Null when there is no such layout.
  static Ref<Object> SpawnObject(const std::string& name, Vec3 position, Vec3 forward);
};
