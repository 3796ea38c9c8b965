#pragma once

#include "engine/drawing/Material.h"
#include "engine/objects/Object.h"

class CharacterInstance;

// For figures with signs of rank: shows the renderers named "rankMask", and gives them the matching material.
class CharacterRank final : public Component {
 public:
  static constexpr std::string_view RankMask = "rankMask";

  struct RankMaterial {
    std::string mesh;  // the name of a renderer's object
    std::vector<Ref<Material>> rankMaterials;
    static void Describe(Type<RankMaterial>& type);
  };
  static void Describe(Type<CharacterRank>& type);

  std::vector<RankMaterial> rankMaterials;

  void SetupRank(int32_t rank);  // every rank has its own model, so this uses the model's first variant
  void SetupCharacterRank(const CharacterInstance& character);

 private:
  Ref<Material> MaterialFor(const std::string& renderer) const;
};
