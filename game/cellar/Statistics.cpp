#include "game/cellar/Statistics.h"

namespace {

Ref<Statistics> current;

}  // namespace

Statistics& Statistics::Current() {
  static Statistics unheard;
  return current ? *current : unheard;
}

void Statistics::Use(const Ref<Statistics>& statistics) {
  current = statistics;
}
