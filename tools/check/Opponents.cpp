#include "game/cellar/Fields.h"
#include "game/cellar/RuleEnums.h"
#include "tools/check/ContentReading.h"

class AIAbilityPrototype;
class CharacterPrototype;

// Checks the characters of scripted battles. The server passes them on to the game without checking them.
namespace {

struct Opponent {
  std::string ID, SkinName;
  Id<CharacterPrototype> ProtoID;
  int32_t Rank = 0, Level = 0, XP = 0, GearLevel = 0, PrestigeCount = 0;
  Json::OrderedMap<int32_t> Gear;
  Within<0, 20, float> StaminaMod{1}, StrengthMod{1}, AgilityMod{1}, IntelligenceMod{1};
  AIProfileId AIProfileOverride;
  Id<AIAbilityPrototype> AIBasicAbilityOverride, AIHeavyAbilityOverride, AISuperAbilityOverride;

  static void Describe(Type<Opponent>& type) {
    JSON_FIELDS(Opponent, ID, SkinName, ProtoID, Rank, Level, XP, GearLevel, PrestigeCount, Gear, StaminaMod,
                StrengthMod, AgilityMod, IntelligenceMod, AIProfileOverride, AIBasicAbilityOverride,
                AIHeavyAbilityOverride, AISuperAbilityOverride);
  }
};

// "AllCommonLevel", "HeavyLegendaryLevel"
bool IsLevelOfMoves(std::string_view key) {
  for (const std::string_view track : {"CommonLevel", "LegendaryLevel"}) {
    if (!key.ends_with(track)) continue;
    const std::string_view moves = key.substr(0, key.size() - track.size());
    return moves == "All" || EnumTableOf(AbilityMoveType()).Find(moves);
  }
  return false;
}

void CheckOpponent(ContentReading& content, const Json::Value& written) {
  const Json::Value fields = Json::Value::Object();
  for (const auto [key, value] : written.Members()) {
    if (IsLevelOfMoves(key)) {
      content.Read<int32_t>(written, key);
    } else {
      fields.SetItem(key, value);
    }
  }
  const auto opponent = content.Read<Opponent>(fields);
  for (const auto& [piece, level] : opponent.Gear) content.Names("Gear", piece);
  content.Expect(!opponent.ProtoID.empty() && opponent.Level > 0, "an opponent has a ProtoID and a Level");
  const Json::Value ranks = content.Table("HeroStats")[opponent.ProtoID];
  content.Expect(ranks.IsNull() || (opponent.Rank >= 0 && opponent.Rank < ranks.Size()),
                 opponent.ProtoID + " has no stats for rank " + std::to_string(opponent.Rank));
}

const Check check([](ContentReading& content) {
  content.EachInRecords("ScriptedBattle", "EncounterCharacters",
                        [&](const Json::Value& opponent) { CheckOpponent(content, opponent); });
});

}  // namespace
