#pragma once

#include "game/cellar/Event.h"
#include "game/profile/CharacterInstance.h"
#include "game/profile/SuperteamInstance.h"

class BattlePreviewInstance;
class OutpostManager;

// What the screens before a battle ask about its rules: who may come along, and what its stage does to them.
// A battle is named by its scripted battle, in the arena by its event.
class VersusUIController {
 public:
  static constexpr EventName<> UpdateSuperteamCharacterEvent{"UpdateSuperteamCharacterEvent"};
  static constexpr EventName<int32_t> UpdateCurrentSuperteamIndexEvent{"UpdateCurrentSuperteamIndexEvent"};

  using Characters = SuperteamInstance::Characters;
  using Id = const std::string&;

  // A requirement, a restriction or an effect of the stage, ready to show.
  struct Rule {
    std::string icon, text;
    bool isBroken = false;
  };

  // --- a team
  bool hasConditions(Id battleId) const;  // the effects of the stage are none
  // An empty team keeps none of the conditions.
  std::vector<Rule> GetRules(Id battleId, const Characters& heroes) const;
  bool isFillingRequirementsAndRestrictions(Id battleId, int32_t superteamIndex) const;
  std::string GetTextRequirementMissing(Id battleId, int32_t superteamIndex) const;  // a line for each

  // --- a hero
  bool CharacterMeetsRequirements(const CharacterInstance& hero, Id battleId) const;
  bool CharacterMeetsRestrictions(const CharacterInstance& hero, Id battleId) const;
  bool CharacterMeetsCriteria(const CharacterInstance& hero, Id battleId) const;  // both
  std::vector<std::string> GetAllowedCharactersIDForBattle(Id battleId) const;    // none without conditions

  bool hasLeaderMove(const CharacterInstance& hero) const { return !getLeaderMoveText(hero).empty(); }
  std::string getLeaderMoveText(const CharacterInstance& hero) const;  // of those that the rank allows

  // --- the enemies
  // The first of each kind but the boss's.
  static Characters GetDifferentNonBossEnemiesList(const Characters& enemies, Id bossProtoId);
  static int32_t GetAffinityCount(const Characters& enemies, BattleWords::DamageType damageType);

  // --- nobody asks these yet: how well a team's types match those that it meets
  using Types = std::vector<BattleWords::DamageType>;
  static int32_t GetMaxAffinity(const BattlePreviewInstance& battle);
  static int32_t GetAffinityMatch(const Characters& team, const BattlePreviewInstance& battle);
  static int32_t GetAffinityMatch(const Characters& team, const Characters& enemies);  // of one wave
  // 1 against whom the hero beats, -1 if there is only one who beats him. Who was counted leaves the list.
  static int32_t GetPoint(Types& enemies, BattleWords::DamageType hero);

 private:
  OutpostManager& Outpost() const;
};
