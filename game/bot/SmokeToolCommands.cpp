// The commands for programs of the test bot. Each calls one method of the state that is current at that time.
#include <sstream>

#include "game/bot/SmokeTool.h"

template <class... Takes, class... Given>
void SmokeTool::Add(std::string description, Status (ISmokeToolState::*operation)(Takes...), Given... given) {
  _commandsToPerform.push_back({std::move(description), [operation, given...](ISmokeToolState& state) {
                                  return (state.*operation)(given...);
                                }});
}

// --- from the hub to a battle

void SmokeTool::WaitForSkyholmLoad() {
  Add("wait for skyholm to load", &ISmokeToolState::WaitForObjectCreation, std::string());
}

void SmokeTool::GoToCampaignMap() {
  Add("go to campaign map", &ISmokeToolState::GoToCampaignMap);
}

void SmokeTool::GoToSuperTeamScreen() {
  Add("go to superteam screen", &ISmokeToolState::GoToSuperTeamScreen);
}

void SmokeTool::BuildRandomSuperteam() {
  Add("build random superteam", &ISmokeToolState::BuildRandomSuperteam);
}

void SmokeTool::BuildSuperteamForIDs(const std::vector<std::string>& characterProtoIDs, int32_t superTeam) {
  Add("add heroes from the list", &ISmokeToolState::BuildSuperteamForIDs, characterProtoIDs, superTeam);
}

void SmokeTool::GoToBattle() {
  Add("go to battle", &ISmokeToolState::GoToBattle);
}

void SmokeTool::WaitForBattleToLoad() {
  Add("wait for battle to load", &ISmokeToolState::WaitForObjectCreation, std::string());
}

void SmokeTool::WaitForBeamIn(float timeoutSecs) {
  Add("wait for beam in", &ISmokeToolState::WaitForBeamIn, timeoutSecs);
}

void SmokeTool::SetBattleAutoMode(bool autoOn) {
  Add("set battle auto mode", &ISmokeToolState::SetAutoMode, autoOn);
}

void SmokeTool::WaitForBattleToEnd() {
  Add("wait for battle to end (transition to wait state)", &ISmokeToolState::WaitForBattleToEnd);
  Add("wait for battle to end (waiting)", &ISmokeToolState::WaitForObjectCreation, std::string());
}

void SmokeTool::ReplayBattle() {
  Add("replay battle", &ISmokeToolState::ReplayBattle);
}

void SmokeTool::GoHome() {
  Add("go home", &ISmokeToolState::GoToHome);
}

// --- other screens

void SmokeTool::GoToHeroesScreen() {
  Add("go to heroes screen", &ISmokeToolState::GoToHeroesScreen);
}

void SmokeTool::GoToHeroProfile() {
  Add("go to hero profile", &ISmokeToolState::GoToHeroProfile);
}

void SmokeTool::GoToHeroProfileForId(Text characterId) {
  Add("go to hero profile for hero " + characterId, &ISmokeToolState::GoToHeroProfileForId, characterId);
}

void SmokeTool::GoToStore() {
  Add("go to store", &ISmokeToolState::GoToStore);
}

void SmokeTool::PurchaseEnergy() {
  Add("purchase energy", &ISmokeToolState::PurchaseEnergy);
}

void SmokeTool::GoToRandomStoreTab() {
  Add("go to random store tab", &ISmokeToolState::GoToRandomStoreTab);
}

void SmokeTool::GoToMissionsScreen() {
  Add("go to missions screen", &ISmokeToolState::GoToMissionsScreen);
}

void SmokeTool::GoToHeroChallenges() {
  Add("go to hero challenges", &ISmokeToolState::GoToHeroChallenges);
}

void SmokeTool::GoToUpgradeEvents() {
  Add("go to upgrade events", &ISmokeToolState::GoToUpgradeEvents);
}

void SmokeTool::GoToLiveChallenge(Text cardName) {
  Add("go to hero challenge for card named: " + cardName, &ISmokeToolState::GoToLiveChallenge, cardName);
}

void SmokeTool::GoToPvP() {
  Add("go to pvp", &ISmokeToolState::GoToPvP);
}

void SmokeTool::GoToChat() {
  Add("go to chat", &ISmokeToolState::GoToChat);
}

void SmokeTool::SendChatMessage(Text message) {
  Add("send chat message: " + message, &ISmokeToolState::SendChat, message);
}

// --- the choreography tool

void SmokeTool::GoToChoreographyTool() {
  Add("go to choreography tool", &ISmokeToolState::GoToChoreographyTool);
}

void SmokeTool::LoadScene(Text sceneID, Text encounterName) {
  Add("load scene: " + sceneID, &ISmokeToolState::LoadScene, sceneID, encounterName);
}

void SmokeTool::LoadCharacter(Text characterProtoID, bool legendary) {
  Add("profile moves for character: " + characterProtoID, &ISmokeToolState::LoadCharacter, characterProtoID,
      legendary);
}

void SmokeTool::ProfileMove(int32_t moveIndex) {
  Add("profile move: " + std::to_string(moveIndex), &ISmokeToolState::ProfileMove, moveIndex);
}

// --- anywhere

void SmokeTool::WaitForSeconds(float seconds) {
  std::ostringstream description;
  description << "wait for seconds: " << seconds;
  Add(description.str(), &ISmokeToolState::WaitForSeconds, seconds);
}

void SmokeTool::SaveScreenshot() {
  Add("save screenshot", &ISmokeToolState::CaptureScreenshot);
}

void SmokeTool::ProfileCharacter() {
  Add("profile character", &ISmokeToolState::ProfileCharacter);
}

void SmokeTool::ProfileEnvironment(const std::set<std::string>& layers) {
  Add("profile environment", &ISmokeToolState::ProfileEnvironment, layers);
}

void SmokeTool::ProfileHardware() {
  Add("profile hardware", &ISmokeToolState::ProfileHardwareStats);
}

void SmokeTool::ForceSmokeState(Text state) {
  Add("force smoke state to: " + state, &ISmokeToolState::ForceSmokeState, state);
}

void SmokeTool::TriggerObjectAtPath(Text path, Text triggerMessage, Text nextState) {
  Add("trigger an object at path: \"" + path + "\" with message: \"" + triggerMessage +
          "\"\" transitioning to state: \"" + nextState + "\"",
      &ISmokeToolState::TriggerObjectByPath, path, triggerMessage, nextState);
}

void SmokeTool::TriggerButtonAtPath(Text path, Text nextState) {
  TriggerObjectAtPath(path, "OnClick", nextState);
}

void SmokeTool::TriggerObject(Text objectType, Text objectName, int32_t index, Text triggerMessage,
                              Text nextState) {
  Add("trigger an object of type: \"" + objectType + "\" named: \"" + objectName + "\" with message: \"" +
          triggerMessage + "\" transitioning to state: \"" + nextState + "\"",
      &ISmokeToolState::TriggerObject, objectType, objectName, index, triggerMessage, nextState);
}

void SmokeTool::TriggerButton(Text buttonName, Text nextState, int32_t index) {
  TriggerObject("UIButton", buttonName, index, "OnClick", nextState);
}

// --- gifts

void SmokeTool::DebugUnlockCharacters() {
  Add("cheat unlock characters", &ISmokeToolState::DebugUnlockCharacters);
}

void SmokeTool::DebugMaxOutCharacters() {
  Add("cheat max out characters", &ISmokeToolState::DebugMaxOutCharacters);
}

void SmokeTool::DebugGrantCurrency() {
  Add("cheat grant currency", &ISmokeToolState::DebugGrantCurrency);
}

void SmokeTool::DebugGrantShards() {
  Add("cheat grant shards", &ISmokeToolState::DebugGrantShards);
}

void SmokeTool::DebugGiveMaterials() {
  Add("cheat grant materials", &ISmokeToolState::DebugGiveMaterials);
}

void SmokeTool::DebugGiveXPItems() {
  Add("cheat grant XPItems", &ISmokeToolState::DebugGiveXPItems);
}

void SmokeTool::DebugLevelUpSkills() {
  Add("cheat max out abilities for all heroes", &ISmokeToolState::DebugLevelUpSkills);
}

void SmokeTool::DebugKillWave() {
  Add("kills wave", &ISmokeToolState::DebugKillWave);
}
