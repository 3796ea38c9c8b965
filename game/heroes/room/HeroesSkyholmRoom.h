#pragma once

#include "game/hub/SkyholmRoom.h"
#include "game/render/motion/AnimationAction.h"

class CharacterInstance;
class CharacterProfileEffect;
struct HeroSpawnLegendaryData;

struct HeroesSkyholmRoomParams final : BaseSkyholmRoomParams {
  std::string characterID;

  Json::Value ToJsonObject() const override;
  void FromJsonObject(const Json::Value& json) override;
  // The hero in the profile that is shown; null if there is none.
  std::shared_ptr<::CharacterInstance> CharacterInstance() const;
};

// The room where the heroes sit by the fire. While a hero's page is open, that hero stands here alone. The
// player can turn and tap the hero, and sees the changes when the hero grows.
class HeroesSkyholmRoom final : public SkyholmRoom {
 public:
  static constexpr const char* RoomName = "HeroesRoom";
  static void Describe(Type<HeroesSkyholmRoom>& type);

  void RotateHero(float amount);
  void TapHero();
  void ShowNewRank(const CharacterInstance& hero);
  void Act(AnimationAction action);  // does nothing without a hero
  void PlayFX(const std::string& effectName);
  void PlayFXOnBone(const std::string& effectName, const std::string& boneName);
  Ref<Object> GetHeroVFXPoint() const;  // at the chest; null without a hero

  int32_t PlayerLevelRequirement() override { return ROOM_HAS_NO_LEVEL_REQUIREMENT; }
  std::optional<std::vector<Currency>> CostRequirement() override { return std::vector<Currency>(); }

  void PlaceCamera() override;
  void OnFrame() override;
  void OnDestroyed() override { HoldInput(false); }

 protected:
  void OnSetup() override;
  void OnTeardown() override;
  Routine RoomEnterCoroutine(RoomParams param) override;
  void OnRoomEntered() override { TweenCamera(); }
  void OnRoomExited(const Ref<SkyholmRoom>& nextRoom) override;
  void DoClick() override;

 private:
  Ref<class CharacterAnimationController> Figure() const;
  Routine ClearTheStage();
  void SpawnHero(const CharacterInstance& hero);
  void DespawnCharacter();
  void TweenCamera(float seconds = 0.3f);
  void HoldInput(bool hold);
  void PlaceFX(const std::string& effectName, const Ref<Object>& place);

  void BecomeALegend(const HeroSpawnLegendaryData& change);
  void BeginAnew(const HeroSpawnLegendaryData& change);
  Routine SwapHeroesWithAnimation(std::string protoId, std::string newModel, Action<> animationEndCB);
  Routine PlayPrestigeAnimation(Action<> animationEndCB);
  Routine PlayAscensionStart(const char* sound);
  Routine PlayLegendaryAnimation();

  Ref<CombatCameraNode> mediumHeroCameraNode, largeHeroCameraNode;
  float heroRotationSpeed = 0.3f;  // in degrees for each unit of a drag
  Vec3 iPadOffset = Vec3(0);
  Ref<Object> bgDropQuad;  // behind the hero
  float rotateBackDelay = 3, heroReturnSpeed = 90;
  Ref<CharacterProfileEffect> profileEffect;

  Ref<AmbientSpawnNode> _node;
  Quat _heroStartRotation = Quat(1, 0, 0, 0);
  float _heroReturnCountdown = 0;
  bool _rotationSetup = false, _cameraShouldBeTweened = false, _holdsInput = false;
  int32_t _size = 0;  // of the shown hero: 1 small, 2 large, 3 medium
  RoutineHandle _staging, _leaving;
};
