#pragma once

#include "json/Standard.h"

// Keeps objects alive while their code may still be running. Whatever is destroyed, stopped, popped or
// replaced goes here, and is freed when the outermost frame ends.
class Bin {
 public:
  template <class T>
  static void Add(std::unique_ptr<T> thing) {
    if (thing) Keep(std::shared_ptr<void>(std::move(thing)));
  }
  static void Empty();
  // Frees only what is here now. Returns whether that has added more.
  static bool EmptyOnce();

 private:
  static void Keep(std::shared_ptr<void> thing);
};
