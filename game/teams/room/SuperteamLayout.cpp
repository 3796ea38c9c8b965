#include "game/teams/room/SuperteamLayout.h"

#include "engine/objects/References.h"
#include "game/combat/view/camera/CombatCameraNode.h"
#include "game/hub/CharacterSpawner.h"
#include "game/profile/CharacterInstance.h"

static const Json::Registered<SuperteamLayoutPositions> registeredPositions;
static const Json::Registered<SuperteamLayout> registered;

void SuperteamLayoutPositions::Describe(Type<SuperteamLayoutPositions>& type) {
  type.Base<Component>();
  JSON_FIELDS(SuperteamLayoutPositions, position1, position2, position3, position4, cameraPosition);
}

Ref<SuperteamLayoutPosition> SuperteamLayoutPositions::GetPosition(int32_t index) const {
  const std::array positions = {position1, position2, position3, position4};
  return index >= 0 && index < NumPositions ? positions[index] : nullptr;
}

Ref<AmbientSpawnNode> SuperteamLayoutPositions::GetNode(int32_t index) const {
  const Ref<SuperteamLayoutPosition> place = GetPosition(index);
  return place ? place->position : nullptr;
}

int32_t SuperteamLayoutPositions::LayoutHash() {
  if (layoutHash < 0) layoutHash = GenereateLayoutHash();
  return layoutHash;
}

int32_t SuperteamLayoutPositions::GenereateLayoutHash() const {
  int32_t hash = 0;
  for (int32_t index = 0; index < NumPositions; ++index) {
    const Ref<SuperteamLayoutPosition> place = GetPosition(index);
    if (place) hash |= static_cast<int32_t>(place->characterSize) << (4 * index);
  }
  return hash;
}

void SuperteamLayout::Describe(Type<SuperteamLayout>& type) {
  type.Base<Component>();
  JSON_FIELDS(SuperteamLayout, layouts);
}

int32_t SuperteamLayout::DetermineLayoutHash(const SuperteamInstance& superteam,
                                             const SuperteamInstance::Characters& ownedCharacters) {
  using enum SuperteamLayoutCharacterSize;
  int32_t hash = 0;
  for (int32_t index = 0; index < SuperteamLayoutPositions::NumPositions; ++index) {
    const auto hero = superteam.GetCharacter(ownedCharacters, index);
    const auto view = hero ? hero->ViewEntry() : nullptr;
    const bool isLarge = view && view->CharacterSize == static_cast<int32_t>(Large);
    hash |= static_cast<int32_t>(isLarge ? Large : Small) << (4 * index);
  }
  return hash;
}

Ref<SuperteamLayoutPositions> SuperteamLayout::FindLayout(int32_t layoutHash) const {
  for (const Ref<SuperteamLayoutPositions>& layout : layouts) {
    if (layout->LayoutHash() == layoutHash) return layout;
  }
  return nullptr;
}
