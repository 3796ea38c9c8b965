#pragma once

#include "game/cellar/Listening.h"
#include "game/shell/GameStateManager.h"

class BattleInstance;
class BattleModel;
class BattleResultData;

// Runs the battle in its parameter, until the server's verdict on it has arrived.
class TurnBasedCombatState final : public OstrelGameState {
 public:
  static constexpr const char* StateKey = "TurnBasedCombatState";

  void SetBattleReplayData(std::optional<std::string> data) { _battleReplayData = std::move(data); }
  bool IsReplay() const { return _battleReplayData.has_value(); }

  std::string Name() const override { return StateKey; }
  void OnStateEntered(const std::any& param) override;
  void OnUpdate() override;
  void OnStateExited() override;

 private:
  void ShowFloaters() const;
  void StartBattle(BattleInstance& battle) const;
  void TrackStart(const BattleInstance& battle) const;
  void PlayEndMusic(bool victory) const;
  void KeepResult() const;
  void BattleEnded(bool victory) const;
  void FinishFakeBattle(const BattleModel& model) const;
  void FollowTutorial(const BattleResultData& results) const;
  void OnBattleFinished(const std::shared_ptr<BattleResultData>& results) const;

  std::optional<std::string> _battleReplayData;
  double _lastInputAt = 0;
  bool _isSleepAllowed = false;
  Listening _heard;
};
