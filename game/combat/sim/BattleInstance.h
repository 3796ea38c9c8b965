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
  bool IsFakeBattle = false;  // made on the client: the server knows nothing of it
  bool IsReplay = false;

  BattleInstance() = default;
  explicit BattleInstance(std::string matchmakingBand) : MatchmakingBand(std::move(matchmakingBand)) {}
  BattleInstance(const Json::Value& data, const DesignData& design,
                 CharacterControllerType attackerController, CharacterControllerType defenderController);
  // In the same keys. Controllers and the two last flags stay behind.
  Json::Builder Save() const;
  // Lets go of everybody who fought. Whoever still holds the battle can tell which one it was, and where.
  void Teardown();

  // A battle of the design against these attackers. Throws if the design knows no such battle.
  static std::shared_ptr<BattleInstance> CreateFakeBattleFromScriptedBattle(
      const Json::Value& attackingCharacters, CharacterControllerType attackerController,
      CharacterControllerType defenderController, const std::string& scriptedBattle,
      const DesignData& design);
  // Knows only what decides about the price of a battle.
  static std::shared_ptr<BattleInstance> CreateFakeBattleInstanceForCostInfo(bool isPvp);

  static int32_t GetCharactersPower(const Characters& characters);
  int32_t GetAttackersPower() const { return GetCharactersPower(AttackerCharacters); }
  int32_t GetDefendersPower() const { return GetCharactersPower(DefenderCharacterData); }
  std::string ToString() const;
};
