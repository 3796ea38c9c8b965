#include <regex>

#include "engine/device/Device.h"
#include "engine/web/WebRequest.h"
#include "game/bot/ISmokeStrategy.h"
#include "game/bot/ProfilerData.h"
#include "game/bot/SmokeTool.h"
#include "game/bot/SmokeToolScreenController.h"
#include "game/devtools/measure/Instruments.h"
#include "game/devtools/measure/Profiling.h"
#include "tests/game/hub/Fixtures.h"

namespace {

using Execution = SmokeTool::ExecutionType;
using Errors = SmokeTool::ErrorHandlingMode;

struct SmokeToolTest : HubTest {
  struct Program final : ISmokeStrategy {
    explicit Program(std::function<void(SmokeTool&)> steps) : steps(std::move(steps)) {}
    void ProgramTool(SmokeTool& bot) override { steps(bot); }
    std::function<void(SmokeTool&)> steps;
  };

  // Returns the content of the results file. `seconds` is how long the run took.
  std::string Run(Errors errors, const std::function<void(SmokeTool&)>& commands) {
    Program program([&](SmokeTool& bot) {
      bot.BeginCommanding(Execution::SingleShot, errors);
      commands(bot);
      bot.EndAndExecute();
    });
    bot = &SmokeTool::AddSmokeToolToObjectUsingStrategy(*Object::Create("Bot"), program);
    seconds = 0;
    while (!bot->Result() && seconds < 300) {
      const float step = WebRequest::AnyUnderWay() ? 0.01f : 0.1f;  // a busy server is not the game's fault
      seconds += step;
      Step(step);
    }
    return ReadFile(SmokeTool::ResultsFilePath()).value_or("nothing");
  }

  Ref<SmokeTool> bot;
  float seconds = 0;
};

TEST_F(SmokeToolTest, OnlyAHaltedRunFails) {
  const auto impossible = [](SmokeTool& bot) {
    bot.WaitForSkyholmLoad();
    bot.SetBattleAutoMode(true);
    bot.WaitForSeconds(5);
  };
  const std::string halted = "\"set battle auto mode \" from state: SkyholmSmokeState";
  EXPECT_EQ(Run(Errors::Continue, impossible), "1");
  EXPECT_GT(seconds, 4 * 6 - 1) << "a pause for each answer, and one at the end";
  EXPECT_EQ(ReadFile(SmokeTool::ProfilerDataFilePath()), "Content\n\n");
  EXPECT_TRUE(bot->Failures().ends_with("failed: 1, the first " + halted)) << bot->Failures();

  EXPECT_EQ(Run(Errors::Halt, impossible), "0");
  EXPECT_EQ(bot->Standing(), halted);
  ASSERT_EQ(problems.size(), 1);
  EXPECT_NE(problems[0].find("SmokeTool: Transition failed: cannot \"set battle auto mode \""),
            std::string::npos);
  problems.clear();
}

TEST_F(SmokeToolTest, ItPressesWhatAProgramNames) {
  EXPECT_EQ(Run(Errors::Halt,
                [](SmokeTool& bot) {
                  bot.WaitForSkyholmLoad();
                  bot.GoToCampaignMap();
                  bot.TriggerButton("FightButton", "SuperTeamSmokeState", 0);
                  bot.GoHome();
                }),
            "1");
  EXPECT_TRUE(Until(IsInHub));
  for (const auto& [type, name, index] :
       {std::tuple("NoClass", "Heroes", 0), std::tuple("UIButton", "Heroes", 1),
        std::tuple("UIButton", "Nobody", 0)}) {
    EXPECT_EQ(
        Run(Errors::Halt,
            [&](SmokeTool& bot) { bot.TriggerObject(type, name, index, "OnClick", "UnknownSmokeState"); }),
        "0")
        << type << " " << name << " " << index;
    problems.clear();
  }
}

// Works without a window, and measures the real content.
TEST_F(SmokeToolTest, WhatItHasMeasuredCanBeRead) {
  EXPECT_EQ(Run(Errors::Halt,
                [](SmokeTool& bot) {
                  bot.AddProfilingInstrument(std::make_unique<MemoryInstrument>());
                  bot.AddProfilingInstrument(std::make_unique<FillrateInstrument>());
                  bot.AddProfilingInstrument(std::make_unique<OverdrawInstrument>());
                  bot.WaitForSkyholmLoad();
                  bot.ProfileCharacter();
                  bot.ProfileEnvironment(Profiling::GetEnvironmentLayers());
                  bot.ProfileHardware();
                }),
            "1");
  const std::string report = ReadFile(SmokeTool::ProfilerDataFilePath()).value();
  const std::string number = "[1-9][0-9.E+]*";
  const std::regex expected("Content\n[^,]+(,[1-9][0-9]*){4},[0-9]+\n" + Scene::OpenName() +
                            ",(,[1-9][0-9]*){3}\n" + "MemoryInstrument\n[^,]+," + number + "\n" +
                            "FillrateInstrument\n[^,]+," + number + "\n" + "OverdrawInstrument\n[^,]+," +
                            number + "\n" + "App Event\n[^,]+,profile hardware\n\n");
  EXPECT_TRUE(std::regex_match(report, expected)) << report;
}

TEST_F(SmokeToolTest, OnlyADeveloperOpensTheMenuOfPrograms) {
  const auto ask = [&] {
    Input::Add({InputEvent::Kind::KeyDown, static_cast<int32_t>(Key::LeftControl)});
    Input::Press(Key::A);
    Pass(0.5f);
    Input::Add({InputEvent::Kind::KeyUp, static_cast<int32_t>(Key::LeftControl)});
    Settle();
    return World::FindFirst<SmokeToolScreenController>() != nullptr;
  };
  EXPECT_FALSE(ask());
  SmokeToolScreenController::AllowShow();
  ASSERT_TRUE(ask());
  Look("bot-menu");
  for (const char* tab : {"2", "3", "4", "5"}) {
    Tap("Tabs/" + std::string(tab));
    Look("bot-menu-" + std::string(tab));
  }
  Back();
  EXPECT_TRUE(Until(IsInHub));
  ASSERT_TRUE(ask());
  Tap("Free");
  Tap("QATestButton");
  EXPECT_TRUE(Says("Events") || Settle());
  EXPECT_TRUE(Until([] { return World::FindFirst<SmokeTool>()->Result().has_value(); }));
  EXPECT_EQ(ReadFile(SmokeTool::ResultsFilePath()), "1");
}

TEST(ProfilerDataTest, ARecordIsALineOfItsColumns) {
  EnvironmentSmokeProfilerData environment;
  environment.name = "court";
  environment.encounter = "first";
  environment.triangles = 1234567;
  EXPECT_EQ(environment.ToCSV(), "court,first,1234567,0,0");
  environment.warnings = {"too many", "too large"};
  EXPECT_EQ(environment.ToCSV(), "court,first,1234567,0,0,too many,too large");
  environment.name = "";
  EXPECT_EQ(environment.ToCSV(), ",first,1234567,0,0,too many,too large");
  ChoreographySmokeProfilerData choreography;
  choreography.name = "Intro";
  choreography.overdraw = 2.5f;
  choreography.peakParticleSystems = 3;
  EXPECT_EQ(choreography.ToCSV(), "Intro,2.5,3");
}

}  // namespace
