#pragma once

#include "tools/pack/LandSurface.h"
#include "tools/pack/Terrain.h"

// The landscape under the nodes of a map, made from the map's record. Roads lead from node to node, bridges
// take them over water and air, and no plants hide them. Shadows are painted in advance, so that a land is
// cheap to draw; the game only adds the colors of its light. Lands.cpp explains the format.
class Land {
 public:
  using FindProp = std::function<const Mesh&(const std::string& name)>;

  Land(Json::Value description, const Json::Value& map, FindProp findProp);

  const Rect& Area() const { return _terrain.area; }
  float HeightAt(Vec2 point) const { return _terrain.HeightAt(point); }

  struct Parts {
    std::unique_ptr<Mesh> ground, water, things;
    Image paint;  // of the ground and the water, from above; its alpha is the sunlight
  };
  Parts Finish() const;

 private:
  // A line around a wall, at these distances down and out from its top.
  struct Band {
    float down, out;
    Color color;
    float rough = 0;
  };
  using Wall = std::vector<Band>;
  struct Spot {
    Vec2 at;
    float radius;
  };

  Color ColorOf(const Json::Value& name) const;
  Color Named(const char* name) const { return ColorOf(Json::Value(name)); }

  // --- its shape (Land.cpp)
  void Shape();
  using Edge = std::function<void(Vec2 from, Vec2 to)>;
  void Trace(const Field& field, LandSurface* top, float height, const Edge& edge) const;
  static void AddWall(LandSurface& surface, const Field& field, float height, const Wall& wall, Vec2 from,
                      Vec2 to);
  void HangRocks();
  void BuildBridges();

  // --- the things on it
  void Place(const Json::Value& place);
  void Scatter(const Json::Value& rule, uint32_t salt);
  bool Suits(const Json::Value& rule, Vec2 point, float radius, float height) const;
  void AddClouds();

  // --- its paint (LandPaint.cpp)
  friend class LandPainter;
  Image Paint(const DepthMap& sun) const;
  bool IsOnPatch(Vec2 point) const;

  const Json::Value _description;
  const Terrain _terrain;
  const FindProp _findProp;
  LandSurface _ground, _water, _things, _clouds;
  std::vector<Spot> _taken;
};
