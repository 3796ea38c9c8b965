#pragma once

#include <set>

#include "engine/base/Tracked.h"
#include "json/Enum.h"

class SmokeTool;

// The screen that the test bot expects. Each command of a program calls one method of the current state. If
// the command is impossible on this screen, it fails.
class ISmokeToolState : public Tracked {
 public:
  JSON_MEMBER_ENUM(TransitionStatus, InProgress, Complete, Failed);  // InProgress: try again after a pause
  using Status = TransitionStatus;
  using Text = const std::string&;

  explicit ISmokeToolState(SmokeTool& smokeTool) : _smokeTool(smokeTool) {}
  std::string Name() const;  // the name of its class

  // --- moving between screens, and using them
  virtual Status GoToCampaignMap() { return Status::Failed; }
  virtual Status GoToSuperTeamScreen() { return Status::Failed; }
  virtual Status BuildRandomSuperteam() { return Status::Failed; }
  virtual Status GoToBattle() { return Status::Failed; }
  virtual Status WaitForObjectCreation(Text /*objectName*/) { return Status::Failed; }
  virtual Status WaitForBeamIn(float /*timeout*/) { return Status::Failed; }
  virtual Status WaitForBattleToEnd() { return Status::Failed; }
  virtual Status SetAutoMode(bool /*autoOn*/) { return Status::Failed; }
  virtual Status DebugKillWave() { return Status::Failed; }
  virtual Status GoToNextBattle() { return Status::Failed; }
  virtual Status ReplayBattle() { return Status::Failed; }
  virtual Status GoToHeroesScreen() { return Status::Failed; }
  virtual Status GoToHeroProfile() { return Status::Failed; }
  virtual Status GoToHeroProfileForId(Text /*characterId*/) { return Status::Failed; }
  virtual Status GoToStore() { return Status::Failed; }
  virtual Status PurchaseEnergy() { return Status::Failed; }
  virtual Status GoToRandomStoreTab() { return Status::Failed; }
  virtual Status GoToMissionsScreen() { return Status::Failed; }
  virtual Status BuildSuperteamForIDs(const std::vector<std::string>& /*characterProtoIDs*/,
                                      int32_t /*superTeam*/) {
    return Status::Failed;
  }
  virtual Status GoToHeroChallenges() { return Status::Failed; }
  virtual Status GoToUpgradeEvents() { return Status::Failed; }
  virtual Status GoToLiveChallenge(Text /*cardName*/) { return Status::Failed; }
  virtual Status GoToPvP() { return Status::Failed; }
  virtual Status GoToChat() { return Status::Failed; }
  virtual Status SendChat(Text /*message*/) { return Status::Failed; }
  virtual Status GoToChoreographyTool() { return Status::Failed; }
  virtual Status LoadScene(Text /*newSceneID*/, Text /*encounterName*/) { return Status::Failed; }
  virtual Status LoadCharacter(Text /*characterProtoID*/, bool /*legendary*/) { return Status::Failed; }
  virtual Status ProfileMove(int32_t /*moveIndex*/) { return Status::Failed; }

  // --- possible everywhere
  virtual Status GoToHome();
  Status WaitForSeconds(float seconds);
  Status ForceSmokeState(Text nextState);
  Status TriggerObjectByPath(Text path, Text triggerMessage, Text nextState);
  // Counts the active objects with that name, starting with the last.
  Status TriggerObject(Text objectType, Text objectName, int32_t index, Text triggerMessage, Text nextState);
  Status CaptureScreenshot();
  Status ProfileCharacter();  // the first one found
  Status ProfileEnvironment(const std::set<std::string>& layers);
  Status ProfileHardwareStats();

  // --- gifts, from a server that was started with --debug
  Status DebugGrantCurrency();
  Status DebugUnlockCharacters();
  Status DebugMaxOutCharacters();
  Status DebugGrantShards();
  Status DebugGiveMaterials();
  Status DebugGiveXPItems();
  Status DebugLevelUpSkills();

 protected:
  // SkipCutscene returns InProgress during a cutscene. The others return whether they closed something.
  static Status SkipCutscene();
  static bool TestAndDismissPopup();
  static bool DismissLevelUpScreen();

  SmokeTool& _smokeTool;

 private:
  bool MakeCurrent(Text state);

  std::optional<double> _startTime;  // when the current wait began
};
