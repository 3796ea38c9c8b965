#pragma once

#include "engine/services/Outside.h"
#include "game/analytics/TrackingManager.h"
#include "game/analytics/UAConstants.h"
#include "game/profile/Profile.h"
#include "json/Writer.h"
#include "tests/game/app/BootFixture.h"

// A new player of the real game, in an empty scene, and everything that is sent to outside services.
class TrackingTest : public ServedBootTest {
 protected:
  TrackingTest() { Log::Listen({this, &TrackingTest::Note}); }
  ~TrackingTest() override { Log::Unlisten({this, &TrackingTest::Note}); }
  void SetUp() override {
    StartWithoutHub();
    ASSERT_TRUE(Until([] { return IsBooted() && !App().IsBusyConnecting(); }));
    Outside::ForgetCalls();
  }
  void TearDown() override { EXPECT_EQ(problems, std::vector<std::string>()); }

  static TrackingManager& Tracking() { return TrackingManager::Current(); }
  static const CharacterInstance& Hero(size_t index = 0) {
    return *App().GetProfile().CharacterManager().OwnedCharacters().at(index);
  }

  // What was sent since the last call. A counter is "name(words)=value", followed by its "[publisher event]".
  // A milestone is "@token(words)". The data of the counters is kept in `data`.
  std::string Heard() {
    std::string heard;
    data.clear();
    for (const Outside::Report& report : Outside::Reports()) {
      const Json::Value& told = report.details;
      const std::string words = told["st1"].Text() + "," + told["st2"].Text() + "," + told["st3"].Text();
      if (report.call == "Attribution.TrackEvent") {
        heard += " @" + report.name + "(" + told["n"].Text() + "," + words + ")";
      }
      if (report.call != "Engagement.NamedEvent") continue;
      data.push_back(Json::Parser::Parse(told["data"].Text()));
      heard += " " + report.name + "(" + words + ")=" + told["v"].Text();
      const std::string published = data.back()["tollanaData"]["event_name"].Text();
      if (!published.empty()) heard += "[" + published + "]";
    }
    Outside::ForgetCalls();
    return heard.empty() ? heard : heard.substr(1);
  }
  // Checks only these members; there may be others.
  static void ExpectHas(const Json::Value& object, const std::string& members) {
    const Json::Value expected = Json::Parser::Parse("{" + members + "}");
    for (const auto [key, value] : expected.Members()) {
      EXPECT_EQ(Json::Writer::Write(object[key], false), Json::Writer::Write(value, false)) << key;
    }
  }

  std::vector<Json::Value> data;
  std::string log;

 private:
  void Note(const std::string& text, const std::string&, LogKind) { log += text + "\n"; }
};
