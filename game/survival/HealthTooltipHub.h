#pragma once

#include "game/ui/kit/tooltips/TooltipHub.h"

class CharacterInstance;
class CharacterStatusData;
class Grid;

// A tooltip over the card of one of the player's heroes: the health, the shields and the resting moves with
// which the hero would go from the last battle into the next.
class HealthTooltipHub final : public TooltipHub {
 public:
  static constexpr std::string_view UIKey = "tooltip.health";
  static void Describe(Type<HealthTooltipHub>& type);

  void Setup(Vec3 tapPosition, const TooltipData& data, Action<> onClose) override;
  void ShowStatus(const CharacterInstance& hero, const CharacterStatusData* status);  // null if fresh
  void Close() override { _close(); }
  void OnCreated() override {}

 private:
  void SetHealthBars(int32_t health, int32_t shields, int32_t maximum);
  void ShowMoves(const CharacterInstance& hero, const CharacterStatusData* status);

  Ref<Label> nameTitle, hpLabel, shieldLabel;
  Ref<ProgressBar> hpBar, overHpBar, shieldBar;
  Ref<Grid> abilityGrid;
  Ref<Object> abilityFramePrefab;
  Action<> _close;
};
