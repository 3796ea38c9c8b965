#pragma once

#include "game/data/records/Prototype.h"

class ChapterPrototype : public Prototype {
 public:
  TextId Name;
  AtLeast<0, int64_t> TriumphMax;

  static void Describe(Type<ChapterPrototype>& type);
};
