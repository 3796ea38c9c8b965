#pragma once

#include "json/Type.h"

namespace Json {

// The registered classes that derive from the base, and the base itself if it is registered, by name.
std::vector<const TypeInfo*> DerivedTypes(const TypeInfo& base);

}  // namespace Json
