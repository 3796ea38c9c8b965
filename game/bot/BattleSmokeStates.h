#pragma once

#include "game/bot/ISmokeToolState.h"

// How the bot gets from the map into a battle, and out again.

class CampaignMapSmokeState final : public ISmokeToolState {
 public:
  using ISmokeToolState::ISmokeToolState;
  Status GoToSuperTeamScreen() override;

 private:
  double _sceneSeenAt = -1000;
};

// The versus screen. The server must have the teams before the fight can start.
class SuperTeamSmokeState final : public ISmokeToolState {
 public:
  using ISmokeToolState::ISmokeToolState;
  Status BuildRandomSuperteam() override;
  Status BuildSuperteamForIDs(const std::vector<std::string>& characterProtoIDs, int32_t superTeam) override;
  Status GoToBattle() override;

 private:
  void SendTeams();

  std::optional<double> _updateSentAt;  // until the server has answered
};

class BattleSmokeState final : public ISmokeToolState {
 public:
  using ISmokeToolState::ISmokeToolState;
  // Waits until the number of health bars has changed.
  Status WaitForBeamIn(float timeout) override;
  Status WaitForBattleToEnd() override;
  Status SetAutoMode(bool autoOn) override;

 private:
  std::optional<size_t> _barsAtFirst;  // only while it waits
  double _startedAt = 0;
};

class BattleRewardsSmokeState final : public ISmokeToolState {
 public:
  using ISmokeToolState::ISmokeToolState;
  Status ReplayBattle() override;  // returns to the versus screen
  Status GoToHome() override;
};

// --- states that wait until the object of that name exists

class WaitForBattleStartSmokeState final : public ISmokeToolState {
 public:
  using ISmokeToolState::ISmokeToolState;
  Status WaitForObjectCreation(Text objectName) override;
};

class WaitForBattleEndSmokeState final : public ISmokeToolState {
 public:
  using ISmokeToolState::ISmokeToolState;
  Status WaitForObjectCreation(Text objectName) override;
};

class WaitForSkyholmLoadSmokeState final : public ISmokeToolState {
 public:
  using ISmokeToolState::ISmokeToolState;
  Status WaitForObjectCreation(Text objectName) override;
};
