#include "server/Controller.h"
#include "server/Store.h"

namespace {

Json::Value GetOffers(Call& call) {
  return Store(call.player).Offers();
}

// A drawn reward must be the one that the player was shown.
void CheckDrawnReward(const Call& call, const Json::Value& drawn) {
  if (drawn.IsNull()) return;
  if (call.body["RewardID"].Text() != drawn["ID"].View() ||
      call.body["RewardType"].Text() != drawn["Type"].View() ||
      call.body["RewardRank"].Int() != drawn["Rank"].AsInt() ||
      call.body["RewardAmount"].Int() != drawn["Amount"].AsInt())
    throw Refusal("The offer has changed");
}

Json::Value PurchaseProduct(Call& call) {
  const Store store(call.player);
  const std::string offer = call.body["offerId"].Text();
  CheckDrawnReward(call, store.DrawnReward(offer));
  call.Pay(store.PriceOf(offer), "costs");
  return store.Deliver(offer);
}

Json::Value RefreshOffers(Call& call) {
  const Store store(call.player);
  const std::string tab = call.body["Tab"].Text();
  call.Pay(store.RefreshPrice(tab));
  store.Refresh(tab);
  return store.Offers();
}

Json::Value GetPackLookInById(Call& call) {
  return Store(call.player).LookInto(call.body["id"].Text());
}

Json::Value SetSeenStoreToday(Call& call) {
  call.player.Hidden("Store").SetItem("SeenOn", StartOfDay(call.now));
  call.player.Data().SetItem("SeenStoreToday", true);
  return Done();
}

// --- buying what the player lacks for something, without a visit to the market

struct Inline {
  std::string item, type;
  int32_t amount, rank;
  Json::Value price;

  Json::Value Told() const {
    const auto [currency, cost] = *price.Members().begin();
    return Json::Value::Object({{"success", true},
                                {"gameItemProtoId", item},
                                {"gameItemType", type},
                                {"requiredAmount", amount},
                                {"costType", currency},
                                {"costAmount", cost},
                                {"rank", rank}});
  }
};

Inline ReadInline(const Call& call, const char* itemMember) {
  constexpr int32_t most = 1000000;
  Inline wanted{.item = call.body[itemMember].Text(),
                .type = call.body["gameItemType"].Text(),
                .amount = call.body["requiredAmount"].Int(1, most),
                .rank = call.body["rank"].Or(-1).Int(-1, 100)};
  wanted.price = Store(call.player).InlinePrice(wanted.item, wanted.amount, wanted.rank);
  if (wanted.price.IsNull() || call.content.CategoryOf(wanted.item) != wanted.type)
    throw Refusal("Nobody at the market has any of that.");
  return wanted;
}

Json::Value GetInlinePurchaseCost(Call& call) {
  return ReadInline(call, "protoIdToPurchase").Told();
}

Json::Value ProceedInlinePurchase(Call& call) {
  const Inline wanted = ReadInline(call, "gameItemProtoId");
  const Json::Value told = wanted.Told();
  if (call.body["protoIdToSpend"].Text() != told["costType"].View() ||
      call.body["amountToSpend"].Int() != told["costAmount"].AsInt())
    throw Refusal("The price has changed. Nothing has been spent.");
  call.player.Pay(wanted.price);
  if (wanted.type == "Currency") {
    call.player.Add(call.content.Record("Currency", wanted.item)["typeName"].View(), wanted.amount);
  } else {
    call.player.Grant(Json::Value::Object(
        {{"ID", wanted.item}, {"Type", wanted.type}, {"Amount", wanted.amount}, {"Rank", wanted.rank}}));
  }
  return told;
}

// Finds the cheapest of the named offers that contains enough of a currency.
Json::Value GetCheapestEnergyPackFromCurrency(Call& call) {
  constexpr int32_t mostOffers = 200;
  const std::string currency = call.body["currencyToLookUp"].Text();
  const int32_t required = call.body["requiredAmount"].Int();
  const Json::Value offers = Store(call.player).Offers();
  Json::Value best;
  const auto costOf = [](const Json::Value& offer) {
    return (*offer["costs"].Members().begin()).value.AsLong();
  };
  for (const Input& id : call.body["offerIDs"].List(mostOffers)) {
    for (const Json::Value offer : offers.Elements()) {
      const Json::Value reward = offer["Rewards"].IsEmpty() ? Json::Value() : offer["Rewards"][0];
      if (offer["id"].View() != id.Text() || offer["costs"].IsEmpty() ||
          reward["Amount"].AsLong() < required ||
          call.content.Record("Currency", reward["ID"].View())["typeName"].View() != currency)
        continue;
      if (best.IsNull() || costOf(offer) < costOf(best)) best = offer;
    }
  }
  if (best.IsNull()) throw Refusal("Nobody at the market has so much of that.");
  return Json::Value::Object(
      {{"success", true}, {"offer", best}, {"reward", best["Rewards"][0]}, {"requiredAmount", required}});
}

const Controller controller("StoreController",
                            {{"GetOffers", GetOffers},
                             {"PurchaseProduct", PurchaseProduct},
                             {"RefreshOffers", RefreshOffers},
                             {"GetPackLookInById", GetPackLookInById, Reply::Plain},
                             {"SetSeenStoreToday", SetSeenStoreToday},
                             {"GetInlinePurchaseCost", GetInlinePurchaseCost, Reply::Plain},
                             {"ProceedInlinePurchase", ProceedInlinePurchase},
                             {"GetCheapestEnergyPackFromCurrency", GetCheapestEnergyPackFromCurrency,
                              Reply::Plain}});

}  // namespace
