#include "server/Store.h"

#include <cmath>

#include "server/Feature.h"

namespace {

constexpr int64_t secondsPerHour = 3600;
constexpr int64_t never = INT64_MAX / 2;  // as seconds from now
constexpr const char* firstPurchaseFlag = "FTUE_FirstPurchase";
constexpr std::string_view forTheServer[] = {"Pool", "HoursOnSale", "FirstIsFree"};

int64_t HoursOnSale(const Player& player, const Json::Value& offer) {
  if (!offer["Pool"].IsString()) return offer["HoursOnSale"].AsLong();
  return std::max<int64_t>(player.Design().Setting("StoreSocialTabRollOver", 4).AsLong(), 1);
}

// Some seconds later than the player is told.
bool IsOver(const Player& player, const Json::Value& specialOffer) {
  const int64_t grace = player.Design().Setting("specialOfferExpireGracePeriod", 15).AsLong();
  return player.Now() > specialOffer["expireTimestamp"].AsLong() + grace;
}

// A new hero is reported by its id among the player's heroes, so that the client finds it.
Json::Value GiveHero(Player& player, const Json::Value& reward) {
  const std::string_view prototype = reward["ID"].View();
  const bool isNew = player.HeroOfKind(prototype).IsNull();
  player.Grant(reward);
  const Json::Value ranks = player.Design().Table("HeroStats")[prototype];
  return Json::Value::Object({{"ID", isNew ? player.HeroOfKind(prototype)["ID"] : ranks[0]["RankUpItem"]},
                              {"Type", isNew ? "Hero" : "Shard"},
                              {"Amount", isNew ? 1 : ranks[0]["RankUpItemQty"].AsLong()},
                              {"Rank", 0}});
}

Json::Value Give(Player& player, const Json::Value& reward) {
  if (reward["Type"].View() == "Character") return GiveHero(player, reward);
  player.Grant(reward);
  return reward;
}

Json::Value NoSpecialOffers(const Player&) {
  return Json::Value::Object({{"SpecialOfferData", Json::Value::Object()}});
}

const Feature feature({.name = "Store", .initial = NoSpecialOffers, .catchUp = [](Call& call) {
                         Store(call.player).CatchUp();
                       }});

}  // namespace

// --- the offers

Json::Value Store::Find(std::string_view offer) const {
  for (const Json::Value one : _player.Design().Table("StoreOffers").Elements()) {
    if (one["id"].View() == offer) return one;
  }
  throw Refusal("There is no such offer");
}

Json::Value Store::Offers() const {
  const Json::Value offers = Json::Value::Array();
  for (const Json::Value offer : _player.Design().Table("StoreOffers").Elements()) {
    offers.Append(ForPlayer(offer));
  }
  return offers;
}

Json::Value Store::ForPlayer(const Json::Value& offer) const {
  const Json::Value shown = Json::Factory::Clone(offer);
  for (const std::string_view member : forTheServer) shown.Remove(member);
  if (const Json::Value drawn = DrawnReward(offer["id"].View()); !drawn.IsNull()) {
    shown.SetItem("Rewards", Json::Value::Array({drawn}));
    shown.SetItem("IsRandomizedOffer", true);
  } else if (const int64_t length = HoursOnSale(_player, offer) * secondsPerHour; length > 0) {
    const int64_t start = _player.Now() - _player.Now() % length;
    shown.SetItem("StartTime", start);
    shown.SetItem("StopTime", start + length);
  }
  if (IsKnown(offer["SpecialOfferId"].View())) shown.SetItem("SpecialOfferViewCooldown", never);
  return shown;
}

// The game shows a special offer by itself when it begins. Later the player finds it by its sign in the hub.
bool Store::IsKnown(std::string_view special) const {
  constexpr int64_t aWhile = 600;
  const Json::Value held = _player.User()["SpecialOfferData"][special];
  for (const Json::Value design : _player.Design().Table("SpecialOffers").Elements()) {
    const int64_t begun = held["expireTimestamp"].AsLong() - design["Hours"].AsLong() * secondsPerHour;
    if (design["Id"].View() == special) return !held.IsNull() && _player.Now() > begun + aWhile;
  }
  return false;
}

bool Store::IsOnOffer(const Json::Value& offer) const {
  const std::string_view id = offer["id"].View();
  if (const Json::Value special = offer["SpecialOfferId"]; !special.IsEmpty()) {
    const Json::Value held = _player.User()["SpecialOfferData"][special.View()];
    if (held.IsNull() || IsOver(_player, held) || IndexOf(held["purchases"], id) >= 0) return false;
  }
  const int64_t end = offer["StopTime"].AsLong(), limit = offer["PurchaseLimit"].AsLong();
  return (end <= 0 || _player.Now() < end) &&
         (limit <= 0 || _player.Data()["StorePurchaseLimits"][id].AsLong() < limit);
}

bool Store::IsFirstPurchase(const Json::Value& offer) const {
  return offer["FirstIsFree"].AsBoolean() && !_player.HasSeen(firstPurchaseFlag);
}

Json::Value Store::PriceOf(std::string_view id) const {
  const Json::Value offer = Find(id);
  if (!offer["IAPPackageId"].IsEmpty()) throw Refusal("This is paid with real money");
  if (!IsOnOffer(offer)) throw Refusal("This is sold out");
  return IsFirstPurchase(offer) ? Json::Value::Object() : _player.ByCurrency(offer["costs"]);
}

std::string Store::OfferOfProduct(std::string_view sku) const {
  for (const Json::Value offer : _player.Design().Table("StoreOffers").Elements()) {
    if (!sku.empty() && offer["IAPPackageId"].View() == sku) return offer["id"].Text();
  }
  return "";
}

// --- the contents of an offer

Json::Value Store::Deliver(std::string_view id) const {
  const Json::Value offer = Find(id), drawn = DrawnReward(id), rewards = Json::Value::Array();
  const bool isFirst = IsFirstPurchase(offer);
  for (const Json::Value reward :
       (drawn.IsNull() ? offer["Rewards"] : Json::Value::Array({drawn})).Elements())
    rewards.Append(Give(_player, reward));
  for (const Json::Value inside : offer["LookIn"].Elements()) {
    for (const Json::Value reward : _player.GrantLoot(inside["LoottableId"].View()).Elements())
      rewards.Append(reward);
  }

  const Json::Value counts = _player.Data()["StorePurchaseLimits"];
  counts.SetItem(id, counts[id].AsInt() + 1);
  const Json::Value special = _player.User()["SpecialOfferData"][offer["SpecialOfferId"].View()];
  if (special.IsObject()) special["purchases"].Append(id);
  if (isFirst) _player.MarkAsSeen(firstPurchaseFlag);
  _player.Hidden("Store").SetItem("IsCustomer", true);
  StartSpecialOffers();
  return rewards;
}

Json::Value Store::LookInto(std::string_view id) const {
  const Json::Value tables = Json::Value::Array();
  for (const Json::Value inside : Find(id)["LookIn"].Elements()) {
    const Json::Value rewards = Json::Value::Array();
    const Json::Value loot = _player.Design().Record("LootTable", inside["LoottableId"].View());
    for (const Json::Value entry : loot["itemsAndWeights"].Elements()) {
      if (const Json::Value reward = RewardOf(_player.Design(), entry); !reward.IsNull())
        rewards.Append(reward);
    }
    tables.Append(rewards);
  }
  return tables;
}

// --- drawing rewards

Json::Value Store::DrawnReward(std::string_view id) const {
  return _player.Hidden("Store")["Drawn"][id];
}

// Avoids everything that other offers have now or had before, if the pool is large enough.
void Store::Draw(const Json::Value& offer, const Json::Value& before) const {
  constexpr int32_t tries = 20;
  const Json::Value hidden = _player.Hidden("Store");
  if (!hidden["Drawn"].IsObject()) hidden.SetItem("Drawn", Json::Value::Object());
  const Json::Value pool = _player.Design().Record("LootTable", offer["Pool"].View())["itemsAndWeights"];
  const auto isTaken = [&](const Json::Value& reward) {
    for (const Json::Value& list : {hidden["Drawn"], before}) {
      for (const auto& [other, drawn] : list.Members()) {
        if (IsSameThing(drawn, reward)) return true;
      }
    }
    return false;
  };
  int64_t weights = 0;
  for (const Json::Value entry : pool.Elements()) weights += entry["weight"].AsLong();
  for (int32_t i = 0; weights > 0 && i < tries; ++i) {
    int64_t rolled = Player::Roll(weights);
    Json::Value reward;
    for (const Json::Value entry : pool.Elements()) {
      rolled -= entry["weight"].AsLong();
      if (rolled < 0 && reward.IsNull()) reward = RewardOf(_player.Design(), entry);
    }
    if (isTaken(reward) && i + 1 < tries) continue;
    hidden["Drawn"].SetItem(offer["id"].View(), reward);
    break;
  }
  _player.Data()["StorePurchaseLimits"].Remove(offer["id"].View());
}

Json::Value Store::RefreshPrice(std::string_view tab) const {
  const Json::Value ladder = _player.Design().Table("StoreRefreshes")[tab];
  if (ladder.IsEmpty()) throw Refusal("Nothing is drawn there");
  const int32_t used = _player.Data()["StoreRefreshData"][tab].AsInt();
  const Json::Value step = ladder[std::min(used, ladder.Size() - 1)];
  const Json::Value currency = _player.Design().Record("Currency", step["CurrencyId"].View());
  return Json::Value::Object({{currency["typeName"].View(), step["CurrencyValue"].AsLong()}});
}

void Store::Refresh(std::string_view tab) const {
  const Json::Value before = Json::Factory::Clone(_player.Hidden("Store")["Drawn"]);
  for (const Json::Value offer : _player.Design().Table("StoreOffers").Elements()) {
    if (offer["Type"].View() == tab && offer["Pool"].IsString()) Draw(offer, before);
  }
  const Json::Value used = _player.Data()["StoreRefreshData"];
  used.SetItem(tab, used[tab].AsInt() + 1);
}

// --- the price of something that the player lacks

Json::Value Store::InlinePrice(std::string_view item, int32_t amount, int32_t rank) const {
  for (const Json::Value row : _player.Design().Table("InlinePrices").Elements()) {
    if (row["Item"].View() != item || (rank > 0 && row["Rank"].AsInt() != rank)) continue;
    const double price = std::ceil(amount * static_cast<double>(row["Each"].AsFloat()) - 1e-4);
    return Json::Value::Object({{row["Currency"].View(), static_cast<int64_t>(std::max(price, 1.0))}});
  }
  return {};
}

// --- changes over time

void Store::CatchUp() const {
  const Json::Value hidden = _player.Hidden("Store");
  if (!hidden["Periods"].IsObject()) hidden.SetItem("Periods", Json::Value::Object());
  const Json::Value before = Json::Factory::Clone(hidden["Drawn"]);
  bool hasDrawn = false;
  for (const Json::Value offer : _player.Design().Table("StoreOffers").Elements()) {
    const int64_t hours = HoursOnSale(_player, offer);
    if (hours <= 0) continue;
    const std::string_view id = offer["id"].View();
    const int64_t period = _player.Now() / (hours * secondsPerHour);
    if (hidden["Periods"][id].AsLong() == period) continue;
    hidden["Periods"].SetItem(id, period);
    hasDrawn |= offer["Pool"].IsString();
    offer["Pool"].IsString() ? Draw(offer, before)
                             : static_cast<void>(_player.Data()["StorePurchaseLimits"].Remove(id));
  }
  if (hasDrawn) _player.Data().SetItem("StoreRefreshData", Json::Value::Object());

  const int64_t today = StartOfDay(_player.Now());
  if (hidden["SeenOn"].AsLong() != today) _player.Data().SetItem("SeenStoreToday", false);
  for (const std::string& id : _player.User()["SpecialOfferData"].MemberNames()) {
    if (const Json::Value held = _player.User()["SpecialOfferData"]; IsOver(_player, held[id]))
      held.Remove(id);
  }
  if (hidden["IsCustomer"].AsBoolean()) StartSpecialOffers();
}

// Only customers get special offers, one at a time. After its end, an offer pauses for some time.
void Store::StartSpecialOffers() const {
  const Json::Value held = _player.User()["SpecialOfferData"], hidden = _player.Hidden("Store");
  if (!held.IsEmpty()) return;
  if (!hidden["Specials"].IsObject()) hidden.SetItem("Specials", Json::Value::Object());
  for (const Json::Value special : _player.Design().Table("SpecialOffers").Elements()) {
    const std::string_view id = special["Id"].View();
    if (_player.Level() < special["MinLevel"].AsInt() || _player.Now() < hidden["Specials"][id].AsLong())
      continue;
    const int64_t end = _player.Now() + special["Hours"].AsLong() * secondsPerHour;
    held.SetItem(id, Json::Value::Object({{"expireTimestamp", end}, {"purchases", Json::Value::Array()}}));
    hidden["Specials"].SetItem(id, end + special["RestHours"].AsLong() * secondsPerHour);
    return;
  }
}
