#include "game/teams/room/SuperteamSkyholmRoom.h"

#include "engine/objects/References.h"
#include "game/analytics/TrackingManager.h"
#include "game/assets/AssetManager.h"
#include "game/cellar/AspectRatio.h"
#include "game/combat/view/camera/CombatCameraNode.h"
#include "game/combat/view/camera/CombatCameraZoomStrategy.h"
#include "game/common/FrameworkUIHelpers.h"
#include "game/common/OstrelApp.h"
#include "game/heroes/HeroLibraryUIController.h"
#include "game/hub/CharacterSpawner.h"
#include "game/hub/SkyholmState.h"
#include "game/profile/CharacterManager.h"
#include "game/teams/TeamScreens.h"
#include "game/teams/room/SuperteamLayout.h"

static const Json::Registered<SuperteamSkyholmRoom> registered;

void SuperteamSkyholmRoom::Describe(Type<SuperteamSkyholmRoom>& type) {
  type.Base<SkyholmRoom>();
  JSON_FIELDS(SuperteamSkyholmRoom, superteamLayout, iPadOffset);
}

// --- the heroes

void SuperteamSkyholmRoom::SpawnDefault() {
  ClearSuperteam();
  if (!superteamLayout || !_spawner) return;
  StandOn(superteamLayout->GetDefaultLayout());
  if (!activePositions) return;
  for (int32_t index = 0; index < SuperteamLayoutPositions::NumPositions; ++index)
    _spawner->SpawnDefault(activePositions->GetNode(index));
}

void SuperteamSkyholmRoom::SpawnSuperteam(const SuperteamInstance& superteam) {
  if (!_app || !_spawner || !superteamLayout) return;
  const auto& owned =
      _app->GetHeroLibraryUIController().CurrentProfileInspecting().CharacterManager().OwnedCharacters();
  const auto newPositions = superteamLayout->GetLayoutForSuperteam(superteam, owned);
  if (newPositions && newPositions != activePositions) {
    RepositionSuperteam(newPositions);
    StandOn(newPositions);
    TweenCamera();
  }
  if (!activePositions) return;

  for (int32_t index = 0; index < SuperteamLayoutPositions::NumPositions; ++index) {
    const Ref<AmbientSpawnNode> node = activePositions->GetNode(index);
    const auto hero = superteam.GetCharacter(owned, index);
    // A hero who already stands there stays, and does not arrive again.
    if (hero && _spawner->NodeHasSpecificCharacter(node, hero->ProtoID())) continue;
    _spawner->Despawn(node);
    if (hero) _spawner->Spawn(_app->GetAssetManager(), *hero, node);
  }
}

bool SuperteamSkyholmRoom::AnyCharacterSpawned() const {
  if (!activePositions || !_spawner) return false;
  for (int32_t index = 0; index < SuperteamLayoutPositions::NumPositions; ++index) {
    if (_spawner->NodeHasCharacter(activePositions->GetNode(index))) return true;
  }
  return false;
}

void SuperteamSkyholmRoom::StandOn(const Ref<SuperteamLayoutPositions>& positions) {
  if (activePositions) activePositions->Owner().SetActive(false);
  activePositions = positions;
  if (!activePositions) return;
  activePositions->Owner().SetActive(true);
  const int32_t places = TeamScreens::PlacesOf(_app->GetHeroLibraryUIController().CurrentProfileInspecting());
  for (int32_t index = 0; index < SuperteamLayoutPositions::NumPositions; ++index)
    SetShown(activePositions->GetPosition(index), index < places);
}

void SuperteamSkyholmRoom::RepositionSuperteam(const Ref<SuperteamLayoutPositions>& newPositions) {
  if (!activePositions) return;
  newPositions->Owner().SetActive(true);  // before the old places are gone, so that the figures keep moving
  for (int32_t index = 0; index < SuperteamLayoutPositions::NumPositions; ++index)
    TransferNodeChildren(activePositions->GetNode(index), newPositions->GetNode(index));
}

void SuperteamSkyholmRoom::TransferNodeChildren(const Ref<AmbientSpawnNode>& oldNode,
                                                const Ref<AmbientSpawnNode>& newNode) {
  if (!oldNode || !newNode) return;
  while (oldNode->Owner().ChildCount() > 0) {
    const Ref<Object> figure = &oldNode->Owner().Child(0);
    figure->SetParent(&newNode->Owner());
    figure->SetLocalPosition(Vec3(0));
  }
  _spawner->TransferNodeId(oldNode, newNode);
}

void SuperteamSkyholmRoom::ClearSuperteam() {
  if (!activePositions) return;
  for (int32_t index = 0; index < SuperteamLayoutPositions::NumPositions; ++index) {
    if (_spawner) _spawner->Despawn(activePositions->GetNode(index));
  }
  StandOn(nullptr);
}

// --- opening and closing

void SuperteamSkyholmRoom::DoClick() {
  if (!_state->GetActiveRoomName().empty()) return;
  TrackingManager::Current().TrackUINavigationEntered("game", "superteam");
  _state->OpenSuperteams();
}

Routine SuperteamSkyholmRoom::RoomEnterCoroutine(RoomParams) {
  if (!activePositions) SpawnDefault();
  MoveCamera(0);
  co_return;
}

void SuperteamSkyholmRoom::OnRoomExited(const Ref<SkyholmRoom>&) {
  ClearSuperteam();
}

void SuperteamSkyholmRoom::MoveCamera(float seconds) {
  const Ref<CombatCameraNode> view = activePositions ? activePositions->cameraPosition : nullptr;
  const Ref<CombatCamera> camera = _state ? _state->SkyholmCamera() : nullptr;
  const auto zoom =
      camera ? As<CombatCameraZoomStrategy>(camera->GetStrategy(CombatCamera::Key::Zoom)) : nullptr;
  if (!view || !zoom || _state->GetActiveRoom() != this) return;
  Vec3 position = view->Owner().Position();
  if (AspectRatio::OfWindow() == AspectRatio::Ratio::r_4_3) position += iPadOffset;
  zoom->ZoomIn(position, view->Owner().Forward(), view->FoVForWindow(), seconds, {});
}
