#include "game/data/records/ScriptedBattlePrototype.h"

static const Json::Registered<ScriptedBattlePrototype> registered;

void EncounterCharacterSlotMapping::Describe(Type<EncounterCharacterSlotMapping>& type) {
  JSON_FIELDS(EncounterCharacterSlotMapping, CharacterID, SlotID);
}

void EncounterData::Describe(Type<EncounterData>& type) {
  JSON_FIELDS(EncounterData, Defenders, DefenderStatusEffects, MaxEnemies, IntroCameraPrefab,
              BossAnnouncement, Cutscene);
}

void ScriptedBattlePrototype::DefendingSuperteam::Describe(Type<DefendingSuperteam>& type) {
  JSON_FIELDS(DefendingSuperteam, Heroes);
}

void ScriptedBattlePrototype::Describe(Type<ScriptedBattlePrototype>& type) {
  type.Base<Prototype>();
  JSON_FIELDS(ScriptedBattlePrototype, Name, Arena, Room, Cost, AutoResolveCost, XP, RecommendedPowerScore,
              DailyMaximum, RefreshMaximum, FirstRewardTable, SubsequentRewardTable, Encounters,
              EncounterCharacters, TextScroll, EndCutscene, ReturnToMapCutscene, PvPBattle,
              ReplacementBattleId);
  type.Field("DefendingSuperteam", &ScriptedBattlePrototype::_defendingSuperteam);
}

Json::Value ScriptedBattlePrototype::GetHeroDataById(std::string_view heroId) const {
  const auto hero = std::ranges::find_if(EncounterCharacters, [heroId](const Json::Value& character) {
    return character["ID"].View() == heroId;
  });
  return hero == EncounterCharacters.end() ? Json::Value() : *hero;
}
