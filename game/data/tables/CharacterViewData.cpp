#include "game/data/tables/CharacterViewData.h"

void CharacterViewEntry::Describe(Type<CharacterViewEntry>& type) {
  JSON_FIELDS(CharacterViewEntry, ModelPrefabAsset, Portrait, CharacterDropPortrait, CharacterSize,
              ModelScale, Legendary, UseCinematicCameras);
  type.Field("CutsceneScale", &CharacterViewEntry::_cutsceneScale);
}

CharacterViewData::Entry CharacterViewData::GetViewData(std::string_view protoId, int32_t rank) const {
  const auto looks = Rows().find(protoId);
  return looks == Rows().end() ? nullptr : ShareAt(looks->second, rank);
}

std::map<std::string, CharacterViewData::Entry> CharacterViewData::GetSkins(std::string_view protoId) const {
  std::map<std::string, Entry> skins;
  const auto looks = Rows().find(protoId);
  if (looks == Rows().end()) return skins;
  for (const CharacterViewEntry& look : looks->second) {
    skins[look.Legendary ? LEGENDARY_SKIN : HEROIC_SKIN] = Share(look);
  }
  return skins;
}

CharacterViewData::Entry CharacterViewData::GetViewDataUsingSkin(std::string_view protoId,
                                                                 const std::string& skin) const {
  const std::map<std::string, Entry> skins = GetSkins(protoId);
  const auto found = skins.find(skin);
  return found == skins.end() ? nullptr : found->second;
}
