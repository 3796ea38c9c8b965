#pragma once

#include "engine/objects/Object.h"

class dtNavMesh;
class dtNavMeshQuery;

// Where one can walk on the meshes at and below its object: on ground that is flat enough, has room above it
// and is not too close to an edge. It is baked when it is created, from the meshes as they are then.
class NavMesh final : public Component {
 public:
  static void Describe(Type<NavMesh>& type);

  // Of the figures that walk on it.
  float agentRadius = 0.5f, agentHeight = 2;
  float stepHeight = 0.4f;
  float maxSlope = 45;    // in degrees
  float cellSize = 0.1f;  // how finely it follows the meshes

  bool Bake();  // again; false if there is nothing to walk on

  // The nearest point of all navigation meshes that are on, if there is one within that distance.
  static std::optional<Vec3> SamplePosition(Vec3 point, float maxDistance);

  void OnCreated() override { Bake(); }
  void OnSwitchedOn() override;
  void OnSwitchedOff() override;

 private:
  std::optional<Vec3> Nearest(Vec3 point, float reach) const;

  std::shared_ptr<dtNavMesh> _mesh;
  std::shared_ptr<dtNavMeshQuery> _query;
};
