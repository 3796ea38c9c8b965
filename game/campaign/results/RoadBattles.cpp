// The results of the battles on the maps.
#include "game/battle/BattleKind.h"
#include "game/campaign/results/DefeatScreenHub.h"
#include "game/campaign/results/VictoryScreenHub.h"
#include "game/combat/sim/BattleResultData.h"

namespace {

class RoadBattles final : public BattleKind {
 public:
  using BattleKind::BattleKind;

  const char* ResultScreen(const BattleResultData& results) const override {
    return results.Conquered ? VictoryScreenHub::UIKey : DefeatScreenHub::UIKey;
  }
};

const RoadBattles road("Battle");

}  // namespace
