#include "game/store/StoreOffer.h"
#include "tools/check/DataSource.h"

namespace {

const DataSource sources[] = {
    {"Offer",
     "StoreOffers",
     "=>",
     {ValidateEnum(EnumTableOf(StoreProductType()), "Type"),
      ValidateEnum(EnumTableOf(StoreOffer::ClickAction()), "ClickAction", Nullable),
      ValidateLocStringElement("Title", Nullable),
      ValidateLocStringElement("Description", Nullable),
      ValidateLocStringElement("MarketingText", Nullable),
      ValidateLocStringElement("LookInDescription", Nullable),
      ValidateLocStringElement("LookInMarketing", Nullable),
      ValidateDataSourceReference("sprite", "Sprite", Nullable),
      ValidateDataSourceReference("LootTable", "Pool", Nullable),
      ValidateCost("costs", Nullable),
      ValidateRecord<std::vector<Reward>>("Rewards", Nullable),
      ValidateDataSourceReference("LootTable", "LookIn=>LoottableId"),
      ValidateLocStringElement("LookIn=>LoottableText"),
      {"", false,
       [](ContentReading& content, const Json::Value& offer) {
         content.Expect(!offer["costs"].IsEmpty() == offer["IAPPackageId"].IsEmpty(),
                        "an offer is paid either with currencies or with real money");
       }}}},
    {"SpecialOffer", "server/SpecialOffers.json", "=>", {ValidateDataSourceReference("special offer", "Id")}},
    {"InlinePrice",
     "server/InlinePrices.json",
     "=>",
     {ValidateDataSourceReference("item", "Item"), ValidateDataSourceReference("currency", "Currency")}},
    {"StoreRefresh", "StoreRefreshes", "*", {"", ValidateDataSourceReference("Currency", "=>CurrencyId")}},
};

// Several offers may make up one.
const NameList specialOffers("special offer", [](const ContentReading& content) {
  NameList::List ids;
  for (const Json::Value offer : content.Table("StoreOffers").Elements())
    ids.push_back(offer["SpecialOfferId"].Text());
  return ids;
});

}  // namespace
