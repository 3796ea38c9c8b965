#pragma once

#include "game/data/records/Reward.h"
#include "game/data/tables/CostManager.h"
#include "json/Enum.h"

// The tabs of the store.
JSON_ENUM(StoreProductType, None, Social, Currency, Energy, SpecialOffer, Packs, Special, Count);

// One thing that the store sells, as the server has written it. Nobody changes it; a screen that shows
// something else changes a copy.
struct StoreOffer {
  JSON_MEMBER_ENUM(ClickAction, Purchase, GachaInfo);

  // What is inside, if it is one known thing.
  struct OfferReward {
    std::string type, name;  // the name is the item's id
    int32_t amount = 0, UpgradeMinContribution = 0, rank = 0;

    ::Reward AsReward() const;
  };

  explicit StoreOffer(const Json::Value& record);

  std::string id, catalogId;
  std::string title, description, marketing;  // text ids, as those below
  StoreProductType type = StoreProductType::None;
  std::string spriteName, spriteGlow, spriteBackground;
  int64_t startTime = 0, endTime = 0;  // in server time; it ends never at 0
  ClickAction clickAction = ClickAction::Purchase;
  int32_t purchaseLimit = 0;  // 0: none
  bool featured = false;
  std::optional<CostManager::Cost> cost;  // in the game's currencies
  std::string iapPackageId;               // the product that the device's store sells
  std::string specialOfferId;
  int64_t specialOfferViewCooldown = 0;  // seconds between two showings that nobody has asked for
  std::array<std::string, 3> lootTableTexts;
  std::string lookInDescription, lookInMarketing;
  bool alsoInSpecialTab = false;
  std::optional<OfferReward> Reward;
  bool randomized = false;  // the server has drawn the reward, and can draw again
  int32_t SortingIndex = 0;
  bool IsCustomizedOffer = false;  // made for this player

  bool IsIAP() const { return !iapPackageId.empty(); }
  bool expires() const { return endTime > 0; }
  bool isPurchaseLimited() const { return purchaseLimit > 0; }
  int64_t duration() const;  // -1 for one that ends before it begins
  std::vector<::Currency> Price() const { return cost ? cost->AsList() : std::vector<::Currency>(); }
};

using Offer = std::shared_ptr<const StoreOffer>;
