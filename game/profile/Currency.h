#pragma once

#include "json/Standard.h"

class CharacterAttributeIndex;
class ProtoDBManager;

// So much of a currency, by its name. Costs and prices are lists of these; what the player holds is 64-bit.
struct Currency {
  static constexpr const char* Matter = "Matter";
  static constexpr const char* Antimatter = "Antimatter";
  static constexpr const char* Tempus = "Tempus";
  static constexpr const char* HeroPoints = "HeroPoints";
  static constexpr const char* Triumph = "Triumph";
  static constexpr const char* Energy = "Energy";
  static constexpr const char* Stamina = "Stamina";
  static constexpr const char* PvP = "PvP";
  static constexpr const char* AscensionPoints = "AscensionPoints";
  static constexpr const char* AutoResolveTicket = "Tachyra";
  static constexpr const char* VictoryPoints = "VictoryPoints";
  static constexpr const char* PowerCharge = "PowerCharge";
  static constexpr const char* Alliance = "Alliance";
  static constexpr const char* Tachyra = "Tachyra";  // the same currency as AutoResolveTicket
  static constexpr const char* TalentPoints = "TalentPoints";
  static constexpr const char* PrestigeToken = "PrestigeToken";

  struct Known {
    std::string_view name;
    std::string_view protoId;
  };
  // The game's own currencies. Tachyra stands here under both of its names.
  static constexpr std::array<Known, 16> Fixed{{{Matter, "proto_currency_matter"},
                                                {Antimatter, "proto_currency_antimatter"},
                                                {Tempus, "proto_currency_tempus"},
                                                {HeroPoints, "proto_currency_heropoints"},
                                                {Triumph, "proto_currency_triumph"},
                                                {Energy, "proto_currency_energy"},
                                                {Stamina, "proto_currency_stamina"},
                                                {PvP, "proto_currency_pvp"},
                                                {AscensionPoints, "proto_currency_ascensionpoints"},
                                                {AutoResolveTicket, "proto_currency_auto_resolve"},
                                                {VictoryPoints, "proto_currency_victorypoints"},
                                                {PowerCharge, "proto_currency_powercharge"},
                                                {Alliance, "proto_currency_alliance"},
                                                {Tachyra, ""},
                                                {TalentPoints, "proto_currency_talent_points"},
                                                {PrestigeToken, "proto_currency_prestige"}}};

  static constexpr int64_t NO_CAP_VALUE = 999999999999999;  // the limit of what has none

  std::string Type;
  int32_t Value = 0;

  bool operator==(const Currency&) const = default;

  // Whether the store sells it now.
  bool CanBePurchased(const CharacterAttributeIndex& characters, const ProtoDBManager& protoDB) const;

  // The names of the fixed ones and of those that costs have introduced since the costs were loaded. It may
  // grow while somebody walks over it by index.
  static const std::vector<std::string>& AllCurrencies() { return _all; }
  static void InitializeDefaultCurrenciesList() { _all = FixedNames(); }
  static void Introduce(const std::string& name);

 private:
  static std::vector<std::string> FixedNames();
  static std::vector<std::string> _all;
};
