#pragma once

#include "game/data/tables/IStaticData.h"

// The looks of a character at one rank.
struct CharacterViewEntry {
  AssetId ModelPrefabAsset;
  AssetId Portrait;
  AssetId CharacterDropPortrait;  // where the player can win it
  Within<1, 3> CharacterSize;     // 1 small, 2 large, 3 medium
  AtLeast<0, float> ModelScale;
  bool Legendary = false;
  bool UseCinematicCameras = false;

  float CutsceneScale() const { return _cutsceneScale == 0 ? 1 : _cutsceneScale; }

  static void Describe(Type<CharacterViewEntry>& type);

 private:
  float _cutsceneScale = 1;
};

// The looks of every character, by rank.
class CharacterViewData : public StaticTable<Json::OrderedMap<std::vector<CharacterViewEntry>>> {
 public:
  static constexpr const char* HEROIC_SKIN = "HeroicSkin";
  static constexpr const char* LEGENDARY_SKIN = "LegendarySkin";
  using Entry = std::shared_ptr<const CharacterViewEntry>;

  // Null for an unknown character or rank.
  Entry GetViewData(std::string_view protoId, int32_t rank) const;
  // The last look of each skin, by the skin's name. Empty for an unknown character.
  std::map<std::string, Entry> GetSkins(std::string_view protoId) const;
  Entry GetViewDataUsingSkin(std::string_view protoId, const std::string& skin) const;
};
