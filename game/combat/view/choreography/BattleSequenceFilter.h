#pragma once

#include "json/Standard.h"

class BattleModel;
class BattleStage;
struct MoveHistory;

// A timeline to play, and the timelines that it triggers.
struct ChoreographySequenceStep {
  static constexpr const char* ChoreographyComplete = "ChoreographyComplete";

  std::string sourcePerformerID;
  std::vector<std::string> targetPerformerIDs;
  std::string choreographyID;  // if empty, only the outcome is shown
  std::string animationEvent;  // the event of the parent that starts this one
  std::vector<ChoreographySequenceStep> children;
  bool useCinematicCameras = false;
  bool forceSequence = false;  // interrupts what its performer is playing
};

// Decides what is shown of one move: its own choreography with its main targets. Below that, there is one for
// each death, revival, ability with its own choreography, and target that would otherwise be left out.
class BattleSequenceFilter {
 public:
  static ChoreographySequenceStep FilterMoveHistory(const MoveHistory& moveHistory,
                                                    const BattleModel& battleModel, const BattleStage& stage);
  static std::vector<std::string> GetMainTargetsOfMoveHistory(const MoveHistory& moveHistory);
  static bool IsDeathCheck(const MoveHistory& moveHistory);
};
