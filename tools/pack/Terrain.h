#pragma once

#include "engine/base/Math.h"
#include "json/Value.h"

// Noise has soft spots about one unit wide, from -1 to 1. Chance is from 0 to 1, always the same for a point.
float Noise(Vec2 point);
float Chance(Vec2 point, uint32_t salt = 0);

// A number for each point of a rectangle, computed once.
class Field {
 public:
  Field() = default;
  Field(const Rect& area, const std::function<float(Vec2)>& value);

  float At(Vec2 point) const;
  Vec2 Downhill(Vec2 point) const;

 private:
  Rect _area;
  int32_t _columns = 0, _rows = 0;
  std::vector<float> _values;
};

// The shape of a land, seen from above: a flying island around the roads of a map, with water and terraces.
// Each field says how far a point is inside of something; outside it is negative.
class Terrain {
 public:
  static constexpr float GroundHeight = -0.4f, WaterHeight = -1.1f, StepHeight = 1.7f;

  struct Road {
    Vec2 from, to;
  };

  Terrain(const Json::Value& description, const Json::Value& map);

  float HeightAt(Vec2 point) const;
  int32_t StepAt(Vec2 point) const;  // 0 on the ground, -1 outside of it
  float FromRoads(Vec2 point) const { return -road.At(point); }
  float FromNodes(Vec2 point) const;
  float FromEdges(Vec2 point) const;  // of the step on which the point is
  // How far something of this height is from hiding a road or a node from the player.
  float Clearance(Vec2 point, float height) const;

  std::vector<Vec2> nodes;
  std::vector<Road> roads;
  Rect area;
  Field road, island, water;
  std::vector<Field> steps;  // the ground, then each terrace

 private:
  void ReadMap(const Json::Value& map);
  void RaiseTerraces(const Json::Value& description);
};
