#pragma once

#include "engine/objects/Object.h"
#include "game/cellar/Listening.h"
#include "game/render/motion/AnimationAction.h"

class CharacterAnimationController;
class HeroPerformersUC;
struct CharacterViewEntry;

// A combatant on the stage. It borrows a model, and moves and animates it as the choreographies say. It dies
// and revives when the view has shown that, and hides while a cinematic shot shows others.
class TacticalPerformer final : public Component {
 public:
  enum class PerformerState { Loading, Normal, Dead };

  struct PerformerConfig {
    PerformerConfig() = default;
    PerformerConfig(std::string combatantID, int32_t node, int32_t factionID, Vec3 originPoint,
                    Vec3 originFacing, std::shared_ptr<const CharacterViewEntry> viewEntry,
                    int32_t shadowSetting);

    std::string CombatantID;
    int32_t PositionIndex = 0;  // in its team, from 1
    int32_t FactionID = 0;
    Vec3 OriginPoint = Vec3(0), OriginFacing = Vec3(0);
    std::shared_ptr<const CharacterViewEntry> ViewEntry;  // may be null
    int32_t ShadowSetting = 0;
  };

  // Children of the performer. They move to where the model has children with these names.
  static constexpr std::string_view HealthBarNode = "EnemyHealthBarNode", TextNode = "CombatTextNode";
  // Sent to the performer's object before that is taken apart.
  static constexpr std::string_view LeavesMessage = "OnPerformerLeaves";
  static void Describe(Type<TacticalPerformer>& type) { type.Base<Component>(); }

  void Setup(PerformerConfig config, HeroPerformersUC& services);
  void Teardown();

  const PerformerConfig& Config() const { return _performerConfig; }
  bool IsAttacker() const;
  PerformerState State() const { return _state; }
  bool IsLoaded() const { return _state != PerformerState::Loading; }
  bool IsDead() const { return _state == PerformerState::Dead; }
  Ref<Object> Character() const { return _character; }  // null if the model is missing
  Ref<Object> Bone(std::string_view name) const;        // the performer itself if there is no such bone

  void AttemptVisibilityChange(bool visible);  // fallen defenders stay hidden
  void SetVisibility(bool visible);
  bool IsVisible() const { return _isVisible; }
  void RequestAnimationState(AnimationAction action, float crossFadeDuration);

  // --- its place: where it rests, and where it was last asked to go
  Vec3 CurrentOriginPoint = Vec3(0), CurrentOriginFacing = Vec3(0);
  Vec3 NextOriginPoint() const { return _nextOriginPoint; }
  Vec3 NextOriginFacing() const { return _nextOriginFacing; }
  void RequestMoveTo(Vec3 position, Vec3 facing);
  void RequestMoveToNext() { PutAt(_nextOriginPoint, _nextOriginFacing); }
  void RequestMoveToOrigin() { PutAt(CurrentOriginPoint, CurrentOriginFacing); }
  void ResetOrigin();  // to its node

 private:
  void Listen(EventManager& events);
  void SetupCharacterModel();
  Routine SetupVFX();
  void TakeOverNodes();
  void TakeFirstPose();
  void TakeBattleSpeed();
  void PutAt(Vec3 position, Vec3 facing);
  void SetDead(bool dead);

  Ref<HeroPerformersUC> _performersController;
  PerformerConfig _performerConfig;
  Ref<CharacterAnimationController> _animController;
  Ref<Object> _character;
  PerformerState _state = PerformerState::Loading;
  bool _usingPredeath = false;  // it has a last move, and falls only at its death check
  bool _isVisible = true;
  Vec3 _nextOriginPoint = Vec3(0), _nextOriginFacing = Vec3(0);
  Listening _heard;
};

class PerformerFactory {
 public:
  static Ref<TacticalPerformer> CreateTacticalPerformer(const std::string& name);
};
