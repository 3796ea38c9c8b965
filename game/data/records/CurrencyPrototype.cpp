#include "game/data/records/CurrencyPrototype.h"

#include "game/data/records/ProtoDBManager.h"
#include "game/data/tables/CharacterAttributeIndex.h"

static const Json::Registered<CurrencyPrototype> registered;

void CurrencyPrototype::Describe(Type<CurrencyPrototype>& type) {
  type.Base<Prototype>();
  type.Field("typeName", &CurrencyPrototype::TypeName);
  type.Field("spriteName", &CurrencyPrototype::SpriteName);
  type.Field("displayName", &CurrencyPrototype::DisplayName);
  type.Field("description", &CurrencyPrototype::Description);
  type.Field("dooberPrefabName", &CurrencyPrototype::DooberName);
  type.Field("alwaysShowInBattlePreview", &CurrencyPrototype::AlwaysShowInBattlePreview);
  type.Field("initialAmount", &CurrencyPrototype::InitialAmount);
  type.Field("canBePurchasedStartTime", &CurrencyPrototype::CanBePurchasedStartTime);
  type.Field("canBePurchasedEndTime", &CurrencyPrototype::CanBePurchasedEndTime);
}

std::shared_ptr<const CurrencyPrototype> CurrencyPrototype::GetCurrency(const CharacterAttributeIndex& cache,
                                                                        const ProtoDBManager& protoDB,
                                                                        std::string_view type) {
  const std::string id = cache.GetCurrencyProtoIDByType(type);
  return id.empty() ? nullptr : protoDB.GetPrototype<CurrencyPrototype>(id);
}
