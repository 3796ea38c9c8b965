#pragma once

#include "engine/objects/References.h"
#include "game/cellar/Listening.h"

// The ground that the shown hero stands on: a legend's shines.
class CharacterProfileEffect final : public Component {
 public:
  static void Describe(Type<CharacterProfileEffect>& type);

  void Setup(const std::string& characterProtoID);  // "" for nobody
  void Teardown() { _heard.End(); }

 private:
  void UpdateDisplay();

  std::vector<Ref<Object>> vfxHeroPrefabs, vfxLegendaryPrefabs;
  Ref<Object> heroGroundBase, legendaryGroundBase;
  std::string _characterProtoID;
  Listening _heard;
};
