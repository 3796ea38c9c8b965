#include "game/data/config/ExperimentManager.h"

#include "engine/device/Preferences.h"
#include "game/cellar/Files.h"
#include "json/Parser.h"
#include "json/Writer.h"
#include "tests/engine/Fixtures.h"

namespace {

const Json::Value configuration = Json::Parser::Parse(R"([
  {"ExperimentName": "Shop", "Variants": 3, "DefaultVariant": 1, "Active": true},
  {"ExperimentName": "Shop", "Variants": 9, "DefaultVariant": 9, "Active": true},
  {"ExperimentName": "Old", "Variants": 2, "DefaultVariant": 0, "Active": false}])");

class ExperimentManagerTest : public WorldTest {
 protected:
  ExperimentManagerTest() { Preferences::DeleteAll(); }
  ExperimentManager experiments;
};

TEST_F(ExperimentManagerTest, TheServersVariantsHoldAndAreRemembered) {
  experiments.Setup(configuration);
  EXPECT_EQ(experiments.GetCurrentVariantForExperiment("Shop"), 1);
  experiments.Load(configuration, Json::Value::Object({{"Shop", 2}, {"Old", 1}, {"New", 4}}));

  ExperimentManager nextRun;
  nextRun.Setup(configuration);
  EXPECT_EQ(nextRun.GetCurrentVariantForExperiment("Shop"), 2) << "of two of a name the first counts";
  EXPECT_EQ(nextRun.GetNumVariantsForExperiment("Shop"), 3);
  EXPECT_EQ(nextRun.GetCurrentVariantForExperiment("Old"), -1) << "it is not active";
  EXPECT_EQ(nextRun.GetCurrentVariantForExperiment("New"), 4);
  EXPECT_EQ(nextRun.GetNumVariantsForExperiment("New"), -1);
  const Json::Value report = Json::Value::Object();
  nextRun.WriteExperimentDataToJson(report);
  EXPECT_EQ(Json::Writer::Write(report, false), R"({"EV-Shop":9,"EV-Old":1,"EV-New":4})");
}

TEST_F(ExperimentManagerTest, DamagedOrMissingVariantsAreNone) {
  for (const char* stored : {"{\"Shop\": 2", "null", ""}) {
    Preferences::SetString(Files::experimentVariantDataSaveFile, stored);
    experiments.Setup(configuration);
    EXPECT_EQ(experiments.GetCurrentVariantForExperiment("Shop"), 1) << stored;
  }
  EXPECT_TRUE(problems.empty());
}

}  // namespace
