#include "game/store/StoreOffer.h"

#include "game/cellar/Fields.h"
#include "json/Converter.h"

StoreOffer::StoreOffer(const Json::Value& record) {
  id = record["id"].Text();
  catalogId = LowerCase(id);
  title = record["Title"].View();
  description = record["Description"].View();
  type = Json::Converter::AsEnum<StoreProductType>(record["Type"]);
  spriteName = record["Sprite"].View();
  spriteGlow = record["GlowSprite"].View();
  spriteBackground = record["BackgroundSprite"].View();
  startTime = record["StartTime"].AsLong();
  endTime = record["StopTime"].AsLong();
  clickAction = Json::Converter::AsEnum<ClickAction>(record["ClickAction"]);
  purchaseLimit = record["PurchaseLimit"].AsInt();
  marketing = record["MarketingText"].Text();
  featured = record["IsFeatured"].AsBoolean();
  if (!record["costs"].IsEmpty()) cost.emplace(record["costs"]);
  iapPackageId = record["IAPPackageId"].Text();
  specialOfferId = record["SpecialOfferId"].Text();
  specialOfferViewCooldown = record["SpecialOfferViewCooldown"].AsLong();
  const Json::Value insides = record["LookIn"];
  for (int32_t i = 0; i < std::min(insides.Size(), 3); ++i)
    lootTableTexts[i] = insides[i]["LoottableText"].Text();
  lookInDescription = record["LookInDescription"].Text();
  lookInMarketing = record["LookInMarketing"].Text();
  alsoInSpecialTab = record["AlsoInSpecialTab"].AsBoolean();
  for (const Json::Value reward : record["Rewards"].Elements()) {
    Reward = OfferReward{.type = reward["Type"].Text(),
                         .name = reward["ID"].Text(),
                         .amount = reward["Amount"].AsInt(),
                         .UpgradeMinContribution = reward["UpgradeMinContribution"].AsInt(),
                         .rank = reward["Rank"].AsInt()};
    break;
  }
  randomized = record["IsRandomizedOffer"].AsBoolean();
  SortingIndex = record["SortingIndex"].AsInt();
  IsCustomizedOffer = record["IsCustomizedOffer"].AsBoolean();
}

int64_t StoreOffer::duration() const {
  if (endTime <= startTime) return -1;
  return startTime < 0 ? endTime : endTime - startTime;
}

Reward StoreOffer::OfferReward::AsReward() const {
  ::Reward reward;
  reward.ID = name;
  reward.Type = type;
  reward.Amount = amount;
  reward.Rank = rank;
  return reward;
}
