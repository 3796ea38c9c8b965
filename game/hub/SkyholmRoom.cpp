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
#include "game/profile/Profile.h"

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
  _app->GetEventManager().AddListener(this, Profile::ProfileLoadedEventName);
}

void SkyholmRoom::Teardown() {
  if (_app) _app->GetEventManager().DetachListener(this, Profile::ProfileLoadedEventName);
  OnTeardown();
  _app = nullptr;
}

bool SkyholmRoom::HandleEvent(const IEvent& event) {
  if (event.Is(Profile::ProfileLoadedEventName)) ToggleVFX(IsActivated());
  return false;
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

std::shared_ptr<const UnlockableObjectEntry> SkyholmRoom::UnlockInfo() const {
  return _app ? _app->GetProgressionDataManager().UnlockableObjectsData().GetUnlockInfo(roomName) : nullptr;
}

int32_t SkyholmRoom::PlayerLevelRequirement() {
  const auto entry = UnlockInfo();
  return entry ? entry->UnlockLevel : ROOM_HAS_NO_LEVEL_REQUIREMENT;
}

std::optional<std::vector<Currency>> SkyholmRoom::CostRequirement() {
  const auto entry = UnlockInfo();
  if (!entry) return std::nullopt;
  if (entry->Cost.empty()) return std::vector<Currency>();
  return _app->GetProfile().GetCost(entry->Cost);
}

SkyholmRoom::RequirementState SkyholmRoom::PlayerMeetsRoomRequirements() {
  const int32_t level = PlayerLevelRequirement();
  if (!_app || !_app->GetProfile().IsLoaded() || level == ROOM_NOT_YET_IMPLEMENTED)
    return RequirementState::ComingSoon;
  if (_app->GetProfile().ProfileData().Level < level) return RequirementState::Unmet;
  const std::optional<std::vector<Currency>> cost = CostRequirement();
  return !cost || _app->GetProfile().CanAfford(*cost) ? RequirementState::Met : RequirementState::Unmet;
}

bool SkyholmRoom::IsActivated() {
  return _app && _app->GetProfile().IsLoaded() && _app->GetProfile().ProfileData().IsRoomUnlocked(roomName);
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

void SkyholmRoom::Unlock() {
  const std::optional<std::vector<Currency>> cost = CostRequirement();
  if (!cost) return LoggingManager::LogWarning("Cost Requirement is Null!");
  const Json::Value body = Json::Value::Object({{"RoomName", roomName}});
  if (!cost->empty()) body.SetItem("Cost", Json::Value::Object());
  for (const Currency& part : *cost) body["Cost"].SetItem(part.Type, part.Value);
  const Profile::OnReply unlocked(this, [this](const Json::Value&) {
    if (!_app) return;
    // later: the effect skyholmRoomUnlockVFX, the sound "RoomUnlock"
    if (const Ref<SkyholmState> state = State()) state->CreateRoomLabels();
    ToggleVFX(true);
    OnUnlocked();
  });
  _app->GetProfile().SendProfileTransaction("SkyholmController", "UnlockRoom", body, unlocked, {}, true);
}

void SkyholmRoom::DoClick() {
  RoomUIController::Show(roomName, {}, false);
}
