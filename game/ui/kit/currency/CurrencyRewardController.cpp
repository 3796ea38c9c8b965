#include "game/ui/kit/currency/CurrencyRewardController.h"

#include "engine/device/Culture.h"
#include "engine/toolkit/Label.h"
#include "engine/toolkit/Sprite.h"
#include "game/data/records/CurrencyPrototype.h"

static const Json::Registered<CurrencyRewardController> registered;

void CurrencyRewardController::Describe(Type<CurrencyRewardController>& type) {
  type.Base<Component>();
  JSON_FIELDS(CurrencyRewardController, currencyIcon, currencyAmount);
}

void CurrencyRewardController::Init(const CharacterAttributeIndex& cache, const ProtoDBManager& protoDB,
                                    std::string_view currency, int64_t amount) {
  const std::shared_ptr<const CurrencyPrototype> proto =
      CurrencyPrototype::GetCurrency(cache, protoDB, currency);
  currencyIcon->SetSpriteName(proto ? std::string(proto->SpriteName) : "");
  currencyAmount->SetText(!proto ? "err" : amount > 1 ? Culture::Format(amount) : "");
}
