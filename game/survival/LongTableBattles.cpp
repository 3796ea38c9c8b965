#include "game/battle/BattleKind.h"
#include "game/combat/sim/BattleResultData.h"
#include "game/common/App.h"
#include "game/common/OstrelApp.h"
#include "game/survival/SurvivalModeManager.h"
#include "game/survival/SurvivalModeRewardScreenHub.h"
#include "json/Converter.h"

namespace {

class LongTableBattles final : public BattleKind {
 public:
  using BattleKind::BattleKind;

  // Counts the threats of the day.
  std::string Counter() const override {
    const SurvivalModeManager& run = App().GetSurvivalModeManager();
    return T("tf_survival_battle_node_count",
             {{"0", std::to_string(run.NumNodesCleared + 1)}, {"1", std::to_string(run.TotalNodes())}});
  }

  void OnVerdict(const Json::Value& reply, BattleResultData& results) const override {
    const auto read = [&reply](const char* member) {
      return Json::Converter::AsObjectDictionary<CharacterStatusData>(reply[member],
                                                                      &CharacterStatusData::FromJson);
    };
    results.AttackerCharacterStatus = read("attackCharacterStatus");
    results.DefenderCharacterStatus = read("defendCharacterStatus");
    results.Attempts = reply["Attempts"].AsInt();
    App().GetSurvivalModeManager().OnBattleFinished(results);
  }

  void OnLateVerdict() const override { App().GetSurvivalModeManager().RefetchData(); }

  void OnSummary(const BattleResultData& results) const override {
    App().GetSurvivalModeManager().TrackBattle(results, false);
  }

  const char* ResultScreen(const BattleResultData&) const override {
    return SurvivalModeRewardScreenHub::UIKey;
  }
};

const LongTableBattles longTable("SurvivalModeBattle");

}  // namespace
