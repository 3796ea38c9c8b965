#include "game/data/records/Reward.h"
#include "tools/check/ContentReading.h"

namespace {

void CheckOffer(ContentReading& content, const Json::Value& offer) {
  for (const char* key : {"Title", "Description", "MarketingText", "LookInDescription", "LookInMarketing"})
    content.NamesIn(offer, key, "text");
  content.NamesIn(offer, "Sprite", "sprite");
  content.NamesIn(offer, "Pool", "LootTable");
  content.Expect(!offer["costs"].IsEmpty() == offer["IAPPackageId"].IsEmpty(),
                 "an offer is paid either with currencies or with real money");
  content.Costs(offer, "costs");
  if (offer.Has("Rewards")) content.Read<std::vector<Reward>>(offer, "Rewards");
  content.In(offer, "LookIn", [&](const Json::Value& insides) {
    content.Each(insides, [&](const Json::Value& inside) {
      content.NamesIn(inside, "LoottableId", "LootTable");
      content.NamesIn(inside, "LoottableText", "text");
    });
  });
}

void CheckRefreshes(ContentReading& content, const Json::Value& ladder) {
  content.Expect(!ladder.IsEmpty(), "a ladder needs a step");
  content.Each(ladder, [&](const Json::Value& step) { content.NamesIn(step, "CurrencyId", "Currency"); });
}

const Check check([](ContentReading& content) {
  content.Each(content.Open("StoreRefreshes"),
               [&](const Json::Value& ladder) { CheckRefreshes(content, ladder); });
  content.Each(content.Open("StoreOffers"), [&](const Json::Value& offer) { CheckOffer(content, offer); });
});

}  // namespace
