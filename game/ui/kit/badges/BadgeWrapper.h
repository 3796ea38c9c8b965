#pragma once

#include "game/ui/kit/badges/BadgeInput.h"

// An active badge: the inputs of its definition, set up with a screen's context.
class BadgeWrapper final : public Tracked {
 public:
  using OnChanged = Action<BadgeWrapper&>;

  // Reports the first value before it returns.
  BadgeWrapper(const std::vector<BadgeDefinition::Input>& inputDefinitions, const BadgeContext& context,
               OnChanged onChanged);

  int32_t Value() const;  // the sum of its inputs
  void Refresh(const BadgeContext& context);
  void Teardown();

 private:
  void UpdateBadge(int32_t) { _onChanged(*this); }

  std::vector<std::unique_ptr<BadgeInput>> _inputs;
  OnChanged _onChanged;
};
