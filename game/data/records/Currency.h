#pragma once

#include "json/Standard.h"

class CharacterAttributeIndex;
class ProtoDBManager;

// An amount of a currency. Costs and prices are lists of these; the player's own amounts have 64 bits.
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

  static constexpr const char* MatterProto = "proto_currency_matter";
  static constexpr const char* AntimatterProto = "proto_currency_antimatter";
  static constexpr const char* TempusProto = "proto_currency_tempus";
  static constexpr const char* HeroPointsProto = "proto_currency_heropoints";
  static constexpr const char* TriumphProto = "proto_currency_triumph";
  static constexpr const char* EnergyProto = "proto_currency_energy";
  static constexpr const char* StaminaProto = "proto_currency_stamina";
  static constexpr const char* PvPProto = "proto_currency_pvp";
  static constexpr const char* AscensionPointsProto = "proto_currency_ascensionpoints";
  static constexpr const char* AutoResolveTicketProto = "proto_currency_auto_resolve";
  static constexpr const char* VictoryPointsProto = "proto_currency_victorypoints";
  static constexpr const char* PowerChargeProto = "proto_currency_powercharge";
  static constexpr const char* AllianceProto = "proto_currency_alliance";
  static constexpr const char* TalentPointsProto = "proto_currency_talent_points";
  static constexpr const char* PrestigeTokenProto = "proto_currency_prestige";

  struct Known {
    std::string_view name;
    std::string_view protoId;
  };
  // The game's own currencies. Tachyra is listed under both of its names.
  static constexpr std::array<Known, 16> Fixed{{{Matter, MatterProto},
                                                {Antimatter, AntimatterProto},
                                                {Tempus, TempusProto},
                                                {HeroPoints, HeroPointsProto},
                                                {Triumph, TriumphProto},
                                                {Energy, EnergyProto},
                                                {Stamina, StaminaProto},
                                                {PvP, PvPProto},
                                                {AscensionPoints, AscensionPointsProto},
                                                {AutoResolveTicket, AutoResolveTicketProto},
                                                {VictoryPoints, VictoryPointsProto},
                                                {PowerCharge, PowerChargeProto},
                                                {Alliance, AllianceProto},
                                                {Tachyra, ""},
                                                {TalentPoints, TalentPointsProto},
                                                {PrestigeToken, PrestigeTokenProto}}};

  static constexpr int64_t NO_CAP_VALUE = 999999999999999;  // the limit of currencies without one

  std::string Type;
  int32_t Value = 0;

  bool operator==(const Currency&) const = default;

  // Whether the store sells it now.
  bool CanBePurchased(const CharacterAttributeIndex& characters, const ProtoDBManager& protoDB) const;

  // The fixed currencies, and those that costs have added since the costs were loaded. The list may grow
  // during a loop over it, so loop by index.
  static const std::vector<std::string>& AllCurrencies() { return _all; }
  static void InitializeDefaultCurrenciesList() { _all = FixedNames(); }
  static void Introduce(const std::string& name);

 private:
  static std::vector<std::string> FixedNames();
  static std::vector<std::string> _all;
};
