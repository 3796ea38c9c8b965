#pragma once

#include "json/Standard.h"

class MoveModel;
class MoveUpgrade;
class OstrelApp;

// How far the moves of the player's heroes can be upgraded, on the common track or on that of ascension.
// later: levels, recipes and descriptions for the skill tree
class HeroSkillTreeController {
 public:
  void Setup(const OstrelApp& app) { _app = &app; }

  // All that the next upgrade asks for is there, but for its price.
  bool CanPerformMoveUpgrade(std::string_view protoId, const MoveModel& move, bool isAscension) const;
  bool CanPerformAndAffordMoveUpgrade(std::string_view protoId, const MoveModel& move,
                                      bool isAscension) const;

 private:
  // Null at the end of the track.
  const MoveUpgrade* NextUpgrade(std::string_view protoId, const MoveModel& move, bool isAscension) const;

  const OstrelApp* _app = nullptr;
};
