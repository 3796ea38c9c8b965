#include "game/hub/SkyholmRoom.h"

#include "engine/drawing/ParticleSystem.h"
#include "engine/objects/World.h"
#include "game/assets/AssetManager.h"
#include "game/cellar/LoggingManager.h"
#include "game/combat/view/camera/CombatCamera.h"
#include "game/combat/view/camera/CombatCameraNode.h"
#include "game/combat/view/camera/CombatCameraZoomStrategy.h"
#include "game/common/OstrelApp.h"
#include "game/data/config/GlobalConfigManager.h"
#include "game/data/tables/ProgressionDataManager.h"
#include "game/hub/CharacterSpawner.h"
#include "game/hub/SkyholmRoomManager.h"
#include "game/hub/SkyholmState.h"
#include "game/hub/SkyholmV2Controller.h"
#include "game/profile/Profile.h"
#include "game/render/vfx/VFXManager.h"
#include "game/ui/framework/UISoundManager.h"
#include "game/ui/framework/popups/HelpersPopups.h"

void SkyholmRoom::SpawnNodePairing::Describe(Type<SpawnNodePairing>& type) {
  JSON_FIELDS(SpawnNodePairing, SpawnNodeLocator);
}

void SkyholmRoom::Describe(Type<SkyholmRoom>& type) {
  type.Base<Component>();
  JSON_FIELDS(SkyholmRoom, roomName, cameraNode, ambientCharacterSpawnNodes, toggleableVFX, roomLabelLocKey,
              lockedTitleLocKey, lockedBodyLocKey, labelUIKey);
  type.Operation("OnClick", &SkyholmRoom::OnClick);
}

void SkyholmRoom::Setup(OstrelApp& app, Ref<CharacterSpawner> spawner) {
  _app = &app;
  _spawner = std::move(spawner);
  _state = SkyholmState::Current();
  LinkSpawnNodes();
  ToggleVFX(IsActivated());
  SpawnAmbientCharacters();
  OnSetup();
  _heard.On(app.GetEventManager(), Profile::ProfileLoadedEventName,
            {this, [this] { ToggleVFX(IsActivated()); }});
}

void SkyholmRoom::Teardown() {
  _heard.End();
  DespawnAmbientCharacters();
  OnTeardown();
  _app = nullptr;
  _spawner = nullptr;
  _state = nullptr;
}

Routine SkyholmRoom::RoomEntered(RoomParams param) {
  co_await RoomEnterCoroutine(std::move(param));
  OnRoomEntered();
  _isEntered = true;
}

void SkyholmRoom::RoomExited(const Ref<SkyholmRoom>& nextRoom) {
  _isEntered = false;
  OnRoomExited(nextRoom);
}

// If the camera is used for something else by now, such as the map, this does not disturb it.
void SkyholmRoom::PlaceCamera() {
  const Ref<CombatCamera> camera = _state->SkyholmCamera();
  const auto zoom =
      camera ? As<CombatCameraZoomStrategy>(camera->GetStrategy(CombatCamera::Key::Zoom)) : nullptr;
  if (zoom && cameraNode) zoom->Snap(*cameraNode);
}

// --- appearance

void SkyholmRoom::ShowLabel() {
  const Ref<Object> pickNode = Owner().FindChild("PickNode");
  if (!pickNode || !_app) return;
  const RequirementState requirements = PlayerMeetsRoomRequirements();
  _looksClosed = requirements == RequirementState::Unmet;
  SkyholmV2Controller& overlay = _app->GetSkyholmController();
  if (IsActivated() || requirements != RequirementState::Unmet)
    overlay.ShowLabel(pickNode, roomLabelLocKey, labelUIKey);
  if (requirements != RequirementState::ComingSoon && !IsActivated())
    overlay.ShowLock(pickNode, requirements, CostRequirement().value_or(std::vector<Currency>()));
}

void SkyholmRoom::ToggleVFX(bool active) {
  for (const Ref<Object>& effect : toggleableVFX) {
    if (!effect) continue;
    effect->SetActive(active);
    if (!active) continue;
    for (const Ref<ParticleSystem>& particles : effect->GetAllInTree<ParticleSystem>(true)) {
      particles->Owner().SetActive(true);
    }
  }
}

void SkyholmRoom::LinkSpawnNodes() {
  if (ambientCharacterSpawnNodes.empty()) return;
  for (const Ref<AmbientSpawnNode>& node : World::FindAll<AmbientSpawnNode>()) {
    for (SpawnNodePairing& pairing : ambientCharacterSpawnNodes) {
      if (pairing.SpawnNodeLocator == node->NodeLocator) pairing.Node = node;
    }
  }
}

void SkyholmRoom::SpawnAmbientCharacters() {
  if (!_spawner || !_app) return;
  const SkyholmRoomManager::Characters characters =
      _app->GetSkyholmRoomManager().GetCharacterInstancesForRoom(
          roomName, ambientCharacterSpawnNodes.size(),
          _app->GetProfile().CharacterManager().OwnedCharacters());
  for (size_t i = 0; i < characters.size(); ++i) {
    _spawner->Spawn(_app->GetAssetManager(), *characters[i], ambientCharacterSpawnNodes.at(i).Node);
  }
}

void SkyholmRoom::DespawnAmbientCharacters() {
  if (!_spawner) return;
  for (const SpawnNodePairing& pairing : ambientCharacterSpawnNodes) _spawner->Despawn(pairing.Node);
}

void SkyholmRoom::PreLoadStoreAssetBundle() {
  _app->GetAssetManager().DownloadAsset("art_ui_storetextures_heroes");
}

// --- open or not

bool SkyholmRoom::IsActivated() {
  return _app && _app->GetProfile().ProfileData().IsRoomUnlocked(roomName);
}

std::shared_ptr<const UnlockableObjectEntry> SkyholmRoom::UnlockInfo() const {
  return _app ? _app->GetProgressionDataManager().UnlockableObjectsData().GetUnlockInfo(roomName) : nullptr;
}

int32_t SkyholmRoom::PlayerLevelRequirement() {
  if (const auto entry = UnlockInfo()) return entry->UnlockLevel;
  LoggingManager::LogWarning(_app ? "SkyholmRoom.PlayerLevelRequirement: unlockInfo is null!"
                                  : "SkyholmRoom.PlayerLevelRequirement: _app is null!");
  return ROOM_HAS_NO_LEVEL_REQUIREMENT;
}

std::optional<std::vector<Currency>> SkyholmRoom::CostRequirement() {
  if (const auto entry = UnlockInfo()) {
    return entry->Cost.empty() ? std::vector<Currency>() : _app->GetProfile().GetCost(entry->Cost);
  }
  LoggingManager::LogWarning(
      _app ? "SkyholmRoom.CostRequirement: There is no unlock information for object '" + roomName + "'"
           : "SkyholmRoom.CostRequirement: _app is null");
  return std::nullopt;
}

SkyholmRoom::RequirementState SkyholmRoom::PlayerMeetsRoomRequirements() {
  const int32_t level = PlayerLevelRequirement();
  const std::optional<std::vector<Currency>> cost = CostRequirement();
  if (!_app || level == ROOM_NOT_YET_IMPLEMENTED) return RequirementState::ComingSoon;
  const Profile& player = _app->GetProfile();
  const bool met = player.ProfileData().Level >= level && (!cost || player.CanAfford(*cost));
  return met ? RequirementState::Met : RequirementState::Unmet;
}

// --- a tap

// Only in the overview, because taps can also reach the room while its screen is open.
void SkyholmRoom::OnClick() {
  const Ref<CombatCamera> camera = _state ? _state->SkyholmCamera() : nullptr;
  if (camera && camera->Mode() != CombatCamera::Key::Dolly) return;
  if (IsActivated()) return DoClick();
  const RequirementState requirements = PlayerMeetsRoomRequirements();
  const std::optional<std::vector<Currency>> cost = CostRequirement();
  if (!cost) return LoggingManager::LogWarning("Cost Requirement is Null!");
  if (requirements == RequirementState::Unmet) SayWhatIsMissing();
  if (requirements == RequirementState::Met) {
    // If the gold has come only now, this tap shows the price, and the next one pays.
    if (_state && std::exchange(_looksClosed, false)) return _state->CreateRoomLabels();
    _app->GetProfile().UnlockSkyholmRoom(roomName, *cost, {this, &SkyholmRoom::OnUnlockedByServer}, {});
  }
}

// A room that costs nothing opens automatically. For all others, the player must pay by tapping on the lock.
void SkyholmRoom::LetIn(Action<> enter) {
  if (IsActivated()) return enter();
  const RequirementState requirements = PlayerMeetsRoomRequirements();
  const std::optional<std::vector<Currency>> cost = CostRequirement();
  if (requirements == RequirementState::Unmet || (cost && !cost->empty())) return SayWhatIsMissing();
  if (requirements != RequirementState::Met || !cost) return enter();
  const auto opened = [this, enter](const Json::Value& result) {
    OnUnlockedByServer(result);
    enter();
  };
  _app->GetProfile().UnlockSkyholmRoom(roomName, {}, {this, opened},
                                       [enter](const std::string&) { enter(); });
}

void SkyholmRoom::OnUnlockedByServer(const Json::Value&) {
  if (!_app) return LoggingManager::Log("SkyholmRoom.OnClick : _app is null on UnlockSkyholmRoom callback!");
  PlayUnlockEffect();
  if (const Ref<SkyholmState> hub = SkyholmState::Current(); hub && !hub->GetActiveRoom())
    hub->CreateRoomLabels();
  _app->GetEventManager().QueueEvent(UISoundManager::PlayUISoundEventName, "RoomUnlock");
  OnUnlocked();
}

void SkyholmRoom::PlayUnlockEffect() {
  const std::string& name = _app->GetGlobalConfig().skyholmRoomUnlockVFX;
  if (name.empty()) return LoggingManager::Log("SkyholmRoom.OnClick : skyholmRoomUnlockVFX name is null!");
  const auto start = [this](VFXBase& effect) {
    effect.SetAttactmentPoints(&Owner(), nullptr);
    effect.StartEffect();
  };
  _app->GetVFXManager().CreateEffect(name, {this, start});
}
