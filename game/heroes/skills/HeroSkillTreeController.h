#pragma once

#include "game/combat/rules/RuleObject.h"

class CharacterInstance;
class CombatantInstance;
class LocalizationManager;
class MoveModel;
class MoveUpgrade;

// How far the moves of the player's heroes can be upgraded, on the common track or on that of ascension.
class HeroSkillTreeController {
 public:
  // What is chosen on the page where moves are learned, for when the page is made anew.
  struct Choice {
    std::string characterId, skillId;
    int32_t section = 0;
  };
  Choice lastChoice;

  // Those that a player gets to see.
  static RuleList<MoveModel> ShownMoves(const CharacterInstance& hero);
  std::shared_ptr<const MoveModel> GetMoveModel(std::string_view protoId, std::string_view moveId) const;
  int32_t GetCurrentSkillLevel(std::string_view protoId, const MoveModel& move, bool isAscension) const;
  static int32_t GetMaxLevel(const MoveModel& move, bool isAscension);
  bool IsMaxLevel(std::string_view protoId, const MoveModel& move, bool isAscension) const;
  bool IsSkillAscended(std::string_view protoId, const MoveModel& move) const;

  // Null at the end of the track.
  const MoveUpgrade* NextUpgrade(std::string_view protoId, const MoveModel& move, bool isAscension) const;
  // All that the next upgrade asks for is there, but for its price.
  bool CanPerformMoveUpgrade(std::string_view protoId, const MoveModel& move, bool isAscension) const;
  bool CanPerformAndAffordMoveUpgrade(std::string_view protoId, const MoveModel& move,
                                      bool isAscension) const;
  // The same of the hero's first move, at which the lesson about moves points.
  bool CanFirstMoveGrow(const CharacterInstance& hero) const;
  // A line for each thing that the hero lacks. Materials and points are not among them.
  std::string GetMissingRequirements(std::string_view protoId, const MoveModel& move, bool isAscension) const;
  // Which rank opens the move; "" for a move that any rank has.
  static std::string GetRankRequiredOnMove(const LocalizationManager& loc, const MoveModel& move);

  // What a move does with so many upgrades less one; what ascension adds may stand out in gold.
  static std::string GetDescription(const LocalizationManager& loc, int32_t levelIndex,
                                    int32_t ascensionLevelIndex, const MoveModel& move, bool isSkillAscended);
  // The same as far as somebody has upgraded it.
  static std::string GetPanelDescription(const LocalizationManager& loc, const CharacterInstance& hero,
                                         const MoveModel& move, bool isSkillAscended);
  static std::string GetPanelDescription(const LocalizationManager& loc, const CombatantInstance& combatant,
                                         const MoveModel& move, bool isSkillAscended);
  // For how long a move rests after use.
  static std::string GetRest(const LocalizationManager& loc, int32_t turns);
  // The same as far as a hero has upgraded it; "" for what nobody chooses.
  static std::string GetRest(const LocalizationManager& loc, const CharacterInstance& hero,
                             const MoveModel& move);
};
