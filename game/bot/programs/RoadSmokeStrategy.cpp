#include "game/bot/ISmokeStrategy.h"
#include "game/bot/SmokeTool.h"

namespace {

// The most common way through the game, with a picture of each screen: hub, map, versus screen, battle,
// victory, the map after the victory, hub.
class RoadSmokeStrategy final : public ISmokeStrategy {
 public:
  void ProgramTool(SmokeTool& bot) override {
    bot.BeginCommanding(SmokeTool::ExecutionType::SingleShot, SmokeTool::ErrorHandlingMode::Halt);
    bot.WaitForSkyholmLoad();
    bot.WaitForSeconds(settle);
    bot.SaveScreenshot();
    bot.GoToCampaignMap();
    bot.WaitForSeconds(settle);
    bot.SaveScreenshot();
    bot.GoToSuperTeamScreen();
    bot.BuildRandomSuperteam();
    bot.SaveScreenshot();
    bot.GoToBattle();
    bot.WaitForBattleToLoad();
    bot.WaitForSeconds(settle);
    bot.SaveScreenshot();
    bot.SetBattleAutoMode(true);
    bot.WaitForBattleToEnd();
    bot.WaitForSeconds(settle);
    bot.SaveScreenshot();
    bot.TriggerButton("Button2", "CampaignMapSmokeState", 0);
    bot.WaitForSeconds(settle);
    bot.SaveScreenshot();
    bot.GoHome();
    bot.ForceSmokeState("WaitForSkyholmLoadSmokeState");
    bot.WaitForSkyholmLoad();
    bot.SaveScreenshot();
    bot.EndAndExecute();
  }

 private:
  static constexpr float settle = 6;  // seconds until everything has faded in
};
const Json::Registered<RoadSmokeStrategy> registered;

}  // namespace
