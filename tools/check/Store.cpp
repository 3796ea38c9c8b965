#include "game/data/records/Reward.h"
#include "tools/check/ContentReading.h"

namespace {

void CheckOffer(ContentReading& content, const Json::Value& offer) {
  for (const char* key : {"Title", "Description", "LookInDescription"}) content.NamesIn(offer, key, "text");
  content.NamesIn(offer, "Sprite", "sprite");
  content.Costs(offer, "costs");
  content.Read<std::vector<Reward>>(offer, "Rewards");
  content.In(offer, "LookIn", [&](const Json::Value& insides) {
    content.Each(insides, [&](const Json::Value& inside) {
      content.NamesIn(inside, "LoottableId", "LootTable");
      content.NamesIn(inside, "LoottableText", "text");
    });
  });
}

const Check check([](ContentReading& content) {
  content.Each(content.Open("StoreOffers"), [&](const Json::Value& offer) { CheckOffer(content, offer); });
});

}  // namespace
