#pragma once

#include "game/cellar/Fields.h"
#include "game/cellar/Listening.h"
#include "game/heroes/profile/HeroProfilePart.h"

class BadgeBehaviour;
class CurrencyButton;
class Label;
class Sprite;
class Widget;

// The gear on a hero's page: which pieces are made or can be made, and the next level of the gear as a whole.
class HeroGearHub final : public HeroProfilePart {
 public:
  static void Describe(Type<HeroGearHub>& type);

  void Setup(const CharacterInstance& hero) override;
  void Teardown() override;

 private:
  void Listen();
  void UpdateView(const std::string& gearProtoID = "");  // with an id, only this piece gets a new picture
  void UpdateSlot(const std::string& gearProtoID, const Ref<Widget>& slot);
  void UpdateBottom();
  std::string WhatIsAsked() const;
  void OnLevelUpGearClick();
  void OnGearRaised();
  Routine PlayRankUp();
  void CreateVXF(std::string_view gearProtoID, const std::string& effect);

  std::vector<Ref<Widget>> Gears;      // one place for each piece
  std::vector<Ref<Sprite>> gearMarks;  // shown if the next level of the piece can be made
  Ref<CurrencyButton> GearLevelUp;
  Ref<Label> GearLevel, ReadyToUpgrade;
  Ref<BadgeBehaviour> gearUpgradeBadge;
  SpriteId SearchAssetName, CraftAssetName;

  std::string _characterProtoId;
  std::vector<std::string> _pieces;
  RoutineHandle _rankUp;
  Listening _heard;
};
