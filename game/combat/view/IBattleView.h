#pragma once

struct MoveHistory;

// The interface that the BattleManager uses to show a battle.
class IBattleView {
 public:
  virtual ~IBattleView() = default;
  virtual void Update() = 0;  // once per frame, while one of its sequences runs
  virtual bool CanExecuteMove() const = 0;
  virtual void ExecuteMove(const MoveHistory& moveHistory) = 0;
};
