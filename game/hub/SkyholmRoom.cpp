#include "game/hub/SkyholmRoom.h"

#include "engine/drawing/ParticleSystem.h"
#include "game/app/LoggingManager.h"
#include "game/app/OstrelApp.h"
#include "game/app/services/LocalizationManager.h"
#include "game/data/tables/ProgressionDataManager.h"
#include "game/hub/RoomUIController.h"
#include "game/hub/SkyholmState.h"
#include "game/hub/SkyholmUIController.h"
#include "game/hub/SkyholmV2Controller.h"
#include "game/net/session/NetworkManager.h"

namespace {

const Json::Registered<CombatCameraNode> registeredNode;
const Json::Registered<SkyholmRoom> registeredRoom;

}  // namespace

void CombatCameraNode::Describe(Type<CombatCameraNode>& type) {
  type.Base<Component>();
  type.Field("fov", &CombatCameraNode::fov);
  type.Field("nearClipPlane", &CombatCameraNode::nearClipPlane);
  type.Field("farClipPlane", &CombatCameraNode::farClipPlane);
}

void SkyholmRoom::Describe(Type<SkyholmRoom>& type) {
  type.Base<Component>();
  type.Field("roomName", &SkyholmRoom::roomName);
  type.Field("cameraNode", &SkyholmRoom::cameraNode);
  type.Field("toggleableVFX", &SkyholmRoom::toggleableVFX);
  type.Field("roomLabelLocKey", &SkyholmRoom::roomLabelLocKey);
  type.Field("lockedTitleLocKey", &SkyholmRoom::lockedTitleLocKey);
  type.Field("lockedBodyLocKey", &SkyholmRoom::lockedBodyLocKey);
  type.Operation("OnClick", &SkyholmRoom::OnClick);
}

void SkyholmRoom::Setup(OstrelApp& app) {
  _app = &app;
  ToggleVFX(IsActivated());
  OnSetup();
  // later: Profile's "ProfileLoaded", by which the effects follow IsActivated
}

void SkyholmRoom::Teardown() {
  OnTeardown();
  _app = nullptr;
}

Ref<SkyholmState> SkyholmRoom::State() const {
  return _app ? As<SkyholmState>(_app->GetGameStateManager().GetCurrentState()) : nullptr;
}

Routine SkyholmRoom::RoomEntered(std::any param) {
  co_await RoomEnterCoroutine(std::move(param));
  OnRoomEntered();
  _isEntered = true;
}

Routine SkyholmRoom::RoomEnterCoroutine(std::any) {
  co_return;
}

void SkyholmRoom::RoomExited(const Ref<SkyholmRoom>& nextRoom) {
  _isEntered = false;
  OnRoomExited(nextRoom);
}

void SkyholmRoom::ToggleVFX(bool active) {
  for (const Ref<Object>& effect : toggleableVFX) {
    if (effect) effect->SetActive(active);
  }
}

// --- open or not

int32_t SkyholmRoom::PlayerLevelRequirement() {
  if (!_app) return ROOM_HAS_NO_LEVEL_REQUIREMENT;
  const auto entry = _app->GetProgressionDataManager().UnlockableObjectsData().GetUnlockInfo(roomName);
  return entry ? entry->UnlockLevel : ROOM_HAS_NO_LEVEL_REQUIREMENT;
}

// later: and whether the player can pay what it costs, by CostManager
SkyholmRoom::RequirementState SkyholmRoom::PlayerMeetsRoomRequirements() {
  const int32_t level = PlayerLevelRequirement();
  const Ref<SkyholmState> state = State();
  if (!state || state->Player().IsNull() || level == ROOM_NOT_YET_IMPLEMENTED)
    return RequirementState::ComingSoon;
  return state->Player()["Level"].AsInt() < level ? RequirementState::Unmet : RequirementState::Met;
}

bool SkyholmRoom::IsActivated() {
  const Ref<SkyholmState> state = State();
  if (!state) return false;
  for (const Json::Value room : state->Player()["UnlockedRooms"].Elements()) {
    if (room.View() == roomName) return true;
  }
  return false;
}

void SkyholmRoom::ShowLabel() {
  const Ref<Object> pickNode = Owner().FindChild("PickNode");
  if (!pickNode || !_app) return;
  const RequirementState requirements = PlayerMeetsRoomRequirements();
  const bool open = IsActivated();
  SkyholmV2Controller& overlay = _app->GetSkyholmController();
  if (open || requirements != RequirementState::Unmet) overlay.ShowLabel(pickNode, roomLabelLocKey);
  if (!open && requirements != RequirementState::ComingSoon) overlay.ShowLock(pickNode, requirements);
}

// --- a tap

void SkyholmRoom::OnClick() {
  if (!_app) return;
  if (IsActivated()) return DoClick();
  switch (PlayerMeetsRoomRequirements()) {
    case RequirementState::Met:
      return Unlock();
    case RequirementState::Unmet: {
      // later: as a pop-up, with lockedTitleLocKey
      const std::string level = std::to_string(PlayerLevelRequirement());
      const std::string text = _app->GetLocalizationManager().T(lockedBodyLocKey, {{"level", level}});
      if (const auto hud = SkyholmUIController::GetActive()) hud->ShowNotice(text);
      return;
    }
    case RequirementState::ComingSoon:
      return;
  }
}

// later: Profile::UnlockSkyholmRoom, with the cost
void SkyholmRoom::Unlock() {
  const NetworkManager::OnSuccess unlocked(this,
                                           [this](NimbralHTTPCode, const std::string&, Json::Value reply) {
                                             const Ref<SkyholmState> state = State();
                                             if (!state || !reply["result"]["success"].AsBoolean()) return;
                                             // later: the effect skyholmRoomUnlockVFX, the sound "RoomUnlock"
                                             state->SetPlayer(reply["user"]["ProfileData"]);
                                             ToggleVFX(true);
                                             OnUnlocked();
                                           });
  const Json::Value body = Json::Value::Object({{"RoomName", roomName}, {"Cost", Json::Value::Array()}});
  _app->GetNetworkManager().SendTransaction("SkyholmController", "UnlockRoom", body, unlocked, {}, true);
}

void SkyholmRoom::DoClick() {
  RoomUIController::Show(roomName, {}, false);
}
