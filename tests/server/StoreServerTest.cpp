// What the market sells, to which players, and at what price.
#include "engine/base/Crypto.h"
#include "server/Player.h"
#include "tests/server/ChangedWorld.h"
#include "tests/server/ServerFixture.h"

namespace {

struct Market {
  ChangedWorld world{R"({"server/players/rich": {"Currencies": {"PvP": 1000, "Tempus": 1000000}},
      "data/StoreOffers": [{"id": "offer_page", "Type": "Packs", "costs": {"currencyId": "PvP", "currencyValue": 5},
                            "Rewards": [{"ID": "xpitem_page", "Type": "XPItem", "Amount": 1, "Rank": 0}]}]})"};
};

struct StoreServerTest : Market, ServerTest {
  StoreServerTest() : ServerTest("rich", world.Path(), noon), me(LogIn("device")) {}

  Json::Value Ask(const std::string& action, const std::string& members = "") {
    return Do(me, "StoreController/" + action, members);
  }
  Json::Value Offer(const std::string& id) {
    for (const Json::Value offer : Ask("GetOffers", R"("type": "GooglePlay")")["result"].Elements()) {
      if (offer["id"].View() == id) return offer;
    }
    return {};
  }
  // Returns the contents, or the reason why it was not sold.
  Json::Value Buy(const std::string& id, const std::string& costs, const std::string& more = "") {
    const Json::Value reply =
        Ask("PurchaseProduct", R"("offerId": ")" + id + R"(", "costs": )" + costs + more);
    return reply["result"].IsArray() ? reply["result"] : reply["error"];
  }
  static std::string Drawn(const Json::Value& offer) {
    const Json::Value reward = offer["Rewards"][0];
    return R"(, "RewardID": ")" + reward["ID"].Text() + R"(", "RewardType": ")" + reward["Type"].Text() +
           R"(", "RewardRank": )" + std::to_string(reward["Rank"].AsInt()) + R"(, "RewardAmount": )" +
           std::to_string(reward["Amount"].AsInt());
  }

  const Session me;
};

TEST_F(StoreServerTest, TheServerDecidesAboutPriceStockAndTime) {
  EXPECT_EQ(Buy("offer_energy", R"({"Tempus": 1})").Text(), "The price has changed");
  EXPECT_EQ(Buy("offer_stones_pouch", "{}").Text(), "This is paid with real money");
  EXPECT_EQ(Buy("offer_regular_stones", R"({"HeroPoints": 3000})").Text(), "This is sold out")
      << "nobody has it before the first purchase";
  for (int32_t i = 0; i < 5; ++i)
    EXPECT_EQ(Buy("offer_energy", R"({"Tempus": 20})")[0]["Amount"].AsInt(), 60);
  EXPECT_EQ(Buy("offer_energy", R"({"Tempus": 20})").Text(), "This is sold out");
  EXPECT_EQ(Buy("offer_regular_stones", R"({"HeroPoints": 3000})")[0]["Amount"].AsInt(), 30);
  EXPECT_EQ(Buy("offer_regular_stones", R"({"HeroPoints": 3000})").Text(), "This is sold out");

  server.RestartAt(noon + secondsPerDay);
  EXPECT_EQ(Buy("offer_energy", R"({"Tempus": 20})").Size(), 1) << "the next day there is more";
  EXPECT_EQ(Buy("offer_page", R"({"PvP": 5})").Size(), 1)
      << "its price is written like that of a new currency";
}

TEST_F(StoreServerTest, TheFirstParcelIsAGiftOnce) {
  server.Kill();
  server.Restart();
  const std::string first = "proto_loottable_store_premiumhc_001";
  EXPECT_EQ(Buy(first, R"({"Tempus": 0})").Text(), "The price has changed") << "it has been had before";
  EXPECT_EQ(Buy(first, R"({"Tempus": 100})").Size(), 6);
}

TEST_F(StoreServerTest, DrawnGoodsAreThoseThatWereShownAndChangeForAPrice) {
  const Json::Value before = Offer("offer_stall_1");
  EXPECT_TRUE(before["IsRandomizedOffer"].AsBoolean() && !before.Has("Pool"));
  EXPECT_EQ(Buy("offer_stall_1", R"({"PvP": 40})", Drawn(before) + "0").Text(), "The offer has changed");
  EXPECT_EQ(Buy("offer_stall_1", R"({"PvP": 40})", Drawn(before))[0]["ID"].Text(),
            before["Rewards"][0]["ID"].Text());
  EXPECT_EQ(Buy("offer_stall_1", R"({"PvP": 40})", Drawn(before)).Text(), "This is sold out");

  const auto stall = [&] {
    std::set<std::string> goods;
    for (const char* place : {"1", "2", "3", "4"})
      goods.insert(Write(Offer(std::string("offer_stall_") + place)["Rewards"]));
    return goods;
  };
  std::set<std::string> seen;
  for (const int32_t price : {10, 20, 40, 40, 40, 40}) {
    std::set<std::string> goods = stall();
    const Json::Value reply =
        Ask("RefreshOffers", R"("Tab": "Social", "Cost": {"Tempus": )" + std::to_string(price) + "}");
    EXPECT_GT(reply["result"].Size(), 20) << price << ": " << Write(reply["error"]);
    seen.insert(Write(Offer("offer_stall_1")["Rewards"]));
    goods.merge(stall());
    EXPECT_EQ(goods.size(), 8) << "all four are others";
  }
  EXPECT_GT(seen.size(), 1);
  server.RestartAt(noon + 4 * 3600);
  EXPECT_EQ(Ask("RefreshOffers", R"("Tab": "Social", "Cost": {"Tempus": 10})")["error"].Text(), "")
      << "with new goods the ladder begins anew";
}

// The game tells players how likely each item is. This checks that the numbers are right.
TEST_F(StoreServerTest, ThingsAreDrawnAsOftenAsIsSaid) {
  constexpr int32_t parcels = 600;
  std::map<std::string, int32_t> parcelsWith;
  for (int32_t i = 0; i < parcels; ++i) {
    std::set<std::string> inside;
    for (const Json::Value reward : Buy("offer_market", R"({"Tempus": 60})").Elements())
      inside.insert(reward["ID"].Text());
    for (const std::string& thing : inside) ++parcelsWith[thing];
  }
  const Json::Value finds = Json::Parser::ParseFile(world.Path() + "/data/FindTableData.json");
  for (const std::string thing : {"shard_vesh", "shard_maelis", "xpitem_stories"}) {
    double told = 0;
    for (const Json::Value source : finds[thing][1]["StoreOfferProtoIDs"].Elements()) {
      if (source["LoottableID"].View() == "offer_market") told = source["Percentage"].AsFloat();
    }
    const double deviation = std::sqrt(told * (1 - told) / parcels);
    EXPECT_NEAR(parcelsWith[thing] / static_cast<double>(parcels), told, 5 * deviation) << thing;
  }
}

TEST_F(StoreServerTest, WhatIsMissingIsSoldByThePiece) {
  const std::string wanted = R"("gameItemType": "Currency", "requiredAmount": 30)";
  const Json::Value cost =
      Ask("GetInlinePurchaseCost", R"("protoIdToPurchase": "proto_currency_energy", )" + wanted)["result"];
  EXPECT_EQ(cost["costType"].Text(), "Tempus");
  EXPECT_EQ(cost["costAmount"].AsInt(), 15);
  const std::string buy =
      R"("gameItemProtoId": "proto_currency_energy", "protoIdToSpend": "Tempus", )" + wanted;
  EXPECT_FALSE(
      Ask("ProceedInlinePurchase", buy + R"(, "amountToSpend": 1)")["result"]["success"].AsBoolean());
  const int64_t before = Energy(Ask("SetSeenStoreToday"));
  EXPECT_EQ(Energy(Ask("ProceedInlinePurchase", buy + R"(, "amountToSpend": 15)")), before + 30);
  EXPECT_EQ(Ask("GetInlinePurchaseCost",
                R"("protoIdToPurchase": "shard_vesh", "gameItemType": "Shard", "requiredAmount": 1)")
                ["result"]["success"]
                    .AsBoolean(),
            false);
}

// --- real money

struct ReceiptTest : StoreServerTest {
  std::string Receipt(const std::string& order, const std::string& product, const std::string& key) {
    const std::string purchase = R"({"orderId": ")" + order + R"(", "productId": ")" + product + "\"}";
    return Write(Json::Value::Object({{"signedData", purchase},
                                      {"signature", Crypto::Hex(Crypto::Sign(purchase, key))},
                                      {"key", Crypto::Hex(Crypto::PublicKeyOf(key))}}));
  }
  Json::Value Validate(const Session& who, const std::string& receipt) {
    return Do(who, "PurchaseController/ValidatePurchase",
              R"("store": "GooglePlay", "receipt": )" + Write(receipt))["result"];
  }
  const std::string key = std::string(32, 'k'), handful = "ostrel.skystones.handful";
};

TEST_F(ReceiptTest, AnOrderIsDeliveredOnceToWhoeverPaidForIt) {
  const std::string receipt = Receipt("order-1", handful, key);
  const Json::Value first = Validate(me, receipt);
  EXPECT_EQ(first["rewards"][0]["Amount"].AsInt(), 10);
  EXPECT_EQ(first["initialReceipt"].Text(), receipt);
  EXPECT_EQ(first["receiptData"][0]["productId"].Text(), handful);
  server.Kill();
  server.Restart();
  const Json::Value again = Validate(me, receipt);
  EXPECT_EQ(again["rewards"].Size(), 0);
  EXPECT_TRUE(again["message"].IsNull() && again["receiptData"].Size() == 1) << "it can be used up";
  EXPECT_FALSE(Validate(LogIn("another device"), receipt)["message"]["error"].IsNull());
}

// Two devices may sell the same thing at the same time.
TEST_F(ReceiptTest, WhoHasPaidTwiceIsGivenTwice) {
  for (const std::string& product : {std::string("ostrel.parcel.traveller"), handful}) {
    for (const char* order : {"first", "second"})
      EXPECT_GT(Validate(me, Receipt(product + order, product, key))["rewards"].Size(), 0) << product;
  }
}

TEST_F(ReceiptTest, WhatIsNotGenuineBringsNothing) {
  EXPECT_EQ(Validate(me, Receipt("order-1", handful, key))["rewards"].Size(), 1);
  std::string forged = Receipt("order-2", handful, key);
  forged.replace(forged.find("handful"), 7, "chest");
  for (const std::string& receipt :
       {forged, Receipt("order-3", handful, std::string(32, 'x')),
        Receipt("order-4", "ostrel.everything", key), std::string("{}"), std::string("no receipt")}) {
    const Json::Value result = Validate(me, receipt);
    EXPECT_EQ(result["rewards"].Size(), 0) << receipt;
    EXPECT_FALSE(result["message"]["error"].IsNull()) << receipt;
  }
}

}  // namespace
