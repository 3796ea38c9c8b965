#pragma once

#include "engine/objects/References.h"

// Where one edge of an area lies: `at` along the target's width or height (0 is left or bottom, 1 right or
// top) and `offset` units further right or up.
struct Anchor {
  Ref<Object> target;
  bool toParent = false;  // to the nearest area above, whichever that is
  float at = 0;
  int32_t offset = 0;

  bool IsSet() const { return toParent || target; }
  void Clear() { *this = {nullptr, false, at, 0}; }
};

// The edges of an area that follow other objects in every frame. An edge that is not set stays where it is.
// If only one of two opposite edges is set, the area moves with it and keeps its size.
//
//   "anchors": 10                                          all edges, 10 inside the parent's
//   "anchors": {"left": 0, "right": -20}                   two of them
//   "anchors": {"to": "Background", "top": {"to": "Title", "at": 0, "offset": -8}, "left": 0}
struct Anchors {
  Anchor left{.at = 0}, bottom{.at = 0}, right{.at = 1}, top{.at = 1};

  std::array<Anchor*, 4> All() { return {&left, &bottom, &right, &top}; }
  bool AnySet() const { return left.IsSet() || bottom.IsSet() || right.IsSet() || top.IsSet(); }
};

template <>
struct Json::FieldOf<Anchors> {
  static void Read(Anchors& field, const Value& value, Reading& reading);
  static Value Write(const Anchors&) { return Value(); }
  static void Copy(Anchors& to, const Anchors& from, Copying& copying);
};
