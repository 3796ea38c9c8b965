#include "game/combat/view/choreography/IChoreographyNode.h"

#include "game/combat/sim/BattleModel.h"

Ref<TacticalPerformer> Performance::Source() const {
  return battleModel->GetPerformerByIdInCurrentLayout(sourcePerformerID);
}

std::vector<Ref<TacticalPerformer>> Performance::Targets() const {
  return battleModel->GetPerformersByIdInCurrentLayout(targetPerformerIDs);
}
