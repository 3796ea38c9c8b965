#pragma once

#include "json/Standard.h"

// Counts towards a limit; a negative one is never reached.
class Tally {
 public:
  explicit Tally(int32_t limit) : _limit(limit) {}

  void Reset() { _value = 0; }
  bool Reached() const { return _limit >= 0 && _value >= _limit; }
  Tally& operator++() {
    ++_value;
    return *this;
  }
  std::string ToString() const {
    return std::to_string(_value) + "/" + (_limit < 0 ? "infinity" : std::to_string(_limit)) +
           (Reached() ? " (Reached)" : "");
  }

 private:
  int32_t _limit;
  int32_t _value = 0;
};
