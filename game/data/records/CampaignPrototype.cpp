#include "game/data/records/CampaignPrototype.h"

#include "game/data/records/MapPrototype.h"
#include "game/data/records/MapsetPrototype.h"
#include "game/data/records/ProtoDBManager.h"

static const Json::Registered<CampaignPrototype> registered;

void CampaignMap::Describe(::Type<CampaignMap>& type) {
  JSON_FIELDS(CampaignMap, Name, Description, ConditionsDescription, Image, BigImage, InboxImage, MapImage,
              Affinity, Type, DailyMaximum, Cooldown, RefreshCurrencyId, RefreshCurrencyValue,
              ResetCountCurrencyId, ResetCountCurrencyValue, MaximumResets, ScriptedBattleRewardsID,
              CurrencyID, CurrencyValue);
  type.Field("MapID", &CampaignMap::MapSetID);
}

void CampaignPrototype::Describe(::Type<CampaignPrototype>& type) {
  type.Base<Prototype>();
  JSON_FIELDS(CampaignPrototype, Maps, RequiredCampaign, Type, SubType, Icon, AllMapsUnlocked, Order,
              Visible);
}

void CampaignPrototype::OnSetup(const Json::Value&, const ProtoDBManager& protoDB) {
  for (CampaignMap& map : Maps) {
    const auto mapset = protoDB.GetPrototype<MapsetPrototype>(map.MapSetID);
    map._normalMapId = map.MapSetID;
    if (!mapset) continue;
    map._normalMapId = mapset->NormalMapId;
    map._hardMapId = mapset->HardMapId;
  }
}

std::string CampaignMap::GetMapID(int32_t mode) const {
  if (mode == NormalMode) return _normalMapId;
  return mode == HardMode ? _hardMapId : "";
}

int32_t CampaignMap::GetModeForMapID(std::string_view mapId) const {
  if (mapId == _normalMapId) return NormalMode;
  return !_hardMapId.empty() && mapId == _hardMapId ? HardMode : -1;
}

std::string CampaignMap::GetMapIDForBattle(const ProtoDBManager& protoDB, std::string_view battleId) const {
  for (const std::string& mapId : {_normalMapId, _hardMapId}) {
    const auto map = protoDB.GetPrototype<MapPrototype>(mapId);
    if (map && map->HasBattle(battleId)) return mapId;
  }
  return "";
}

const CampaignMap* CampaignPrototype::GetCampaignMapForMapID(std::string_view mapId) const {
  const auto map =
      std::ranges::find_if(Maps, [mapId](const CampaignMap& map) { return map.GetModeForMapID(mapId) >= 0; });
  return map == Maps.end() ? nullptr : &*map;
}

const CampaignMap* CampaignPrototype::GetCampaignMapForMapSetID(std::string_view mapSetId) const {
  const auto map = std::ranges::find(Maps, mapSetId, &CampaignMap::MapSetID);
  return map == Maps.end() ? nullptr : &*map;
}
