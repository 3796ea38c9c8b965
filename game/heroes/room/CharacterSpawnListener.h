#pragma once

#include "engine/objects/Object.h"
#include "game/cellar/Event.h"

// Above the place of a figure: takes it out of sight while the panel of the hero's page covers it.
class CharacterSpawnListener final : public Component, public IEventListener {
 public:
  static void Describe(Type<CharacterSpawnListener>& type) { type.Base<Component>(); }

  void OnFirstFrame() override { Start(Listen()); }
  void OnDestroyed() override;
  bool HandleEvent(const IEvent& event) override;

 private:
  Routine Listen();
  void MoveOut(bool out);

  Vec3 _place = Vec3(0);
  bool _moved = false;
};
