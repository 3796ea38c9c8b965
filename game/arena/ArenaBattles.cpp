#include "game/analytics/TrackingManager.h"
#include "game/arena/LeaderboardManagerV2.h"
#include "game/arena/PVPRewardScreenHub.h"
#include "game/arena/PvpUIController.h"
#include "game/battle/BattleKind.h"
#include "game/combat/sim/BattleInstance.h"
#include "game/combat/sim/BattleResultData.h"
#include "game/common/App.h"
#include "game/common/OstrelApp.h"
#include "game/profile/Profile.h"
#include "json/Converter.h"

namespace {

class ArenaBattles final : public BattleKind {
 public:
  using BattleKind::BattleKind;

  // The conditions are those of the tournament.
  std::string SpecialConditionsOf(const BattleInstance&) const override {
    return App().GetProfile().PvPMatchManager().CurrentEventId();
  }

  std::optional<ArenaOpponent> OpponentIn(const BattleInstance& battle) const override {
    const PvpUIController& arena = App().GetPvpUIController();
    const auto match = arena.GetMatchEntry(battle.ID);
    if (!match) return {};
    return {{match->GetOpponentLevel(), match->GetOpponentTrophies(), arena.IsRevengeBattle(battle.ID)}};
  }

  void OnVerdict(const Json::Value& reply, BattleResultData& results) const override {
    results.AttackerVictoryPointCount = reply["AttackerVictoryPointCount"].AsInt();
    results.DefenderVictoryPointCount = reply["DefenderVictoryPointCount"].AsInt();
    results.AttackerVictoryPointGain = reply["AttackerVictoryPointGain"].AsInt();
    results.DefenderVictoryPointGain = reply["DefenderVictoryPointGain"].AsInt();
    results.AttackerCharacterBonusPointGain = reply["AttackerCharacterBonusPointGain"].AsInt();
    results.AttackerVictoryPointBonusList =
        Json::Converter::AsIntList(reply["AttackerVictoryPointBonusList"]);
    results.NewLeagueName = reply["NewLeagueName"].Text();
    App().GetProfile().LeaderboardManagerV2().UpdateLeaderboardDelta(
        Json::Value::Object({{Currency::VictoryPoints, results.AttackerVictoryPointGain}}));
  }

  const char* ResultScreen(const BattleResultData&) const override { return PVPRewardScreenHub::UIKey; }
};

const ArenaBattles arena("PvPBattle");

}  // namespace
