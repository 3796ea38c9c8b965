#include "game/devtools/measure/Profiling.h"

#include <numeric>

#include "engine/drawing/Animator.h"
#include "engine/drawing/ParticleSystem.h"
#include "engine/objects/Layers.h"
#include "engine/objects/World.h"
#include "game/combat/view/TacticalEncounterLayout.h"
#include "game/render/motion/CharacterAnimationController.h"
#include "json/Text.h"

namespace {

constexpr std::string_view heavyShader = "Standard";  // can do everything, which is slow for each pixel

struct MaterialFlaws {
  std::set<std::string> heavy;  // by the materials' names
  bool isMissing = false;
};

MaterialFlaws FindFlaws(const Object& object) {
  MaterialFlaws flaws;
  for (const Ref<Renderer>& renderer : object.GetAllInTree<Renderer>()) {
    for (const Ref<Material>& material : renderer->SharedMaterials()) {
      if (!material) {
        flaws.isMissing = true;
      } else if (material->UsedShader() && material->UsedShader()->FullName() == heavyShader) {
        flaws.heavy.insert(material->Name());
      }
    }
  }
  return flaws;
}

std::string NameOf(const Ref<MeshRenderer>& mesh) {
  return mesh->Owner().Name();
}

std::string ActiveEncounter() {
  for (const Ref<TacticalEncounterLayout>& layout : World::FindAll<TacticalEncounterLayout>()) {
    if (layout->On()) return layout->Owner().Name();
  }
  return "";
}

}  // namespace

int32_t CharacterProfile::TotalTriangleCount() const {
  return std::accumulate(triangleCounts.begin(), triangleCounts.end(), 0,
                         [](int32_t sum, const auto& counted) { return sum + counted.second; });
}

std::optional<CharacterProfile> Profiling::ProfileCharacter(const Object& character) {
  if (!GameObjectIsCharacter(character)) return std::nullopt;
  CharacterProfile profile;
  profile.name = character.Name();
  profile.meshes = character.GetAllInTree<SkinnedRenderer>();
  profile.particleSystems = character.GetAllInTree<ParticleSystem>();
  if (std::ranges::any_of(profile.meshes, [](const auto& renderer) { return !renderer->mesh; })) {
    profile.warnings.emplace_back(
        "This character seems to contain null meshes. These are invisible but add CPU overhead.");
  }
  for (const Ref<SkinnedRenderer>& renderer : profile.meshes) {
    const std::vector<Ref<Material>>& materials = renderer->SharedMaterials();
    for (const Ref<Material>& material : materials) {
      if (material) profile.materials.insert(material);
    }
    const Mesh* mesh = renderer->mesh.Get();
    if (!mesh) continue;
    profile.triangleCounts[mesh] = GetTriangleCount(mesh) * static_cast<int32_t>(materials.size());
    profile.vertexCount += static_cast<int32_t>(mesh->Positions().size());
  }
  profile.meshCount = static_cast<int32_t>(profile.meshes.size());
  return profile;
}

EnvironmentProfile Profiling::ProfileEnvironment(const LayerNames& enabledLayers,
                                                 const std::vector<std::string>& searchNames) {
  EnvironmentProfile profile;
  profile.name = Scene::OpenName();
  profile.encounter = ActiveEncounter();

  const std::vector<Ref<MeshRenderer>> all = World::FindAll<MeshRenderer>();
  std::vector<std::pair<int32_t, Ref<MeshRenderer>>> counted;
  for (const Ref<MeshRenderer>& mesh : all) {
    if (enabledLayers.contains(std::string(Layers::Name(mesh->Owner().Layer()))))
      counted.emplace_back(GetTriangleCount(mesh->UsedMesh()), mesh);
  }
  std::ranges::stable_sort(counted, std::greater(), [](const auto& mesh) { return mesh.first; });

  for (const std::string& name : searchNames) {
    const auto hasIt = [&](const Ref<MeshRenderer>& mesh) {
      return Json::AsciiLower(NameOf(mesh)) == Json::AsciiLower(name);
    };
    if (std::ranges::any_of(all, hasIt)) profile.warnings.push_back("Mesh found in scene: " + name);
  }
  for (const Ref<MeshRenderer>& mesh : all) {
    if (!mesh->UsedMesh())
      profile.warnings.push_back("The following game object contains a null mesh. Please fix: " +
                                 NameOf(mesh));
  }
  for (const auto& [triangles, mesh] : counted) {
    profile.meshes.push_back(mesh);
    profile.triangleCount += triangles;
    if (mesh->UsedMesh()) profile.vertexCount += static_cast<int32_t>(mesh->UsedMesh()->Positions().size());
    const MaterialFlaws flaws = FindFlaws(mesh->Owner());
    for (const std::string& material : flaws.heavy) {
      profile.warnings.push_back("Warning: Mesh " + NameOf(mesh) +
                                 " references the Standard Shader through material: " + material);
    }
    if (flaws.isMissing) {
      profile.warnings.push_back("Warning: Mesh " + NameOf(mesh) +
                                 " has at least one null material. This mesh will be Magenta at runtime.");
    }
  }
  return profile;
}

Profiling::LayerNames Profiling::GetUserLayers() {
  LayerNames names;
  for (int32_t layer = 0; layer < 32; ++layer) {
    if (!Layers::Name(layer).empty()) names.emplace(Layers::Name(layer));
  }
  return names;
}

Profiling::LayerNames Profiling::GetEnvironmentLayers() {
  LayerNames names = GetUserLayers();
  names.erase(std::string(Layers::Name(Layers::Combatants)));
  return names;
}

bool Profiling::GameObjectIsCharacter(const Object& object) {
  return object.Get<Animator>() || object.Get<CharacterAnimationController>();
}

int32_t Profiling::GetTriangleCount(const Mesh* mesh) {
  if (!mesh) return 0;
  size_t indices = 0;
  for (int32_t part = 0; part < mesh->PartCount(); ++part) indices += mesh->Triangles(part).size();
  return static_cast<int32_t>(indices / 3);
}
