// What the player does with heroes. The client makes the same checks as the server, so that a refusal needs
// no round trip; the server has the last word.
#include "game/cellar/LoggingManager.h"
#include "game/cellar/Statistics.h"
#include "game/combat/rules/MoveData.h"
#include "game/data/records/GearPrototype.h"
#include "game/data/tables/ProgressionDataManager.h"
#include "game/profile/MoveUpgrade.h"
#include "game/profile/Profile.h"

namespace {

constexpr const char* controller = CharacterInstance::ServerCharacterController;

void AddCost(const Json::Value& body, const std::vector<Currency>& costs) {
  if (!costs.empty()) body.SetItem("Cost", Profile::CostOf(costs));
}

Json::Value SkinOf(const CharacterInstance& hero, const std::string& skin) {
  return Json::Value::Object({{"CharacterProtoId", hero.ProtoID()}, {"SkinName", skin}});
}

void Refuse(const char* operation, const std::string& reason, const Profile::OnError& failure) {
  LoggingManager::Log(std::string(operation) + ": " + reason);
  failure(reason);
}

}  // namespace

Json::Value Profile::CostOf(const std::vector<Currency>& costs) {
  const Json::Value cost = Json::Value::Object();
  for (const Currency& one : costs) cost.SetItem(one.Type, one.Value);
  return cost;
}

void Profile::ChangeHero(const char* action, const Json::Value& body, EventName<std::string> changed,
                         const OnReply& success, const OnReply& failure) {
  const std::string protoId = body["CharacterProtoId"].Text();
  const OnReply replied(this, [this, changed, protoId, success](const Json::Value& result) {
    _events.QueueEvent(changed, protoId);
    success(result);
  });
  SendProfileTransaction(controller, action, body, replied, failure, true);
}

bool Profile::PerformHeroRankUp(CharacterInstance& hero, OnReply success, OnReply failure) {
  const std::vector<Currency> costs = GetCostToRankUpHero(hero);
  const auto row = hero.StatsRow(hero.Rank());
  if (!row) return false;
  const int32_t held = _inventoryManager.ShardInventoryData.GetItemStackCount(row->RankUpItem);
  bool possible = true;
  const auto refuse = [&possible](const std::string& reason) {
    LoggingManager::Log("PerformHeroRankUp: " + reason);
    possible = false;
  };
  if (held < row->RankUpItemQty) refuse("You require additional " + row->RankUpItem + " shards");
  if (!CanAfford(costs)) refuse("Cannot afford to rank up " + hero.ID());
  if (hero.IsMaxRank()) refuse(hero.ID() + " is already max rank.");
  if (!possible) return false;

  const Json::Value body = Json::Value::Object({{"CharacterProtoId", hero.ProtoID()}});
  AddCost(body, costs);
  ChangeHero("RankUp", body, CharacterRankedUpEventName, success, failure);

  Statistics::Current().CharacterRankUp(hero, costs, held - row->RankUpItemQty);
  DeductCurrencies(costs);
  _inventoryManager.ShardInventoryData.SetItemStackCount(row->RankUpItem, held - row->RankUpItemQty);
  hero.RankUp();
  _events.QueueEvent(TalentsUpdatedEventName, hero.ID());
  _services.heroHasRankedUp(hero);
  return true;
}

void Profile::PerformHeroSkinChange(const CharacterInstance& hero, OnReply success, OnReply failure) {
  ChangeHero("ChangeSkin", SkinOf(hero, hero.SkinName()), CharacterSkinChangedEventName, success, failure);
}

void Profile::ActivateHeroSkinChange(const CharacterInstance& hero, OnReply success, OnReply failure) {
  ChangeHero("ActivateChangeSkin", SkinOf(hero, CharacterViewData::LEGENDARY_SKIN),
             CharacterSkinChangedEventName, success, failure);
}

void Profile::PrestigeHero(const CharacterInstance& hero, OnReply success, OnError failure) {
  SendWrapped(controller, "Prestige", Json::Value::Object({{"CharacterProtoId", hero.ProtoID()}}),
              std::move(success), std::move(failure));
}

void Profile::PerformApplyXPItemsToHero(const std::string& heroId, const Json::OrderedMap<int32_t>& items,
                                        const std::vector<Currency>& costs, OnReply success,
                                        OnError failure) {
  const auto hero = _characterManager.GetCharacterById(heroId);
  const bool hasItems = std::ranges::all_of(items, [this](const auto& item) {
    return _inventoryManager.XPItems.GetItemStackCount(item.first) >= item.second;
  });
  const std::string reason = !hero               ? "Don't actually own this character"
                             : !hasItems         ? "Don't actually have required items to level up."
                             : !CanAfford(costs) ? "Cannot afford to level up"
                             : !hero->CanGainXP(GetMaxHeroLevel()) ? "Cannot add more XP to character"
                                                                   : "";
  if (!reason.empty()) return Refuse("PerformApplyXPItemsToHero", reason, failure);

  const Json::Value body = Json::Value::Object({{"CharacterId", heroId}, {"XPItems", Json::Value::Object()}});
  for (const auto& [id, count] : items) body["XPItems"].SetItem(id, count);
  AddCost(body, costs);
  Statistics::Current().CharacterLevelUp(*hero, costs);
  Statistics::Current().ApplyHeroXP(*hero, costs);
  SendWrapped(InventoryManager::ServerInventoryController, "ApplyXPItemsToHero", body, std::move(success),
              std::move(failure));
}

void Profile::PerformCharacterGearLevelUp(const std::string& heroId, OnReply success, OnError failure) {
  const GearLevelData& levels = _services.design.progression.GearLevelData();
  const auto hero = _characterManager.GetCharacterById(heroId);
  const auto refuse = [&failure](const char* reason) {
    Refuse("PerformCharcterGearLevelUp", reason, failure);
  };
  if (!hero) return refuse("Don't actually own this character");
  if (hero->GearLevel() >= levels.GetGearMaxLevel()) return refuse("Character is at max gear level");

  const int32_t next = hero->GearLevel() + 1;
  const std::vector<Currency> costs{{Currency::HeroPoints, levels.GetUpgradeCost(next)}};
  if (hero->Level() < levels.GetCharacterLevelReq(next))
    return refuse("Character level does not meet the new gear level requirement");
  if (hero->Rank() < levels.GetCharacterRankReq(next))
    return refuse("Character rank does not meet the new gear level requirement");
  if (!std::ranges::all_of(hero->GearDictionary(),
                           [next](const auto& piece) { return piece.second == next; }))
    return refuse("Not all the character gear pieces are at the level required");
  if (!CanAfford(costs)) return refuse("Cannot afford to level up gear");

  Statistics::Current().GearRankUp(*hero, costs);
  const Json::Value body = Json::Value::Object({{"CharacterId", heroId}, {"Cost", CostOf(costs)}});
  SendWrapped(controller, "LevelUpGear", body, std::move(success), std::move(failure));
}

void Profile::PerformCharacterGearPieceLevelUp(const std::string& heroId, const std::string& gearProtoId,
                                               OnReply success, OnError failure) {
  const auto hero = _characterManager.GetCharacterById(heroId);
  const auto refuse = [&failure](const char* reason) {
    Refuse("PerformCharacterGearPieceLevelUp", reason, failure);
  };
  if (!hero) return refuse("Don't actually own this character");
  if (!hero->GearDictionary().contains(gearProtoId))
    return refuse("Character does not own the piece of gear");
  const int32_t level = hero->GetPieceOfGearLevel(gearProtoId);
  const auto gear = _services.design.protoDB.GetPrototype<GearPrototype>(gearProtoId);
  const int32_t last = gear ? static_cast<int32_t>(gear->RankData.size()) : 0;
  if (level >= std::min(last, _services.design.progression.GearLevelData().GetGearMaxLevel()))
    return refuse("Gear piece is at max level");

  const std::vector<Currency> costs{{Currency::HeroPoints, gear->GetGearRankData(level + 1).UpgradeCost}};
  if (level != hero->GearLevel())
    return refuse("Gear piece cannot be level up until character gear is level up");
  if (!_inventoryManager.CanFulfillGearRecipe(gearProtoId, level + 1))
    return refuse("Don't actually have required items to level up the piece of gear");
  if (!CanAfford(costs)) return refuse("Cannot afford to level up gear piece");

  Statistics::Current().GearLevelUp(*hero, gearProtoId, costs);
  const Json::Value body =
      Json::Value::Object({{"CharacterId", heroId}, {"GearProtoId", gearProtoId}, {"Cost", CostOf(costs)}});
  SendWrapped(controller, "LevelUpGearPiece", body, std::move(success), std::move(failure));
}

void Profile::PerformCharacterMoveUpgrade(const std::string& heroId, const std::string& moveId,
                                          int32_t upgradeLevel, bool isAscension, OnReply success,
                                          OnError failure) {
  const auto hero = _characterManager.GetCharacterById(heroId);
  const MoveUpgrade* step =
      _services.design.progression.MoveData().GetMoveUpgradeDetails(moveId, upgradeLevel, isAscension);
  const auto refuse = [&failure](const char* reason) {
    Refuse("PerformCharacterMoveUpgrade", reason, failure);
  };
  if (!hero) return refuse("Don't actually own this character");
  if (!step) return refuse("The move has no such upgrade");
  const std::vector<Currency> costs = step->Price();
  if (hero->Level() < step->LevelReq)
    return refuse("Character does not have the required level to upgrade move");
  if (hero->GearLevel() < step->GearReq)
    return refuse("Character does not have the required gear level to upgrade move");
  if (hero->Rank() < step->RankReq)
    return refuse("Character does not have the required rank to upgrade move");
  if (hero->AscendedTalentPoints() < step->AscendedPointsCost)
    return refuse("Character does not have enough ascended talent points to upgrade move");
  if (!_inventoryManager.CanFulfillMoveUpgradeRecipe(step->MaterialCosts))
    return refuse("Don't actually have all the required items to upgrade move");
  if (!CanAfford(costs)) return refuse("Cannot afford the move upgrade");

  const Json::Value body = Json::Value::Object({{"CharacterId", heroId},
                                                {"MoveId", moveId},
                                                {"UpgradeLevel", upgradeLevel},
                                                {"IsAscensionUpgrade", isAscension},
                                                {"Cost", CostOf(costs)}});
  SendWrapped(controller, "UpgradeMove", body, std::move(success), std::move(failure));
}
