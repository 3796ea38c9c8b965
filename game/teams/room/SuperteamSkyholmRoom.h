#pragma once

#include "game/hub/SkyholmRoom.h"

class SuperteamInstance;
class SuperteamLayout;
class SuperteamLayoutPositions;

// The yard where a team stands while its screen is open. The arrangement depends on how many of the heroes
// are large.
class SuperteamSkyholmRoom final : public SkyholmRoom {
 public:
  static constexpr const char* RoomName = "SuperteamsRoom";
  static void Describe(Type<SuperteamSkyholmRoom>& type);

  void SpawnDefault();  // shows four empty places
  void SpawnSuperteam(const SuperteamInstance& superteam);
  Ref<SuperteamLayoutPositions> ActivePositions() const { return activePositions; }
  bool AnyCharacterSpawned() const;

  int32_t PlayerLevelRequirement() override { return ROOM_HAS_NO_LEVEL_REQUIREMENT; }
  std::optional<std::vector<Currency>> CostRequirement() override { return std::vector<Currency>(); }
  void PlaceCamera() override { MoveCamera(0); }

 protected:
  void OnSetup() override { SpawnDefault(); }
  Routine RoomEnterCoroutine(RoomParams param) override;
  void OnRoomEntered() override { TweenCamera(); }
  void OnRoomExited(const Ref<SkyholmRoom>& nextRoom) override;
  void DoClick() override;

 private:
  void StandOn(const Ref<SuperteamLayoutPositions>& positions);
  void RepositionSuperteam(const Ref<SuperteamLayoutPositions>& newPositions);
  void TransferNodeChildren(const Ref<AmbientSpawnNode>& oldNode, const Ref<AmbientSpawnNode>& newNode);
  void ClearSuperteam();
  void TweenCamera() { MoveCamera(0.3f); }
  void MoveCamera(float seconds);

  Ref<SuperteamLayout> superteamLayout;
  Vec3 iPadOffset = Vec3(0);  // for the camera, on a screen of 4:3
  Ref<SuperteamLayoutPositions> activePositions;
};
