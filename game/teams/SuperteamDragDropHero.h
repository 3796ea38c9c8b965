#pragma once

#include "engine/toolkit/DragItem.h"

// Lets the player drag a card from the list into the team. The finger drags a copy, which is gone once it is
// dropped. If the list scrolls sideways, the drag must start upwards.
class SuperteamDragDropHero final : public DragItem {
 public:
  static void Describe(Type<SuperteamDragDropHero>& type) { type.Base<DragItem>(); }

  SuperteamDragDropHero();

  std::string GetCharacterID() const;
  void DestroyBeforeRelease() { Object::Destroy(&Owner()); }

  void OnDragDropStart() override;
  void OnDragDropRelease(Ref<Object> surface) override;
};
