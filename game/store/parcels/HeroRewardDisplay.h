#pragma once

#include "engine/objects/Routine.h"
#include "game/hub/CharacterSpawner.h"

// Shows a reward in the hub for a while. Its owner must update it in each frame. It disappears by itself, and
// only once.
class RewardDisplay : public Tracked {
 public:
  std::string dismissEffect;
  float autodismissTimeSecs = 0;

  bool IsVisible() const { return _isVisible; }
  virtual void Update(Component& scheduler, float deltaTime) = 0;  // the scheduler runs its routines
  virtual Routine DismissAnimated() = 0;
  virtual void DismissImmediately() = 0;

 protected:
  explicit RewardDisplay(Action<> onDismissed) : _onDismissed(std::move(onDismissed)) {}
  void End();

 private:
  Action<> _onDismissed;
  bool _isVisible = true;
};

// A hero who stands somewhere in the hub, makes a last gesture, and disappears.
class HeroRewardDisplay final : public RewardDisplay {
 public:
  HeroRewardDisplay(Ref<CharacterSpawner> spawner, Ref<AmbientSpawnNode> spawnNode, Ref<Object> character,
                    Action<> onDismissed);

  AnimationAction disappearAnimation = AnimationAction::None;

  void Update(Component& scheduler, float deltaTime) override;
  Routine DismissAnimated() override;
  void DismissImmediately() override;

 private:
  void PlayDismissEffect() const;

  const Ref<CharacterSpawner> _spawner;
  const Ref<AmbientSpawnNode> _spawnNode;
  const Ref<Object> _character;
  float _shownFor = 0;
  bool _isDismissing = false;
};
