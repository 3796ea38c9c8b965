#pragma once

#include "game/bot/ISmokeToolState.h"

// The bot's road from the map into a battle and out of it.

class CampaignMapSmokeState final : public ISmokeToolState {
 public:
  using ISmokeToolState::ISmokeToolState;
  Status GoToSuperTeamScreen() override;

 private:
  double _sceneSeenAt = -1000;
};

// The versus screen. The teams must have reached the server before the fight.
class SuperTeamSmokeState final : public ISmokeToolState {
 public:
  using ISmokeToolState::ISmokeToolState;
  Status BuildRandomSuperteam() override;
  Status BuildSuperteamForIDs(const std::vector<std::string>& characterProtoIDs, int32_t superTeam) override;
  Status GoToBattle() override;

 private:
  void SendTeams();

  std::optional<double> _updateSentAt;  // while the answer has not come
};

class BattleSmokeState final : public ISmokeToolState {
 public:
  using ISmokeToolState::ISmokeToolState;
  // Until the number of health bars has changed.
  Status WaitForBeamIn(float timeout) override;
  Status WaitForBattleToEnd() override;
  Status SetAutoMode(bool autoOn) override;

 private:
  std::optional<size_t> _barsAtFirst;  // while it waits
  double _startedAt = 0;
};

class BattleRewardsSmokeState final : public ISmokeToolState {
 public:
  using ISmokeToolState::ISmokeToolState;
  Status ReplayBattle() override;  // leads to the versus screen once more
  Status GoToHome() override;
};

// --- the waits: each is over when there is one of those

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
