#pragma once

#include "engine/objects/References.h"
#include "game/cellar/Listening.h"

// The ground below the shown hero. It shines for a legend.
class CharacterProfileEffect final : public Component {
 public:
  static void Describe(Type<CharacterProfileEffect>& type);

  void Setup(const std::string& characterProtoID);  // "" for no hero
  void Teardown() { _heard.End(); }

 private:
  void UpdateDisplay();

  std::vector<Ref<Object>> vfxHeroPrefabs, vfxLegendaryPrefabs;
  Ref<Object> heroGroundBase, legendaryGroundBase;
  std::string _characterProtoID;
  Listening _heard;
};
