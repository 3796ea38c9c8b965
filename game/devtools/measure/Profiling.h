#pragma once

#include <set>
#include <unordered_set>

#include "engine/base/Tracked.h"

class Material;
class Mesh;
class MeshRenderer;
class Object;
class ParticleSystem;
class SkinnedRenderer;

// What a figure costs to draw.
struct CharacterProfile {
  std::string name;
  std::vector<Ref<SkinnedRenderer>> meshes;
  std::vector<Ref<ParticleSystem>> particleSystems;
  std::unordered_set<Ref<Material>> materials;
  std::map<const Mesh*, int32_t> triangleCounts;  // times the materials that it is drawn with
  int32_t meshCount = 0, vertexCount = 0;
  std::vector<std::string> warnings;

  int32_t TotalTriangleCount() const;
};

// What a scene costs to draw, without its people.
struct EnvironmentProfile {
  std::string name, encounter;
  int32_t vertexCount = 0, triangleCount = 0;
  std::vector<Ref<MeshRenderer>> meshes;  // those with the most triangles first
  std::vector<std::string> warnings;
};

// Counts what artists have a budget for, in the running scene, and finds what would look wrong there or cost
// time for nothing.
class Profiling {
 public:
  using LayerNames = std::set<std::string>;

  // None when the object is no character.
  static std::optional<CharacterProfile> ProfileCharacter(const Object& character);
  // A name that some mesh of the scene has, whatever its case, becomes a warning.
  static EnvironmentProfile ProfileEnvironment(const LayerNames& enabledLayers,
                                               const std::vector<std::string>& searchNames = {});

  static LayerNames GetUserLayers();         // all that have a name
  static LayerNames GetEnvironmentLayers();  // without the one where people stand
  static bool GameObjectIsCharacter(const Object& object);
  static int32_t GetTriangleCount(const Mesh* mesh);
};
