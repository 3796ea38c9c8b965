#pragma once

#include "engine/toolkit/DragItem.h"

// Lets a card be carried out of the list into the team: a copy of it hangs on the finger, and is gone once
// dropped. Upwards, that is, where the list scrolls sideways.
class SuperteamDragDropHero final : public DragItem {
 public:
  static void Describe(Type<SuperteamDragDropHero>& type) { type.Base<DragItem>(); }

  SuperteamDragDropHero();

  std::string GetCharacterID() const;
  void DestroyBeforeRelease() { Object::Destroy(&Owner()); }

  void OnDragDropStart() override;
  void OnDragDropRelease(Ref<Object> surface) override;
};
