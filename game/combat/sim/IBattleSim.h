#pragma once

// The interface that the BattleManager uses to run a simulation.
class IBattleSim {
 public:
  virtual ~IBattleSim() = default;
  virtual void Update() = 0;    // once per frame
  virtual void OnRecall() = 0;  // the player calls the heroes home
};
