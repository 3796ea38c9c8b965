#include "game/heroes/room/HeroesSkyholmRoom.h"

#include "engine/base/Clock.h"
#include "game/analytics/TrackingManager.h"
#include "game/assets/AssetManager.h"
#include "game/cellar/AspectRatio.h"
#include "game/combat/view/camera/CombatCameraNode.h"
#include "game/combat/view/camera/CombatCameraZoomStrategy.h"
#include "game/common/OstrelApp.h"
#include "game/heroes/HeroEvents.h"
#include "game/heroes/HeroLibraryUIController.h"
#include "game/heroes/HeroRankUpController.h"
#include "game/heroes/HeroScreens.h"
#include "game/heroes/library/HeroLibraryHub.h"
#include "game/heroes/room/CharacterProfileEffect.h"
#include "game/hub/CharacterSpawner.h"
#include "game/hub/SkyholmState.h"
#include "game/profile/CharacterManager.h"
#include "game/profile/IProfile.h"
#include "game/render/motion/CharacterAnimationController.h"
#include "game/render/vfx/VFXManager.h"
#include "game/ui/framework/InputBlocker.h"
#include "game/ui/framework/UISoundManager.h"

namespace {

const Json::Registered<HeroesSkyholmRoom> registered;

constexpr const char* characterKey = "room_characterID";
constexpr const char* swapFlash = "VFX_Hero_Model_Swap_Flash";
constexpr std::string_view chest = "Chest";

}  // namespace

// --- the shown hero

Json::Value HeroesSkyholmRoomParams::ToJsonObject() const {
  Json::Value json = BaseSkyholmRoomParams::ToJsonObject();
  json.SetItem(characterKey, characterID);
  return json;
}

void HeroesSkyholmRoomParams::FromJsonObject(const Json::Value& json) {
  BaseSkyholmRoomParams::FromJsonObject(json);
  characterID = json[characterKey].Text();
}

std::shared_ptr<CharacterInstance> HeroesSkyholmRoomParams::CharacterInstance() const {
  return characterID.empty() ? nullptr
                             : HeroScreens::Shown().CharacterManager().GetCharacterById(characterID);
}

// --- opening and closing

void HeroesSkyholmRoom::Describe(Type<HeroesSkyholmRoom>& type) {
  type.Base<SkyholmRoom>();
  JSON_FIELDS(HeroesSkyholmRoom, mediumHeroCameraNode, largeHeroCameraNode, heroRotationSpeed, iPadOffset,
              bgDropQuad, rotateBackDelay, heroReturnSpeed, profileEffect);
}

void HeroesSkyholmRoom::OnSetup() {
  EventManager& events = _app->GetEventManager();
  _heard.On(events, HeroEvents::RankUpBecomeALegend, {this, &HeroesSkyholmRoom::BecomeALegend});
  _heard.On(events, HeroEvents::Prestige, {this, &HeroesSkyholmRoom::BeginAnew});
}

void HeroesSkyholmRoom::OnTeardown() {
  _leaving.Stop();
  if (_app && profileEffect) profileEffect->Teardown();
}

void HeroesSkyholmRoom::DoClick() {
  TrackingManager::Current().TrackUINavigationEntered("game", "heroes");
  HeroLibraryHub::Show();
}

Routine HeroesSkyholmRoom::RoomEnterCoroutine(RoomParams param) {
  const auto params = std::dynamic_pointer_cast<HeroesSkyholmRoomParams>(param);
  const std::shared_ptr<CharacterInstance> hero = params ? params->CharacterInstance() : nullptr;
  // If the last screen was in this room, too, its hero is still here, and stays if it is the same one.
  if (!_leaving.Running()) DespawnAmbientCharacters();
  _leaving.Stop();
  _node = ambientCharacterSpawnNodes.at(0).Node;
  _heroStartRotation = _node->Owner().LocalRotation();
  hero ? SpawnHero(*hero) : _spawner->SpawnDefault(_node);
  if (profileEffect) {
    profileEffect->Owner().SetActive(true);
    profileEffect->Setup(hero ? hero->ProtoID() : "");
  }
  if (bgDropQuad) bgDropQuad->SetActive(true);
  _heroReturnCountdown = 0;
  _rotationSetup = true;
  co_return;
}

void HeroesSkyholmRoom::OnRoomExited(const Ref<SkyholmRoom>& nextRoom) {
  _staging.Stop();
  HoldInput(false);
  if (bgDropQuad) bgDropQuad->SetActive(false);
  if (profileEffect) profileEffect->Owner().SetActive(false);
  if (!_node) return;
  _rotationSetup = false;
  _node->Owner().SetLocalRotation(_heroStartRotation);
  if (nextRoom && nextRoom->roomName == "FusionRoom") return;  // the hero stays there
  _leaving = Start(ClearTheStage());
}

// Waits, because the next screen may show the same hero, who would vanish for a moment.
Routine HeroesSkyholmRoom::ClearTheStage() {
  co_await EndOfFrame();
  DespawnCharacter();
  // Nobody is seen twice, so these heroes would vanish from a team that now stands in the yard.
  if (!_state->GetActiveRoom()) SpawnAmbientCharacters();
}

// --- the figure

Ref<CharacterAnimationController> HeroesSkyholmRoom::Figure() const {
  return _node ? _node->Owner().GetInTree<CharacterAnimationController>() : nullptr;
}

void HeroesSkyholmRoom::SpawnHero(const CharacterInstance& hero) {
  const CharacterViewData::Entry view = hero.ViewEntry();
  _size = view ? view->CharacterSize : 0;
  _cameraShouldBeTweened = true;
  HoldInput(true);
  const auto onLoaded = [this](const Ref<Object>& figure) {
    TweenCamera();
    if (figure) Act(AnimationAction::IdleHeroic);
  };
  // The camera already looks at a hero who stays.
  if (!_spawner->Spawn(_app->GetAssetManager(), hero, _node, {this, onLoaded})) TweenCamera(0);
}

void HeroesSkyholmRoom::DespawnCharacter() {
  _spawner->Despawn(_node);
  _node->Owner().SetLocalRotation(_heroStartRotation);
}

void HeroesSkyholmRoom::HoldInput(bool hold) {
  if (std::exchange(_holdsInput, hold) == hold) return;
  hold ? InputBlocker::PushBlock() : InputBlocker::PopBlock();
}

// Runs once for each hero, when the room is open or the figure is loaded, whichever comes first.
void HeroesSkyholmRoom::TweenCamera(float seconds) {
  if (!std::exchange(_cameraShouldBeTweened, false)) return;
  const Ref<CombatCamera> camera = _state ? _state->SkyholmCamera() : nullptr;
  const auto zoom =
      camera ? As<CombatCameraZoomStrategy>(camera->GetStrategy(CombatCamera::Key::Zoom)) : nullptr;
  const Ref<CombatCameraNode> view = _size == 3   ? mediumHeroCameraNode
                                     : _size == 2 ? largeHeroCameraNode
                                                  : cameraNode;
  // While a developer flies the camera, this move would never end.
  if (!zoom || !view || camera->IsLocked()) return HoldInput(false);
  const Vec3 offset = AspectRatio::OfWindow() == AspectRatio::Ratio::r_4_3 ? iPadOffset : Vec3(0);
  zoom->ZoomIn(view->Owner().Position() + offset, view->Owner().Forward(), view->FoVForWindow(), seconds,
               {this, [this] { HoldInput(false); }});
}

void HeroesSkyholmRoom::PlaceCamera() {
  _cameraShouldBeTweened = true;
  TweenCamera();
}

void HeroesSkyholmRoom::RotateHero(float amount) {
  if (!_node) return;
  Object& stand = _node->Owner();
  stand.SetLocalRotation(stand.LocalRotation() * AngleAxis(heroRotationSpeed * amount, Vec3(0, 1, 0)));
  _heroReturnCountdown = rotateBackDelay;
}

void HeroesSkyholmRoom::OnFrame() {
  if (_heroReturnCountdown > 0) {
    _heroReturnCountdown -= Clock::FrameTime();
  } else if (_rotationSetup && _node && _node->Owner().LocalRotation() != _heroStartRotation) {
    _node->Owner().SetLocalRotation(RotateTowards(_node->Owner().LocalRotation(), _heroStartRotation,
                                                  Clock::FrameTime() * heroReturnSpeed));
  }
}

void HeroesSkyholmRoom::Act(AnimationAction action) {
  if (const Ref<CharacterAnimationController> figure = Figure()) figure->TriggerAction(action);
}

// Loads the figure again, because a higher rank comes with other honors.
void HeroesSkyholmRoom::ShowNewRank(const CharacterInstance& hero) {
  if (!Figure()) return;
  DespawnCharacter();
  _spawner->Spawn(_app->GetAssetManager(), hero, _node,
                  {this, [this](const Ref<Object>&) { Act(AnimationAction::IdleHeroic); }});
}

void HeroesSkyholmRoom::TapHero() {
  if (const Ref<CharacterAnimationController> figure = Figure()) figure->anim->Play("HeroProfileTap");
}

// --- effects

Ref<Object> HeroesSkyholmRoom::GetHeroVFXPoint() const {
  const Ref<CharacterAnimationController> figure = Figure();
  return figure ? figure->GetBoneTransform(chest) : nullptr;
}

void HeroesSkyholmRoom::PlayFX(const std::string& effectName) {
  if (_node) PlaceFX(effectName, &_node->Owner());
}

void HeroesSkyholmRoom::PlayFXOnBone(const std::string& effectName, const std::string& boneName) {
  const Ref<CharacterAnimationController> figure = Figure();
  figure ? PlaceFX(effectName, figure->GetBoneTransform(boneName)) : PlayFX(effectName);
}

void HeroesSkyholmRoom::PlaceFX(const std::string& effectName, const Ref<Object>& place) {
  const auto start = [this, place](VFXBase& effect) {
    effect.SetAttactmentPoints(nullptr, nullptr);
    effect.Owner().SetPosition(place ? place->Position()
                                     : _node->Owner().Position());  // bursts stay where they began
    effect.StartEffect();
  };
  _app->GetVFXManager().CreateEffect(effectName, {this, start});
}

// --- becoming a legend, or a new beginning

void HeroesSkyholmRoom::BecomeALegend(const HeroSpawnLegendaryData& change) {
  const std::string model =
      _app->GetHeroRankUpController().GetAscendedCharacterModelPrefabAsset(change.characterProtoID);
  _staging = Start(SwapHeroesWithAnimation(change.characterProtoID, model, change.callbackAfterSpawn));
}

void HeroesSkyholmRoom::BeginAnew(const HeroSpawnLegendaryData& change) {
  _staging = Start(PlayPrestigeAnimation(change.callbackAfterSpawn));
}

Routine HeroesSkyholmRoom::PlayAscensionStart(const char* sound) {
  PlayFX("VFX_AscensionStart");
  const auto flash = _app->GetAssetManager().LoadAssetAsync<Template>(swapFlash);  // so that it is not late
  co_await Seconds(3);
  while (_app && _app->GetAssetManager().Downloading()) co_await NextFrame();
  Act(AnimationAction::AscensionStart);
  co_await Seconds(1.5f);
  PlayFX(swapFlash);
  UISoundManager::Play(sound);
  co_await Seconds(0.3f);  // until it hides the hero
}

Routine HeroesSkyholmRoom::SwapHeroesWithAnimation(std::string protoId, std::string newModel,
                                                   Action<> animationEndCB) {
  const auto legend = _app->GetAssetManager().LoadAssetAsync<Template>(newModel);  // in time for the flash
  co_await PlayAscensionStart("HeroicRankUp");
  DespawnCharacter();
  _spawner->Spawn(_app->GetAssetManager(), protoId, newModel, _node);
  while (_spawner->IsLoading()) co_await NextFrame();
  animationEndCB();
  co_await PlayLegendaryAnimation();
}

Routine HeroesSkyholmRoom::PlayPrestigeAnimation(Action<> animationEndCB) {
  co_await PlayAscensionStart("RankUp");
  animationEndCB();
  co_await PlayLegendaryAnimation();
}

Routine HeroesSkyholmRoom::PlayLegendaryAnimation() {
  PlayFX("VFX_AscensionEnd");
  Act(AnimationAction::AscensionEnd);
  co_await Seconds(1);
  Act(AnimationAction::IdleHeroic);
}
