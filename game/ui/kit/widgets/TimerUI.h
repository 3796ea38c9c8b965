#pragma once

#include "engine/base/Query.h"
#include "engine/toolkit/Label.h"

// Shows a countdown. It hides while it has nothing to count.
class TimerUI final : public Component {
 public:
  static void Describe(Type<TimerUI>& type);

  void Setup(Query<int64_t()> getValue);  // seconds

  void OnFrame() override;

 private:
  Ref<Label> Timer;
  Query<int64_t()> _getValue;
};
