#include "server/Player.h"

#include <random>

#include "server/Campaigns.h"
#include "server/Feature.h"

namespace {

constexpr int64_t mostOfAnything = 999999999999999;
constexpr int64_t mostOfAnItem = std::numeric_limits<int32_t>::max();  // the client counts things in 32 bits

// Columns of a player level's row.
enum LevelColumn { HeroLevelCap, EnergySoft, EnergyHard, StaminaSoft, StaminaHard, TotalXP, XPToLevel };

Json::Value LevelRow(const Content& content, int32_t level) {
  const Json::Value rows = content.Table("HeroLevelCost")["PlayerLevel"];
  return level >= 1 && level <= rows.Size() ? rows[level - 1] : Json::Value();
}

void Count(const Json::Value& counts, std::string_view id, int64_t amount) {
  counts.SetItem(id, std::min(counts[id].AsLong() + amount, mostOfAnItem));
}

std::mt19937_64& Dice() {
  static std::mt19937_64 generator{std::random_device()()};
  return generator;
}

std::string RewardType(const std::string& category) {
  constexpr std::string_view known[] = {"Currency", "Shard", "Material", "XPItem", "Character"};
  return std::ranges::find(known, category) != std::end(known) ? category : "";
}

// If the content makes another currency refill, it begins with what the player has at that time.
Json::Value RefillsFromNow(const Player& player) {
  const Json::Value since = Json::Value::Object();
  for (const auto& [currency, rule] : player.Design().Table("CurrencyRecharge").Members())
    since.SetItem(currency, player.Now());
  return Json::Value::Object({{"ProfileData", Json::Value::Object({{"CurrenciesLastUpdate", since}})}});
}

const Feature feature({.name = "Refills", .initial = RefillsFromNow});

}  // namespace

std::chrono::year_month_day DateOf(int64_t unixTime) {
  return std::chrono::floor<std::chrono::days>(std::chrono::sys_seconds(std::chrono::seconds(unixTime)));
}

Json::Value RewardOf(const Content& content, const Json::Value& lootEntry) {
  const std::string type = RewardType(content.CategoryOf(lootEntry["item"].View()));
  if (type.empty()) return {};
  return Json::Value::Object({{"ID", lootEntry["item"]},
                              {"Type", type},
                              {"Amount", lootEntry["amount"].AsLong()},
                              {"Rank", lootEntry["rank"].AsInt()}});
}

Json::Value PromiseOf(const Content& content, std::string_view table) {
  const Json::Value loot = content.Record("LootTable", table), rewards = Json::Value::Array();
  for (const Json::Value entry : loot["itemsAndWeights"].Elements()) {
    if (const Json::Value reward = RewardOf(content, entry); !reward.IsNull()) rewards.Append(reward);
  }
  for (const Json::Value more : loot["AdditionalRolls"].Elements()) {
    for (const Json::Value reward : PromiseOf(content, more.View()).Elements()) rewards.Append(reward);
  }
  return rewards;
}

bool IsSameThing(const Json::Value& reward, const Json::Value& other) {
  return reward["ID"].View() == other["ID"].View() && reward["Type"].View() == other["Type"].View() &&
         reward["Rank"].AsInt() == other["Rank"].AsInt();
}

Json::Value NewHero(const Content& content, const std::string& id, std::string_view prototype, int32_t rank,
                    int64_t now) {
  const Json::Value ranks = content.Table("HeroStats")[prototype], gear = Json::Value::Object();
  const int32_t level = rank < ranks.Size() ? ranks[rank]["MinLevel"].AsInt() : 1;
  for (const Json::Value piece : content.Table("CharacterGear")[prototype].Elements())
    gear.SetItem(piece.View(), 1);
  return Json::Value::Object({{"ID", id},
                              {"ProtoID", prototype},
                              {"PrestigeCount", 0},
                              {"Rank", rank},
                              {"XP", 0},
                              {"Level", std::max(level, 1)},
                              {"Gear", gear},
                              {"GearLevel", 1},
                              {"AscendedTalentPoints", 0},
                              {"SkinName", ""},
                              {"LastUpdated", now},
                              {"LastBattle", 0},
                              {"MoveUpgrades", Json::Value::Array()},
                              {"TrainedAbilities", Json::Value::Array()}});
}

Player::Player(std::string id, Json::Value state, const Content& content, int64_t now)
    : _id(std::move(id)), _state(std::move(state)), _content(content), _now(now) {}

Json::Value Player::Hidden(const char* member) const {
  const Json::Value hidden = _state["Hidden"];
  if (!hidden[member].IsObject()) hidden.SetItem(member, Json::Value::Object());
  return hidden[member];
}

Json::Value Player::Hero(std::string_view id) const {
  for (const Json::Value hero : User()["CharacterData"]["OwnedCharacters"].Elements()) {
    if (hero["ID"].View() == id) return hero;
  }
  return {};
}

Json::Value Player::HeroOfKind(std::string_view prototype) const {
  for (const Json::Value hero : User()["CharacterData"]["OwnedCharacters"].Elements()) {
    if (hero["ProtoID"].View() == prototype) return hero;
  }
  return {};
}

// The hero's rank and the player's level both limit the hero's level.
int32_t Player::MaxHeroLevel(const Json::Value& hero) const {
  const Json::Value ranks = _content.Table("HeroStats")[hero["ProtoID"].View()];
  const int32_t rank = hero["Rank"].AsInt();
  const int32_t ofRank = rank < ranks.Size() ? ranks[rank]["MaxLevel"].AsInt() : 0;
  return std::min(ofRank, LevelRow(_content, Level())[HeroLevelCap].AsInt());
}

Player::Team Player::TeamAt(int64_t index) const {
  for (const Json::Value team : User()["SuperteamData"]["Teams"].Elements()) {
    if (team["Index"].AsLong() != index) continue;
    const Json::Value heroes = Json::Value::Array();
    for (const Json::Value id : team["Heroes"].Elements()) {
      if (const Json::Value owned = Hero(id.View()); !owned.IsNull()) heroes.Append(owned);
    }
    if (heroes.IsEmpty()) throw Refusal("This team has no heroes");
    return {team["Heroes"], heroes};
  }
  throw Refusal("There is no such team");
}

// --- wallet

int64_t Player::RefillLimit(std::string_view currency) const {
  const Json::Value row = LevelRow(_content, Level());
  if (currency == "Energy") return row[EnergySoft].AsLong();
  if (currency == "Stamina") return row[StaminaSoft].AsLong();
  return _content.Table("CurrencyRecharge")[currency]["rechargeLimit"].AsLong();
}

Player::Settled Player::Settle(std::string_view currency) const {
  const int64_t amount = Data()["Currencies"][currency].AsLong();
  const Json::Value rule = _content.Table("CurrencyRecharge")[currency];
  const double gain = rule["rechargeAmount"].AsFloat(), tick = std::max(rule["rechargeTick"].AsFloat(), 1.0f);
  const int64_t limit = gain > 0 ? RefillLimit(currency) : 0;
  if (amount >= limit) return {amount, _now};

  const int64_t since = Data()["CurrenciesLastUpdate"][currency].AsLong();
  const auto refilled =
      static_cast<int64_t>(std::floor(static_cast<double>(std::max(_now - since, int64_t{0})) * gain / tick));
  if (amount + refilled >= limit) return {limit, _now};
  // The time that has passed towards the next point is kept, without giving away parts of a second.
  return {amount + refilled,
          since + static_cast<int64_t>(std::ceil(static_cast<double>(refilled) * tick / gain))};
}

int64_t Player::Amount(std::string_view currency) const {
  return Settle(currency).amount;
}

void Player::Store(std::string_view currency, int64_t amount, int64_t time) {
  Data()["Currencies"].SetItem(currency, amount);
  if (!_content.Table("CurrencyRecharge")[currency].IsNull())
    Data()["CurrenciesLastUpdate"].SetItem(currency, time);
}

void Player::Add(std::string_view currency, int64_t amount) {
  if (amount < 0) throw std::invalid_argument("a negative amount is paid, not added");
  const Settled now = Settle(currency);
  Store(currency, std::min(now.amount + amount, mostOfAnything), now.time);
}

Json::Value Player::PriceOf(std::string_view costId) const {
  const Json::Value cost = _content.Table("Costs")[costId];
  if (cost.IsNull() && !costId.empty()) throw std::runtime_error("there is no cost " + std::string(costId));
  return ByCurrency(cost);
}

Json::Value Player::ByCurrency(const Json::Value& cost) const {
  const Json::Value price = Json::Value::Object();
  for (const auto& [member, amount] : cost.Members()) {
    if (!amount.IsInt() || amount.AsInt() < 0) continue;
    const std::string currency = member == "currencyValue" ? cost["currencyId"].Text() : std::string(member);
    // A tax is a share of what the player holds.
    const double tax = static_cast<double>(Amount(currency)) * cost["Tax"][currency].AsFloat() / 100;
    price.SetItem(currency, static_cast<int32_t>(std::min(std::floor(amount.AsInt() + tax), 2147483647.0)));
  }
  return price;
}

void Player::Pay(const Json::Value& cost) {
  for (const auto& [currency, price] : cost.Members()) {
    if (price.AsLong() < 0 || Amount(currency) < price.AsLong())
      throw Refusal("There is not enough " + std::string(currency));
  }
  for (const auto& [currency, price] : cost.Members()) {
    const Settled now = Settle(currency);
    Store(currency, now.amount - price.AsLong(), now.time);
  }
}

// --- rewards

void Player::Grant(const Json::Value& reward) {
  const std::string_view type = reward["Type"].View(), id = reward["ID"].View();
  const int64_t amount = std::clamp(reward["Amount"].AsLong(), int64_t{0}, mostOfAnything);
  const Json::Value inventory = User()["InventoryData"];
  if (type == "Currency") {
    const Json::Value currency = _content.Record("Currency", id);
    if (currency.IsNull()) throw std::runtime_error("a reward in the unknown currency " + std::string(id));
    Add(currency["typeName"].View(), amount);
  } else if (type == "Trophy") {
    Add("VictoryPoints", amount);
  } else if (type == "XP") {
    GainXP(amount);
  } else if (type == "Shard") {
    Count(inventory["Shards"], id, amount);
  } else if (type == "XPItem") {
    Count(inventory["XPItems"], id, amount);
  } else if (type == "Material") {
    GrantMaterial(id, reward["Rank"].AsInt(), amount);
  } else if (type == "Character") {
    GrantHero(id, std::max(reward["Rank"].AsInt(), 1));
  } else {
    throw std::runtime_error("a reward of the unknown type \"" + std::string(type) + "\"");
  }
}

void Player::GrantMaterial(std::string_view id, int32_t rank, int64_t amount) {
  const Json::Value materials = User()["InventoryData"]["GearMaterials"];
  for (const Json::Value owned : materials.Elements()) {
    if (owned["ID"].View() == id && owned["RK"].AsInt() == rank) return Count(owned, "NUM", amount);
  }
  materials.Append(Json::Value::Object({{"ID", id}, {"RK", rank}, {"NUM", std::min(amount, mostOfAnItem)}}));
}

void Player::Take(const Json::Value& item) {
  const std::string_view type = item["Type"].View(), id = item["ID"].View();
  const int64_t amount = item["Amount"].AsLong();
  const Json::Value inventory = User()["InventoryData"];
  const auto lower = [&](const Json::Value& place, std::string_view member) {
    const int64_t held = place[member].AsLong();
    if (amount < 0 || held < amount) throw Refusal("There is not enough " + std::string(id));
    place.SetItem(member, held - amount);
  };
  if (amount == 0) return;
  if (type == "Shard") return lower(inventory["Shards"], id);
  if (type == "XPItem") return lower(inventory["XPItems"], id);
  for (const Json::Value owned : inventory["GearMaterials"].Elements()) {
    if (owned["ID"].View() == id && owned["RK"].AsInt() == item["Rank"].AsInt()) return lower(owned, "NUM");
  }
  throw Refusal("There is no " + std::string(id));
}

void Player::GrantHero(std::string_view prototype, int32_t rank) {
  const Json::Value ranks = _content.Table("HeroStats")[prototype];
  // Players who already have the hero get the shards that would have unlocked it.
  if (!HeroOfKind(prototype).IsNull()) {
    const Json::Value unlocked = ranks.IsEmpty() ? Json::Value() : ranks[0];
    return Count(User()["InventoryData"]["Shards"], unlocked["RankUpItem"].View(),
                 unlocked["RankUpItemQty"].AsLong());
  }
  const Json::Value heroes = User()["CharacterData"]["OwnedCharacters"];
  // A battle in the arena tells the heroes of both players apart only by this id.
  const std::string id = _id + "-" + std::to_string(heroes.Size() + 1);
  heroes.Append(NewHero(_content, id, prototype, rank, _now));
}

// XP is counted from the beginning of the level.
void Player::GainXP(int64_t amount) {
  // A new level raises the refill limit, but only from now on.
  for (const auto& [currency, rule] : _content.Table("CurrencyRecharge").Members()) {
    const Settled now = Settle(currency);
    Store(currency, now.amount, now.time);
  }
  int64_t xp = std::min(Data()["XP"].AsLong() + amount, mostOfAnything);
  int32_t level = Level();
  while (!LevelRow(_content, level + 1).IsNull() && xp >= LevelRow(_content, level)[XPToLevel].AsLong()) {
    xp -= LevelRow(_content, level)[XPToLevel].AsLong();
    ++level;
    _levelledUp = true;
  }
  Data().SetItem("XP", xp);
  if (level == Level()) return;
  Data().SetItem("Level", level);
  Store("Energy", std::max(Amount("Energy"), RefillLimit("Energy")), _now);
}

Json::Value Player::GrantLoot(std::string_view table) {
  const Json::Value rewards = Json::Value::Array();
  const Json::Value loot = _content.Record("LootTable", table);
  int64_t weights = 0;
  for (const Json::Value entry : loot["itemsAndWeights"].Elements()) weights += entry["weight"].AsLong();
  for (int32_t roll = 0; weights > 0 && roll < loot["RollCount"].AsInt(); ++roll) {
    int64_t rolled = Roll(weights);
    for (const Json::Value entry : loot["itemsAndWeights"].Elements()) {
      rolled -= entry["weight"].AsLong();
      if (rolled >= 0) continue;
      if (const Json::Value reward = RewardOf(_content, entry); !reward.IsNull()) rewards.Append(reward);
      break;
    }
  }
  for (const Json::Value reward : rewards.Elements()) Grant(reward);
  for (const Json::Value more : loot["AdditionalRolls"].Elements()) {
    for (const Json::Value reward : GrantLoot(more.View()).Elements()) rewards.Append(reward);
  }
  return rewards;
}

Json::Value Player::GrantPrize(int64_t xp, std::string_view lootTable) {
  const Json::Value rewards = Json::Value::Array();
  if (xp > 0) {
    GainXP(xp);
    rewards.Append(Json::Value::Object({{"ID", ""}, {"Type", "XP"}, {"Amount", xp}, {"Rank", 0}}));
  }
  for (const Json::Value reward : GrantLoot(lootTable).Elements()) rewards.Append(reward);
  return rewards;
}

int64_t Player::Roll(int64_t below) {
  return std::uniform_int_distribution<int64_t>(0, below - 1)(Dice());
}

void Player::SeedRolls(uint64_t seed) {
  Dice().seed(seed);
}

// --- battles

void Player::BeginBattle(const std::string& id, const Json::Value& battle) {
  User().SetItem("BattleInstances", Json::Value::Array({battle}));
  Data().SetItem("PvEBattleID", id);
}

Json::Value Player::EndBattle(std::string_view id) {
  const Json::Value battles = User()["BattleInstances"];
  for (int32_t i = 0; i < battles.Size(); ++i) {
    if (battles[i]["ID"].View() != id) continue;
    if (Data()["PvEBattleID"].View() == id) Data().SetItem("PvEBattleID", "");
    return battles.Remove(i);
  }
  return {};
}

// --- missions and flags

void Player::Alert(std::string_view mission, std::string_view code) {
  _alerts.Append(Json::Value::Object({{"missionProtoID", mission}, {"alertCode", code}}));
}

void Player::MarkAsSeen(std::string_view flag) {
  if (!HasSeen(flag)) Data()["SeenFlags"].Append(flag);
}

// --- a new player

Json::Value Player::Make(const std::string& id, const Json::Value& profile, const Content& content,
                         int64_t now) {
  const auto object = [](std::initializer_list<Json::Member> members = {}) {
    return Json::Value::Object(members);
  };
  const auto list = [](const Json::Value& given) { return given.IsArray() ? given : Json::Value::Array(); };

  const Json::Value data = object({{"Name", profile["Name"].Text()},
                                   {"Level", std::max(profile["Level"].AsInt(), 1)},
                                   {"XP", 0},
                                   {"Currencies", object()},
                                   {"CurrenciesLastUpdate", object()},
                                   {"SeenFlags", list(profile["SeenFlags"])},
                                   {"UnlockedRooms", list(profile["UnlockedRooms"])},
                                   {"Upgrades", object()},
                                   {"UpgradeTimers", object()},
                                   {"StorePurchaseLimits", object()},
                                   {"StoreRefreshData", object()},
                                   {"SeenStoreToday", true},
                                   {"PvEBattleID", ""},
                                   {"RateMeLastSeen", 0},
                                   {"NoMoreRateMe", false},
                                   {"RateMeiOSNativeCount", 0},
                                   {"RateMeiOSNativeViews", Json::Value::Array()},
                                   {"RateMeiOSNativeForceShowFlag", false},
                                   {"ExperimentData", object()},
                                   {"TollanID", ""},
                                   {"MajorUpdate", 0},
                                   {"LatestGDPRData", object({{"1a", "N"}, {"1b", "N"}})},
                                   {"ToSAcceptanceTs", profile["AcceptedTerms"].AsBoolean() ? now : 0}});
  const Json::Value user = object(
      {{"id", id},
       {"Meta", object({{"Version", 1}})},
       {"AllowLocalBundles", true},
       {"ProfileData", data},
       {"InventoryData",
        object({{"Shards", object()}, {"XPItems", object()}, {"GearMaterials", Json::Value::Array()}})},
       {"CharacterData", object({{"OwnedCharacters", Json::Value::Array()}})},
       {"BattleInstances", Json::Value::Array()}});

  const Json::Value state = object({{"User", user}, {"Hidden", object()}});
  Player player(id, state, content, now);
  for (const auto& [key, currency] : content.Records("Currency").Members())
    player.Store(currency["typeName"].View(), currency["initialAmount"].AsLong(), now);
  for (const auto& [currency, amount] : profile["Currencies"].Members())
    player.Store(currency, amount.AsLong(), now);
  for (const Json::Value reward : profile["Rewards"].Elements()) player.Grant(reward);
  const Json::Value ownable = content.Table("CharacterIndex")["OwnableCharacters"];
  const int32_t rank = std::max(profile["Rank"].AsInt(), 1);
  for (int32_t i = 0; i < std::min(profile["Heroes"].AsInt(), ownable.Size()); ++i) {
    if (player.HeroOfKind(ownable[i].View()).IsNull()) player.GrantHero(ownable[i].View(), rank);
    const Json::Value hero = player.HeroOfKind(ownable[i].View());
    if (profile.Has("HeroLevel")) hero.SetItem("Level", profile["HeroLevel"]);
  }
  Feature::Complete(player);
  WinFirstBattles(player, profile["Won"].AsInt());
  return state;
}
