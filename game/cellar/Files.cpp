#include "game/cellar/Files.h"

std::optional<std::string> Files::Find(std::string_view entry) {
  static constexpr std::pair<std::string_view, const char*> icons[] = {
      {"emblemPrefab", emblemPrefab},
      {"abilityPrefab_95", abilityPrefab_95},
      {"gearPrefab_95", gearPrefab_95},
      {"gearPrefab_200", gearPrefab_200},
      {"heroShardPrefab_52", heroShardPrefab_52},
      {"heroShardPrefab_95", heroShardPrefab_95},
      {"xpPrefab_52", xpPrefab_52},
      {"xpPrefab_95", xpPrefab_95},
      {"matPrefab_52", matPrefab_52},
      {"matPrefab_95", matPrefab_95},
      {"matPrefab_200", matPrefab_200},
      {"currencyPrefab_52", currencyPrefab_52},
      {"currencyPrefab_95", currencyPrefab_95},
      {"heroPrefab_70", heroPrefab_70},
      {"heroPrefab_95", heroPrefab_95},
      {"heroPrefab_125", heroPrefab_125},
      {"heroPrefab_200", heroPrefab_200},
      {"heroCharacterPrefab_95", heroCharacterPrefab_95},
      {"ascensionPrefab_95", ascensionPrefab_95},
  };
  for (const auto& [name, path] : icons) {
    if (name == entry) return path;
  }
  return std::nullopt;
}
