#pragma once

struct MoveHistory;

// What shows a battle, as its host drives it.
class IBattleView {
 public:
  virtual ~IBattleView() = default;
  virtual void Update() = 0;  // once a frame, while a sequence of its own runs
  virtual bool CanExecuteMove() const = 0;
  virtual void ExecuteMove(const MoveHistory& moveHistory) = 0;
};
