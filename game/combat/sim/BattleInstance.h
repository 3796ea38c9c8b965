#pragma once

#include "game/combat/sim/CharacterStatusData.h"
#include "game/combat/sim/EncounterLayoutData.h"
#include "game/combat/sim/ICharacterController.h"
#include "game/profile/SuperteamInstance.h"

struct DesignData;

// A battle as the server describes it: who attacks, who defends in which waves, and where.
class BattleInstance {
 public:
  using Characters = SuperteamInstance::Characters;

  std::string ID;
  std::string Kind;            // a BattleKind's name
  std::string ScriptedBattle;  // the design of the battle: its arena, room and rewards
  std::string MapID;
  std::string NodeID;
  std::string CampaignID;
  std::string Room;
  Characters DefenderCharacterData;  // everybody who defends in any wave
  CharacterStatusMap DefenderCharacterStatusData;
  SuperteamInstance DefenderSuperteamData;
  CharacterControllerType DefenderController = CharacterControllerType::AICharacterControllerV2;
  std::string DefenderUserID;
  std::string DefenderUserName;
  int32_t DefenderLevel = 0;
  std::string ModificationKey;
  std::string ConquestStateId;
  std::string MatchmakingBand;
  Characters AttackerCharacters;
  CharacterStatusMap AttackerCharacterStatusData;
  SuperteamInstance AttackerSuperteam;
  CharacterControllerType AttackerController = CharacterControllerType::PlayerCharacterController;
  std::vector<EncounterLayoutData> Encounters;
  bool IsNPC = false;
  bool IsPVP = false;
  bool IsSurvivalMode = false;
  std::string BattleReplayDataID;
  bool IsFakeBattle = false;  // made by the client; the server does not know it
  bool IsReplay = false;

  BattleInstance() = default;
  explicit BattleInstance(std::string matchmakingBand) : MatchmakingBand(std::move(matchmakingBand)) {}
  BattleInstance(const Json::Value& data, const DesignData& design,
                 CharacterControllerType attackerController, CharacterControllerType defenderController);
  // Uses the keys that the constructor reads. Leaves out the controllers and the last two flags.
  Json::Builder Save() const;
  // Releases everybody who fought. What is left says which battle it was, and where.
  void Teardown();

  // Creates a battle of the design data with these attackers. Throws if there is no such battle.
  static std::shared_ptr<BattleInstance> CreateFakeBattleFromScriptedBattle(
      const Json::Value& attackingCharacters, CharacterControllerType attackerController,
      CharacterControllerType defenderController, const std::string& scriptedBattle,
      const DesignData& design);
  // Contains only what the price of a battle depends on.
  static std::shared_ptr<BattleInstance> CreateFakeBattleInstanceForCostInfo(bool isPvp);

  static int32_t GetCharactersPower(const Characters& characters);
  int32_t GetAttackersPower() const { return GetCharactersPower(AttackerCharacters); }
  int32_t GetDefendersPower() const { return GetCharactersPower(DefenderCharacterData); }
  std::string ToString() const;
};
