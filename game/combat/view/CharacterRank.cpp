#include "game/combat/view/CharacterRank.h"

#include "engine/drawing/Renderer.h"
#include "game/profile/CharacterInstance.h"
#include "json/Text.h"

namespace {

const Json::Registered<CharacterRank> registered;

// What follows "rankMask" in the name, in upper or lower case; empty if the name does not contain it.
std::optional<std::string> AfterRankMask(const std::string& name) {
  const size_t found = Json::AsciiLower(name).find(Json::AsciiLower(CharacterRank::RankMask));
  if (found == name.npos) return std::nullopt;
  return name.substr(found + CharacterRank::RankMask.size());
}

}  // namespace

void CharacterRank::RankMaterial::Describe(Type<RankMaterial>& type) {
  JSON_FIELDS(RankMaterial, mesh, rankMaterials);
}

void CharacterRank::Describe(Type<CharacterRank>& type) {
  type.Base<Component>();
  JSON_FIELDS(CharacterRank, rankMaterials);
  type.Operation("SetupRank", &CharacterRank::SetupRank);  // heroes send this to their models
}

void CharacterRank::SetupRank(int32_t) {
  for (const Ref<Renderer>& renderer : Owner().GetAllInTree<Renderer>()) {
    const std::string& name = renderer->Owner().Name();
    if (AfterRankMask(name)) renderer->SetEnabled(true);
    if (const Ref<Material> material = MaterialFor(name)) renderer->SetSharedMaterials({material});
  }
}

void CharacterRank::SetupCharacterRank(const CharacterInstance& character) {
  SetupRank(character.Rank() + 1);
}

Ref<Material> CharacterRank::MaterialFor(const std::string& renderer) const {
  const auto candidates = std::ranges::find(rankMaterials, renderer, &RankMaterial::mesh);
  if (candidates == rankMaterials.end()) return nullptr;
  for (const Ref<Material>& material : candidates->rankMaterials) {
    if (material && AfterRankMask(material->Name()).value_or("").find("_1") != std::string::npos)
      return material;
  }
  return nullptr;
}
