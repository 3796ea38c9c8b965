#pragma once

#include "engine/physics/BoxCollider.h"
#include "game/app/Event.h"
#include "game/profile/Currency.h"
#include "json/Enum.h"

class OstrelApp;
class SkyholmState;
struct UnlockableObjectEntry;

// Where a camera stands and how it sees: a mark in the scene.
class CombatCameraNode final : public Component {
 public:
  static void Describe(Type<CombatCameraNode>& type);
  float fov = 40, nearClipPlane = 0.3f, farClipPlane = 250;
};

// A place of the hall that leads to a feature. It has a name over it, and a lock while it is closed; a tap
// goes there.
class SkyholmRoom : public Component, public IEventListener {
 public:
  static constexpr int32_t ROOM_HAS_NO_LEVEL_REQUIREMENT = 0;
  static constexpr int32_t ROOM_NOT_YET_IMPLEMENTED = -1;
  JSON_MEMBER_ENUM(RequirementState, Met, Unmet, ComingSoon);
  static void Describe(Type<SkyholmRoom>& type);

  // --- set in the scene
  std::string roomName;  // also in the table of unlockable objects and among the player's rooms
  Ref<CombatCameraNode> cameraNode;
  std::vector<Ref<Object>> toggleableVFX;  // to be seen only while the room is open
  std::string roomLabelLocKey, lockedTitleLocKey, lockedBodyLocKey;
  // later: ambientCharacterSpawnNodes, on which the CharacterSpawner places the player's heroes

  void Setup(OstrelApp& app);
  void Teardown();
  bool IsEntered() const { return _isEntered; }
  Routine RoomEntered(std::any param);
  void RoomExited(const Ref<SkyholmRoom>& nextRoom);
  void ToggleVFX(bool active);
  bool HandleEvent(const IEvent& event) override;
  void OnClick();  // a touch on the room's collider

  virtual RequirementState PlayerMeetsRoomRequirements();
  virtual int32_t PlayerLevelRequirement();
  // Nothing for a room that cannot be bought.
  virtual std::optional<std::vector<Currency>> CostRequirement();
  virtual bool IsActivated();
  virtual void ShowLabel();

 protected:
  // --- for the kinds of room
  virtual void OnSetup() {}
  virtual void OnTeardown() {}
  virtual Routine RoomEnterCoroutine(std::any param);
  virtual void OnRoomEntered() {}
  virtual void OnRoomExited(const Ref<SkyholmRoom>&) {}
  virtual void OnUnlocked() {}
  virtual void DoClick();

  Ref<OstrelApp> App() const { return _app; }
  Ref<SkyholmState> State() const;

 private:
  std::shared_ptr<const UnlockableObjectEntry> UnlockInfo() const;
  void Unlock();

  Ref<OstrelApp> _app;  // between Setup and Teardown
  bool _isEntered = false;
};
