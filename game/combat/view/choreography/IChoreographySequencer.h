#pragma once

#include "game/combat/view/IBattleView.h"
#include "json/Standard.h"

// A view that can also play choreographies outside of moves, several at once. Those that are added between
// the calls of Begin and End are loaded together.
class IChoreographySequencer : public IBattleView {
 public:
  virtual void BeginBulkExecuteChoreography() = 0;
  virtual void AddBulkExecuteChoreography(const std::string& choreographyID,
                                          const std::string& sourcePerformerID,
                                          const std::vector<std::string>& targetPerformerIDs,
                                          bool useCinematicCameras) = 0;
  virtual void EndBulkExecuteChoreography(bool runAllSequences) = 0;  // or only the first
};
