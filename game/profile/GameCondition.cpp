#include "game/profile/GameCondition.h"

#include "game/combat/sim/CombatUtils.h"
#include "game/profile/CharacterInstance.h"

static const Json::Registered<CharacterAffinityCondition> affinity;
static const Json::Registered<CharacterTagCondition> tag;
static const Json::Registered<CharacterLevelCondition> level;
static const Json::Registered<CharacterRankCondition> rank;
static const Json::Registered<CharacterProtoIdCondition> protoId;
static const Json::Registered<CharactersInTeamCondition> charactersInTeam;
static const Json::Registered<PlayerLevelCondition> playerLevel;
static const Json::Registered<BattleCompletedCondition> battleCompleted;
static const Json::Registered<MissionCompletedCondition> missionCompleted;

void GameCondition::Describe(::Type<GameCondition>& type) {
  JSON_FIELDS(GameCondition, Type, Description, Icon);
}

std::shared_ptr<const GameCondition> GameConditionFactory::LoadGameCondition(const Json::Value& json) {
  return ReadData<std::shared_ptr<const GameCondition>>(json);
}

// --- each member by itself

void MemberCondition::Describe(::Type<MemberCondition>& type) {
  type.Base<GameCondition>();
  type.Field("Operator", &MemberCondition::Condition);
}

bool MemberCondition::Evaluate(const PlayerRecord&, const Team& team, EvaluationSemanticType semantic) const {
  const auto matches = [this](const auto& character) { return Matches(*character); };
  return semantic == EvaluationSemanticType::Requirement ? std::ranges::all_of(team, matches)
                                                         : std::ranges::any_of(team, matches);
}

namespace {

// For yes-or-no conditions, where "more" and "less" make no sense.
bool MatchesWhether(bool is, ConditionalOperationType condition) {
  return (condition == ConditionalOperationType::Equal && is) ||
         (condition == ConditionalOperationType::NotEqual && !is);
}

bool Compares(int64_t value, int32_t testValue, ConditionalOperationType condition) {
  return CombatUtils::CheckConditionalValue(static_cast<float>(value), static_cast<float>(testValue),
                                            condition);
}

}  // namespace

void CharacterAffinityCondition::Describe(::Type<CharacterAffinityCondition>& type) {
  type.Base<MemberCondition>();
  type.Field("Value", &CharacterAffinityCondition::Affinity);
}

bool CharacterAffinityCondition::Matches(const CharacterInstance& character) const {
  const auto& prototype = character.GetPrototype();
  return MatchesWhether(prototype && prototype->damageType == Affinity, Condition);
}

void CharacterTagCondition::Describe(::Type<CharacterTagCondition>& type) {
  type.Base<MemberCondition>();
  type.Field("Value", &CharacterTagCondition::Tag);
}

bool CharacterTagCondition::Matches(const CharacterInstance& character) const {
  const auto& prototype = character.GetPrototype();
  const bool has = prototype && std::ranges::find(prototype->Tags, Tag) != prototype->Tags.end();
  return MatchesWhether(has, Condition);
}

void CharacterLevelCondition::Describe(::Type<CharacterLevelCondition>& type) {
  type.Base<MemberCondition>();
  type.Field("Value", &CharacterLevelCondition::Level);
}

bool CharacterLevelCondition::Matches(const CharacterInstance& character) const {
  return Compares(character.Level(), Level, Condition);
}

void CharacterRankCondition::Describe(::Type<CharacterRankCondition>& type) {
  type.Base<MemberCondition>();
  type.Field("Value", &CharacterRankCondition::Rank);
}

bool CharacterRankCondition::Matches(const CharacterInstance& character) const {
  return Compares(character.Rank(), Rank, Condition);
}

// --- one by name

void CharacterProtoIdCondition::Describe(::Type<CharacterProtoIdCondition>& type) {
  type.Base<GameCondition>();
  type.Field("Value", &CharacterProtoIdCondition::CharacterProtoId);
}

bool CharacterProtoIdCondition::Evaluate(const PlayerRecord&, const Team& team,
                                         EvaluationSemanticType) const {
  return std::ranges::any_of(
      team, [this](const auto& character) { return character->ProtoID() == CharacterProtoId; });
}

bool CharacterProtoIdCondition::Filter(const CharacterInstance& character,
                                       EvaluationSemanticType semantic) const {
  return semantic == EvaluationSemanticType::Requirement || character.ProtoID() == CharacterProtoId;
}

// --- the player or the team as a whole

void CharactersInTeamCondition::Describe(::Type<CharactersInTeamCondition>& type) {
  type.Base<WholeCondition>();
  type.Field("Value", &CharactersInTeamCondition::CharactersInTeam);
  type.Field("Operator", &CharactersInTeamCondition::Condition);
}

bool CharactersInTeamCondition::Holds(const PlayerRecord&, const Team& team) const {
  return Compares(std::ssize(team), CharactersInTeam, Condition);
}

void PlayerLevelCondition::Describe(::Type<PlayerLevelCondition>& type) {
  type.Base<WholeCondition>();
  type.Field("Value", &PlayerLevelCondition::Level);
  type.Field("Operator", &PlayerLevelCondition::Condition);
}

bool PlayerLevelCondition::Holds(const PlayerRecord& player, const Team&) const {
  return Compares(player.PlayerLevel(), Level, Condition);
}

void BattleCompletedCondition::Describe(::Type<BattleCompletedCondition>& type) {
  type.Base<WholeCondition>();
  type.Field("Value", &BattleCompletedCondition::BattleProtoId);
  type.Field("Operator", &BattleCompletedCondition::Completed);
}

bool BattleCompletedCondition::Holds(const PlayerRecord& player, const Team&) const {
  return player.IsBattleComplete(BattleProtoId) == Completed;
}

void MissionCompletedCondition::Describe(::Type<MissionCompletedCondition>& type) {
  type.Base<WholeCondition>();
  type.Field("Value", &MissionCompletedCondition::MissionProtoId);
  type.Field("Operator", &MissionCompletedCondition::Completed);
}

// If the player does not have the mission, it is neither completed nor uncompleted.
bool MissionCompletedCondition::Holds(const PlayerRecord& player, const Team&) const {
  const std::optional<MissionState> state = player.StateOfMission(MissionProtoId);
  return state && (*state >= MissionState::Collectable) == Completed;
}
