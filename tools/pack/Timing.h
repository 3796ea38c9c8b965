#pragma once

#include "json/Value.h"

class Packing;

// When things happen in a figure's clip, in frames.
struct Timing {
  int32_t frames = 0;
  int32_t swing = 0;           // the beginning of the quick part
  std::vector<int32_t> blows;  // when a blow lands, a missile leaves or a spell takes effect; ascending
  float reach = 0;             // distance from the figure to its weapon's tip at the last blow

  Json::Value ToJson() const;
};

// Both read what PackFigures has made. The states are those of "Figures/Hero". Unknown states and people
// throw std::runtime_error.
Timing TimingOf(const Packing& packing, const std::string& person, std::string_view state);
// Changes when any timing does.
std::string TimingsHash(const Packing& packing);

std::string TimingsFileOf(const std::string& person);  // in the package
