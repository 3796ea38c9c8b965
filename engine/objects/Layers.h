#pragma once

#include "json/Standard.h"

// Every object is on one of 32 layers, some of which have names. Cameras, lights and rays select layers.
class Layers {
 public:
  static constexpr int32_t Default = 0;
  static constexpr int32_t Floaters = 3;
  static constexpr int32_t Water = 4;
  static constexpr int32_t UI = 5;
  static constexpr int32_t Combatants = 8;
  static constexpr int32_t Outline = 9;
  static constexpr int32_t TextEffect = 10;

  static std::optional<int32_t> Find(std::string_view name);
  static std::string_view Name(int32_t layer);
  static uint32_t Mask(int32_t layer) { return 1u << layer; }
};
