#pragma once

#include "json/Standard.h"

// The server's time in Unix seconds, the same for everybody within a frame. The application sets it as the
// first step of its frame; 0 before that.
struct ServerTime {
  static inline int64_t Now = 0;
};
