#pragma once

#include "game/campaign/MapSkyholmRoomParams.h"

class MapManager;
class MeshRenderer;
class OptionsManager;

// The room that shows the maps, far away from the other rooms. It is opened with MapSkyholmRoomParams. It
// makes room for the panel of a node, switches between maps, and remembers where the player was.
class MapSkyholmRoom final : public SkyholmRoom {
 public:
  static constexpr const char* RoomName = "MapRoom";
  // The names of the options that store when each mode was last used.
  static constexpr std::array CampaignModeLastUsed = {"CampaignModeNormalLastUsed",
                                                      "CampaignModeHardLastUsed"};

  static void Describe(Type<MapSkyholmRoom>& type);

  // --- set in the scene
  Ref<MeshRenderer> MapBGQuad;
  Ref<MapManager> mapManager;
  Ref<Object> inside, outside;  // only one of them is on at a time; each has its own light

  // Normal if the player has not used any mode yet.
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

  Listening _heardInside;  // while the player is in this room
  int32_t _lastViewedMode = -1;
  std::optional<std::string> _switchingMap;  // the token that holds back other screens during the switch
};
