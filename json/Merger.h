#pragma once

#include "json/Value.h"

namespace Json {

class Merger {
 public:
  // Changes the target in place, place by place: what the options do not mention stays. Objects and arrays
  // reach only into objects and arrays that are there already.
  static void Merge(Value& target, const Value& options);
};

}  // namespace Json
