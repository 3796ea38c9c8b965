#pragma once

#include "engine/base/Math.h"
#include "json/Value.h"

// Soft spots about one unit wide, from -1 to 1; and a number from 0 to 1 that is always the same for a point.
float Noise(Vec2 point);
float Chance(Vec2 point, uint32_t salt = 0);

// A number for each point of a rectangle, worked out once.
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

// The shape of a land, seen from above: a flying island that follows the roads of a map, with water cut into
// it and terraces set on it. Each field says how far inside of something a point lies; outside it is below 0.
class Terrain {
 public:
  static constexpr float GroundHeight = -0.4f, WaterHeight = -1.1f, StepHeight = 1.7f;

  struct Road {
    Vec2 from, to;
  };

  Terrain(const Json::Value& description, const Json::Value& map);

  float HeightAt(Vec2 point) const;
  int32_t StepAt(Vec2 point) const;  // 0 on the ground, -1 beside it
  float FromRoads(Vec2 point) const { return -road.At(point); }
  float FromNodes(Vec2 point) const;
  float FromEdges(Vec2 point) const;  // of the step that the point lies on
  // How far something of that height stays clear of the roads and nodes, as the player sees it.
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
