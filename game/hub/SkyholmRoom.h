#pragma once

#include "engine/objects/Layout.h"
#include "game/cellar/Fields.h"
#include "game/cellar/Listening.h"
#include "game/data/records/Currency.h"
#include "game/hub/BaseSkyholmRoomParams.h"
#include "json/Enum.h"

class AmbientSpawnNode;
class CharacterSpawner;
class CombatCameraNode;
class OstrelApp;
class SkyholmState;
struct UnlockableObjectEntry;

// A place in the hub that leads to a feature. Its name floats over its child "PickNode", with a lock while it
// is closed. Heroes stand around in it. The first tap on its collider opens it, later ones enter it.
class SkyholmRoom : public Component {
 public:
  static constexpr int32_t ROOM_HAS_NO_LEVEL_REQUIREMENT = 0;
  static constexpr int32_t ROOM_NOT_YET_IMPLEMENTED = -1;
  JSON_MEMBER_ENUM(RequirementState, Met, Unmet, ComingSoon);
  static void Describe(Type<SkyholmRoom>& type);

  struct SpawnNodePairing {
    std::string SpawnNodeLocator;
    Ref<AmbientSpawnNode> Node;  // found when the room is set up
    static void Describe(Type<SpawnNodePairing>& type);
  };

  // --- set in the scene
  std::string roomName;  // also in the table of unlockable objects and among the player's rooms
  Ref<CombatCameraNode> cameraNode;
  std::vector<SpawnNodePairing> ambientCharacterSpawnNodes;
  std::vector<Ref<Object>> toggleableVFX;  // visible only while the room is open
  TextId roomLabelLocKey, lockedTitleLocKey, lockedBodyLocKey;
  std::string labelUIKey = "skyholm.label";

  // --- for the hub
  virtual void Setup(OstrelApp& app, Ref<CharacterSpawner> spawner);
  void Teardown();
  bool IsEntered() const { return _isEntered; }
  Routine RoomEntered(RoomParams param);
  void RoomExited(const Ref<SkyholmRoom>& nextRoom);
  virtual void PlaceCamera();  // again, after the window has changed its shape
  virtual void ShowLabel();
  // For things that the room shows when the player comes back into it.
  virtual void OnSkyholmOpenExtraAction(Action<> completionCallback) { completionCallback(); }

  void ToggleVFX(bool active);
  void SpawnAmbientCharacters();
  void DespawnAmbientCharacters();
  void PreLoadStoreAssetBundle();

  // --- open or not
  virtual bool IsActivated();
  virtual RequirementState PlayerMeetsRoomRequirements();
  virtual int32_t PlayerLevelRequirement();
  virtual std::optional<std::vector<Currency>> CostRequirement();  // null if it cannot be opened at all

  void OnClick();
  virtual void DoClick() {}    // as if it was open
  void LetIn(Action<> enter);  // for a player who comes by a button or a link; opens the room if that is free
  void SayWhatIsMissing();     // to a player who wants to enter a closed room (store/Shortfall.cpp)

 protected:
  // --- for the kinds of room
  virtual void OnSetup() {}
  virtual void OnTeardown() {}
  virtual Routine RoomEnterCoroutine(RoomParams param) = 0;
  virtual void OnRoomEntered() {}
  virtual void OnRoomExited(const Ref<SkyholmRoom>& /*nextRoom*/) {}
  virtual void OnUnlocked() {}

  std::shared_ptr<const UnlockableObjectEntry> UnlockInfo() const;

  // Between Setup and Teardown.
  Listening _heard;
  Ref<OstrelApp> _app;
  Ref<SkyholmState> _state;
  Ref<CharacterSpawner> _spawner;

 private:
  void LinkSpawnNodes();
  void OnUnlockedByServer(const Json::Value& result);
  void PlayUnlockEffect();

  bool _isEntered = false;
  bool _looksClosed = false;  // the player sees a closed lock
};
