#pragma once

#include "game/heroes/gear/HeroGearController.h"

class Label;
class Widget;

// One thing that an improvement costs: its picture, and how many the player has and needs. If some are
// missing, it is marked, and a tap shows where to find them.
class CostSlot final : public Component {
 public:
  static void Describe(Type<CostSlot>& type);

  // Hides the other slots, and centers the shown ones in their grid.
  static void ShowFirst(const std::vector<Ref<CostSlot>>& slots, size_t count);

  void ShowMaterial(const HeroGearController::GearMaterial& material, const std::string& characterProtoID);
  void ShowTalentPoints(const std::string& characterProtoID, int32_t owned, int32_t needed);

 private:
  void ShowCount(int32_t owned, int32_t needed);
  void FindMaterial();

  Ref<Widget> Icon;
  Ref<Label> MatCount;
  Ref<Object> find;  // shown if something is missing

  HeroGearController::GearMaterial _material;
  std::string _characterProtoID;
};
