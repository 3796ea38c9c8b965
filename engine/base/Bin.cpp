#include "engine/base/Bin.h"

namespace {

std::vector<std::shared_ptr<void>> things;

}  // namespace

void Bin::Keep(std::shared_ptr<void> thing) {
  things.push_back(std::move(thing));
}

void Bin::Empty() {
  while (EmptyOnce()) continue;
}

bool Bin::EmptyOnce() {
  std::vector<std::shared_ptr<void>> now;
  now.swap(things);
  for (std::shared_ptr<void>& thing : now) thing.reset();
  return !things.empty();
}
