// The player's purse: what it holds at this moment, and what things cost.
#include "game/cellar/LoggingManager.h"
#include "game/cellar/ServerTime.h"
#include "game/cellar/Statistics.h"
#include "game/data/records/CurrencyPrototype.h"
#include "game/data/tables/CostManager.h"
#include "game/data/tables/ProgressionDataManager.h"
#include "game/profile/CurrencyRechargeManager.h"
#include "game/profile/Profile.h"

namespace {

constexpr int64_t mostInt64 = std::numeric_limits<int64_t>::max();

// Levels beyond the end of the table use its last row.
PlayerLevel LevelRow(const ProgressionDataManager& progression, int32_t level) {
  const HeroLevelCostData& levels = progression.HeroLevelCostData();
  const auto row = levels.GetPlayerLevelData(std::min(level, levels.PlayerMaxLevel()));
  return row ? *row : PlayerLevel();
}

// No honest player has this much, but an overflow must never turn a fortune into a debt.
int64_t SaturatedSum(int64_t a, int64_t b) {
  int64_t sum = 0;
  if (!__builtin_add_overflow(a, b, &sum)) return sum;
  return b > 0 ? mostInt64 : -mostInt64;
}

int64_t Negated(int64_t amount) {
  return -std::max(amount, -mostInt64);
}

}  // namespace

Profile::Settled Profile::Settle(std::string_view currency) const {
  const int64_t raw = _profileData.GetCurrencyRaw(currency), cap = GetCurrencySoftMax(currency);
  const auto rule = _services.recharges.TryGetRecharge(currency);
  if (cap <= raw || !rule || !rule->Refills()) return {raw, ServerTime::Now};
  const std::optional<int64_t> since = _profileData.GetCurrencyLastUpdate(currency);
  if (!since) return {0, ServerTime::Now};

  const double amount = rule->RechargeAmount, tick = rule->RechargeTick;
  // The server's clock may have been put back meanwhile.
  const auto elapsed = static_cast<double>(std::max(ServerTime::Now - *since, int64_t{0}));
  const double refilled = std::floor(elapsed * amount / tick);
  if (refilled >= static_cast<double>(cap - raw)) return {cap, ServerTime::Now};
  // Time that has passed towards the next unit is kept.
  return {std::max(raw + static_cast<int64_t>(refilled), int64_t{0}),
          *since + static_cast<int64_t>(std::ceil(refilled * tick / amount))};
}

int64_t Profile::GetCurrency(std::string_view currency) const {
  return Settle(currency).amount;
}

int64_t Profile::GetCurrencySoftMax(std::string_view currency, int32_t levelOffset) const {
  const int32_t level = _profileData.Level + levelOffset;
  if (level < 1 || level > GetCurrencyHardMax(currency)) return -1;
  if (currency == Currency::Stamina) return LevelRow(_services.design.progression, level).PvPEnergySoft;
  if (currency == Currency::Energy) return LevelRow(_services.design.progression, level).PvEEnergySoft;
  return _services.recharges.GetRechargeLimitForCurrencyType(currency);
}

int64_t Profile::GetCurrencyHardMax(std::string_view currency) const {
  const int32_t level = _profileData.Level;
  if (currency == Currency::Stamina) return LevelRow(_services.design.progression, level).PvPEnergyHard;
  if (currency == Currency::Energy) return LevelRow(_services.design.progression, level).PvEEnergyHard;
  return Currency::NO_CAP_VALUE;
}

int32_t Profile::GetCurrencyRechargeSeconds(std::string_view currency) const {
  const auto rule = _services.recharges.TryGetRecharge(currency);
  const std::optional<int64_t> since = _profileData.GetCurrencyLastUpdate(currency);
  if (!since || !rule || !rule->Refills()) return 0;
  const auto period = static_cast<int64_t>(std::ceil(double{rule->RechargeTick} / rule->RechargeAmount));
  return static_cast<int32_t>(period - (ServerTime::Now - *since) % period);
}

bool Profile::HasEnoughCurrency(const std::string& currency, int64_t amount) const {
  if (_profileData.Currencies().contains(currency)) return GetCurrency(currency) >= amount;
  LoggingManager::LogWarning("No currency exists in profile named: " + currency);
  return amount <= 0;
}

bool Profile::CanAfford(const std::vector<Currency>& costs) const {
  return std::ranges::all_of(costs, [this](const Currency& cost) { return HasEnoughCurrency(cost); });
}

// --- changes that do not wait for the server

void Profile::Store(const std::string& currency, int64_t amount) {
  // The amount includes what has refilled up to now, so that must not be counted again.
  if (_services.recharges.TryGetRecharge(currency)) {
    _profileData.SetCurrencyLastUpdate(currency, Settle(currency).time);
  }
  _profileData.SetCurrency(currency, amount);
  _events.QueueEvent(CurrencyChangedEventName, currency);
}

bool Profile::TryAddCurrency(const std::string& currency, int64_t amount, bool clamp, int64_t* newValue,
                             const char* source) {
  if (amount < 0) return TryDeductCurrency(currency, Negated(amount), clamp, newValue);
  const int64_t held = GetCurrency(currency);
  const int64_t most = std::max(GetCurrencyHardMax(currency), clamp ? held : 0);  // a gain takes nothing away
  const int64_t sum = SaturatedSum(held, amount), result = clamp ? std::min(sum, most) : sum;
  if (newValue) *newValue = result;
  if (result > most) return false;
  Statistics::Current().AddCurrency(currency, source, "", {},
                                    static_cast<int32_t>(std::min<int64_t>(amount, INT32_MAX)));
  Store(currency, result);
  return true;
}

bool Profile::TryDeductCurrency(const std::string& currency, int64_t amount, bool clamp, int64_t* newValue) {
  if (amount < 0) return TryAddCurrency(currency, Negated(amount), clamp, newValue, "deduct");
  const int64_t rest = SaturatedSum(GetCurrency(currency), -amount);
  const int64_t result = clamp ? std::max(rest, int64_t{0}) : rest;
  if (newValue) *newValue = result;
  if (result < 0) return false;
  Store(currency, result);
  return true;
}

bool Profile::AddCurrencies(const std::vector<Currency>& gains) {
  return std::ranges::all_of(gains,
                             [this](const Currency& gain) { return TryAddCurrency(gain.Type, gain.Value); });
}

bool Profile::DeductCurrencies(const std::vector<Currency>& costs) {
  return std::ranges::all_of(
      costs, [this](const Currency& cost) { return TryDeductCurrency(cost.Type, cost.Value); });
}

// --- costs

std::optional<std::vector<Currency>> Profile::GetCost(std::string_view id) const {
  const auto cost = _services.costs.GetCost(id);
  if (!cost) return std::nullopt;
  std::vector<Currency> list;
  for (const std::string& currency : Currency::AllCurrencies()) {
    int32_t amount = (*cost)[currency];
    if (amount < 0) continue;
    if (const auto tax = cost->Tax.find(currency); tax != cost->Tax.end()) {
      const double share = static_cast<double>(GetCurrency(currency)) * tax->second / 100;
      amount = static_cast<int32_t>(std::min(std::floor(amount + share), 2147483647.0));
    }
    list.push_back({currency, amount});
  }
  return list;
}

std::vector<Currency> Profile::GetCostToRankUpHero(const CharacterInstance& hero) const {
  const auto row = hero.StatsRow(hero.Rank());
  if (!row) return {};
  const auto currency = _services.design.protoDB.GetPrototype<CurrencyPrototype>(row->RankUpCurrency);
  if (!currency) return {};
  return {{currency->TypeName, row->RankUpCost}};
}

int32_t Profile::GetMaxHeroLevel() const {
  return LevelRow(_services.design.progression, _profileData.Level).MaxHeroLevel;
}

// --- upgrades under way

std::vector<std::string> Profile::GetActiveUpgradeIds() const {
  std::vector<std::string> ids;
  for (const auto& [id, end] : _profileData.UpgradeTimers) ids.push_back(id);
  return ids;
}

int64_t Profile::GetUpgradeEndTime(std::string_view upgrade) const {
  return IsBeingUpgraded(upgrade) ? _profileData.UpgradeTimers.at(upgrade) : 0;
}

int64_t Profile::GetUpgradeTimeRemaining(std::string_view upgrade) const {
  return std::max(GetUpgradeEndTime(upgrade) - ServerTime::Now, int64_t{0});
}

std::string Profile::GetTimeRemainingString(int64_t seconds) {
  char text[48];
  std::snprintf(text, sizeof text, "%02lld:%02lld:%02lld", static_cast<long long>(seconds / 3600),
                static_cast<long long>(seconds % 3600 / 60), static_cast<long long>(seconds % 60));
  return text;
}
