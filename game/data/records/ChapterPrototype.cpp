#include "game/data/records/ChapterPrototype.h"

static const Json::Registered<ChapterPrototype> registered;

void ChapterPrototype::Describe(Type<ChapterPrototype>& type) {
  type.Base<Prototype>();
  JSON_FIELDS(ChapterPrototype, Name, TriumphMax);
}
