#pragma once

#include "json/Value.h"

class Packing;

// When something happens in what a figure plays, in frames of its clip.
struct Timing {
  int32_t frames = 0;
  int32_t swing = 0;           // where the quick part begins
  std::vector<int32_t> blows;  // where a blow lands, a missile leaves or a spell takes; ascending
  float reach = 0;             // how far before the figure its weapon's tip is at the last of them

  Json::Value ToJson() const;
};

// Both read what PackFigures has made. A state is one of "Figures/Hero"; an unknown one, or an unknown
// person, throws std::runtime_error.
Timing TimingOf(const Packing& packing, const std::string& person, std::string_view state);
// Changes when any timing does.
std::string TimingsHash(const Packing& packing);

std::string TimingsFileOf(const std::string& person);  // in the package
