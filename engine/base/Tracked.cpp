#include "engine/base/Tracked.h"

#include "json/Type.h"

void Life::Free(Life* life) {
  delete life;
}

EmptyReference::EmptyReference(const std::type_info& type)
    : std::runtime_error("An empty reference to " + Json::ClassName(type) + " was used") {}
