#include "game/combat/sim/BattleInstance.h"

#include "game/cellar/Points.h"
#include "game/data/records/ProtoDBManager.h"
#include "game/data/records/ScriptedBattlePrototype.h"
#include "game/profile/CharacterInstance.h"
#include "json/Converter.h"

namespace {

BattleInstance::Characters ReadCharacters(const Json::Value& records, const DesignData& design) {
  BattleInstance::Characters characters;
  for (const Json::Value& record : records.Elements()) {
    characters.push_back(std::make_shared<CharacterInstance>(design, record));
  }
  return characters;
}

CharacterStatusMap ReadStatuses(const Json::Value& statuses) {
  return Json::Converter::AsObjectDictionary<CharacterStatusData>(statuses, &CharacterStatusData::FromJson);
}

// Leaves out empty lists.
template <class Items, class Save>
void Write(const Json::Builder& data, std::string_view key, const Items& items, Save save) {
  if (!items.empty()) data[key] = Json::Builder::Build(items, save);
}

void WriteSide(const Json::Builder& data, const std::string& side, const std::string& charactersKey,
               const BattleInstance::Characters& characters, const CharacterStatusMap& statuses) {
  Write(data, charactersKey, characters, [](const auto& character) { return character->Save(); });
  Write(data, side + "CharacterStatus", statuses,
        [](const CharacterStatusData& status) { return status.Save(); });
}

}  // namespace

BattleInstance::BattleInstance(const Json::Value& data, const DesignData& design,
                               CharacterControllerType attackerController,
                               CharacterControllerType defenderController)
    : ID(data["ID"].Text()),
      Kind(data["Kind"].Text()),
      ScriptedBattle(data["ScriptedBattle"].Text()),
      MapID(data["MapId"].Text()),
      NodeID(data["NodeId"].Text()),
      CampaignID(data["CampaignId"].Text()),
      Room(data["Room"].Text()),
      DefenderCharacterData(ReadCharacters(data["DefenderCharacterData"], design)),
      DefenderCharacterStatusData(ReadStatuses(data["DefenderCharacterStatus"])),
      DefenderController(defenderController),
      DefenderUserID(data["DefenderUserID"].Text()),
      DefenderUserName(data["DefenderUserName"].Text()),
      DefenderLevel(data["DefenderLevel"].AsInt()),
      ModificationKey(data["ModificationKey"].Text()),
      ConquestStateId(data["ConquestStateId"].Text()),
      MatchmakingBand(data["MatchmakingBand"].Text()),
      AttackerCharacters(ReadCharacters(data["AttackerCharacters"], design)),
      AttackerCharacterStatusData(ReadStatuses(data["AttackerCharacterStatus"])),
      AttackerController(attackerController),
      Encounters(ReadData<std::vector<EncounterLayoutData>>(data["Encounters"])),
      IsNPC(data["IsNPC"].AsBoolean()),
      IsPVP(data["IsPVP"].AsBoolean()),
      IsSurvivalMode(data["IsSurvivalMode"].AsBoolean()),
      BattleReplayDataID(data["BattleReplayDataID"].Text()) {
  DefenderSuperteamData.Load(data["DefenderSuperteam"], 0);
  AttackerSuperteam.Load(data["AttackerSuperteam"], 0);
  if (const auto scripted = design.protoDB.GetPrototype<ScriptedBattlePrototype>(ScriptedBattle)) {
    Room = scripted->Room;
  }
}

Json::Builder BattleInstance::Save() const {
  Json::Builder data;
  data["ID"] = ID;
  data["Kind"] = Kind;
  WriteSide(data, "Defender", "DefenderCharacterData", DefenderCharacterData, DefenderCharacterStatusData);
  data["CampaignId"] = CampaignID;
  data["MapId"] = MapID;
  data["NodeId"] = NodeID;
  data["DefenderSuperteam"] = DefenderSuperteamData.Save();
  data["DefenderUserID"] = DefenderUserID;
  data["DefenderUserName"] = DefenderUserName;
  data["DefenderLevel"] = DefenderLevel;
  data["ModificationKey"] = ModificationKey;
  data["ConquestStateId"] = ConquestStateId;
  data["MatchmakingBand"] = MatchmakingBand;
  data["ScriptedBattle"] = ScriptedBattle;
  data["Room"] = Room;
  WriteSide(data, "Attacker", "AttackerCharacters", AttackerCharacters, AttackerCharacterStatusData);
  data["AttackerSuperteam"] = AttackerSuperteam.Save();
  data["IsNPC"] = IsNPC;
  data["IsPVP"] = IsPVP;
  data["IsSurvivalMode"] = IsSurvivalMode;
  Write(data, "Encounters", Encounters, [](const EncounterLayoutData& layout) { return layout.Save(); });
  data["BattleReplayDataID"] = BattleReplayDataID;
  return data;
}

void BattleInstance::Teardown() {
  Kind.clear();
  ScriptedBattle.clear();
  DefenderCharacterData.clear();
  DefenderCharacterStatusData.clear();
  DefenderSuperteamData = {};
  AttackerCharacters.clear();
  AttackerCharacterStatusData.clear();
  AttackerSuperteam = {};
  Encounters.clear();
  IsNPC = IsPVP = IsSurvivalMode = false;
  BattleReplayDataID.clear();
}

std::shared_ptr<BattleInstance> BattleInstance::CreateFakeBattleFromScriptedBattle(
    const Json::Value& attackingCharacters, CharacterControllerType attackerController,
    CharacterControllerType defenderController, const std::string& scriptedBattle, const DesignData& design) {
  const auto scripted = design.protoDB.GetPrototype<ScriptedBattlePrototype>(scriptedBattle);
  if (!scripted) throw std::invalid_argument("There is no scripted battle \"" + scriptedBattle + "\"");

  Json::Builder data;
  data["ID"] = "Fake_Battle_" + scriptedBattle;
  data["ScriptedBattle"] = scriptedBattle;
  data["IsNPC"] = true;
  data["DefenderSuperteam"]["Heroes"] =
      Json::Builder::Build(scripted->DefendingSuperteamHeroes(), [](const std::string& id) { return id; });
  data["DefenderCharacterData"] = Json::Builder::Build(
      scripted->EncounterCharacters, [](const Json::Value& character) { return character; });
  data["AttackerCharacters"] = attackingCharacters;
  const Json::Value attackers = Json::Value::Array();
  for (const Json::Value& character : attackingCharacters.Elements()) attackers.Append(character["ID"]);
  data["AttackerSuperteam"]["Heroes"] = attackers;

  auto battle = std::make_shared<BattleInstance>(data, design, attackerController, defenderController);
  for (const EncounterData& encounter : scripted->Encounters) {
    battle->Encounters.emplace_back().Defenders = encounter.Defenders;
  }
  battle->IsFakeBattle = true;
  return battle;
}

std::shared_ptr<BattleInstance> BattleInstance::CreateFakeBattleInstanceForCostInfo(bool isPvp) {
  const auto battle = std::make_shared<BattleInstance>();
  battle->IsPVP = isPvp;
  return battle;
}

int32_t BattleInstance::GetCharactersPower(const Characters& characters) {
  int32_t power = 0;
  for (const auto& character : characters) {
    if (character) power = AddPoints(power, character->GetPower());
  }
  return power;
}

std::string BattleInstance::ToString() const {
  return "[BattleInstance: ID=" + ID + ", ScriptedBattle=" + ScriptedBattle + ", MapID=" + MapID +
         ", NodeID=" + NodeID + ", CampaignID=" + CampaignID + ", Room=" + Room +
         ", DefenderUserID=" + DefenderUserID + ", DefenderUserName=" + DefenderUserName +
         ", ModificationKey=" + ModificationKey + ", MatchmakingBand=" + MatchmakingBand +
         ", DefenderLevel=" + std::to_string(DefenderLevel) + ", IsNPC=" + (IsNPC ? "True" : "False") +
         ", IsPVP=" + (IsPVP ? "True" : "False") + ", BattleReplayDataID=" + BattleReplayDataID + "]";
}
