#pragma once

#include "game/cellar/DataLoader.h"
#include "game/data/records/Currency.h"
#include "json/OrderedMap.h"
#include "json/Value.h"

// The named costs of the game, and the record that belongs to each currency.
class CostManager : public Tracked {
 public:
  // Kinds of cost that share an id; see Cost::GetVirtualCostName.
  static constexpr const char* CUSTOM_COST_PVP_START_BATTLE_COST_KEY = "startBattleCost";
  static constexpr const char* CUSTOM_COST_PVP_REVENGE_BATTLE_COST_KEY = "revengeCost";
  static constexpr const char* CUSTOM_COST_PVP_FIND_TARGETS_COST_KEY = "findTargetsCost";

  // A cost: an amount for each of its currencies, which may also be 0.
  class Cost {
   public:
    Cost() { _amounts.fill(-1); }
    explicit Cost(const Json::Value& record) : Cost() { Init(record); }
    // Changes only the amounts that the record contains.
    void Init(const Json::Value& record);

    // -1 for a currency that the cost does not include, 0 for one that does not exist.
    int32_t operator[](std::string_view currency) const;
    void Set(std::string_view currency, int32_t amount);
    std::vector<Currency> AsList() const;  // without taxes
    Currency GetMax() const;               // the largest single amount
    bool IsFree() const;
    void MakeFree();
    Cost Duplicate() const;  // without the taxes

    // A percentage of what the player has of a currency, in addition to the amounts.
    Json::OrderedMap<float> Tax;
    std::string CustomCurrencyName;
    int32_t CustomCurrencyValue = -1;

    static std::string GetVirtualCostName(const std::string& costId, const std::string& kind) {
      return costId + ":" + kind;
    }

   private:
    std::array<int32_t, Currency::Fixed.size()> _amounts;
  };

  void ReloadData(const DataLoader& load);
  bool IsLoaded() const { return _isLoaded; }

  std::shared_ptr<const Cost> GetCost(std::string_view id) const;  // null if there is none

  // Empty for an unknown id.
  std::optional<Currency> GetSingleCost(std::string_view id, const std::string& currency) const;
  std::optional<Currency> GetMaxSingleCost(std::string_view id) const;

  // Adds the amounts up by currency.
  static void MergeCurrencies(const std::vector<Currency>& source, std::vector<Currency>& target);
  // "" for an unknown currency.
  static std::string GetCurrencyFromCurrencyProto(std::string_view protoId);
  static std::string GetCurrencyProtoFromCurrency(std::string_view name);

 private:
  void OnCostsFileLoaded(const DataFile& file);

  std::map<std::string, std::shared_ptr<const Cost>, std::less<>> _costs;
  bool _isLoaded = false;

  // For currencies that costs have added. They stay when the costs are loaded again.
  static inline std::map<std::string, std::string, std::less<>> _currencyIdToProtoId, _protoIdToCurrencyId;
};
