// Programs that test one feature each: the arena, the store, the wheel.
#include "game/bot/programs/BotProgram.h"
#include "game/devtools/measure/Instruments.h"

namespace {

// Tests that a button is found and pressed.
struct QATestButton final : BotProgram {
  void Program(SmokeTool& bot) override {
    bot.WaitForSkyholmLoad();
    bot.TriggerButton("Icon", 0);
  }
};

// Plays a battle, to test all the downloads that it needs.
struct QAAndroidBundlesTest final : BotProgram {
  void Program(SmokeTool& bot) override {
    bot.WaitForSkyholmLoad();
    bot.GoToCampaignMap();
    bot.GoToSuperTeamScreen();
    bot.BuildRandomSuperteam();
    bot.GoToBattle();
    bot.WaitForBattleToLoad();
    bot.WaitForSeconds(5);
    bot.SaveScreenshot();
    bot.SetBattleAutoMode(true);
    bot.WaitForBattleToEnd();
    bot.GoHome();
  }
};

// Defeats every opponent in the arena, and collects the rewards.
struct QAPvPRewardTest final : BotProgram {
  void Program(SmokeTool& bot) override {
    bot.WaitForSkyholmLoad();
    GatherCompany(bot);
    bot.GoToPvP();
    bot.TriggerButtonAtPath("UIRoot(Clone)/Camera/Menu(Clone)/Events/Row/Card-00000/PvP");
    bot.WaitForSeconds(2);
    bot.TriggerButton("Close", 0);  // the rules, which new players see first
    for (int match = 0; match < matches; ++match) {
      bot.DebugGrantCurrency();
      bot.TriggerButton("AutoResolveButton", "SuperTeamSmokeState", 0);
      if (match == 0) bot.BuildSuperteamForIDs({"odrun", "garrick", "maelis", "thessaly"}, 0);
      bot.GoToBattle();
      bot.WaitForBattleToLoad();
      bot.DebugKillWave();
      bot.SetBattleAutoMode(true);
      bot.WaitForBattleToEnd();
      bot.WaitForSeconds(5);
      bot.TriggerButton("Return Button", "PvPSmokeState", 0);
      bot.WaitForSeconds(2);
    }
    bot.TriggerButton("CollectButton", 0);
  }

  static constexpr int matches = 5;
};

// Indices count from the last one. `tab` leaves out the selected tab, whose button has another name.
struct Stall {
  int tab, firstOffer, lastOffer;
  bool sellsParcels;
};
constexpr Stall stalls[] = {{0, 0, 3, false}, {0, 3, 5, false}, {1, 0, 6, false}, {2, 1, 6, true}};

// Buys one of everything that does not cost real money.
struct QAStoreBuyAllTest final : BotProgram {
  void Program(SmokeTool& bot) override {
    bot.WaitForSkyholmLoad();
    bot.DebugGrantCurrency();
    bot.GoToStore();
    for (const Stall& stall : stalls) {
      bot.TriggerButton("Unselected Background", stall.tab);
      for (int offer = stall.firstOffer; offer <= stall.lastOffer; ++offer) {
        bot.TriggerButton("Input Dispatcher", offer);
        bot.TriggerButton("CurrencyButton", 0);
        stall.sellsParcels ? Unwrap(bot) : bot.TriggerButton("CollectButton", 0);
      }
    }
    bot.TriggerButton("HomeButton", "SkyholmSmokeState", 0);
  }

 private:
  static void Unwrap(SmokeTool& bot) {
    bot.WaitForSeconds(3);
    bot.TriggerButton("BackButton", 0);
    bot.TriggerButton("BackButton", 0);
  }
};

// Spins the wheel many times, and takes a picture of each prize.
struct QAVoidScaner1000Test final : BotProgram {
  void Program(SmokeTool& bot) override {
    bot.WaitForSkyholmLoad();
    EnterRoom(bot, "DailySpinSkyholmRoom", "Wheel", "UnknownSmokeState");
    bot.DebugGrantCurrency();
    for (int spin = 0; spin <= 1000; ++spin) {
      bot.TriggerButton("SpinButton", 0);  // or the prize's button, if there is a prize
      bot.WaitForSeconds(3);
      bot.SaveScreenshot();
    }
  }
};

// Measures how much the wheel demands of the device.
struct QAVoidScanerProfiling final : BotProgram {
  void Program(SmokeTool& bot) override {
    bot.AddProfilingInstrument(std::make_unique<OverdrawInstrument>());
    bot.WaitForSkyholmLoad();
    EnterRoom(bot, "DailySpinSkyholmRoom", "Wheel", "UnknownSmokeState");
    bot.ProfileHardware();
    bot.TriggerButton("SpinButton", 0);
    bot.WaitForSeconds(5);
    bot.ProfileHardware();
  }
};

const Json::Registered<QATestButton> button;
const Json::Registered<QAAndroidBundlesTest> bundles;
const Json::Registered<QAPvPRewardTest> pvpReward;
const Json::Registered<QAStoreBuyAllTest> store;
const Json::Registered<QAVoidScaner1000Test> wheel;
const Json::Registered<QAVoidScanerProfiling> wheelProfile;

}  // namespace
