#pragma once

#include "engine/objects/Component.h"

class Material;
class Renderer;

// For a scene: the materials that effects take from their surroundings, such as the dust of the ground.
class VFXMaterialManager final : public Component {
 public:
  struct VFXMaterialPair {
    static void Describe(Type<VFXMaterialPair>& type);
    std::string materialName;
    Ref<Material> material;
  };
  static void Describe(Type<VFXMaterialManager>& type);

  std::vector<VFXMaterialPair> pairs;

  Ref<Material> TryGetMaterial(std::string_view name) const;  // null if there is none with this name
};

// For an effect: gives a renderer the scene's material with this name, if there is one.
class VFXMaterial final : public Component {
 public:
  static void Describe(Type<VFXMaterial>& type);

  std::string materialName;
  int32_t materialIndex = 0;
  Ref<Renderer> targetRenderer;  // if null, the one beside it

  void OnFirstFrame() override;
};
