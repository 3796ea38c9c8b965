#pragma once

#include "game/data/records/Prototype.h"

class ChapterPrototype : public Prototype {
 public:
  TextId Name;
  int64_t TriumphMax = 0;

  static void Describe(Type<ChapterPrototype>& type);
};
