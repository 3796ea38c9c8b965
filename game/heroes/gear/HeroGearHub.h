#pragma once

#include "game/cellar/Fields.h"
#include "game/cellar/Listening.h"
#include "game/heroes/profile/HeroProfilePart.h"

class BadgeBehaviour;
class CurrencyButton;
class Label;
class Sprite;
class Widget;

// A hero's pieces of gear, on the hero's page: what is made, what could be made, and the next level of all.
class HeroGearHub final : public HeroProfilePart {
 public:
  static void Describe(Type<HeroGearHub>& type);

  void Setup(const CharacterInstance& hero) override;
  void Teardown() override;

 private:
  void Listen();
  void UpdateView(const std::string& gearProtoID = "");  // with a piece only its picture is made anew
  void UpdateSlot(const std::string& gearProtoID, const Ref<Widget>& slot);
  void UpdateBottom();
  std::string WhatIsAsked() const;
  void OnLevelUpGearClick();
  void OnGearRaised();
  Routine PlayRankUp();
  void CreateVXF(std::string_view gearProtoID, const std::string& effect);

  std::vector<Ref<Widget>> Gears;      // a place for each piece
  std::vector<Ref<Sprite>> gearMarks;  // whether its next level can be made
  Ref<CurrencyButton> GearLevelUp;
  Ref<Label> GearLevel, ReadyToUpgrade;
  Ref<BadgeBehaviour> gearUpgradeBadge;
  SpriteId SearchAssetName, CraftAssetName;

  std::string _characterProtoId;
  std::vector<std::string> _pieces;
  RoutineHandle _rankUp;
  Listening _heard;
};
