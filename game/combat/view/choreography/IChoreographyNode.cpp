#include "game/combat/view/choreography/IChoreographyNode.h"

#include "game/combat/view/BattleStage.h"

Ref<TacticalPerformer> Performance::Source() const {
  return stage->GetPerformerByIdInCurrentLayout(sourcePerformerID);
}

std::vector<Ref<TacticalPerformer>> Performance::Targets() const {
  return stage->GetPerformersByIdInCurrentLayout(targetPerformerIDs);
}
