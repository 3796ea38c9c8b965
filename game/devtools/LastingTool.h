#pragma once

#include "engine/objects/Object.h"

// Keeps a tool's component across changes of scene. Get adds it to the application's object when it is first
// needed.
class LastingTool {
 public:
  template <class T>
  static T& Get() {
    const Ref<T> there = Host().Get<T>();
    return there ? *there : Host().Add<T>();
  }

 private:
  static Object& Host();
};
