#include "game/data/records/Currency.h"

#include "game/cellar/LoggingManager.h"
#include "game/cellar/ServerTime.h"
#include "game/data/records/CurrencyPrototype.h"

std::vector<std::string> Currency::_all = FixedNames();

std::vector<std::string> Currency::FixedNames() {
  std::vector<std::string> names;
  for (const Known& known : Fixed) names.emplace_back(known.name);
  return names;
}

void Currency::Introduce(const std::string& name) {
  if (std::ranges::find(_all, name) == _all.end()) _all.push_back(name);
}

bool Currency::CanBePurchased(const CharacterAttributeIndex& characters,
                              const ProtoDBManager& protoDB) const {
  const auto currency = CurrencyPrototype::GetCurrency(characters, protoDB, Type);
  if (!currency) {
    LoggingManager::LogWarning("Unable to check if " + Type +
                               " can be purchased. There is no info inside Currencies proto data. Returning "
                               "[false]");
    return false;
  }
  const int64_t start = currency->CanBePurchasedStartTime, end = currency->CanBePurchasedEndTime;
  return start == -1 || end == -1 || (start < ServerTime::Now && ServerTime::Now < end);
}
