// What the player earns and spends, and what the player cannot afford.
#include "game/analytics/events/TrackedEvent.h"
#include "game/common/OstrelApp.h"
#include "game/data/records/ScriptedBattlePrototype.h"
#include "game/profile/InboxMessage.h"
#include "game/profile/Profile.h"

namespace {

using Text = TrackingManager::Text;

const char* CounterOfGain(Text id, int32_t amount) {
  if (id == Currency::PvP || id == Currency::PvPProto) return "third_currency_acquired";
  if (id == Currency::Tempus || id == Currency::TempusProto) return "hard_currency_acquired";
  if (id == Currency::AscensionPoints || id == Currency::AscensionPointsProto) {
    return "ascension_currency_acquired";
  }
  if (id == Currency::Tachyra || id == Currency::AutoResolveTicketProto) return "tachyra_currency_acquired";
  if (id == Currency::VictoryPoints) return amount < 0 ? "trophy_lost" : "trophy_gained";
  return "soft_currency_acquired";
}

void SendGain(TrackedEvent& event, Text id, Text source, Text location) {
  event.Publish("inv", {{"currency_type", id},
                        {"earned_location", location},
                        {"earned_location_type", source},
                        {"earned_target", event.words.n},
                        {"player_level", event.level},
                        {"currency_change", event.words.v}});
  event.PublishWallet().Send();
}

bool IsEnergy(const Currency& cost) {
  return cost.Type == Currency::Energy || cost.Type == Currency::Stamina;
}

const char* CounterOfLack(const Currency& cost) {
  if (cost.Type == Currency::PvP) return "insufficient_third_currency";
  if (cost.Type == Currency::Tempus) return "insufficient_hard_currency";
  return IsEnergy(cost) ? "insufficient_energy" : "insufficient_soft_currency";
}

void PutDownToBattle(TrackedEvent& event, const TrackingManager::TeamScreen& screen,
                     const ProtoDBManager& protoDB) {
  const bool isPvp = !screen.pvpBattleInstanceID.empty();
  event.With({{"scripted_battle_id", screen.scriptedBattleID}, {"is_pvp", isPvp}});
  if (isPvp) {
    event.With({{"pvp_battle_instance_id", screen.pvpBattleInstanceID}});
    event.words.st2 = screen.matchmakingBand;
  } else if (const auto battle = protoDB.GetPrototype<ScriptedBattlePrototype>(screen.scriptedBattleID)) {
    event.words.st2 = battle->ReplacementBattleId;
  }
}

}  // namespace

// --- gains

void TrackingManager::AddItem(Text proto, Text source, int32_t v) {
  TrackedEvent(*this, {"item_acquired", st1Economy, proto, source, v}).Send();
}

void TrackingManager::AddCurrency(Text rewardId, Text st2, Text st3, const Json::Value& extraData,
                                  int32_t v) {
  if (rewardId == Currency::EnergyProto || rewardId == Currency::StaminaProto) return;
  TrackedEvent event(*this, {CounterOfGain(rewardId, v), "INV", st2, st3, v});
  event.With({{"id", rewardId}, {"type", "Currency"}});
  if (!extraData.IsNull()) event.With({{"extra", extraData}});
  SendGain(event, rewardId, st2, st3);
}

void TrackingManager::AddHero(Text proto, Text source, int32_t value, Text location) {
  if (!_app) return;
  const int32_t held = _app->GetProfile().InventoryManager().ShardInventoryData.GetItemStackCount(proto);
  TrackedEvent event(*this, {"character_acquired", "INV", "", "shard", value});
  event.With({{"sub3", source}, {"sub4", location}, {"shard_id", proto}, {"total_shards", held}});
  SendGain(event, proto, source, location);
}

void TrackingManager::AddXPItem(Text proto, Text source, int32_t value, Text location) {
  if (!_app) return;
  const int32_t held = _app->GetProfile().InventoryManager().XPItems.GetItemStackCount(proto);
  TrackedEvent event(*this, {"xp_item_acquired", "INV", "", "xp_item", value});
  event.With({{"sub3", source}, {"sub4", location}, {"item_id", proto}, {"total_xp_items", held}});
  SendGain(event, proto, source, location);
}

void TrackingManager::AddMaterial(Text proto, Text source, int32_t value, int32_t rank, Text location) {
  if (!_app) return;
  const int32_t held = _app->GetProfile().InventoryManager().GearMaterials.GetItemCountForRank(proto, rank);
  TrackedEvent event(*this, {"material_acquired", "INV", "", "material", value});
  event.With({{"sub3", source},
              {"sub4", location},
              {"material_id", proto},
              {"rank", rank},
              {"total_materials", held}});
  SendGain(event, proto, source, location);
}

void TrackingManager::AddRewards(const std::vector<Reward>& rewards, Text source, Text location) {
  for (const Reward& reward : rewards) {
    const auto amount = static_cast<int32_t>(std::clamp<int64_t>(reward.Amount, INT32_MIN, INT32_MAX));
    if (reward.Type == Reward::RewardCurrency) AddCurrency(reward.ID, source, location, {}, amount);
    if (reward.Type == Reward::RewardMaterial) AddMaterial(reward.ID, source, amount, reward.Rank, location);
    if (reward.Type == Reward::RewardShard) AddHero(reward.ID, source, amount, location);
    if (reward.Type == Reward::RewardXp) AddXPItem(reward.ID, source, amount, location);
  }
}

void TrackingManager::TrackLoginBonus(const Json::Value& loginBonusData) {
  const int32_t times = loginBonusData["TimesCollectedThisMonth"].AsInt();
  TrackedEvent(*this, {"login_bonus_acquired", "INV", std::to_string(times), "login_bonus"})
      .With({{"sub1", times},
             {"sub2", "login_bonus"},
             {"sub3", std::to_string(loginBonusData["LastTimeCollected"].AsLong())},
             {"sub4", std::to_string(loginBonusData["LastTimeUpdated"].AsLong())}})
      .Send();
}

void TrackingManager::TrackDailySpin(Costs costs) {
  TrackedEvent::Words words{"daily_spin_collect", "FreeSpin"};
  if (!costs.empty()) words = {words.n, "PaidSpin", costs.front().Type, std::to_string(costs.front().Value)};
  TrackedEvent(*this, words).Send().Attribute(UAConstants::AdjustDailySpinCollection);
}

void TrackingManager::TrackPvpReward(const InboxMessage& message) {
  AddRewards(message.Rewards, st1Pvp);
  TrackedEvent(*this, {"leaderboard_reward_received", "INV", "Date", std::to_string(message.Date)}).Send();
}

// --- items

void TrackingManager::TrackItemPreviewed(Text itemType, Text itemName) {
  TrackedEvent(*this, {"item_previewed", st1Economy, itemType, itemName})
      .With({{"hc", ""}, {"sc", ""}, {"tc", ""}, {"energy", ""}, {"energy2", ""}})
      .Send();
}

void TrackingManager::ItemEquipped(Text itemName, Text characterId) {
  TrackedEvent(*this, {"item_equipped", st1Economy, itemName, characterId}).Send();
}

void TrackingManager::ItemRemoved(Text itemName, Text characterId) {
  TrackedEvent(*this, {"item_removed", st1Economy, itemName, characterId}).Send();
}

// --- expenses

void TrackingManager::CurrencySpent(Costs currencies, Text n, Text sub1, Text sub3, Text purchaseLocation) {
  TrackedEvent(*this, {n, "Sink", sub1})
      .With({{"sub3", sub3}, {"sub4", ""}})
      .SendForEach(currencies,
                   [&](TrackedEvent& event) { event.PublishSink(event.words.st3, purchaseLocation); });
}

void TrackingManager::TrackRefreshPvp(Costs refresh) {
  TrackedEvent(*this, {"pvp_refresh", "Sink", "", "pvp_refresh", refresh.empty() ? 0 : refresh.front().Value})
      .With({{"sub1", ""}, {"sub2", "pvp_refresh"}})
      .Send();
}

void TrackingManager::TrackRefreshUpgradeEvents(Text location, const Currency& cost) {
  TrackedEvent(*this, {"upgrade_events_refresh", location, "", "", cost.Value}).Send();
}

void TrackingManager::InsufficientCurrency(Costs currency, Text analyticsSt1, Text analyticsSt2) {
  if (!_app) return;
  TrackedEvent event(*this,
                     {"", analyticsSt1.empty() ? "insufficient_currency" : analyticsSt1, analyticsSt2});
  if (_activeParams.isBattle) PutDownToBattle(event, _activeParams, _app->GetProtoDB());
  for (const Currency& cost : currency) {
    event.words.n = CounterOfLack(cost);
    event.words.v = cost.Value;
    if (IsEnergy(cost)) event.words.st1 = st1Battle;  // also applies to the costs after this one
    event.Publish("insufficient", {{"currency_type", event.words.n},
                                   {"attempted_spend_target", event.words.st2},
                                   {"player_level", event.level},
                                   {"attempted_spend_amt", cost.Value}});
    event.Send();
  }
}
