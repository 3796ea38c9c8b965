// Programs that play live events from their menus. Each works only while its event is open.
#include "game/bot/programs/BotProgram.h"

namespace {

struct LiveEvent {
  const char* room;  // in the hub; leads to the event's menu
  BotProgram::Team heroes;
  std::vector<int> waves;  // for each battle
};

// The second team has no heroes yet, so only those that a program puts in take part. Teams are counted from
// 0, their buttons from 1.
constexpr int32_t emptyTeam = 1;

// `careful` has only three heroes, for events that allow no more. No battle refuses any of these heroes.
const BotProgram::Team careful = {"maelis", "selwyn", "thessaly"},
                       sturdy = {"odrun", "garrick", "maelis", "thessaly"};

const LiveEvent tollBridge = {"Signpost", sturdy, {2, 2, 2, 2}},
                lostLibrary = {"Signpost", sturdy, {2, 2, 2, 2}},
                lanternFair = {"Fair", careful, {1, 1, 1, 1}}, mothBall = {"Fair", careful, {2, 2, 2, 2}},
                lastEvening = {"Hall", sturdy, {2, 2, 2, 3}}, unpaidCrown = {"Hall", sturdy, {2, 2, 2, 3}};

// The first card in the menu is the open event.
void GoToMap(SmokeTool& bot) {
  bot.WaitForSeconds(2);
  bot.GoToLiveChallenge("Card-00000");
}

void FightWaves(SmokeTool& bot, int waves) {
  bot.GoToBattle();
  bot.WaitForBattleToLoad();
  bot.SetBattleAutoMode(false);
  for (int wave = 0; wave < waves; ++wave) {
    bot.WaitForSeconds(1);
    bot.DebugKillWave();
  }
  bot.SetBattleAutoMode(true);
  bot.WaitForBattleToEnd();
}

// Returns to the menu through the map.
void LeaveBattle(SmokeTool& bot) {
  bot.TriggerButton("Button2", 0);
  bot.WaitForSeconds(2);
  bot.TriggerButton("BackButton", "HeroChallengeSmokeState", 0);
}

// Plays an event from the first battle to the last.
struct QALiveEventTestTemplate : BotProgram {
  explicit QALiveEventTestTemplate(const LiveEvent& event) : event(event) {}

  void Program(SmokeTool& bot) override {
    bot.WaitForSkyholmLoad();
    GatherCompany(bot);
    EnterRoom(bot, "EventsSkyholmRoom", event.room, "HeroChallengeSmokeState");
    for (size_t node = 0; node < event.waves.size(); ++node) {
      GoToMap(bot);
      bot.GoToSuperTeamScreen();
      bot.DebugGrantCurrency();
      if (node == 0) {
        bot.BuildSuperteamForIDs(event.heroes, emptyTeam);
        bot.TriggerButton("team2", "SuperTeamSmokeState", 0);
      }
      FightWaves(bot, event.waves[node]);
      LeaveBattle(bot);
    }
  }

  const LiveEvent& event;
};

template <const LiveEvent& played>
struct LiveEventTest : QALiveEventTestTemplate {
  LiveEventTest() : QALiveEventTestTemplate(played) {}
};
struct QALiveEventEssentialTest final : LiveEventTest<lanternFair> {};
struct QALiveEventFearsomeTest final : LiveEventTest<unpaidCrown> {};
struct QALiveEventUnlivingTest final : LiveEventTest<mothBall> {};
struct QALiveEventEnergyTest final : LiveEventTest<lastEvening> {};
struct QALiveEventMysticalTest final : LiveEventTest<lostLibrary> {};
struct QALiveEventPhysicalTest final : LiveEventTest<tollBridge> {};

// Plays all events that are open on an evening, each with its own team.
struct QALiveEventsFullTest final : BotProgram {
  void Program(SmokeTool& bot) override {
    const std::vector<LiveEvent> events = {tollBridge, lanternFair, lastEvening};
    bot.WaitForSkyholmLoad();
    GatherCompany(bot);
    for (size_t number = 0; number < events.size(); ++number) {
      const LiveEvent& event = events[number];
      EnterRoom(bot, "EventsSkyholmRoom", event.room, "HeroChallengeSmokeState");
      for (size_t node = 0; node < event.waves.size(); ++node) {
        GoToMap(bot);
        bot.GoToSuperTeamScreen();
        bot.DebugGrantCurrency();
        if (number + node == 0) {
          for (size_t team = 0; team < events.size(); ++team)
            bot.BuildSuperteamForIDs(events[team].heroes, static_cast<int32_t>(team));
        }
        if (node == 0) bot.TriggerButton("team" + std::to_string(number + 1), "SuperTeamSmokeState", 0);
        FightWaves(bot, event.waves[node]);
        LeaveBattle(bot);
      }
      bot.GoHome();
    }
  }
};

// Plays an event for a hero, and takes pictures of everything that new players see there.
struct QAInitialHeroChallengeTestTemplate : BotProgram {
  QAInitialHeroChallengeTestTemplate(int nodes, Team heroes) : nodes(nodes), heroes(std::move(heroes)) {}

  void Program(SmokeTool& bot) override {
    bot.WaitForSkyholmLoad();
    GatherCompany(bot);
    bot.GoToHeroChallenges();
    bot.WaitForSeconds(2);
    bot.SaveScreenshot();
    bot.TriggerButtonAtPath("UIRoot(Clone)/Camera/Menu(Clone)/Events/Row/Card-00000/Info Icon",
                            "HeroChallengeSmokeState");
    bot.SaveScreenshot();
    for (int node = 0; node < nodes; ++node) {
      GoToMap(bot);
      bot.WaitForSeconds(2);
      bot.SaveScreenshot();
      bot.GoToSuperTeamScreen();
      bot.WaitForSeconds(2);
      bot.DebugGrantCurrency();
      if (node == 0) {
        bot.BuildSuperteamForIDs(heroes, emptyTeam);
        bot.TriggerButton("team1", 0);
        bot.TriggerButton("team2", "SuperTeamSmokeState", 0);
      }
      if (node == withModifiers) {
        bot.TriggerButtonAtPath(
            "UIRoot(Clone)/Camera/VersusUI(Clone)/Anchor (Center)/Panel/Grid/ModifiersButton",
            "SuperTeamSmokeState");
      }
      bot.WaitForSeconds(2);
      bot.SaveScreenshot();
      bot.GoToBattle();
      bot.WaitForBattleToLoad();
      bot.WaitForSeconds(2);
      bot.SaveScreenshot();
      bot.SetBattleAutoMode(true);
      bot.WaitForBattleToEnd();
      bot.WaitForSeconds(5);
      bot.SaveScreenshot();
      bot.TriggerButton("Button2", 0);
      bot.WaitForSeconds(5);
      bot.TriggerButton("BackButton", "HeroChallengeSmokeState", 0);
      bot.WaitForSeconds(5);
    }
  }

  static constexpr int withModifiers = 1;  // the second battle of the fair

  const int nodes;
  const Team heroes;
};
struct QAInitialLongHeroChallengeTest final : QAInitialHeroChallengeTestTemplate {
  QAInitialLongHeroChallengeTest() : QAInitialHeroChallengeTestTemplate(4, careful) {}
};
struct QAInitialShortHeroChallengeTest final : QAInitialHeroChallengeTestTemplate {
  QAInitialShortHeroChallengeTest() : QAInitialHeroChallengeTestTemplate(2, {"pell", "selwyn", "maelis"}) {}
};

const Json::Registered<QALiveEventEssentialTest> essential;
const Json::Registered<QALiveEventFearsomeTest> fearsome;
const Json::Registered<QALiveEventUnlivingTest> unliving;
const Json::Registered<QALiveEventEnergyTest> energy;
const Json::Registered<QALiveEventMysticalTest> mystical;
const Json::Registered<QALiveEventPhysicalTest> physical;
const Json::Registered<QALiveEventsFullTest> full;
const Json::Registered<QAInitialLongHeroChallengeTest> longChallenge;
const Json::Registered<QAInitialShortHeroChallengeTest> shortChallenge;

}  // namespace
