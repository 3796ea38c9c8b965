#pragma once

#include "engine/base/Bounds.h"

// Stores values by their positions, in numbered cells. A full cell is split into equal ones, and only cells
// that are not split hold values. Values need a method GetPosition.
//
//   Quadtree<Tree> forest(area);
//   forest.Insert(oak);
//   forest.Foreach([](int32_t cell, const Tree& tree) { ... });
template <class T, class Space>
class SpaceTree {
 public:
  using Area = typename Space::Area;
  static constexpr size_t NodeMaxCount = 64;

  explicit SpaceTree(const Area& maxBounds) : _root(maxBounds) {}

  // Returns false if the value is outside of the whole area.
  bool Insert(const T& value) { return _root.Insert(value); }
  // The values within an area.
  std::vector<T> Query(const Area& range) const {
    std::vector<T> results;
    _root.Query(range, results);
    return results;
  }
  // Visits each value with the number of its cell, cell by cell.
  template <class F>
  void Foreach(F&& visit) const {
    _root.Foreach(visit);
  }

  // --- used only by tests so far
  // Visits each cell with the number of splits that led to it. Split cells come before their parts.
  template <class F>
  void ForeachCell(F&& visit) const {
    _root.ForeachCell(visit, 0);
  }

 private:
  struct Node {
    explicit Node(const Area& area) : area(area), id(nextId++) {}

    bool Insert(const T& value) {
      if (!Space::Contains(area, value.GetPosition())) return false;
      if (children.empty()) {
        // Values at the same position cannot be separated.
        if (objects.size() < NodeMaxCount || !Space::CanSplit(area)) {
          objects.push_back(value);
          return true;
        }
        for (const Area& part : Space::Split(area)) children.emplace_back(part);
        for (const T& held : std::exchange(objects, {})) Give(held);
      }
      Give(value);
      return true;
    }
    void Give(const T& value) {
      const auto takes = [&](Node& child) { return child.Insert(value); };
      if (!std::ranges::any_of(children, takes)) objects.push_back(value);  // on an edge, due to rounding
    }
    void Query(const Area& range, std::vector<T>& results) const {
      if (!Space::Overlap(area, range)) return;
      for (const T& value : objects) {
        if (Space::Contains(range, value.GetPosition())) results.push_back(value);
      }
      for (const Node& child : children) child.Query(range, results);
    }
    template <class F>
    void Foreach(F& visit) const {
      for (const T& value : objects) visit(id, value);
      for (const Node& child : children) child.Foreach(visit);
    }
    template <class F>
    void ForeachCell(F& visit, int32_t depth) const {
      visit(area, depth);
      for (const Node& child : children) child.ForeachCell(visit, depth + 1);
    }

    inline static int32_t nextId = 0;
    Area area;
    int32_t id;
    std::vector<Node> children;
    std::vector<T> objects;
  };

  Node _root;
};

// The ground from above: x, and z as the rectangle's y. The far edges belong to the neighboring cells.
struct GroundSpace {
  using Area = Rect;
  static bool Contains(const Rect& area, Vec2 point) { return area.Contains(point); }
  static bool Overlap(const Rect& a, const Rect& b) {
    return a.x < b.x + b.w && b.x < a.x + a.w && a.y < b.y + b.h && b.y < a.y + a.h;
  }
  static bool CanSplit(const Rect& area) { return std::max(area.w, area.h) > 0.01f; }
  static std::array<Rect, 4> Split(const Rect& area) {
    const float w = area.w / 2, h = area.h / 2;
    return {{{area.x, area.y, w, h},
             {area.x + w, area.y, w, h},
             {area.x, area.y + h, w, h},
             {area.x + w, area.y + h, w, h}}};
  }
};

struct AirSpace {
  using Area = Bounds;
  static bool Contains(const Bounds& area, Vec3 point) { return area.Contains(point); }
  static bool Overlap(const Bounds& a, const Bounds& b) {
    for (int axis = 0; axis < 3; ++axis) {
      if (a.low[axis] > b.high[axis] || b.low[axis] > a.high[axis]) return false;
    }
    return true;
  }
  static bool CanSplit(const Bounds& area) { return Length(area.Size()) > 0.01f; }
  // The upper half comes first. In each half, the far side comes first, and there the right one.
  static std::array<Bounds, 8> Split(const Bounds& area) {
    std::array<Bounds, 8> parts;
    const Vec3 middle = area.Center();
    for (int part = 0; part < 8; ++part) {
      const bool right = !(part & 1), far = !(part & 2), upper = !(part & 4);
      parts[part] = {
          {right ? middle.x : area.low.x, upper ? middle.y : area.low.y, far ? middle.z : area.low.z},
          {right ? area.high.x : middle.x, upper ? area.high.y : middle.y, far ? area.high.z : middle.z}};
    }
    return parts;
  }
};

template <class T>
using Quadtree = SpaceTree<T, GroundSpace>;
template <class T>
using Octree = SpaceTree<T, AirSpace>;
