#include "game/data/tables/CostManager.h"

#include "game/cellar/Files.h"
#include "game/data/config/ConfigFile.h"

// --- one cost

void CostManager::Cost::Init(const Json::Value& record) {
  for (size_t i = 0; i < _amounts.size(); ++i) {
    const Json::Value amount = record[Currency::Fixed[i].name];
    if (amount.IsInt()) _amounts[i] = amount.AsInt();
  }
  if (const Json::Value tax = record["Tax"]; tax.IsObject()) {
    Tax.clear();
    for (const auto& [name, percent] : tax.Members()) Tax[name] = percent.AsFloat();
  }

  if (record["currencyId"].IsString()) CustomCurrencyName = record["currencyId"].Text();
  if (record["currencyValue"].IsInt()) CustomCurrencyValue = record["currencyValue"].AsInt();
  if (CustomCurrencyName.empty()) return;
  const std::string protoId(record["protoCurrencyId"].View());
  _currencyIdToProtoId[CustomCurrencyName] = protoId;
  _protoIdToCurrencyId[protoId] = CustomCurrencyName;
  Currency::Introduce(CustomCurrencyName);
}

int32_t CostManager::Cost::operator[](std::string_view currency) const {
  if (!CustomCurrencyName.empty() && currency == CustomCurrencyName) return CustomCurrencyValue;
  const auto known = std::ranges::find(Currency::Fixed, currency, &Currency::Known::name);
  if (known != Currency::Fixed.end()) return _amounts[known - Currency::Fixed.begin()];
  const std::vector<std::string>& all = Currency::AllCurrencies();
  return std::ranges::find(all, currency) != all.end() ? -1 : 0;
}

void CostManager::Cost::Set(std::string_view currency, int32_t amount) {
  if (currency == CustomCurrencyName) CustomCurrencyValue = amount;
  for (size_t i = 0; i < _amounts.size(); ++i) {
    if (Currency::Fixed[i].name == currency) _amounts[i] = amount;
  }
}

std::vector<Currency> CostManager::Cost::AsList() const {
  std::vector<Currency> list;
  for (size_t i = 0; i < _amounts.size(); ++i) {
    const std::string name(Currency::Fixed[i].name);
    // The fixed currencies contain the tickets twice.
    const bool isListed = std::ranges::find(list, name, &Currency::Type) != list.end();
    if (_amounts[i] >= 0 && !isListed) list.push_back({name, _amounts[i]});
  }
  if (CustomCurrencyValue >= 0) list.push_back({CustomCurrencyName, CustomCurrencyValue});
  return list;
}

// Of equal amounts, the first one counts, but Stamina comes before Energy.
Currency CostManager::Cost::GetMax() const {
  Currency most{Currency::Matter, std::max(_amounts[0], 0)};
  std::vector<Currency> list = AsList();
  const auto energy = std::ranges::find(list, Currency::Energy, &Currency::Type);
  if (energy != list.end() && energy + 1 != list.end() && energy[1].Type == Currency::Stamina) {
    std::swap(energy[0], energy[1]);
  }
  for (const Currency& one : list) {
    if (one.Value > most.Value) most = one;
  }
  return most;
}

bool CostManager::Cost::IsFree() const {
  return std::ranges::none_of(Currency::AllCurrencies(),
                              [this](const std::string& name) { return (*this)[name] > 0; }) &&
         CustomCurrencyValue < 1;
}

void CostManager::Cost::MakeFree() {
  for (int32_t& amount : _amounts) amount = std::min(amount, 0);
  CustomCurrencyValue = std::min(CustomCurrencyValue, 0);
}

CostManager::Cost CostManager::Cost::Duplicate() const {
  Cost copy = *this;
  copy.Tax.clear();
  return copy;
}

// --- all of them

void CostManager::ReloadData(const DataLoader& load) {
  load(Files::costsFile, {this, &CostManager::OnCostsFileLoaded});
}

void CostManager::OnCostsFileLoaded(const DataFile& file) {
  const Json::Value costs = ReadDataFile(file, "Unable to load costs file: ");
  if (costs.IsNull()) return;
  Currency::InitializeDefaultCurrenciesList();
  _costs.clear();
  for (const auto& [id, record] : costs.Members()) {
    _costs[std::string(id)] = std::make_shared<const Cost>(record);
  }
  _isLoaded = true;
}

std::shared_ptr<const CostManager::Cost> CostManager::GetCost(std::string_view id) const {
  const auto found = _costs.find(id);
  return found == _costs.end() ? nullptr : found->second;
}

std::optional<Currency> CostManager::GetSingleCost(std::string_view id, const std::string& currency) const {
  const auto cost = GetCost(id);
  return cost ? std::optional(Currency{currency, (*cost)[currency]}) : std::nullopt;
}

std::optional<Currency> CostManager::GetMaxSingleCost(std::string_view id) const {
  const auto cost = GetCost(id);
  return cost ? std::optional(cost->GetMax()) : std::nullopt;
}

void CostManager::MergeCurrencies(const std::vector<Currency>& source, std::vector<Currency>& target) {
  for (const Currency& one : source) {
    const auto same = std::ranges::find(target, one.Type, &Currency::Type);
    if (same == target.end()) {
      target.push_back(one);
    } else {
      // A price that is too large must not overflow and become a gift.
      same->Value = static_cast<int32_t>(std::min<int64_t>(int64_t{same->Value} + one.Value, INT32_MAX));
    }
  }
}

std::string CostManager::GetCurrencyProtoFromCurrency(std::string_view name) {
  const auto known = std::ranges::find(Currency::Fixed, name, &Currency::Known::name);
  if (known != Currency::Fixed.end()) return std::string(known->protoId);
  const auto custom = _currencyIdToProtoId.find(name);
  return custom == _currencyIdToProtoId.end() ? "" : custom->second;
}

std::string CostManager::GetCurrencyFromCurrencyProto(std::string_view protoId) {
  if (protoId == Currency::Tachyra) return Currency::Tachyra;
  const auto known = std::ranges::find(Currency::Fixed, protoId, &Currency::Known::protoId);
  if (known != Currency::Fixed.end() && !protoId.empty()) return std::string(known->name);
  const auto custom = _protoIdToCurrencyId.find(protoId);
  return custom == _protoIdToCurrencyId.end() ? "" : custom->second;
}
