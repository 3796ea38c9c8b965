#include "game/cellar/BattleWords.h"
#include "game/profile/CharacterInstance.h"
#include "game/render/MaterialOverrideLink.h"

void CharacterInstance::OnModelLoaded(Object& model, int32_t factionId) const {
  model.SendUp("SetupRank", _rank + 1);
  if (factionId != BattleWords::DefenderFactionID || PrestigeCount() != 0) return;
  MaterialOverrideLink::SetupAllBelow(model, true);
  if (const Ref<Object> parent = model.Parent()) parent->SendDown("SetRingEnabled", false);
}
