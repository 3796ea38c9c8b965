#pragma once

#include "json/Standard.h"

// Sorts from the greatest to the smallest by a three-way comparison. Equal items keep their order. Meant for
// short lists that are nearly sorted.
template <class List, class Compare>
void StableInsertionSort(List& list, Compare compare) {
  for (size_t i = 1; i < std::size(list); ++i) {
    for (size_t j = i; j > 0 && std::invoke(compare, list[j - 1], list[j]) < 0; --j) {
      std::swap(list[j - 1], list[j]);
    }
  }
}
