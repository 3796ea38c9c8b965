#pragma once

#include "json/Standard.h"

class CharacterInstance;
class CombatantInstance;
class LocalizationManager;
class MoveModel;
class MoveUpgrade;
class OstrelApp;

// How far the moves of the player's heroes can be upgraded, on the common track or on that of ascension.
// later: levels, recipes and titles for the skill tree
class HeroSkillTreeController {
 public:
  void Setup(const OstrelApp& app) { _app = &app; }

  // All that the next upgrade asks for is there, but for its price.
  bool CanPerformMoveUpgrade(std::string_view protoId, const MoveModel& move, bool isAscension) const;
  bool CanPerformAndAffordMoveUpgrade(std::string_view protoId, const MoveModel& move,
                                      bool isAscension) const;

  // What a move does with so many upgrades less one; what ascension adds may stand out in gold.
  static std::string GetDescription(const LocalizationManager& loc, int32_t levelIndex,
                                    int32_t ascensionLevelIndex, const MoveModel& move, bool isSkillAscended);
  // The same as far as somebody has upgraded it.
  static std::string GetPanelDescription(const LocalizationManager& loc, const CharacterInstance& hero,
                                         const MoveModel& move, bool isSkillAscended);
  static std::string GetPanelDescription(const LocalizationManager& loc, const CombatantInstance& combatant,
                                         const MoveModel& move, bool isSkillAscended);

 private:
  // Null at the end of the track.
  const MoveUpgrade* NextUpgrade(std::string_view protoId, const MoveModel& move, bool isAscension) const;

  const OstrelApp* _app = nullptr;
};
