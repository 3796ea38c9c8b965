#pragma once

#include "engine/objects/Layers.h"
#include "json/Type.h"

// A set of layers; by default, all of them. In layouts, it is a list of names, or a number with their bits.
struct LayerMask {
  uint32_t bits = ~0u;

  LayerMask() = default;
  LayerMask(uint32_t bits) : bits(bits) {}
  bool Has(int32_t layer) const { return bits & Layers::Mask(layer); }
  bool operator==(const LayerMask&) const = default;
};

template <>
struct Json::FieldOf<LayerMask> : Json::PlainField<LayerMask> {
  static void Read(LayerMask& field, const Value& value, Reading& reading);
  static Value Write(LayerMask field) { return static_cast<int32_t>(field.bits); }
};
