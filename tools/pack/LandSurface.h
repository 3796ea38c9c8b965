#pragma once

#include "engine/drawing/Mesh.h"

// Triangles of a land, each with its own three corners.
class LandSurface {
 public:
  struct Corner {
    Vec3 position;
    Color color = {};
    Vec3 normal = Vec3(0);  // only for corners of a mesh
    float glow = 0;
    Facet facet = {};  // the same for all three
  };

  void Add(const Corner& a, const Corner& b, const Corner& c);
  void Add(const Mesh& prop, const Mat4& place);
  const std::vector<Corner>& Corners() const { return _corners; }

  // The alpha of each corner's color says how much sun reaches it. Triangles that face away from the player
  // are left out, and neighbors are drawn together.
  std::unique_ptr<Mesh> Finish(const std::function<float(const Corner&)>& sunlit) const;

 private:
  std::vector<Corner> _corners;
};

// Measures how far parallel rays get before they hit a land.
class DepthMap {
 public:
  DepthMap(const std::vector<const LandSurface*>& surfaces, Vec3 rays);

  // How far a point is behind the first thing that its ray hits.
  float Behind(Vec3 point) const;
  float Reached(Vec3 point, float softness) const;  // from 0 to 1

 private:
  Vec3 Seen(Vec3 point) const;
  float DepthAt(Vec2 pixel) const;
  void Draw(Vec3 a, Vec3 b, Vec3 c);

  glm::mat3 _toRays;
  Vec3 _low = Vec3(0);
  int32_t _width = 0, _height = 0;
  std::vector<float> _depths;
};

// The direction of the sunlight, which is the same for all lands.
Vec3 LandSun();
