#pragma once

#include "game/data/records/Reward.h"
#include "game/data/tables/CostManager.h"
#include "json/Enum.h"

// The tabs of the store.
JSON_ENUM(StoreProductType, None, Social, Currency, Energy, SpecialOffer, Packs, Special, Count);

// One thing that the store sells, as the server describes it. It is never changed; a screen that shows
// something else changes a copy.
struct StoreOffer {
  JSON_MEMBER_ENUM(ClickAction, Purchase, GachaInfo);

  // The contents, if they are one known item.
  struct OfferReward {
    std::string type, name;  // `name` is the item's id
    int32_t amount = 0, UpgradeMinContribution = 0, rank = 0;

    ::Reward AsReward() const;
  };

  explicit StoreOffer(const Json::Value& record);

  std::string id, catalogId;
  std::string title, description, marketing;  // text ids, as are the texts below
  StoreProductType type = StoreProductType::None;
  std::string spriteName, spriteGlow, spriteBackground;
  int64_t startTime = 0, endTime = 0;  // in server time; an endTime of 0 means never
  ClickAction clickAction = ClickAction::Purchase;
  int32_t purchaseLimit = 0;  // 0 for no limit
  bool featured = false;
  std::optional<CostManager::Cost> cost;  // in the game's currencies
  std::string iapPackageId;               // the product in the device's store
  std::string specialOfferId;
  int64_t specialOfferViewCooldown = 0;  // seconds until it may pop up by itself again
  std::array<std::string, 3> lootTableTexts;
  std::string lookInDescription, lookInMarketing;
  bool alsoInSpecialTab = false;
  std::optional<OfferReward> Reward;
  bool randomized = false;  // the server draws the reward at random, and can draw again
  int32_t SortingIndex = 0;
  bool IsCustomizedOffer = false;  // made for this player

  bool IsIAP() const { return !iapPackageId.empty(); }
  bool expires() const { return endTime > 0; }
  bool isPurchaseLimited() const { return purchaseLimit > 0; }
  int64_t duration() const;  // -1 if it ends before it begins
  std::vector<::Currency> Price() const { return cost ? cost->AsList() : std::vector<::Currency>(); }
};

using Offer = std::shared_ptr<const StoreOffer>;
