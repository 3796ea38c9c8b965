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

// What it costs to draw a character.
struct CharacterProfile {
  std::string name;
  std::vector<Ref<SkinnedRenderer>> meshes;
  std::vector<Ref<ParticleSystem>> particleSystems;
  std::unordered_set<Ref<Material>> materials;
  std::map<const Mesh*, int32_t> triangleCounts;  // multiplied by the number of materials
  int32_t meshCount = 0, vertexCount = 0;
  std::vector<std::string> warnings;

  int32_t TotalTriangleCount() const;
};

// What it costs to draw a scene without its characters.
struct EnvironmentProfile {
  std::string name, encounter;
  int32_t vertexCount = 0, triangleCount = 0;
  std::vector<Ref<MeshRenderer>> meshes;  // those with the most triangles first
  std::vector<std::string> warnings;
};

// Counts everything that artists have a budget for in the running scene. It also finds mistakes that would
// look wrong or waste time.
class Profiling {
 public:
  using LayerNames = std::set<std::string>;

  // Empty if the object is not a character.
  static std::optional<CharacterProfile> ProfileCharacter(const Object& character);
  // Warns about meshes with one of the `searchNames`, ignoring case.
  static EnvironmentProfile ProfileEnvironment(const LayerNames& enabledLayers,
                                               const std::vector<std::string>& searchNames = {});

  static LayerNames GetUserLayers();         // all that have a name
  static LayerNames GetEnvironmentLayers();  // without the layer of the characters
  static bool GameObjectIsCharacter(const Object& object);
  static int32_t GetTriangleCount(const Mesh* mesh);
};
