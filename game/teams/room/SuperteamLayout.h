#pragma once

#include "game/profile/SuperteamInstance.h"
#include "game/teams/room/SuperteamLayoutPosition.h"

class CombatCameraNode;

// Four places with enough room for each hero of a team, and a place for the camera.
class SuperteamLayoutPositions final : public Component {
 public:
  static constexpr int32_t NumPositions = SuperteamInstance::CharactersPerSuperteam;
  static void Describe(Type<SuperteamLayoutPositions>& type);

  Ref<SuperteamLayoutPosition> position1, position2, position3, position4;
  Ref<CombatCameraNode> cameraPosition;

  int32_t LayoutHash();  // one hexadecimal digit for the size at each place
  Ref<SuperteamLayoutPosition> GetPosition(int32_t index) const;  // null beyond the four
  Ref<AmbientSpawnNode> GetNode(int32_t index) const;

 private:
  int32_t GenereateLayoutHash() const;

  int32_t layoutHash = -1;
};

// The ways to arrange a team, one for each combination of sizes.
class SuperteamLayout final : public Component {
 public:
  static constexpr int32_t DefaultHash = 0x1111;  // four small heroes
  static void Describe(Type<SuperteamLayout>& type);

  static int32_t DetermineLayoutHash(const SuperteamInstance& superteam,
                                     const SuperteamInstance::Characters& ownedCharacters);
  Ref<SuperteamLayoutPositions> FindLayout(int32_t layoutHash) const;
  Ref<SuperteamLayoutPositions> GetLayoutForSuperteam(
      const SuperteamInstance& superteam, const SuperteamInstance::Characters& ownedCharacters) const {
    return FindLayout(DetermineLayoutHash(superteam, ownedCharacters));
  }
  Ref<SuperteamLayoutPositions> GetDefaultLayout() const { return FindLayout(DefaultHash); }

 private:
  std::vector<Ref<SuperteamLayoutPositions>> layouts;
};
