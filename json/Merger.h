#pragma once

#include "json/Value.h"

namespace Json {

class Merger {
 public:
  // Changes only those places of the target that the options mention. Objects and arrays in the options are
  // only merged into objects and arrays that exist already.
  static void Merge(Value& target, const Value& options);
};

}  // namespace Json
