// Offers for a limited time: which ones are open, and when the hub may show them by itself.
#include "game/cellar/ServerTime.h"
#include "game/common/OstrelApp.h"
#include "game/data/config/GlobalConfigManager.h"
#include "game/store/StoreManagerV2.h"
#include "game/system/notifications/OstrelLocalNotificationQueue.h"
#include "json/Converter.h"

namespace {

bool Matches(const SpecialOffer& special, const StoreOffer& offer) {
  return offer.specialOfferId == special.id && std::ranges::count(special.Purchases, offer.id) == 0;
}

}  // namespace

SpecialOffer::SpecialOffer(std::string_view specialOfferId, const Json::Value& data)
    : id(specialOfferId),
      expireTimestamp(data["expireTimestamp"].AsLong()),
      Purchases(Json::Converter::AsStringList(data["purchases"])) {}

void StoreManagerV2::LoadSpecialOffer(const Json::Value& specialOfferData) {
  _specialOffers.clear();
  std::vector<int64_t> announced;
  for (const auto& [id, data] : specialOfferData.Members()) {
    const int64_t end = _specialOffers.emplace_back(id, data).expireTimestamp;
    if (end <= ServerTime::Now || std::ranges::count(announced, end) > 0) continue;
    announced.push_back(end);
    _app->GetLocalNofitQueue().AddLocalNotifsForEventTrigger(
        OstrelLocalNotificationQueue::NotificationSpecialOfferExpire, end - ServerTime::Now);
  }
}

// An offer stays open a little longer than it says, so that a purchase in progress still succeeds.
bool StoreManagerV2::IsOpen(const SpecialOffer& special) const {
  return special.expireTimestamp - ServerTime::Now + _app->GetGlobalConfig().specialOfferExpireGracePeriod >=
         0;
}

std::vector<SpecialOffer> StoreManagerV2::GetActiveSpecialOffers() const {
  std::vector<SpecialOffer> active;
  for (const SpecialOffer& special : _specialOffers) {
    const auto isLeft = [&](const auto& product) { return Matches(special, *product.second); };
    if (IsOpen(special) && std::ranges::any_of(_storeProductsById, isLeft)) active.push_back(special);
  }
  return active;
}

bool StoreManagerV2::IsSpecialOfferAvailable(const StoreOffer& offer) const {
  return std::ranges::any_of(_specialOffers, [&](const SpecialOffer& special) {
    return Matches(special, offer) && IsOpen(special);
  });
}

int64_t StoreManagerV2::GetSpecialOfferExpireTimestamp(const StoreOffer& offer, int64_t defaultValue) const {
  const auto special = std::ranges::find(_specialOffers, offer.specialOfferId, &SpecialOffer::id);
  return special == _specialOffers.end() ? defaultValue : special->expireTimestamp;
}

bool StoreManagerV2::ShouldSeeAnySpecialOffer(bool respectCooldown) const {
  const std::vector<SpecialOffer> active = GetActiveSpecialOffers();
  if (active.empty() || !respectCooldown) return !active.empty();
  return std::ranges::all_of(active, [this](const SpecialOffer& special) {
    const auto seen = _specialOfferLastViews.find(special.id);
    const int64_t lastView = seen == _specialOfferLastViews.end() ? 0 : seen->second;
    return std::ranges::all_of(_storeProductsById, [&](const auto& product) {
      const StoreOffer& offer = *product.second;
      return !Matches(special, offer) || (lastView + offer.specialOfferViewCooldown < ServerTime::Now &&
                                          special.expireTimestamp >= ServerTime::Now);
    });
  });
}

void StoreManagerV2::MarkSpecialOffersAsViewed() {
  for (const SpecialOffer& special : GetActiveSpecialOffers())
    _specialOfferLastViews[special.id] = ServerTime::Now;
}
