#pragma once

#include "game/campaign/MapSkyholmRoomParams.h"

class MapManager;
class MeshRenderer;
class OptionsManager;

// The room in which the maps are shown, far from the others. It is entered with MapSkyholmRoomParams, makes
// way for the panel of a node, changes from one map to another, and remembers where the player was.
class MapSkyholmRoom final : public SkyholmRoom {
 public:
  static constexpr const char* RoomName = "MapRoom";
  // Options, by mode: when each was used last.
  static constexpr std::array CampaignModeLastUsed = {"CampaignModeNormalLastUsed",
                                                      "CampaignModeHardLastUsed"};

  static void Describe(Type<MapSkyholmRoom>& type);

  // --- set in the scene
  Ref<MeshRenderer> MapBGQuad;
  Ref<MapManager> mapManager;
  Ref<Object> inside, outside;  // there is only ever one of them, each with its own light

  // Normal, for a player who has used none.
  static int32_t GetLastUsedCampaignMode(OptionsManager& options);
  static void SetLastUsedCampaignMode(OptionsManager& options, int32_t mode);

  int32_t PlayerLevelRequirement() override { return ROOM_HAS_NO_LEVEL_REQUIREMENT; }
  std::optional<std::vector<Currency>> CostRequirement() override { return std::vector<Currency>(); }
  void OnSkyholmOpenExtraAction(Action<> completionCallback) override;

 protected:
  Routine RoomEnterCoroutine(RoomParams param) override;
  void OnRoomExited(const Ref<SkyholmRoom>& nextRoom) override;

 private:
  void Listen();
  MapSkyholmRoomParams WhereTo(const RoomParams& param) const;
  void ShowNode(const MapSkyholmRoomParams& wish);
  void SelectLastAvailableNode();
  void TellWhatHasOpened();
  void SetLastViewedMapMode();
  void RememberWayBack();
  void SwitchMap(const std::string& campaignId, const std::string& mapId);
  void EndSwitch();
  void OffsetCamera(Vec2 offset, bool snap);

  Listening _heardInside;  // while the player is here
  int32_t _lastViewedMode = -1;
  std::optional<std::string> _switchingMap;  // the token that holds the queue of the screens meanwhile
};
