#include "engine/services/Attribution.h"
#include "engine/services/Engagement.h"
#include "engine/services/Outside.h"
#include "engine/services/SocialNetwork.h"
#include "game/analytics/AnalyticsManager.h"
#include "game/analytics/UserAcquisitionManager.h"
#include "json/Writer.h"
#include "tests/engine/Fixtures.h"

namespace {

// The services in the state in which a new process finds them.
class AnalyticsServicesTest : public WorldTest {
 protected:
  AnalyticsServicesTest() {
    Frames(1);  // delivers what is left of an earlier test
    Engagement::Stop();
    Attribution::Stop();
    SocialNetwork::Stop();
    Outside::ForgetCalls();
  }

  // The calls since the last time, each as "call name details amount currency". Empty parts are left out.
  static std::string Told() {
    std::ostringstream told;
    for (const auto& [call, name, details, amount, currency] : Outside::Reports()) {
      told << call.substr(call.find('.') + 1);
      if (!name.empty()) told << " " << name;
      for (const auto [key, value] : details.Members()) told << " " << key << "=" << value.Text();
      if (amount) told << " " << *amount << currency;
      told << "; ";
    }
    Outside::ForgetCalls();
    return told.str();
  }
};

TEST_F(AnalyticsServicesTest, CountersBecomeNamedEventsAndSomeMoveCurrency) {
  AnalyticsManager analytics;
  analytics.TrackEventCounter({"early"});
  analytics.UpdateUserProperties(Json::Value::Object({{"level", "1"}}));
  EXPECT_EQ(Told(), "");

  Engagement::Start({});
  const std::pair<EventCounter, std::string> cases[] = {
      {{"a", 3, "k", "p", "c", "g", "f", "{}", 9},
       "NamedEvent a st1=k st2=p st3=c st4=g st5=f v=3 l=9 data={}; "},
      {{"hard_currency_spent", 50, "", "p", "cooldown"},
       "Purchase cooldown quantity=1 50hard_currency; NamedEvent hard_currency_spent v=50 l=0 data=; "},
      {{"soft_currency_acquired", 7},
       "CurrencyGiven 7soft_currency; NamedEvent soft_currency_acquired v=7 l=0 data=; "},
      {{"Soft_currency_acquired", 7}, "NamedEvent Soft_currency_acquired v=7 l=0 data=; "}};
  for (const auto& [counter, told] : cases) {
    analytics.TrackEventCounter(counter);
    EXPECT_EQ(Told(), told);
  }
}

TEST_F(AnalyticsServicesTest, RevenueIsReportedAndItsReceiptStaysOutOfTheLog) {
  std::string log;
  const Log::Listener listener([&](const std::string& text, const std::string&, LogKind) { log += text; });
  Log::Listen(listener);
  for (const char* receipt : {R"({"signedData": "SECRET", "signature": "SECRET"})",
                              R"({"signature": SECRET})", R"({"signedData": "SECRET"})"}) {
    AnalyticsManager().TrackRevenue({"sku", "EUR", 4.99, receipt});
  }
  Log::Unlisten(listener);
  EXPECT_EQ(Told(), "StorePurchase sku 4.99EUR; ");
  EXPECT_NE(log.find("SwrveAnalyticsTracker::TrackRevenue"), log.npos);
  EXPECT_EQ(log.find("SECRET"), log.npos) << log;
}

TEST_F(AnalyticsServicesTest, MilestonesReachTheSocialNetworkOnceItIsReady) {
  UserAcquisitionManager acquisition("first", "app", true);
  acquisition.OnApplicationPause(false);
  acquisition.TrackAppEvent("dspin1", 1, {});
  EXPECT_EQ(Told(), "TrackEvent launch; TrackEvent dspin1; ");

  Frames(1);
  acquisition.OnApplicationPause(true);
  acquisition.OnApplicationPause(false);
  acquisition.TrackAppEvent("dspin1", 1, {});
  EXPECT_EQ(Told(), "TrackEvent launch; ActivateApp; TrackEvent dspin1; LogAppEvent dspin1 1; ");
  acquisition.TrackTutorialStart();
  acquisition.TrackTutorialStart();
  acquisition.TrackInvalidPurchase("sku");
  EXPECT_EQ(Told(),
            "TrackEvent tutbeg; LogAppEvent fb_mobile_tutorial_start; "
            "TrackEvent badbuy identifier=sku; LogAppEvent fb_mobile_invalid_purchase; ");

  const UserAcquisitionManager afterRestart("second", "app", false);
  EXPECT_EQ(Attribution::Started()->appToken, "first");
  EXPECT_TRUE(Attribution::Started()->sandbox);
}

}  // namespace
