#pragma once

#include "game/cellar/BattleWords.h"
#include "game/cellar/RuleEnums.h"
#include "game/combat/rules/RuleObject.h"
#include "game/profile/MissionInstance.h"
#include "game/profile/SuperteamInstance.h"

class CharacterPrototype;
class MissionPrototype;
class ScriptedBattlePrototype;

using MissionState = MissionInstance::MissionState;

// What conditions need to know about the player.
class PlayerRecord {
 public:
  virtual ~PlayerRecord() = default;
  virtual int32_t PlayerLevel() const = 0;
  virtual bool IsBattleComplete(const std::string& battleId) const = 0;
  virtual std::optional<MissionState> StateOfMission(const std::string& missionId) const = 0;
};

// A requirement must hold; a restriction must not.
enum class EvaluationSemanticType : int32_t { Restriction = 0, Requirement = 1 };

// Decides whether a team may enter a battle, and which heroes may be picked for it. "Type" names the kind.
class GameCondition {
 public:
  using Team = SuperteamInstance::Characters;

  std::string Type;
  TextId Description;
  SpriteId Icon;

  virtual ~GameCondition() = default;
  virtual bool Evaluate(const PlayerRecord& player, const Team& team,
                        EvaluationSemanticType semantic) const = 0;
  // For a requirement: whether the hero may be picked. For a restriction: whether the hero must be left out.
  virtual bool Filter(const CharacterInstance& character, EvaluationSemanticType semantic) const = 0;

  static void Describe(::Type<GameCondition>& type);
};

class GameConditionFactory {
 public:
  // Null unless "Type" names a kind of condition.
  static std::shared_ptr<const GameCondition> LoadGameCondition(const Json::Value& json);
};

// Checks each member separately. A requirement needs all members to match, a restriction only one.
class MemberCondition : public GameCondition {
 public:
  ConditionalOperationType Condition = ConditionalOperationType::None;

  bool Evaluate(const PlayerRecord& player, const Team& team, EvaluationSemanticType semantic) const override;
  bool Filter(const CharacterInstance& character, EvaluationSemanticType) const override {
    return Matches(character);
  }

  static void Describe(::Type<MemberCondition>& type);

 protected:
  virtual bool Matches(const CharacterInstance& character) const = 0;
};

class CharacterAffinityCondition : public MemberCondition {
 public:
  BattleWords::DamageType Affinity = BattleWords::DamageType::Unset;
  static void Describe(::Type<CharacterAffinityCondition>& type);

 private:
  bool Matches(const CharacterInstance& character) const override;
};

class CharacterTagCondition : public MemberCondition {
 public:
  std::string Tag;
  static void Describe(::Type<CharacterTagCondition>& type);

 private:
  bool Matches(const CharacterInstance& character) const override;
};

class CharacterLevelCondition : public MemberCondition {
 public:
  int32_t Level = 0;
  static void Describe(::Type<CharacterLevelCondition>& type);

 private:
  bool Matches(const CharacterInstance& character) const override;
};

class CharacterRankCondition : public MemberCondition {
 public:
  int32_t Rank = 0;
  static void Describe(::Type<CharacterRankCondition>& type);

 private:
  bool Matches(const CharacterInstance& character) const override;
};

// A certain character must be in the team, or must not. A requirement does not exclude anybody else.
class CharacterProtoIdCondition : public GameCondition {
 public:
  Id<CharacterPrototype> CharacterProtoId;

  bool Evaluate(const PlayerRecord& player, const Team& team, EvaluationSemanticType semantic) const override;
  bool Filter(const CharacterInstance& character, EvaluationSemanticType semantic) const override;

  static void Describe(::Type<CharacterProtoIdCondition>& type);
};

// Checks the player or the team as a whole, and does not exclude any hero.
class WholeCondition : public GameCondition {
 public:
  bool Evaluate(const PlayerRecord& player, const Team& team, EvaluationSemanticType) const override {
    return Holds(player, team);
  }
  bool Filter(const CharacterInstance&, EvaluationSemanticType semantic) const override {
    return semantic == EvaluationSemanticType::Requirement;
  }

  static void Describe(::Type<WholeCondition>& type) { type.Base<GameCondition>(); }

 protected:
  virtual bool Holds(const PlayerRecord& player, const Team& team) const = 0;
};

class CharactersInTeamCondition : public WholeCondition {
 public:
  Within<1, SuperteamInstance::CharactersPerSuperteam> CharactersInTeam;
  ConditionalOperationType Condition = ConditionalOperationType::None;
  static void Describe(::Type<CharactersInTeamCondition>& type);

 private:
  bool Holds(const PlayerRecord& player, const Team& team) const override;
};

class PlayerLevelCondition : public WholeCondition {
 public:
  int32_t Level = 0;
  ConditionalOperationType Condition = ConditionalOperationType::None;
  static void Describe(::Type<PlayerLevelCondition>& type);

 private:
  bool Holds(const PlayerRecord& player, const Team& team) const override;
};

class BattleCompletedCondition : public WholeCondition {
 public:
  Id<ScriptedBattlePrototype> BattleProtoId;
  bool Completed = false;
  static void Describe(::Type<BattleCompletedCondition>& type);

 private:
  bool Holds(const PlayerRecord& player, const Team& team) const override;
};

class MissionCompletedCondition : public WholeCondition {
 public:
  Id<MissionPrototype> MissionProtoId;
  bool Completed = false;
  static void Describe(::Type<MissionCompletedCondition>& type);

 private:
  bool Holds(const PlayerRecord& player, const Team& team) const override;
};
