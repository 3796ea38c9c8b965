#pragma once

#include "engine/objects/Component.h"

class Material;
class Renderer;

// In a scene: the materials that effects take from the place where they happen, the dust of its ground for
// example.
class VFXMaterialManager final : public Component {
 public:
  struct VFXMaterialPair {
    static void Describe(Type<VFXMaterialPair>& type);
    std::string materialName;
    Ref<Material> material;
  };
  static void Describe(Type<VFXMaterialManager>& type);

  std::vector<VFXMaterialPair> pairs;

  Ref<Material> TryGetMaterial(std::string_view name) const;  // null when it has none of that name
};

// In an effect: gives a renderer the scene's material of that name, if the scene has one.
class VFXMaterial final : public Component {
 public:
  static void Describe(Type<VFXMaterial>& type);

  std::string materialName;
  int32_t materialIndex = 0;
  Ref<Renderer> targetRenderer;  // the one beside it, without

  void OnFirstFrame() override;
};
