#pragma once

#include "engine/toolkit/Label.h"

// Counts down. It hides until it knows what to count.
class TimerUI final : public Component {
 public:
  static void Describe(Type<TimerUI>& type);

  void Setup(std::function<int64_t()> getValue);  // seconds

  void OnFrame() override;

 private:
  Ref<Label> Timer;
  std::function<int64_t()> _getValue;
};
