#pragma once

#include "game/combat/rules/RuleObject.h"

class CharacterInstance;
class CombatantInstance;
class LocalizationManager;
class MoveModel;
class MoveUpgrade;

// How far the moves of the player's heroes can be upgraded, on the common track or on that for legends.
class HeroSkillTreeController {
 public:
  // The choice on the page where moves are improved. It is kept in case the page is created again.
  struct Choice {
    std::string characterId, skillId;
    int32_t section = 0;
  };
  Choice lastChoice;

  // The moves that players see.
  static RuleList<MoveModel> ShownMoves(const CharacterInstance& hero);
  std::shared_ptr<const MoveModel> GetMoveModel(std::string_view protoId, std::string_view moveId) const;
  int32_t GetCurrentSkillLevel(std::string_view protoId, const MoveModel& move, bool isAscension) const;
  static int32_t GetMaxLevel(const MoveModel& move, bool isAscension);
  bool IsMaxLevel(std::string_view protoId, const MoveModel& move, bool isAscension) const;
  bool IsSkillAscended(std::string_view protoId, const MoveModel& move) const;

  // Null at the end of the track.
  const MoveUpgrade* NextUpgrade(std::string_view protoId, const MoveModel& move, bool isAscension) const;
  // Whether everything that the next upgrade requires is there, apart from its price.
  bool CanPerformMoveUpgrade(std::string_view protoId, const MoveModel& move, bool isAscension) const;
  bool CanPerformAndAffordMoveUpgrade(std::string_view protoId, const MoveModel& move,
                                      bool isAscension) const;
  // The same for the hero's first move. The lesson about moves points at it.
  bool CanFirstMoveGrow(const CharacterInstance& hero) const;
  // One line for each requirement that the hero does not meet. Materials and points are not included.
  std::string GetMissingRequirements(std::string_view protoId, const MoveModel& move, bool isAscension) const;
  // The rank that unlocks the move; "" if every rank has it.
  static std::string GetRankRequiredOnMove(const LocalizationManager& loc, const MoveModel& move);

  // What a move does. The levels are the number of upgrades less one. The part for legends may be golden.
  static std::string GetDescription(const LocalizationManager& loc, int32_t levelIndex,
                                    int32_t ascensionLevelIndex, const MoveModel& move, bool isSkillAscended);
  // The same, with the upgrades that the hero has.
  static std::string GetPanelDescription(const LocalizationManager& loc, const CharacterInstance& hero,
                                         const MoveModel& move, bool isSkillAscended);
  static std::string GetPanelDescription(const LocalizationManager& loc, const CombatantInstance& combatant,
                                         const MoveModel& move, bool isSkillAscended);
  // How long the move rests after use.
  static std::string GetRest(const LocalizationManager& loc, int32_t turns);
  // The same, with the hero's upgrades; "" for passive moves.
  static std::string GetRest(const LocalizationManager& loc, const CharacterInstance& hero,
                             const MoveModel& move);
};
