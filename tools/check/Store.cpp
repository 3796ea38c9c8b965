#include "game/store/StoreOffer.h"
#include "tools/check/DataSource.h"

namespace {

const DataSource sources[] = {
    {"Offer",
     "StoreOffers",
     "=>",
     {"id",
      ValidateEnum(EnumTableOf(StoreProductType()), "Type"),
      ValidateEnum(EnumTableOf(StoreOffer::ClickAction()), "ClickAction", Nullable),
      ValidateLocStringElement("Title", Nullable),
      ValidateLocStringElement("Description", Nullable),
      ValidateLocStringElement("MarketingText", Nullable),
      ValidateLocStringElement("LookInDescription", Nullable),
      ValidateLocStringElement("LookInMarketing", Nullable),
      ValidateDataSourceReference("sprite", "Sprite", Nullable),
      ValidateDataSourceReference("sprite", "GlowSprite", Nullable),
      ValidateDataSourceReference("sprite", "BackgroundSprite", Nullable),
      ValidateNumber("SortingIndex", {0}, Nullable),
      ValidateNumber("PurchaseLimit", {0}, Nullable),
      ValidateNumber("HoursOnSale", {1}, Nullable),
      ValidateBoolean("IsFeatured", Nullable),
      ValidateBoolean("AlsoInSpecialTab", Nullable),
      ValidateBoolean("FirstIsFree", Nullable),
      ValidateDataSourceReference("product", "IAPPackageId", Nullable),
      {"SpecialOfferId", Nullable},
      ValidateNumber("SpecialOfferViewCooldown", {0}, Nullable),
      ValidateDataSourceReference("LootTable", "Pool", Nullable),
      ValidateCost("costs", Nullable),
      ValidateRewards("Rewards", Nullable),
      ValidateDataSourceReference("LootTable", "LookIn=>LoottableId"),
      ValidateLocStringElement("LookIn=>LoottableText"),
      {"", false,
       [](ContentReading& content, const Json::Value& offer) {
         content.Expect(!offer["costs"].IsEmpty() == offer["IAPPackageId"].IsEmpty(),
                        "an offer is paid either with currencies or with real money");
         content.Expect(!offer["Rewards"].IsEmpty() || !offer["LookIn"].IsEmpty() || !offer["Pool"].IsEmpty(),
                        "whoever buys it gets nothing");
       }}}},
    {"SpecialOffer",
     "server/SpecialOffers.json",
     "=>",
     {ValidateDataSourceReference("special offer", "Id"),
      ValidateDataSourceReference("player level", "MinLevel"), ValidateNumber("Hours", {1}),
      ValidateNumber("RestHours", {0})}},
    {"InlinePrice",
     "server/InlinePrices.json",
     "=>",
     {ValidateDataSourceReference("item", "Item"),
      ValidateNumber("Rank", {0}),
      ValidateDataSourceReference("currency", "Currency"),
      ValidateNumber("Each", {0.001}),
      {"", false,
       [](ContentReading& content, const Json::Value& price) {
         const Json::Value material = content.Records("Material")[price["Item"].View()];
         content.Expect(material.IsNull() || price["Rank"].AsInt() <= material["MaxRank"].AsInt(),
                        "there is none of this rank");
       }}}},
    {"StoreRefresh",
     "StoreRefreshes",
     "*",
     {"", ValidateDataSourceReference("Currency", "=>CurrencyId"), ValidateNumber("=>CurrencyValue", {1})}},
    {"Product",
     "resources/Data/BillingProducts.json",
     "=>",
     {"identifier", "title", "localizedPrice", "currencyCode", ValidateNumber("price", {0.01})}},
};

const NameList products("product", [](const ContentReading& content) {
  NameList::List ids;
  for (const Json::Value product : content.File("resources/Data/BillingProducts.json").Elements())
    ids.push_back(product["identifier"].Text());
  return ids;
});

// A special offer may consist of several offers.
const NameList specialOffers("special offer", [](const ContentReading& content) {
  NameList::List ids;
  for (const Json::Value offer : content.Table("StoreOffers").Elements())
    ids.push_back(offer["SpecialOfferId"].Text());
  return ids;
});

}  // namespace
