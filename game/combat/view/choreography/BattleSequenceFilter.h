#pragma once

#include "json/Standard.h"

class BattleModel;
class BattleStage;
struct MoveHistory;

// A timeline to play, and those that it sets off.
struct ChoreographySequenceStep {
  static constexpr const char* ChoreographyComplete = "ChoreographyComplete";

  std::string sourcePerformerID;
  std::vector<std::string> targetPerformerIDs;
  std::string choreographyID;  // empty: nothing to play, only the outcome to show
  std::string animationEvent;  // of the parent, on which this one starts
  std::vector<ChoreographySequenceStep> children;
  bool useCinematicCameras = false;
  bool forceSequence = false;  // cuts off what its performer is playing
};

// Decides what is seen of one move: its own choreography against its main targets, and below that one for
// each death, revival, ability with a choreography of its own, and target that would otherwise be left out.
class BattleSequenceFilter {
 public:
  static ChoreographySequenceStep FilterMoveHistory(const MoveHistory& moveHistory,
                                                    const BattleModel& battleModel, const BattleStage& stage);
  static std::vector<std::string> GetMainTargetsOfMoveHistory(const MoveHistory& moveHistory);
  static bool IsDeathCheck(const MoveHistory& moveHistory);
};
