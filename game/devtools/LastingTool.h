#pragma once

#include "engine/objects/Object.h"

// What a tool keeps while scenes come and go: a component beside the application, made when it is first asked
// for.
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
