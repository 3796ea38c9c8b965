#pragma once

#include "game/cellar/Event.h"
#include "game/profile/CharacterInstance.h"
#include "game/profile/SuperteamInstance.h"

class BattlePreviewInstance;
class OutpostManager;

// The rules of a battle for the screens before it: who may take part, and how its stage affects them. The id
// is that of the scripted battle, or in the arena that of the event.
class VersusUIController {
 public:
  static constexpr EventName<> UpdateSuperteamCharacterEvent{"UpdateSuperteamCharacterEvent"};
  static constexpr EventName<int32_t> UpdateCurrentSuperteamIndexEvent{"UpdateCurrentSuperteamIndexEvent"};

  using Characters = SuperteamInstance::Characters;
  using Id = const std::string&;

  // A requirement, a restriction or an effect of the stage, as the player reads it.
  struct Rule {
    std::string icon, text;
    bool isBroken = false;
  };

  // --- a team
  bool hasConditions(Id battleId) const;  // effects of the stage do not count
  // An empty team meets none of the conditions.
  std::vector<Rule> GetRules(Id battleId, const Characters& heroes) const;
  bool isFillingRequirementsAndRestrictions(Id battleId, int32_t superteamIndex) const;
  std::string GetTextRequirementMissing(Id battleId, int32_t superteamIndex) const;  // one line for each

  // --- a hero
  bool CharacterMeetsRequirements(const CharacterInstance& hero, Id battleId) const;
  bool CharacterMeetsRestrictions(const CharacterInstance& hero, Id battleId) const;
  bool CharacterMeetsCriteria(const CharacterInstance& hero, Id battleId) const;  // both of them
  std::vector<std::string> GetAllowedCharactersIDForBattle(Id battleId) const;    // empty without conditions

  bool hasLeaderMove(const CharacterInstance& hero) const { return !getLeaderMoveText(hero).empty(); }
  std::string getLeaderMoveText(const CharacterInstance& hero) const;  // of the moves that the rank allows

  // --- the enemies
  // One enemy of each kind, without the boss's kind.
  static Characters GetDifferentNonBossEnemiesList(const Characters& enemies, Id bossProtoId);
  static int32_t GetAffinityCount(const Characters& enemies, BattleWords::DamageType damageType);

  // --- used only by tests so far: how well a team's types match those that it meets
  using Types = std::vector<BattleWords::DamageType>;
  static int32_t GetMaxAffinity(const BattlePreviewInstance& battle);
  static int32_t GetAffinityMatch(const Characters& team, const BattlePreviewInstance& battle);
  static int32_t GetAffinityMatch(const Characters& team, const Characters& enemies);  // of one wave
  // 1 if the hero beats an enemy, -1 if all enemies beat the hero, else 0. Removes the counted enemy.
  static int32_t GetPoint(Types& enemies, BattleWords::DamageType hero);

 private:
  OutpostManager& Outpost() const;
};
