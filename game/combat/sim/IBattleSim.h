#pragma once

// The simulation of a battle, as its host drives it.
class IBattleSim {
 public:
  virtual ~IBattleSim() = default;
  virtual void Update() = 0;    // once a frame
  virtual void OnRecall() = 0;  // the player takes the heroes home
};
